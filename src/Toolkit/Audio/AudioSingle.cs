using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Audio;

/// <summary>
/// Sets the sound up when it is first used: the tables of events, the emitters for music and for everything else, and the listener at the
/// scene's camera.
/// </summary>
public class AudioSingle : MonoSingleton<AudioSingle>
{
    private const int Fade = 300, Linear = (int)SoundCurve.Linear;
    /// <summary>In front of the camera, about where the ground is that it looks at on a map.</summary>
    private static readonly Vector3 listenerPlace = new(0, 0, 90);

    private GameObject? mGlobalObject;
    private ResourceLoader? _loader;

    /// <summary>Adds an object below the root of all emitters.</summary>
    public GameObject? CreateEmitter(string? name)
    {
        if (!mGlobalObject || string.IsNullOrEmpty(name))
            return null;
        var emitter = new GameObject(name);
        emitter.Transform.SetParent(mGlobalObject.Transform, false);
        return emitter;
    }

    /// <inheritdoc cref="AudioHelper.GetEmitterGameObject"/>
    public GameObject? GetEmitterGameObject(int type) => AudioHelper.GetEmitterGameObject(type);

    public uint PostEventByNoneBank(string eventName, int type = 0) => AudioHelper.PostEventByNoneBank(eventName, GetEmitterGameObject(type));

    /// <param name="cb">Called when the event has ended.</param>
    /// <param name="sourceObj">Takes the place of the emitter.</param>
    public uint PostEventByName(string eventName, int type = 0, AudioHelper.EventCallback? cb = null, GameObject? sourceObj = null) =>
        AudioHelper.PostEventByName(eventName, sourceObj ? sourceObj : GetEmitterGameObject(type), cb);

    public int SetSwitchByName(string switchGroup, string switchState, int type = 0) =>
        AudioHelper.SetSwitchByName(switchGroup, switchState, GetEmitterGameObject(type));

    public int StopEventByName(string eventName, int type = 0, GameObject? sourceObj = null) =>
        AudioHelper.StopEventByName(eventName, sourceObj ? sourceObj : GetEmitterGameObject(type), Fade, Linear);

    public void StopPlayingID(uint playingID) => AudioHelper.StopPlayingID(playingID, Fade, Linear);

    public int SetStateByName(string stateGroup, string state) => AudioHelper.SetStateByName(stateGroup, state);

    protected override void OnInit()
    {
        base.OnInit();
        var loader = _loader = ResourceLoader.Create();
        // A package may have been brought up to date, so the game's own way to its file is taken. It stays open until the end.
        SoundBanks.OpenPackage = name => loader.LoadAssetbundle(name, null, ResourceLoadMethod.Sync);
        var app = GameObject.Find("/GameApp");
        Load(AudioDefine.TovraBankConfigFileName, asset => AudioHelper.InitXML(asset as TextAsset));
        Load(AudioDefine.TovraPckConfigFileName, asset => AudioHelper.InitTovraPckConfig(asset as TextAsset));
        GameObject? template = null;
        Load(AudioDefine.TovraPrefabName, asset => template = asset as GameObject);
        SetUp(template, app);
    }

    protected override void OnDispose()
    {
        SoundBanks.OpenPackage = null;
        ResourceLoader.Destroy(_loader);
        _loader = null;
        base.OnDispose();
    }

    private void Load(string name, Action<EngineObject> use) => _loader!.LoadAsset(name, asset =>
    {
        if (asset)
            use(asset);
    }, ResourceLoadMethod.Sync);

    private void SetUp(GameObject? template, GameObject? app)
    {
        mGlobalObject = template.InstantiateEx(app);
        GameObject? music = CreateEmitter("MusicEmitter"), sound = CreateEmitter("SoundEmitter");
        var listener = new GameObject("Listener");
        if (CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera) is { } camera)
            listener.Transform.SetParent(camera.Transform, false);
        listener.Transform.LocalPosition = listenerPlace;
        AudioHelper.Init(mGlobalObject, music, sound, listener.AddComponent<SoundListener>());
    }
}
