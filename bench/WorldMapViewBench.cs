/*
 * Drives the world map through a real engine host and prints how its cost grows with the map, what
 * memory stays, and how even a zoom is. Write creates a large and a small map on disk, and Shelf
 * stands in for the asset services, serving those files and a cube for every model. A Traveller
 * then loads one map and moves its camera; all its movements end in Frame, which updates the
 * managers by hand and renders. The services must be bound and the maps written before the first
 * Traveller is made.
 */
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Resources;
using OpenScripts.GameApp.LODMap.Tools;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using OpenScripts.GameApp.LODMap.Tools.SysMessage;
using Quarn.Modular.Ioc;

namespace Brimhold.Bench;

/// <summary>
/// The world map under a camera: a drag across 1,500 by 1,500 cells with 50,000 places and their trees beside one over a hundredth of
/// them, what memory is left after a second crossing, and how even the frames of a zoom from the sky to the ground are.
/// </summary>
public static class WorldMapViewBench
{
    private const int Cell = 10, Large = 1500, Small = 150, Frames = 120, Rounds = 15;

    /// <summary>From which zoom on a level is shown, and the width of its blocks.</summary>
    private static readonly (float Zoom, int Block)[] Levels = [(0, 80), (700, 320), (2600, 1280), (9000, 3200)];

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-map-").FullName;
        using var host = new EngineHost(new HostOptions { Width = 360, Height = 640, Offscreen = true });
        Time.TargetFrameRate = 0;
        new GameObject("Game").AddComponent<Root>();
        var shelf = new Shelf(folder);
        // One object answers for both interfaces. It is bound before the resource manager starts
        // and before a map is loaded, as both may ask for assets.
        IoCRepository.Instance.Bind<IAssetBundleService>(shelf);
        IoCRepository.Instance.Bind<IAssetLocalHelper>(shelf);
        MapFiles.AssetFolder = folder;
        Write(1, Large);
        Write(2, Small);
        // Lets go of the maps that Write left in the manager, so that the travellers load theirs
        // from the files. The node infos have to be added after this, or they would go with it.
        Singleton<InfoMgr>.Release();
        ResourceMgr.GetInstance().Init();
        var nodes = InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>();
        // These are the two ids that Write gives to the parts of a group: houses become objects of
        // their own, trees are drawn as instances.
        nodes.AddNodeInfo(1, "House", (int)NodeShowType.GameObject);
        nodes.AddNodeInfo(2, "Tree", (int)NodeShowType.Instancing);

        using (Traveller large = new(host, 1, Large), small = new(host, 2, Small))
            Measure.Ratio("a drag over 50,000 places beside one over 500", large.Drag, small.Drag, Rounds);
        using (var traveller = new Traveller(host, 1, Large))
        {
            var once = traveller.Cross();
            var twice = traveller.Cross();
            // Near 1.00 means that the second crossing left nothing behind that the first had not.
            // The shift by 20 turns bytes into MB.
            Console.WriteLine($"memory after a second crossing: {(double)twice / once:0.00} times that after the first ({once >> 20} MB)");
        }
        using (var traveller = new Traveller(host, 1, Large))
            Zoom(traveller);
        ResourceMgr.GetInstance().Clear();
        Directory.Delete(folder, true);
    }

    /// <summary>Each round falls on another part of the land. What only one round has is the machine's, not the map's.</summary>
    private static void Zoom(Traveller traveller)
    {
        var rounds = Enumerable.Range(0, Rounds).Select(traveller.Fall).ToArray();
        // Takes, for each frame number, the middle one of its 15 times: index 15 / 2 = 7 in sorted
        // order. A delay that hits the same frame in at most seven rounds can't become its value.
        // All rounds have the same number of frames, because the zoom takes the same steps in
        // each.
        var frames = Enumerable.Range(0, rounds[0].Count).Select(frame => rounds.Select(round => round[frame]).Order().ElementAt(Rounds / 2)).ToArray();
        var median = frames.Order().ElementAt(frames.Length / 2);
        var longest = Array.IndexOf(frames, frames.Max());
        Console.WriteLine($"the longest of {frames.Length} frames of a zoom (number {longest}): {frames[longest] / median:0.00} times the median one ({median:0.00} ms)");
    }

    /// <summary>A house for each place and eight trees around it; the further levels have one of both for ever more of them.</summary>
    private static void Write(int id, int size)
    {
        var map = new MapInfo
        {
            FileInfo = { MapID = id },
            BoundaryMax = new(size * Cell, size * Cell),
            CellSize = Cell,
            NodeCellSize = Cell,
            CellWidth = size,
            CellHeight = size,
            Seamless = 2,
            MapClipSize = 3200,
            CameraInfo = { DefaultZoom = 400, CamZoomMin = 170, CamZoomMax = 30000, CameraRotation = new(54, 0, 0), FOV = 35, ClippingNear = 40, ClippingFar = 70000, BackgroundType = 1 },
        };
        var random = new Random(5);
        for (var level = 0; level < Levels.Length; level++)
        {
            var layer = new MapLayerInfo { CellWidth = Levels[level].Block };
            map.LODList.Add(new() { Distance = Levels[level].Zoom, DetailInfo = { LayerList = { layer } } });
            // Relative to the nearest level, so a block twice as wide gets places twice as large
            // and a quarter as many.
            var scale = Levels[level].Block / 80f;
            var group = new GroupInfo { GroupName = "Place", Cells = { default } };
            // Part 0 is the house in the corner, parts 1 to 8 are trees. At scale 1, part 5 stands
            // at x = 20 and z = 10; at scale 4, at 80 and 40.
            for (var part = 0; part < 9; part++)
                group.Children.Add(new() { NodeID = part == 0 ? 1 : 2, Scale = new(scale, scale, scale), Pos = new(part * 4 * scale, 0, part % 3 * 5 * scale) });
            layer.GroupInfoList.Add(1, group);
            // One place for 45 cells at scale 1: 2,250,000 / 45 = 50,000 on the large map and 500
            // on the small one. The further levels of the large map get 3,125, 195 and 31, as the
            // fraction is cut off.
            var places = (int)(size * size / 45f / (scale * scale));
            for (var place = 0; place < places; place++)
            {
                var at = new Vector2Int(random.Next(1, size), random.Next(1, size));
                layer.GroupPosList.Add(place, new() { pos = new(at), GroupInfoID = 1 });
                // From cells to map units, then to blocks. Cell 100 is at 1,000, which is block 12
                // of width 80; dividing first would give 10.
                var block = new Vector2Short(at * Cell / layer.CellWidth);
                if (!layer.CellInfoList.TryGetValue(block, out var cell))
                    layer.CellInfoList.Add(block, cell = new());
                cell.GroupIDList.Add(place);
                // The place is already in the list here, so its index is Count - 1. Each of the
                // nine parts gets a node that points to it.
                for (var part = 0; part < group.Children.Count; part++)
                    cell.Nodes.Add(new() { GroupListID = (short)(cell.GroupIDList.Count - 1), ChildID = (short)part });
            }
        }
        var maps = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
        maps.AddMapInfo(map, false);
        maps.SaveMapCollection();
        // Cuts the map that was just added, found by its id, into the pieces that are loaded
        // later.
        new MapClipTool2().ClipMap(id);
    }

    /// <summary>A camera over one map.</summary>
    private sealed class Traveller : IDisposable
    {
        private readonly EngineHost host;
        private readonly Camera camera = new GameObject("Camera").AddComponent<Camera>();
        private readonly LODMapMgr map;
        private readonly float size;
        /// <summary>
        /// The point on the ground below the camera, in map units, and the step it takes each
        /// frame. Both last from one drag to the next, so a drag goes on where the last one ended.
        /// </summary>
        private Vector2 place, way = new(23, 17);

        public Traveller(EngineHost host, int id, int cells)
        {
            this.host = host;
            size = cells * Cell;
            var loaded = false;
            InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().LoadMapInfo(id, true, _ => loaded = true);
            // Loading reports back through the callback, so frames run until it has, but no more
            // than 100.
            for (var i = 0; i < 100 && !loaded; i++)
                host.RunFrame(1 / 60f);
            map = new LODMapMgr(camera);
            map.ShowMap(id);
            place = new Vector2(size, size) / 2;
            // Gives the blocks around the start time to appear before anything is measured.
            Rest(30);
        }

        public void Drag()
        {
            camera.GameObject.SetActive(true);
            for (var i = 0; i < Frames; i++)
                Step();
            // Off again, so that this camera doesn't render during the other traveller's drags.
            camera.GameObject.SetActive(false);
        }

        public long Cross()
        {
            // Goes from one corner until an edge is passed: on the large map x gets there first,
            // after 653 steps of 23. Step has then turned the way round, so the next crossing
            // begins with a step to x = -23, where it is turned back.
            for (place = Vector2.Zero; place.x < size && place.y < size;)
                Step();
            Rest(10);
            // Collects garbage first, so this counts the managed memory still in use, not that of
            // the graphics driver.
            return GC.GetTotalMemory(true);
        }

        /// <returns>Milliseconds of each frame.</returns>
        public List<double> Fall(int round)
        {
            // A grid of starting points between 0.3 and 0.6 of the size, another one for each of
            // the 15 rounds. Round 6 gives 0.5 and 0.4, so (7500, 6000) on the large map.
            place = new Vector2(size * (0.3f + round % 4 * 0.1f), size * (0.3f + round / 4 * 0.1f));
            map.SetZoom(30000);
            // Lets the map settle at the far level, so that the work of jumping back up isn't
            // timed.
            Rest(60);
            var times = new List<double>();
            // Each frame comes closer by the same ratio, which makes 343 frames from 30,000 down
            // to 170.
            for (var zoom = 30000f; zoom > 170; zoom *= 0.985f)
            {
                var start = Stopwatch.GetTimestamp();
                map.SetZoom(zoom);
                Frame();
                times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            return times;
        }

        public void Dispose()
        {
            map.Close();
            EngineObject.DestroyNow(camera.GameObject);
        }

        private void Step()
        {
            place += way;
            for (var axis = 0; axis < 2; axis++)
            {
                // The point may lie up to one step outside for a frame; the reversed way brings it
                // back with the next.
                if (place[axis] < 0 || place[axis] > size)
                    way[axis] = -way[axis];
            }
            Frame();
        }

        private void Rest(int frames)
        {
            for (var i = 0; i < frames; i++)
                Frame();
        }

        /// <summary>
        /// One whole frame. The camera moves first, so that the map's update works with the new
        /// position, and the host renders last. Finish waits until the graphics commands are done,
        /// so that their time counts in this frame and not in a later one.
        /// </summary>
        private void Frame()
        {
            map.CameraTranslationTo(new Vector3(place.x, 0, place.y));
            GPUInstanceMgr.GetInstance().Update(0);
            SysMessageMgr.GetInstance().LateUpdate();
            map.LateUpdate(0);
            ResourceMgr.GetInstance().LateUpdate();
            host.RunFrame(1 / 60f);
            Graphics.Gl.Finish();
        }
    }

    private sealed class Root : GameMain
    {
        protected override void OnInit()
        {
        }
    }

    /// <summary>Has a cube under every name, and the files of a folder.</summary>
    internal class Shelf(string folder) : AssetBundleInfo, IAssetBundleService, IAssetLocalHelper
    {
        /// <summary>
        /// Made along with the shelf, so an engine host has to exist before it.
        /// </summary>
        private readonly GameObject template = MakeTemplate();

        protected string Folder => folder;

        public override void LoadGameObject(string assetName, ResourceLoadMethod method, Action<GameObject?>? callback)
        {
            // The template stays inactive and so never shows up itself; each copy has to be
            // switched on.
            var made = EngineObject.Copy(template);
            made.SetActive(true);
            callback?.Invoke(made);
        }

        public override void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null)
        {
            // Looks through all subfolders and takes the first match. A missing file gives the
            // callback null.
            var file = Directory.GetFiles(folder, assetName + ".bytes", SearchOption.AllDirectories).FirstOrDefault();
            callback?.Invoke(file == null ? null : new TextAsset(File.ReadAllBytes(file)));
        }

        /// <summary>
        /// The shelf is its own bundle and reports itself as loaded before this returns; nothing is
        /// opened or queued.
        /// </summary>
        public void LoadAssetBundle(string assetBundleName, LoadABCompleteNotifier? completeNotifier, ResourceLoadMethod method, ResourceLoadType loadType, LoadABCompleteNotifier? selfCompleteCallback) =>
            completeNotifier?.Invoke(this);

        public bool CheckAssetRes(string assetName) => true;

        public bool CheckAssetRes(string assetName, out AssetDataInfo? info)
        {
            info = new AssetDataInfo { name = assetName, assetbundle = "shelf" };
            return true;
        }

        public bool IsAssetBundleModule() => true;

        public bool IsPerAssetBundleByName(string assetbundleName) => true;

        /// <summary>
        /// This and the other members that throw have no answer here: a run that gets to one stops
        /// instead of measuring with a wrong result.
        /// </summary>
        public void ReloadAssetBundleResInfo() => throw new NotSupportedException();

        public void UnloadAllUnsedPreLoadedAssetBundle() => throw new NotSupportedException();

        public void UnloadAllUnsedNormalLoadedAssetBundle() => throw new NotSupportedException();

        public void ForceUnloadSpecificResource(string assetBundleName) => throw new NotSupportedException();

        public void AddRequestToList(AssetRequest request) => throw new NotSupportedException();

        public AssetBundleInfo CreateAssetBundleInfo(string assetBundleName, Bundle? bundle) => throw new NotSupportedException();

        public void EnqueueLoader(AssetBundleLoader loader) => throw new NotSupportedException();

        public Dictionary<string, string[]> GetAssetBundleAllDepDict() => throw new NotSupportedException();

        public void LoadAssetBundleWhileInfo() => throw new NotSupportedException();

        public void LoadAllAssetDependenInfo() => throw new NotSupportedException();

        public string[]? GetAssetBundleDepInfo(string assetbundleName) => throw new NotSupportedException();

        public void LoadGameBundleRes() => throw new NotSupportedException();

        private static GameObject MakeTemplate()
        {
            var made = new GameObject("Shape", typeof(MeshFilter), typeof(MeshRenderer));
            made.SetActive(false);
            made.GetComponent<MeshFilter>()!.Mesh = Cube();
            made.GetComponent<MeshRenderer>()!.SharedMaterial = new Material("Lit/Colour");
            return made;
        }

        private static Mesh Cube()
        {
            var mesh = new Mesh();
            // The bits of the number choose the corner: 5 is binary 101, so x = 8, y = 0, z = 8.
            mesh.SetPositions(Enumerable.Range(0, 8).Select(i => new Vector3(i & 1, i >> 1 & 1, i >> 2) * 8).ToArray());
            // Two triangles for each side. In each, the cross product of the edges from its first
            // corner to the second and third points outwards; swapping two corners would turn it
            // inwards.
            mesh.SetTriangles([0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5]);
            mesh.RecalculateNormals();
            return mesh;
        }
    }
}
