using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;

namespace Brimhold.Game.ScriptApi;

// From the screen to the interface and to the world, and back. Screen points are pixels from the lower left.
public static partial class LuaHelper
{
    /// <summary>Places the element where a point of the world is seen.</summary>
    public static void UIFollowWorldPos(UIWrapper target, float x, float y, float z)
    {
        if (GetMainCamera() is not { } scene || !GetUICamera())
            return;
        target.Transform.LocalPosition = ToLocal(UIPlaces.Root, RectTools.WorldToScreen(scene, new Vector3(x, y, z)));
    }

    /// <summary>
    /// Places the element where the point with the offset is seen. With a base offset above 0 the element takes only its height from there,
    /// and its x from the point with the base offset.
    /// </summary>
    public static void UIFollowTargetWorldPos(
        RectTransform uiWrapper, RectTransform parent, Vector3 targetWorldPos, float offsetX, float offsetY, float baseOffsetX, float baseOffsetY)
    {
        var scene = GetMainCamera();
        var place = At(offsetX, offsetY);
        if (baseOffsetX > 0 || baseOffsetY > 0)
            place.x = At(baseOffsetX, baseOffsetY).x;
        uiWrapper.LocalPosition = place;

        Vector3 At(float x, float y) => ToLocal(parent, RectTools.WorldToScreen(scene, targetWorldPos + new Vector3(x, y, 0)));
    }

    /// <param name="pos">A point of the world, as the interface's camera sees it.</param>
    public static bool IsRectContains(RectTransform rt, Vector3 pos) => UIPlaces.Contains(rt, pos);

    public static bool IsRectContainsByScreenPoint(RectTransform rt, Vector3 screenPos) =>
        RectTools.Contains(rt, new Vector2(screenPos.x, screenPos.y), GetUICamera());

    /// <summary>The point of the interface's plane under a point of the screen.</summary>
    public static Vector3 ScreenPointToWorldPointInRectangle(Vector3 screenPos) =>
        UIPlaces.Root is { } root && RectTools.ScreenToWorld(root, new Vector2(screenPos.x, screenPos.y), GetUICamera(), out var world) ? world : default;

    public static Vector3 ScreenPointToLocalPointInRectangle(Vector2 screenPos, Transform target) => ToLocal(target as RectTransform, screenPos);

    public static void ScreenPoint2LocalPoint(RectTransform target, float sx, float sy, out float lx, out float ly)
    {
        var local = ToLocal(target, new Vector2(sx, sy));
        (lx, ly) = (local.x, local.y);
    }

    public static Vector2 UIPointToScreenPoint(Vector3 worldPoint) => RectTools.WorldToScreen(GetUICamera(), worldPoint);

    /// <param name="rt">null is the whole interface.</param>
    public static Vector2 GetLocalPosByScreenPos(RectTransform? rt, Vector3 pos) => UIPlaces.FromScreen(rt, new Vector2(pos.x, pos.y));

    public static Vector2 GetLocalPosByScreenPosAndTransform(Transform transform, Vector2 screenPos) => ToLocal2(transform as RectTransform, screenPos);

    /// <param name="rt">null is the whole interface.</param>
    /// <param name="eCameraDef">The camera that sees the point of the world.</param>
    public static Vector2 GetLocalPosByWorldPos(RectTransform? rt, Vector3 pos, E_Camera_Def eCameraDef) =>
        UIPlaces.FromWorld(rt, pos, eCameraDef);

    /// <summary>The point under a point of the screen on the plane that the target faces along; zero when there is none.</summary>
    public static Vector3 ScreenPointToRay(Transform target, Vector3 screenPos, E_Camera_Def eCameraDef) =>
        ScreenPointToRay(new Plane(target.Forward, target.Position), screenPos,
            CameraMgr.Instance.GetCameraByType(eCameraDef) ?? throw new InvalidOperationException($"There is no camera {eCameraDef} now"));

    /// <inheritdoc cref="ScreenPointToRay(Transform, Vector3, E_Camera_Def)"/>
    public static Vector3 ScreenPointToRay(Plane plane, Vector3 screenPos, Camera camera)
    {
        var ray = camera.ScreenPointToRay(screenPos);
        return plane.Raycast(ray, out var distance) ? ray.GetPoint(distance) : default;
    }

    /// <summary>The first object that the ray hits.</summary>
    public static GameObject? Raycast(Ray ray) => PhysicsWorld.Raycast(ray, out var hit) ? hit.Collider.GameObject : null;

    /// <returns>How far the plane is along the ray; 0 when it is not ahead.</returns>
    public static float Raycast(Plane plane, Ray ray) => plane.Raycast(ray, out var distance) ? distance : 0;

    /// <summary>The box around all meshes of the object as they are now, along the axes of the world.</summary>
    public static Bounds CalculatePreciseBounds(GameObject gameObject)
    {
        Bounds? all = null;
        foreach (var filter in gameObject.GetComponentsInChildren<MeshFilter>())
        {
            if (filter.Mesh is { } mesh)
                Add(filter.GameObject, mesh);
        }
        Mesh? posed = null;
        foreach (var skin in gameObject.GetComponentsInChildren<SkinnedMeshRenderer>())
        {
            skin.Bake(posed ??= new Mesh());
            Add(skin.GameObject, posed);
        }
        EngineObject.DestroyNow(posed);
        return all ?? default;

        void Add(GameObject owner, Mesh mesh)
        {
            var box = GetMeshBounds(owner, mesh);
            if (all is { } sum)
            {
                sum.Encapsulate(box);
                box = sum;
            }
            all = box;
        }
    }

    /// <summary>The size of what the camera of the interface's 3D scene sees at a depth.</summary>
    public static void GetUISceneSize(float depth, out float width, out float height)
    {
        var corner = UI3DRoot.Instance.GetUI3DCamera()!.ScreenToWorld(new Vector3(Screen.Width, Screen.Height, depth));
        (width, height) = (corner.x * 2, corner.y * 2);
    }

    public static void GetScreenMousePosition(out float x, out float y) => (x, y) = (Input.Pointer.x, Input.Pointer.y);

    /// <summary>The pointer's place in the interface's 3D scene.</summary>
    public static void GetUISceneMousePosition(float depth, out float x, out float y)
    {
        var place = UI3DRoot.Instance.GetUI3DCamera()!.ScreenToWorld(new Vector3(Input.Pointer.x, Input.Pointer.y, depth));
        (x, y) = (place.x, place.y);
    }

    private static Bounds GetMeshBounds(GameObject gameObject, Mesh mesh)
    {
        if (mesh.VertexCount == 0)
            return default;
        var toWorld = gameObject.Transform.LocalToWorld;
        var bounds = new Bounds(toWorld.MultiplyPoint3x4(mesh.Positions[0]), Vector3.Zero);
        foreach (var vertex in mesh.Positions)
            bounds.Encapsulate(toWorld.MultiplyPoint3x4(vertex));
        return bounds;
    }

    /// <summary>Zero when the interface's camera doesn't see that point on the rectangle's plane.</summary>
    private static Vector2 ToLocal2(RectTransform? rect, Vector2 screenPoint) =>
        rect ? UIPlaces.FromScreen(rect, screenPoint) : default;

    private static Vector3 ToLocal(RectTransform? rect, Vector2 screenPoint)
    {
        var local = ToLocal2(rect, screenPoint);
        return new Vector3(local.x, local.y, 0);
    }
}
