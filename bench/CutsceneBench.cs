/*
 * Measures a cutscene of 200 clips against a loop that sets the same values on the same actors,
 * then looks at the memory that a hundred cutscenes in a row leave behind. Write builds the
 * cutscene as JSON, one group with one track and one clip for each actor, and Game hands it to the
 * manager when it asks for an asset. An actor's id, 1 to 200, ties everything together: its
 * binder, its group and, through the remainder by 3, what ClipOf and Lead do with it.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Framework.AT.Runtime;
using CutsceneUtil = Brimhold.Game.Cutscene.Kinds.CutsceneUtil;

namespace Brimhold.Bench;

/// <summary>
/// Frames of a cutscene with 200 clips, which lead as many actors through the scene, against a loop that tells the same actors the same
/// things. And what the hundredth cutscene in a row leaves behind, against the second.
/// </summary>
public static class CutsceneBench
{
    private const int Actors = 200, Frames = 50;
    /// <summary>
    /// A clip lasts a million seconds, so that none ends while frames are being measured.
    /// </summary>
    private const float Long = 1e6f, Step = 1 / 60f;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        // The factory is static and set before the manager exists, so it is in place for every
        // cutscene created here.
        CutsceneManager.OnCreateDataer = CutsceneUtil.CreateDataer;
        var manager = new CutsceneManager();
        manager.RegisterCallback(new Game(Write()));
        var actors = Enumerable.Range(1, Actors).Select(Actor).ToArray();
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
                // Runs on from one round to the next, as the cutscene does, so that the actors
                // keep moving instead of starting over.
                time += Step;
                // Ids begin at 1 and the array at 0, hence a + 1.
                for (var a = 0; a < actors.Length; a++)
                    Lead(actors[a], a + 1, time / Long);
            }
        });
        End(manager);

        long second = 0;
        for (var i = 1; i <= 100; i++)
        {
            Play(manager);
            manager.Update(Step);
            End(manager);
            // The second is the base, so that what is set up once in the first rounds doesn't
            // count. Passing true makes the collector run first, so garbage isn't counted either.
            // From here to the end 98 cutscenes follow: 100 bytes kept by each would show as about
            // 9,800.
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
        // One more update, so that whatever the manager does about a stopped cutscene at its next
        // tick is done before another is played or the memory is read.
        manager.Update(Step);
    }

    private static BinderUnityObject Actor(int id)
    {
        // The id has to be set before GetBinder can look the actor up by it. Group uses the same
        // number as its binderId.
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

    private static CutsceneData.Group Group(int id)
    {
        var clip = ClipOf(id);
        return new CutsceneData.Group
        {
            id = (ushort)id,
            binderId = id,
            tracks = [new CutsceneData.Track { datas = [new CutsceneData.TrackData { type = EDataType.eClip, typeId = clip.GetIdType(), content = JsonMap.ToJson(clip) }] }],
        };
    }

    /// <summary>Some go, some turn, some grow.</summary>
    private static ABaseClip ClipOf(int id)
    {
        var prop = new BaseClipProp { duration = Long };
        // Actors 1, 2 and 3 turn, grow and go, and so on in turn. Lead has to choose by the same
        // remainder and use the same targets, or the two sides would do different work.
        return (id % 3) switch
        {
            0 => new PositionClip { baseProp = prop, lerpTime = Long, position = new Vector3(id, 10, -id) },
            1 => new RotationClip { baseProp = prop, lerpTime = Long, eulerAngle = new Vector3(0, id, 0) },
            _ => new ScaleClip { baseProp = prop, lerpTime = Long, scale = new Vector3(id, 10, 1) },
        };
    }

    /// <summary>
    /// Sets directly what a clip would work out. t is the share of Long that has passed, and each
    /// value starts from that of an untouched object: the origin, no turn, or a scale of one.
    /// </summary>
    private static void Lead(ICutsceneObject actor, int id, float t)
    {
        CutsceneObjectUtil.SetParamHold(actor, true);
        switch (id % 3)
        {
            case 0:
                CutsceneObjectUtil.SetParamPosition(actor, Vector3.Lerp(default, new Vector3(id, 10, -id), t));
                break;
            case 1:
                CutsceneObjectUtil.SetParamQuaternion(actor, Quaternion.Lerp(Quaternion.Identity, Quaternion.Euler(0, id, 0), t));
                break;
            default:
                CutsceneObjectUtil.SetParamScale(actor, Vector3.Lerp(Vector3.One, new Vector3(id, 10, 1), t));
                break;
        }
    }

    private sealed class Game(CutsceneObject cutscene) : ICutsceneCallback
    {
        /// <summary>
        /// Gives the same cutscene for every name, and calls back before it returns whatever bAsync
        /// says.
        /// </summary>
        public void OnCutsceneLoadAsset(string name, Action<EngineObject?> onLoaded, bool bAsync) => onLoaded(cutscene);

        public void OnCutsceneUnloadAsset(EngineObject asset)
        {
        }

        /// <summary>
        /// No instance is made, as the actors already stand in the scene and are found by their
        /// ids.
        /// </summary>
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
