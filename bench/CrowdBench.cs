/*
 * Measures whole frames of 1,500 marching soldiers run by GPUSkinningManager against BareCrowd,
 * which draws the same meshes straight through OpenGL. Crowd supplies both sides with points,
 * weights, movement and places. StartManager binds a shelf that builds a model for whatever is
 * asked for, then starts the manager, and Enlist gives each soldier its model, place, moment and
 * goal. The camera is set up and handed to GameConfig before the manager starts.
 */
using System;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Game.GPUSkinning;
using Quarn.Modular.Ioc;
using static Brimhold.Bench.CrowdDrawBench;

namespace Brimhold.Bench;

/// <summary>
/// 1,500 soldiers of three kinds on the march, each at its own moment: their whole frame, with all that moves them, beside bare instanced
/// draws of the same meshes with the same work in the shader, whose places and moments are ready.
/// </summary>
public static class CrowdBench
{
    private const float Step = 1 / 60f, Pace = 0.0001f;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = RenderBench.Width, Height = RenderBench.Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        // An orthographic view of size 1 and aspect 1 spans -1 to 1 both ways, the range in which
        // Crowd lays out its figures and which BareCrowd uses directly as clip space.
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Aspect, camera.ClearMode) = (true, 1, 1, CameraClear.Color);
        camera.Transform.Position = new Vector3(0, 0, -10);
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = camera;
        var crowd = new Crowd();
        var bare = new BareCrowd(Graphics.Gl, crowd);
        var manager = StartManager(crowd);
        for (var kind = 0; kind < Kinds; kind++)
            Enlist(manager, crowd, kind);
        CameraMgr.Instance.SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_MAIN, false);
        Measure.Ratio("1,500 soldiers", () =>
        {
            for (var i = 0; i < Frames; i++)
            {
                // The soldiers are moved first, so that the frame drawn next shows them at their
                // new places. Finish then waits for the graphics card, as BareCrowd.Draw does too;
                // without it only the issuing of commands would be timed.
                manager.Update(Step);
                host.RunFrame();
                Graphics.Gl.Finish();
            }
        }, () =>
        {
            for (var i = 0; i < Frames; i++)
                bare.Draw();
        }, Rounds);
        manager.Dispose();
    }

    /// <summary>Draws once the scene's camera does.</summary>
    internal static GPUSkinningManager StartManager(Crowd crowd)
    {
        var shelf = new ModelShelf(crowd);
        // The shelf is bound under both interfaces before Init and Start, so it is there for any
        // asset the manager asks for from then on.
        IoCRepository.Instance.Bind<IAssetBundleService>(shelf);
        IoCRepository.Instance.Bind<IAssetLocalHelper>(shelf);
        var manager = new GPUSkinningManager();
        IoCRepository.Instance.Bind<GPUSkinningManager>(manager);
        manager.Init();
        manager.Start();
        return manager;
    }

    private static void Enlist(GPUSkinningManager manager, Crowd crowd, int kind)
    {
        for (var i = 0; i < Figures; i++)
        {
            var soldier = manager.CreateModelEntity();
            // The kind is part of the name only: the shelf builds the same model for every name.
            soldier.ShowModel($"Soldier{kind}", null);
            soldier.IsCheckHeight = false;
            soldier.Position = crowd.Places[kind][i].Position;
            // The name must be that of the animation in MakeModel. The moments are spread evenly
            // over the 30 frames: soldier 45 starts at 15 / 30 = 0.5.
            soldier.PlayAnimator("march", i % Moments / (float)Moments);
            soldier.SetEntityMoveInfo(soldier.Position + Vector3.Forward, Pace);
        }
    }

    private static SkinnedMeshAnimation MakeModel(Crowd crowd)
    {
        // SIZE holds the texture's width, height and number of bones as plain numbers, so it has
        // to change together with TextureWidth, TextureHeight and Bones. Body reads it to find a
        // bone's pixels.
        var material = new Material(Shader.FromText($$"""
            #shader Bench/Soldier
            #property BoneAnimTex texture black
            #property SIZE vector 64 32 20 1
            #property {{SkinnedMeshAnimation.FrameInfoPropertyName}} vector 0 0 0 0 instanced
            #pass UniversalForward
            #cull off
            #vertex
            uniform sampler2D BoneAnimTex;
            uniform vec4 SIZE;
            {{Body}}
            void main() { gl_Position = toClip(toWorld(pose({{SkinnedMeshAnimation.FrameInfoPropertyName}}, Uv2, Position))); }
            #fragment
            out vec4 result;
            void main() { result = vec4(1.0, 1.0, 0.0, 1.0); }
            """));
        // The movement goes over as raw bytes, four halves for each pixel, which makes 64 * 32 * 8
        // = 16,384 bytes. FrameCount and the size given with it must match the way Crowd fills the
        // texture.
        var part = new SkinnedMeshAnimationData
        {
            materials = [material, material],
            GPUAnimations = [new GPUSkinedMeshFrameAnimation { Name = "march", Length = 1, IsLooping = true, FrameCount = Moments }],
            BoneAnimTextureData = MemoryMarshal.AsBytes(crowd.Movement.AsSpan()).ToArray(),
            BoneAnimTex_Size_BoneNum = new Vector3Int(TextureWidth, TextureHeight, Bones),
            MeshData = new GPUSkinedMeshData { vertices = crowd.Points, uv2 = crowd.Weights, SubMeshIndices = [new MeshIndices { indices = crowd.Triangles }] },
        };
        var model = new SkinnedMeshAnimation { SkinMeshCount = 1, SkinnedMeshDatas = [part] };
        model.Init();
        return model;
    }

    /// <summary>Has a soldier under every name.</summary>
    private sealed class ModelShelf(Crowd crowd) : WorldMapViewBench.Shelf("")
    {
        /// <summary>
        /// Calls back before it returns and builds a new model at each call; with no callback, none
        /// is built.
        /// </summary>
        public override void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null) =>
            callback?.Invoke(MakeModel(crowd));
    }
}
