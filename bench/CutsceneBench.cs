using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Framework.AT.Runtime;

namespace Brimhold.Bench;

/// <summary>
/// Frames of a cutscene with 200 clips, each of which leads an actor of its own through the scene, against a loop that gives the same
/// actors the same orders. And what the hundredth cutscene in a row leaves behind, against the second.
/// </summary>
public static class CutsceneBench
{
    private const int Actors = 200, Frames = 50;
    private const float Long = 1e6f, Step = 1 / 60f;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        CutsceneManager.OnCreateDataer = (_, _) => new Way();
        var manager = new CutsceneManager();
        manager.RegisterCallback(new Game(Write()));
        var actors = Enumerable.Range(1, Actors).Select(Actor).ToArray();
        var goals = Enumerable.Range(1, Actors).Select(Way.To).ToArray();
        host.RunFrame(Step);
        Play(manager);

        var time = 0f;
        Measure.Ratio($"{Actors} clips", () =>
        {
            for (var i = 0; i < Frames; i++)
                manager.Update(Step);
        }, () =>
        {
            for (var i = 0; i < Frames; i++)
            {
                time += Step;
                for (var a = 0; a < actors.Length; a++)
                {
                    CutsceneObjectUtil.SetParamHold(actors[a], true);
                    CutsceneObjectUtil.SetParamPosition(actors[a], goals[a] * (time / Long));
                }
            }
        });
        End(manager);

        long second = 0;
        for (var i = 1; i <= 100; i++)
        {
            Play(manager);
            manager.Update(Step);
            End(manager);
            if (i == 2)
                second = GC.GetTotalMemory(true);
        }
        Console.WriteLine($"The hundredth cutscene in a row leaves {GC.GetTotalMemory(true) - second} bytes more than the second");
        manager.Shutdown();
    }

    private static void Play(CutsceneManager manager) => manager.PlayCutscene(manager.CreateCutscene("ways", null, false, true));

    private static void End(CutsceneManager manager)
    {
        manager.StopAllCutscenes();
        manager.Update(Step);
    }

    private static BinderUnityObject Actor(int id)
    {
        var binder = new GameObject($"Actor {id}").AddComponent<CutsceneObjectBinder>();
        binder.SetBindID(id);
        return ObjectBinderUtils.GetBinder(id);
    }

    private static CutsceneObject Write() => new()
    {
        cutsceneDataJson = JsonMap.ToJson(new CutsceneGraph
        {
            vCutscenes = [new CutsceneNode { cutSceneData = new CutsceneData { name = "ways", groups = [.. Enumerable.Range(1, Actors).Select(Group)] } }],
        }),
    };

    private static CutsceneData.Group Group(int id) => new()
    {
        id = (ushort)id,
        binderId = id,
        tracks = [new CutsceneData.Track { datas = [new CutsceneData.TrackData { type = EDataType.eClip, typeId = Way.Type, content = JsonMap.ToJson(new Way(id)) }] }],
    };

    private sealed class Way : ABaseClip
    {
        public const ushort Type = 15;

        public Vector3 goal;

        public Way()
        {
        }

        public Way(int id)
        {
            baseProp.duration = Long;
            goal = To(id);
        }

        public static Vector3 To(int id) => new(id, 10, -id);

        public override ushort GetIdType() => Type;

        public override ACutsceneDriver CreateDriver() => new Driver();

        private sealed class Driver : ACutsceneDriver
        {
            private ICutsceneObject? actor;

            public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
            {
                actor = track.GetBindLastCutsceneObject();
                return true;
            }

            public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
            {
                CutsceneObjectUtil.SetParamHold(actor, true);
                return CutsceneObjectUtil.SetParamPosition(actor, frame.clip.Cast<Way>()!.goal * (frame.subTime / Long));
            }

            public override void OnDestroy() => actor = null;
        }
    }

    private sealed class Game(CutsceneObject cutscene) : ICutsceneCallback
    {
        public void OnCutsceneLoadAsset(string name, Action<EngineObject?> onLoaded, bool bAsync) => onLoaded(cutscene);

        public void OnCutsceneUnloadAsset(EngineObject asset)
        {
        }

        public void OnCutsceneSpawnInstance(string name, Action<GameObject?> onLoaded, bool bAsync) => onLoaded(null);

        public void OnCutsceneDespawnInstance(GameObject pInstance, string? name)
        {
        }

        public void OnCutsceneStatus(int cutsceneInstanceId, EPlayableStatus eStatus)
        {
        }

        public bool OnCutscenePlayableCreateClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip) => true;

        public bool OnCutscenePlayableDestroyClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip) => true;

        public bool OnCutscenePlayableFrameClip(CutscenePlayable? playable, in FrameData frame) => true;

        public bool OnCutscenePlayableFrameClipEnter(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame) => true;

        public bool OnCutscenePlayableFrameClipLeave(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame) => true;

        public bool OnCutsceneEventTrigger(CutscenePlayable? playable, CutsceneTrack track, IBaseEvent happens) => true;

        public bool OnAgentTreeExecute(AgentTree tree, BaseNode node) => true;
    }
}
