using System;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// What cutscenes need of the game: assets and objects, and an ear for what no driver took. The answers say whether it was handled.
/// </summary>
public interface ICutsceneCallback
{
    /// <param name="onLoaded">Gets null when there is no such asset, now or later.</param>
    void OnCutsceneLoadAsset(string name, Action<EngineObject?> onLoaded, bool bAsync);

    void OnCutsceneUnloadAsset(EngineObject asset);

    /// <inheritdoc cref="OnCutsceneLoadAsset"/>
    void OnCutsceneSpawnInstance(string name, Action<GameObject?> onLoaded, bool bAsync);

    void OnCutsceneDespawnInstance(GameObject pInstance, string? name);

    void OnCutsceneStatus(int cutsceneInstanceId, EPlayableStatus eStatus);

    bool OnCutscenePlayableCreateClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip);

    bool OnCutscenePlayableDestroyClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip);

    bool OnCutscenePlayableFrameClip(CutscenePlayable? playable, in FrameData frame);

    bool OnCutscenePlayableFrameClipEnter(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame);

    bool OnCutscenePlayableFrameClipLeave(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame);

    bool OnCutsceneEventTrigger(CutscenePlayable? playable, CutsceneTrack track, IBaseEvent happens);

    /// <summary>A step of a cutscene's logic that the logic itself doesn't know.</summary>
    bool OnAgentTreeExecute(AgentTree tree, BaseNode node);
}
