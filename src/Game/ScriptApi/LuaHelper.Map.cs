using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Game.Gestures;
using Brimhold.Game.Startup;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Ui;
using OpenScripts.GameApp.LODMap.Bridge;
using Quarn.Runtime;

namespace Brimhold.Game.ScriptApi;

/// <summary>A cell by its two axes, each of 16 bits.</summary>
public record struct AxialPos(short q, short r);

// The map that is shown: what lies under the finger, where cells are, and moving it. All of it fails before a map was chosen.
public static partial class LuaHelper
{
    private const float TerrainDepth = 1000;
    private static readonly Vector2Int noCell = new(-1, -1);
    private static readonly Vector3 noPlace = new(-1, -1, -1);
    private static readonly List<PointerHit> hits = [];
    private static readonly PointerEvent pointer = new();

    private static class SeenCamera
    {
        static SeenCamera() => GameSession.Ended += static () => Position = Vector3.One;

        public static Vector3 Position { get; set; } = Vector3.One;
    }

    private static IWorldMapManager CurrentMap => ShownMap.Manager ?? throw new InvalidOperationException("No map has been chosen; SetLODSceneMode does that");

    private static LODMapMgr DistantView => SceneMgr.GetInstance().GetLODMapMgr() ?? throw new InvalidOperationException("No world map is shown");

    /// <returns>q in the lowest 16 bits, r in the next ones, whose sign fills the rest.</returns>
    public static long ToBitByAxialPos(short q, short r) => r << 16 | (ushort)q;

    public static AxialPos ToAxialPosByBit(long number) => new((short)number, (short)(number >> 16));

    /// <returns>The packed position of what lies on the cell; 0 when nothing does.</returns>
    public static long GetScenePosIDByQR(short q, short r) =>
        CurrentMap.GetFieldInfoByHex(q, r) is { } cell ? ToBitByAxialPos((short)cell.Position.Q, (short)cell.Position.R) : 0;

    /// <returns>The cell under the pointer; (-1, -1) where there is no ground.</returns>
    public static Vector2Int GetScreenToMapQR()
    {
        if (ShownMap.Bridge is { } distant)
            return distant.GetScreenToMapQR(Input.Pointer);
        return SceneGesture.ScreenToWorldPoint(Input.Pointer, out var ground) ? CurrentMap.WorldPositionToHexPosition(ground) : noCell;
    }

    /// <returns>The ground under the pointer; -1 on all axes where there is none.</returns>
    public static Vector3 GetScreenToMapPos() => SceneGesture.ScreenToWorldPoint(Input.Pointer, out var ground) ? ground : noPlace;

    /// <param name="bOnlyClickMap">Only the ground, whatever stands on it.</param>
    public static InputClickData GetScreenToMapPosInfo(bool bOnlyClickMap) => bOnlyClickMap
        ? SceneGesture.GetMapWorldPosInfo(Input.Pointer)
        : SceneGesture.Get3DWorldPosInfo(Input.Pointer, ShownMap.IsLod ? 11000 : 1000);

    /// <summary>Clicks the map as a finger would.</summary>
    public static InputClickData ClickMapByQR(int q, int r) => ClickMap(CurrentMap.HexPositionToWorldPosition(q, r));

    /// <inheritdoc cref="ClickMapByQR"/>
    public static InputClickData ClickMapByPos(float x, float y, float z) => ClickMap(new Vector3(x, y, z));

    /// <returns>Whether the interface lies under the pointer.</returns>
    public static bool IsPointerOverGameObject()
    {
        if (EventSystem.Current is not { } events)
            return false;
        pointer.Position = Input.Pointer;
        events.Raycast(pointer, hits);
        var found = hits.Count > 0;
        hits.Clear();
        return found;
    }

    public static void EnableFingerGesture(bool enable) => InputDispatcher.Instance.EnableGesture(enable);

    public static void EnableFingerUI(bool enable) => InputDispatcher.Instance.EnableUI = enable;

    public static void EnableFingerScene(bool enable) => InputDispatcher.Instance.EnableScene = enable;

    public static void SetSceneGestureMainCamera(E_Camera_Def eCameraDef) => SceneGesture.SetSceneGestureMainCamera(eCameraDef);

    public static void SynSceneCameraProperty() => SceneGesture.SynSceneCameraProperty();

    /// <param name="callback">Gets the level of detail that is shown from now on. It is heard until the map is left.</param>
    public static void AddListenSceneLODChanged(Action<int> callback) => DistantView.OnLODChanged += callback;

    /// <summary>Moves all that stands in the world.</summary>
    public static void WorldMoveDelta(float fx, float fz) => MoveWorld(GameHelper.WorldObjs.Transform.Position + new Vector3(fx, 0, fz));

    /// <summary>Moves the world so that this place of it comes to the origin.</summary>
    /// <param name="fy">Not used.</param>
    public static void WorldMovePos(float fx, float fy, float fz) => MoveWorld(new Vector3(-fx, GameHelper.WorldObjs.Transform.Position.y, -fz));

    /// <returns>1 when the scene's camera has moved since the last call that said so, else 0.</returns>
    public static int IsCameraMove()
    {
        var position = GetMainCamera()!.Transform.Position;
        var way = position - SeenCamera.Position;
        if (MathF.Abs(way.x) <= 0.001f && MathF.Abs(way.y) <= 0.001f && MathF.Abs(way.z) <= 0.001f)
            return 0;
        SeenCamera.Position = position;
        return 1;
    }

    /// <returns>The cell in the middle of the screen.</returns>
    public static Vector2Int GetCameraLookAt()
    {
        if (ShownMap.IsLod)
            return DistantView.ScreenPointToCell(Screen.Width / 2f, Screen.Height / 2f);
        return GetMainCameraRoot() is { } root && root ? CurrentMap.WorldPositionToHexPosition(root.Transform.LocalPosition) : default;
    }

    /// <returns>The ground's height there; 0 where there is none from 100 above to 1000 below.</returns>
    public static float GetTerrainHeight(float x, float y, float z)
    {
        SceneTerrainUtil.GetTerrainHeight(new Vector3(x, y, z), out var height, TerrainDepth);
        return height;
    }

    /// <summary>The same for a cell of the inner city.</summary>
    public static float GetTerrainHeightByQR(int q, int r)
    {
        var place = NpcAIManager.Instance.TransformGridToPosition(q, r);
        return GetTerrainHeight(place.x, place.y, place.z);
    }

    /// <summary>Places the element where the middle of a cell is seen.</summary>
    public static void GameObjectHexToWorld(UIWrapper target, int q, int r) => SetMapClickPos(target.GameObject, CurrentMap.HexPositionToWorldPosition(q, r));

    /// <summary>Places an element where a point of the world is seen, on whole units.</summary>
    public static void SetMapClickPos(GameObject obj, Vector3 pos)
    {
        if (GetMainCamera() is { enabled: false })
            CameraMgr.Instance.SetBaseRenderCamera(E_Camera_Type.TYPE_CAMERA_MAIN, false);
        var local = UIPlaces.FromScreen(null, RectTools.WorldToScreen(GetEnableMainCamera(), pos));
        ((RectTransform)obj.Transform).AnchoredPosition = new Vector2(MathF.Floor(local.x), MathF.Floor(local.y));
    }

    /// <inheritdoc cref="GameObjectHexToWorld"/>
    /// <param name="bIgnoreZ">Not used.</param>
    public static void UIFollowQR(UIWrapper target, int q, int r, bool bIgnoreZ)
    {
        var place = CurrentMap.HexPositionToWorldPosition(q, r);
        UIFollowWorldPos(target, place.x, place.y, place.z);
    }

    /// <summary>Places something in the parent where the middle of a cell is seen.</summary>
    /// <returns>0 when that is far outside the screen, and nothing was moved; else 1.</returns>
    public static int SetGameObjectLocalPosByQR(Transform trans, RectTransform parent, int q, int r)
    {
        const float margin = 100;
        var local = GetLocalPosByWorldPos(parent, CurrentMap.HexPositionToWorldPosition(q, r), E_Camera_Def.SceneCamera);
        if (MathF.Abs(local.x) - margin > Screen.Width * 0.5f || MathF.Abs(local.y) - margin > Screen.Height * 0.5f)
            return 0;
        trans.LocalPosition = new Vector3(local.x, local.y, 0);
        return 1;
    }

    /// <summary>Opens the clouds over a region, as far as a growing circle has reached. Their mask must be in use already.</summary>
    /// <param name="mask">The region's shape; its red counts.</param>
    public static void SetCloudMask(Vector3 position, float radius, float maxRadius, float radiusFade, float scale, Texture? mask)
    {
        const string name = WorldMaskManager.CLOUD_UNLOCK_MASK;
        WorldMaskManager.UpdateMaskTexture(name, mask, EMaskChannel.Red, scale, position, Vector3.Forward, radius, maxRadius, radiusFade);
        WorldMaskManager.BlurMask(name, 1, 1);
    }

    private static InputClickData ClickMap(Vector3 place)
    {
        var point = GetMainCamera()!.WorldToScreen(place);
        return ShownMap.IsLod
            ? SceneMgr.GetInstance().LODCameraBridge!.MapClickDownByGuide(point)
            : SceneGesture.ClickMapByScreenPos(new Vector2(point.x, point.y), 1000);
    }

    /// <summary>The map comes first: one that refuses to move leaves the rest where it is.</summary>
    private static void MoveWorld(Vector3 position)
    {
        CurrentMap.SetMapPosition(position.x, position.z);
        GameHelper.WorldObjs.Transform.Position = position;
    }
}
