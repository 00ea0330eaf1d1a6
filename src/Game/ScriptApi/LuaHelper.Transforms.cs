/*
 * Sets or shifts the layout, parent, scale, direction, position and rotation of objects for
 * scripts. Each method is one assignment or call on the engine's object, with no state kept
 * between calls and no check of the numbers. Variants that take a GameObject go through its
 * Transform to the same property. Setters replace the whole vector, so a script that changes one
 * axis must pass the present values of the others; only OffsetGameObjectY and GameObjectMove add
 * to what is there. The parenting methods ending in Ex read the parent's Transform and so need a
 * parent, while the other two also accept null.
 */
using Brimhold.Engine;

namespace Brimhold.Game.ScriptApi;

// Setters that take plain numbers, which is quicker for a script than to make a vector.
public static partial class LuaHelper
{
    public static void SetRectTransformSizeDelta(RectTransform rectTransform, float x, float y) => rectTransform.SizeDelta = new Vector2(x, y);

    public static void SetRectTransformPivot(RectTransform rectTransform, float x, float y) => rectTransform.Pivot = new Vector2(x, y);

    /// <summary>
    /// The numbers go in as given, fractions included, whereas SetMapClickPos floors them to whole
    /// units first.
    /// </summary>
    public static void SetRectTransformAnchoredPosition(RectTransform rectTransform, float x, float y) =>
        rectTransform.AnchoredPosition = new Vector2(x, y);

    public static void SetRectTransformAnchorMax(RectTransform rectTransform, float x, float y) => rectTransform.AnchorMax = new Vector2(x, y);

    public static void SetRectTransformAnchorMin(RectTransform rectTransform, float x, float y) => rectTransform.AnchorMin = new Vector2(x, y);

    /// <param name="keepSelfWorldPos">Whether it stays where it is in the world, or keeps its place within its parent.</param>
    public static void SetTransformParent(Transform transform, Transform? parent, bool keepSelfWorldPos) => transform.SetParent(parent, keepSelfWorldPos);

    /// <inheritdoc cref="SetTransformParent"/>
    public static void SetTransformParentEx(Transform transform, GameObject parent, bool keepSelfWorldPos) =>
        transform.SetParent(parent.Transform, keepSelfWorldPos);

    /// <inheritdoc cref="SetTransformParent"/>
    public static void SetGameObjectParent(GameObject go, Transform? parent, bool keepSelfWorldPos) => go.Transform.SetParent(parent, keepSelfWorldPos);

    /// <inheritdoc cref="SetTransformParent"/>
    public static void SetGameObjectParentEx(GameObject go, GameObject parent, bool keepSelfWorldPos) =>
        go.Transform.SetParent(parent.Transform, keepSelfWorldPos);

    public static void SetTransformLocalScale(Transform transform, float x, float y, float z) => transform.LocalScale = new Vector3(x, y, z);

    public static void SetGameObjectLocalScale(GameObject go, float x, float y, float z) => go.Transform.LocalScale = new Vector3(x, y, z);

    /// <summary>
    /// The three numbers are a direction, not a point to look at, and are passed on without being
    /// normalised here.
    /// </summary>
    public static void SetTransformForward(Transform transform, float x, float y, float z) => transform.Forward = new Vector3(x, y, z);

    public static void SetGameObjectForward(GameObject go, float x, float y, float z) => go.Transform.Forward = new Vector3(x, y, z);

    public static void SetTransformPosition(Transform transform, float x, float y, float z) => transform.Position = new Vector3(x, y, z);

    public static void SetGameObjectPosition(GameObject go, float x, float y, float z) => go.Transform.Position = new Vector3(x, y, z);

    /// <summary>
    /// Measured within the parent, unlike SetTransformPosition, which sets the place in the world.
    /// </summary>
    public static void SetTransformLocalPosition(Transform transform, float x, float y, float z) => transform.LocalPosition = new Vector3(x, y, z);

    public static void SetGameObjectLocalPosition(GameObject go, float x, float y, float z) => go.Transform.LocalPosition = new Vector3(x, y, z);

    /// <summary>Degrees.</summary>
    public static void SetTransformLocalRotation(Transform transform, float x, float y, float z) => transform.LocalEulerAngles = new Vector3(x, y, z);

    /// <summary>Degrees.</summary>
    public static void SetGameObjectLocalRotation(GameObject go, float x, float y, float z) => go.Transform.LocalEulerAngles = new Vector3(x, y, z);

    /// <summary>
    /// Adds to the present height, so calls accumulate: from y = 5, two calls with 2 end at 9. x
    /// and z stay as they are.
    /// </summary>
    public static void OffsetGameObjectY(GameObject go, float offsetY) => go.Transform.Position += new Vector3(0, offsetY, 0);

    /// <summary>
    /// Also a step from the present world position, not a destination; repeating the call moves it
    /// again.
    /// </summary>
    public static void GameObjectMove(Transform transform, float x, float y, float z) => transform.Position += new Vector3(x, y, z);
}
