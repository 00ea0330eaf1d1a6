using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Framework.AT.Runtime;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

/// <summary>Plays cutscenes that are written on the spot, and notes what scripts would hear of them.</summary>
internal sealed class CutsceneStage : IDisposable, ICutsceneCallback
{
    private readonly Dictionary<string, EngineObject> assets = [];
    private readonly Stage engine;
    private readonly Frames frames;

    public CutsceneStage(Stage? engine = null)
    {
        this.engine = engine ?? new Stage();
        CutsceneManager.OnCreateDataer = (type, id) => id == ProbeClip.Type ? new ProbeClip() : Game.Cutscene.Kinds.CutsceneUtil.CreateDataer(type, id);
        CutsceneManager.OnCreateDriver = Game.Cutscene.Kinds.CutsceneUtil.CreateDriver;
        Manager.RegisterCallback(this);
        frames = new GameObject("Frames").AddComponent<Frames>();
        ProbeClip.Heard.Clear();
    }

    public CutsceneManager Manager { get; } = new();

    /// <summary>Such as "1 Start".</summary>
    public List<string> Heard { get; } = [];

    /// <summary>Does the game's nodes of the cutscenes' logic; null to have them done at once.</summary>
    public Func<AgentTree, BaseNode, bool>? OnNode { get; set; }

    /// <summary>What was asked for in the background waits here for its answer.</summary>
    public Queue<Action> Loads { get; } = [];

    /// <summary>Everything waits there, as on the first visit, when it still has to be downloaded.</summary>
    public bool IsSlow { get; set; }

    /// <summary>What drivers get under that name; without one it is an empty object.</summary>
    public Dictionary<string, GameObject> Templates { get; } = [];

    /// <summary>What drivers have got and not given back.</summary>
    public List<GameObject> Lent { get; } = [];

    /// <summary>Something in the scene that is the actor of a group.</summary>
    public static GameObject Actor(int binder, Vector3 position = default)
    {
        var actor = new GameObject($"Actor {binder}");
        actor.Transform.Position = position;
        actor.AddComponent<CutsceneObjectBinder>().SetBindID(binder);
        return actor;
    }

    /// <summary>What drivers load.</summary>
    public void Keep(string name, EngineObject asset) => assets[name] = asset;

    /// <summary>A cutscene of one group for each list, with one track.</summary>
    public CutsceneObject Write(string name, params IDataer[][] tracks) => Write(name, 0, tracks);

    /// <param name="binder">Of the first group; the next ones have the next numbers.</param>
    public CutsceneObject Write(string name, int binder, params IDataer[][] tracks)
    {
        var groups = tracks.Select((track, i) => new CutsceneData.Group
        {
            id = (ushort)(i + 1),
            binderId = binder == 0 ? 0 : binder + i,
            tracks = [new CutsceneData.Track { trackName = $"{i + 1}", datas = [.. track.Select(Stored)] }],
        });
        var graph = new CutsceneGraph { vCutscenes = [new CutsceneNode { cutSceneData = new CutsceneData { name = name, id = 1, groups = [.. groups] } }] };
        return WriteText(name, JsonMap.ToJson(graph));
    }

    public CutsceneObject WriteText(string name, string json)
    {
        var cutscene = new CutsceneObject { cutsceneDataJson = json };
        assets[name] = cutscene;
        return cutscene;
    }

    public CutsceneInstance Play(string name)
    {
        var guid = Manager.CreateCutscene(name, null, false, true);
        Manager.PlayCutscene(guid);
        return Manager.GetCutscene(guid)!;
    }

    /// <summary>Frames of a quarter of a second, which adds up without rounding. In others the cutscenes stand still.</summary>
    public void Frame(int count = 1, float delta = 0.25f)
    {
        frames.Cutscenes = Manager;
        engine.Frame(count, delta);
        frames.Cutscenes = null;
    }

    public void Dispose()
    {
        Manager.Shutdown();
        engine.Dispose();
    }

    public void OnCutsceneLoadAsset(string name, Action<EngineObject?> onLoaded, bool bAsync)
    {
        if (bAsync || IsSlow)
            Loads.Enqueue(() => onLoaded(assets.GetValueOrDefault(name)));
        else
            onLoaded(assets.GetValueOrDefault(name));
    }

    public void OnCutsceneUnloadAsset(EngineObject asset)
    {
    }

    public void OnCutsceneSpawnInstance(string name, Action<GameObject?> onLoaded, bool bAsync)
    {
        if (bAsync)
            Loads.Enqueue(Spawn);
        else
            Spawn();

        void Spawn()
        {
            var made = Templates.TryGetValue(name, out var template) ? EngineObject.Copy(template) : new GameObject(name);
            Lent.Add(made);
            onLoaded(made);
        }
    }

    public void OnCutsceneDespawnInstance(GameObject pInstance, string? name)
    {
        Assert.True(Lent.Remove(pInstance));
        pInstance.SetActive(false);
    }

    public void OnCutsceneStatus(int cutsceneInstanceId, EPlayableStatus eStatus) => Heard.Add($"{cutsceneInstanceId} {eStatus}");

    public bool OnCutscenePlayableCreateClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip) => true;

    public bool OnCutscenePlayableDestroyClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip) => true;

    public bool OnCutscenePlayableFrameClip(CutscenePlayable? playable, in FrameData frame) => true;

    public bool OnCutscenePlayableFrameClipEnter(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame) => true;

    public bool OnCutscenePlayableFrameClipLeave(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame) => true;

    public bool OnCutsceneEventTrigger(CutscenePlayable? playable, CutsceneTrack track, IBaseEvent happens) => true;

    public bool OnAgentTreeExecute(AgentTree tree, BaseNode node) => OnNode?.Invoke(tree, node) ?? true;

    private sealed class Frames : Behaviour
    {
        public CutsceneManager? Cutscenes;

        protected override void Update() => Cutscenes?.Update(Time.DeltaTime);
    }

    private static CutsceneData.TrackData Stored(IDataer dataer) => new()
    {
        type = dataer is IBaseClip ? EDataType.eClip : EDataType.eEvent,
        typeId = dataer.GetIdType(),
        content = JsonMap.ToJson(dataer),
    };
}

/// <summary>Notes what becomes of it, each time with its name.</summary>
internal sealed class ProbeClip : ABaseClip
{
    public const ushort Type = 901;

    /// <summary>Such as "a enter 0.5".</summary>
    public static readonly List<string> Heard = [];

    /// <summary>Another kind than that of the others.</summary>
    public bool fails;

    public ProbeClip()
    {
    }

    public ProbeClip(string name, float time, float duration, EClipEdgeType end = EClipEdgeType.None, ushort repeats = 0) =>
        baseProp = new BaseClipProp { name = name, time = time, duration = duration, endEdgeType = end, repeatCnt = repeats };

    public override ushort GetIdType() => Type;

    public override ACutsceneDriver CreateDriver() => new Driver();

    private sealed class Driver : ACutsceneDriver
    {
        public override bool OnClipEnter(CutsceneTrack track, in FrameData frame) => Note(frame, "enter", frame.curTime);

        public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
        {
            if (frame.clip.Cast<ProbeClip>()!.fails)
                throw new InvalidOperationException("The clip fails.");
            return Note(frame, frame.isBlending ? $"frame {frame.blendFactor.ToString(CultureInfo.InvariantCulture)} of" : "frame", frame.subTime);
        }

        public override bool OnClipLeave(CutsceneTrack track, in FrameData frame) => Note(frame, "leave", frame.curTime);

        private static bool Note(in FrameData frame, string what, float time)
        {
            Heard.Add(string.Create(CultureInfo.InvariantCulture, $"{frame.clip.Cast<ProbeClip>()!.GetName()} {what} {time}"));
            return true;
        }
    }
}
