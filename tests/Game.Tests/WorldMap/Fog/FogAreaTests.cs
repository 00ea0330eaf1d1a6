using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class FogAreaTests : IDisposable
{
    private readonly FogStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AnAreaGlidesToItsStateFromWhereItIs()
    {
        var manager = new GameObject("Fog").AddComponent<FLFogAreaStatusMgr>();
        var area = MakeArea(manager, 4, "Unlit/Color");
        stage.Frame(2);
        manager.SetState(4, UnlockState.Locked);
        Assert.False(area.isUpdated);
        manager.SetState(4, UnlockState.Unlocked);
        stage.Frame(1, 1 / 3f);
        Assert.Equal(0.5f, area.currentValue, 0.001f);
        Assert.True(FLFogAreaStatusMgr.FinalIsUpdated);
        manager.SetState(4, UnlockState.Locked);
        stage.Frame(1, 1 / 3f);
        Assert.Equal(0.25f, area.currentValue, 0.001f);
        stage.Frame(2, 1 / 3f);
        Assert.Equal((0, 0), (area.currentValue, area.GetComponent<MeshRenderer>()!.Material!.GetFloat("_UnlockArea")));
        Assert.False(FLFogAreaStatusMgr.FinalIsUpdated);
    }

    [Fact]
    public void AnUnlockerOpensTheAreaThatItTouches()
    {
        var manager = new GameObject("Fog").AddComponent<FLFogAreaStatusMgr>();
        var areas = new[] { 1, 12, 3 }.Select(id => MakeArea(manager, id, "Unlit/Color")).ToArray();
        var unlocker = new GameObject("Unlocker").AddComponent<FLFogAreaUnlocker>();
        var box = unlocker.GameObject.AddComponent<BoxCollider>();
        box.IsTrigger = true;
        stage.Frame(2);
        unlocker.TriggerUnlock();
        Touch("Gate Area_12b");
        Assert.Equal([UnlockState.Locked, UnlockState.Unlocked, UnlockState.Locked], areas.Select(a => a.targetState));
        unlocker.TriggerUnlock(3);
        Assert.Equal(UnlockState.Unlocked, areas[2].targetState);

        void Touch(string name)
        {
            var touched = new GameObject(name).AddComponent<BoxCollider>();
            touched.Transform.Position = new Vector3(0.1f, 0, 0);
            stage.Frame(5);
        }
    }

    [Fact]
    public void EffectsFlyIntoThePortAndOpenTheCloudsThere()
    {
        var manager = new GameObject("Fog").AddComponent<FLFogAreaStatusMgr>();
        var effect = new GameObject("Wisp").AddComponent<ParticleSystem>();
        manager.particleEffect = effect.GameObject;
        stage.Frame();
        manager.SetAbsortPosition(700, 0, 700);
        manager.SetAbsortDirection(1, 0, 0);
        for (var i = 0; i < 2; i++)
            manager.UnlockBlockState(0, 710 + i, 0, 710);
        manager.UnlockBlockState(0, 790, 0, 710);
        Assert.Equal(2, manager.EffectsUnderWay);
        Assert.Equal((255, 0), (Mask(770), Mask(630)));
        stage.Frame(80, 0.1f);
        Assert.Equal(0, manager.EffectsUnderWay);
        var made = Wisps();
        manager.UnlockBlockState(0, 710, 0, 710);
        Assert.Equal(made, Wisps()); // one that has come home

        manager.GameObject.SetActive(false);
        Assert.Equal((0, 0), (Mask(770), manager.EffectsUnderWay));
        EngineObject.Destroy(manager.GameObject);
        stage.Frame();
        Assert.Equal(1, Wisps());

        static int Mask(int x) => FogStage.Read(Shader.GetGlobalTexture("_CloudUnlockMaskTex"), x / 7, 100).r;
        static int Wisps() => GameObject.FindAll<ParticleSystem>(true).Length;
    }

    [Theory]
    [InlineData(BlurMethod.Gaussian, 0)]
    [InlineData(BlurMethod.Gaussian, 2)]
    [InlineData(BlurMethod.BoxFilter, 0)]
    public void ShadersFindWhereFogLies(BlurMethod blur, int rounds)
    {
        var pipeline = new PipelineAsset { MsaaSamples = 1 };
        var renderer = new PipelineRenderer();
        renderer.Features.Add(new FLDrawFogAreaMaskFeature
        {
            settings = { rtSize = 60, mapRange = 30, fogPlanePosition = new(100, 0, 200), blurMethod = blur, gaussianIterations = rounds, blurStrength = 1 },
        });
        pipeline.Renderers.Add(renderer);
        PipelineAsset.Current = pipeline;
        Shader.FromText("""
            #shader Test/Area
            #queue opaque
            #pass FogAreaMask
            #cull off
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            out vec4 result;
            void main() { result = vec4(1.0); }
            """);
        Shader.FromText("""
            #shader Test/Ground
            #queue transparent
            #pass UniversalForward
            #cull off
            #vertex
            out vec3 world;
            void main()
            {
                world = toWorld(Position);
                gl_Position = toClip(world);
            }
            #fragment
            uniform sampler2D _MaskTex;
            uniform mat4 _FogAreaMaskMatrix;
            in vec3 world;
            out vec4 result;
            void main() { result = vec4(texture(_MaskTex, (_FogAreaMaskMatrix * vec4(world, 1.0)).xy * 0.5 + 0.5).rgb, 1.0); }
            """);
        var ground = new GameObject("Ground");
        ground.Transform.Position = new Vector3(100, 0, 200);
        ground.Transform.LocalScale = new Vector3(3, 1, 3);
        ground.AddComponent<MeshFilter>().Mesh = Mesh.Plane;
        ground.AddComponent<MeshRenderer>().SharedMaterial = new Material("Test/Ground");
        FogStage.LookDown(100, 200, 20);
        var area = MakeArea(null, 1, "Test/Area");
        area.Transform.Position = new Vector3(107, 0, 205);
        stage.Frame(2);
        Assert.Equal(new Vector4(85, 185, 30, 30), Shader.GetGlobalVector("_FogAreaWorldBounds"));
        Assert.True(Seen(107, 205) > 240);
        Assert.Equal(0, Seen(93, 195));
        Assert.Equal((0, 0), (Seen(107, 195), Seen(93, 205)));

        // Four units of the world are 6.4 pixels.
        int Seen(float x, float z) => stage.Stage.Picture()[32 + (int)((x - 100) * 1.6f), 32 - (int)((z - 200) * 1.6f)].r;
    }

    /// <summary>A square of ten units.</summary>
    private static FLFogAreaStatus MakeArea(Component? parent, int id, string shader)
    {
        var made = new GameObject("Fog of an area");
        made.Transform.SetParent(parent?.Transform);
        made.AddComponent<MeshFilter>().Mesh = Mesh.Plane;
        made.AddComponent<MeshRenderer>().SharedMaterial = new Material(shader);
        var area = made.AddComponent<FLFogAreaStatus>();
        area.areaId = id;
        return area;
    }
}
