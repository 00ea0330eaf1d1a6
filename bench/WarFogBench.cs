using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace Brimhold.Bench;

/// <summary>Lifts the fog over a block of tiles until it is gone from the screen: on a large map beside a small one, which has a hundredth of its tiles.</summary>
public static class WarFogBench
{
    private const int Large = 400, Small = 40, Block = WarFog.GroupSize;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = 64, Height = 64, Offscreen = true });
        Time.TargetFrameRate = 0;
        new GameObject("Camera").AddComponent<Camera>().Transform.Position = new Vector3(0, 0, -10);
        WarFog large = Lay(Large), small = Lay(Small);
        Measure.Ratio($"a block of {Large} x {Large} tiles beside one of {Small} x {Small}", () => Lift(large, Large), () => Lift(small, Small), 101);

        void Lift(WarFog fog, int side)
        {
            for (var i = 0; i < 10; i++)
            {
                Each(side, fog.CloseFog);
                host.RunFrame(1 / 60f);
                Each(side, fog.OpenFog);
                host.RunFrame(1 / 60f);
            }
        }
    }

    private static WarFog Lay(int side)
    {
        var made = new GameObject("Fog");
        made.AddComponent<MeshFilter>().Mesh = Mesh.Quad;
        made.AddComponent<MeshRenderer>().SharedMaterial = new Material("UI/Default");
        var fog = made.AddComponent<WarFog>();
        fog.InitWarFogSystem(side, new byte[side * side / 8]);
        // So that the picture needs both textures.
        made.GetComponent<MeshRenderer>()!.Material!.SetTexture("_MainTex", fog.FogMaskAlphaTex);
        Each(side, fog.OpenFog);
        fog.BuildConnections(side / 2, side / 2);
        return fog;
    }

    private static void Each(int side, System.Action<int, int> change)
    {
        for (var x = side / 2; x < side / 2 + Block; x++)
        {
            for (var y = side / 2; y < side / 2 + Block; y++)
                change(x, y);
        }
    }
}
