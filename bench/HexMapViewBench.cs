/*
 * Measures a hex map in an offscreen engine while a camera moves over it. Run writes the map's
 * data to a temporary folder and gives Open a start place, a factory for the resource shelf and
 * Drag as the measurement. Open sets up the engine, the services, the camera and the map, waits
 * until the map shows, and then passes the camera and a frame function to the measurement. Drag
 * crosses the map again and again over the same places, so that its rounds can be compared frame
 * by frame.
 */
using System;
using System.Diagnostics;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using HexTiles;
using Quarn.Modular.Ioc;

namespace Brimhold.Bench;

/// <summary>
/// The hex map under a camera that a player drags: how even the frames are, what memory is left after a second drag, and what a
/// standing camera allocates.
/// </summary>
public static class HexMapViewBench
{
    private const int Frames = 1200, Rounds = 7, Standing = 60;
    /// <summary>
    /// PlaceAt moves 1.2 in x and 0.84 in z per frame, so frame 100 lies at (1520, 130, 1384).
    /// </summary>
    private const float Height = 130, Speed = 1.2f;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-hex-").FullName;
        try
        {
            HexMapDataBench.WriteLand(folder);
            // The 100 prototypes share 20 asset names, because id % 20 repeats: ids 1, 21, 41, 61
            // and 81 all give Thing1.
            Open("land", PlaceAt(0), Drag, () => new HexMapDataBench.Shelf(folder, new HexMapProfile
            {
                mapID = "land",
                mapWidth = 900,
                mapHeight = 900,
                MapLod2Range = 24,
                HaveTileData = true,
                ShowMapGrid = true,
                NormalMaterial = new Material("Lit/Colour"),
                resProtoDic = new MapResData { m_Items = [.. Enumerable.Range(1, 100).Select(id => new ResProto { id = (ushort)id, assetInfo = "Thing" + id % 20 })] },
            }));
        }
        finally
        {
            // Runs after a failed measurement too, and recursively, because WriteLand has filled
            // the folder.
            Directory.Delete(folder, true);
        }
    }

    /// <summary>Shows a map, from above this place, and measures it.</summary>
    /// <param name="measure">Gets the camera, and what runs a frame of so many seconds.</param>
    /// <param name="makeShelf">Called once the engine is there.</param>
    internal static void Open(string name, Vector3 place, Action<Transform, Action<float>> measure, Func<WorldMapViewBench.Shelf> makeShelf)
    {
        using var host = new EngineHost(new HostOptions { Width = 360, Height = 640, Offscreen = true });
        Time.TargetFrameRate = 0;
        var pool = new AssetPoolModule();
        try
        {
            var shelf = makeShelf();
            // One shelf answers for both interfaces. It is bound before the pool is injected and
            // started, so that both bindings exist by then.
            IoCRepository.Instance.Bind<IAssetBundleService>(shelf);
            IoCRepository.Instance.Bind<IAssetLocalHelper>(shelf);
            pool.Init();
            IocHelper.InjectIocContext(pool);
            pool.Start();
            var camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
            new GameObject("Game").AddComponent<GameConfig>().worldCamera = camera;
            CameraMgr.Instance.SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_MAIN, false);
            camera.Transform.Rotation = Quaternion.Euler(54, 0, 0);
            camera.Transform.Position = place;
            var map = HexTileMap.Create(null, name, null, null, 0);
            // The wait itself runs the frames. The status alone isn't enough: each layer must be
            // visible too, or loading would be counted in the measurement.
            while (map.MapStatus != MapStatus.Show || !map.MapLayers!.Values.All(layer => layer.isVisible))
                Step(1 / 60f);
            measure(camera.Transform, Step);
            map.Destroy();
        }
        finally
        {
            // The pool goes while the engine still lives, since the host is disposed only when the
            // method is left.
            pool.Dispose();
        }

        void Step(float seconds)
        {
            host.RunFrame(seconds);
            pool.Update(seconds);
        }
    }

    private static void Drag(Transform camera, Action<float> step)
    {
        // The first crossing isn't timed: what it loads and caches belongs to the memory that
        // later drags are compared with.
        Cross();
        var once = GC.GetTotalMemory(true);
        var rounds = Enumerable.Range(0, Rounds).Select(_ => Cross()).ToArray();
        Console.WriteLine($"memory after {Rounds} further drags: {(double)GC.GetTotalMemory(true) / once:0.00} times that after the first ({once >> 20} MB)");

        // What only one round has is the machine's, not the map's.
        var frames = Enumerable.Range(0, Frames).Select(frame => rounds.Select(round => round[frame]).Order().ElementAt(Rounds / 2)).ToArray();
        // Of 1,200 sorted values, number 600 is the upper of the two in the middle.
        var median = frames.Order().ElementAt(Frames / 2);
        var longest = Array.IndexOf(frames, frames.Max());
        Console.WriteLine($"the longest of {Frames} frames of a drag (number {longest}): {frames[longest] / median:0.00} times the median one ({median:0.00} ms)");

        // These frames let the work of the last drag run out before allocations are counted.
        for (var i = 0; i < Standing; i++)
            Step();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < Standing; i++)
            Step();
        // Counts this thread only, and divides whole numbers: 59 bytes over 60 frames would print
        // 0.
        Console.WriteLine($"a standing camera: {(GC.GetAllocatedBytesForCurrentThread() - before) / Standing} bytes allocated in a frame");

        double[] Cross()
        {
            var times = new double[Frames];
            // The jump back to the start is followed by 60 untimed frames, so that its cost
            // doesn't fall on frame 0.
            camera.Position = PlaceAt(0);
            for (var i = 0; i < Standing; i++)
                Step();
            for (var i = 0; i < Frames; i++)
            {
                camera.Position = PlaceAt(i);
                var start = Stopwatch.GetTimestamp();
                Step();
                times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            }
            return times;
        }

        void Step() => step(1 / 60f);
    }

    /// <summary>Across the corner where four data chunks meet.</summary>
    private static Vector3 PlaceAt(int frame) => new(1400 + frame * Speed, Height, 1300 + frame * Speed * 0.7f);
}
