using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Tells at which point of a rectangle of the interface a place of the world is seen. Two cameras and a plane become one matrix, so that
/// hundreds of markers cost a product each.
/// </summary>
internal readonly struct WorldToRect
{
    private readonly Matrix4x4 toLocal;

    public WorldToRect(Camera scene, Camera ui, RectTransform rect)
    {
        // The rectangle's points have z 0, and what depth they get isn't asked for.
        var fromLocal = ui.CullingMatrix * rect.LocalToWorld;
        (fromLocal.m02, fromLocal.m12, fromLocal.m22, fromLocal.m32) = (0, 0, 1, 0);
        (fromLocal.m20, fromLocal.m21, fromLocal.m23) = (0, 0, 0);
        toLocal = fromLocal.Inverse * Between(scene.PixelRect, ui.PixelRect) * scene.CullingMatrix;
    }

    public Vector2 At(Vector3 world)
    {
        var local = toLocal.MultiplyPoint(world);
        return new Vector2(local.x, local.y);
    }

    /// <summary>From what one camera shows, -1 to 1, to the same pixel in the other one's picture.</summary>
    private static Matrix4x4 Between(Rect from, Rect to)
    {
        var matrix = Matrix4x4.Identity;
        matrix.m00 = from.width / to.width;
        matrix.m11 = from.height / to.height;
        matrix.m03 = (2 * (from.x - to.x) + from.width) / to.width - 1;
        matrix.m13 = (2 * (from.y - to.y) + from.height) / to.height - 1;
        return matrix;
    }
}
