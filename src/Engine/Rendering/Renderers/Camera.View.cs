using System;

namespace Brimhold.Engine;

// What the camera sees, and where.
public sealed partial class Camera
{
    private Matrix4x4? givenView, givenProjection;

    /// <summary>The view is that of a lens with a film, which can be shifted.</summary>
    public bool Physical
    {
        get => physical;
        set => physical = value;
    }

    /// <summary>Of the film, in millimetres. The field of view belongs to its height.</summary>
    public Vector2 SensorSize
    {
        get => sensorSize;
        set => sensorSize = value;
    }

    /// <summary>In parts of the film's size.</summary>
    public Vector2 LensShift
    {
        get => lensShift;
        set => lensShift = value;
    }

    public GateFit GateFit
    {
        get => gateFit;
        set => gateFit = value;
    }

    /// <summary>From the world to the camera's space, x right, y up, z forward. The object's scale doesn't count.</summary>
    public Matrix4x4 ViewMatrix => givenView ?? Matrix4x4.TRS(Transform.Position, Transform.Rotation, Vector3.One).Inverse;

    public Matrix4x4 ProjectionMatrix
    {
        get
        {
            if (givenProjection is { } given)
                return given;
            if (!orthographic)
                return physical ? LensMatrix() : Matrix4x4.Perspective(fieldOfView, Aspect, near, far);
            var width = orthographicSize * Aspect;
            return Matrix4x4.Ortho(-width, width, -orthographicSize, orthographicSize, near, far);
        }
    }

    /// <summary>Projection times view.</summary>
    public Matrix4x4 CullingMatrix => ProjectionMatrix * ViewMatrix;

    /// <summary>Takes the place of the computed matrix until null is set.</summary>
    public void SetViewMatrix(Matrix4x4? view) => givenView = view;

    public void SetProjectionMatrix(Matrix4x4? projection) => givenProjection = projection;

    /// <summary>0 to 1 across the camera's picture; z is the distance along the view direction.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var seen = ViewMatrix.MultiplyPoint3x4(world);
        var clip = ProjectionMatrix * new Vector4(seen.x, seen.y, seen.z, 1);
        // A point in the camera's own plane has no place on the screen.
        var w = MathF.Abs(clip.w) < 1e-7f ? 1e-7f : clip.w;
        return new Vector3(clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z);
    }

    public Vector3 ViewportToWorld(Vector3 viewport)
    {
        var projection = ProjectionMatrix;
        float x = viewport.x * 2 - 1, y = viewport.y * 2 - 1, z = viewport.z;
        // w grows with the distance in a perspective and is 1 without one.
        var w = projection.m32 * z + projection.m33;
        var seen = new Vector3(
            (x * w - projection.m02 * z - projection.m03) / projection.m00,
            (y * w - projection.m12 * z - projection.m13) / projection.m11,
            z);
        return ViewMatrix.Inverse.MultiplyPoint3x4(seen);
    }

    /// <summary>Pixels from the lower left of the target; z is the distance along the view direction.</summary>
    public Vector3 WorldToScreen(Vector3 world) => ViewportToScreen(WorldToViewport(world));

    public Vector3 ScreenToWorld(Vector3 screen) => ViewportToWorld(ScreenToViewport(screen));

    public Vector3 ScreenToViewport(Vector3 screen)
    {
        var shown = PixelRect;
        return new Vector3((screen.x - shown.x) / shown.width, (screen.y - shown.y) / shown.height, screen.z);
    }

    public Vector3 ViewportToScreen(Vector3 viewport)
    {
        var shown = PixelRect;
        return new Vector3(shown.x + viewport.x * shown.width, shown.y + viewport.y * shown.height, viewport.z);
    }

    /// <summary>From the near plane through the point.</summary>
    public Ray ScreenPointToRay(Vector3 screen) => ViewportPointToRay(ScreenToViewport(screen));

    public Ray ViewportPointToRay(Vector3 viewport)
    {
        var from = ViewportToWorld(new Vector3(viewport.x, viewport.y, near));
        var through = ViewportToWorld(new Vector3(viewport.x, viewport.y, near + 1));
        return new Ray(from, through - from);
    }

    private Matrix4x4 LensMatrix()
    {
        var filmHeight = near * MathF.Tan(fieldOfView / 2 * Maths.DegToRad);
        var filmWidth = sensorSize.y > 0 ? filmHeight * sensorSize.x / sensorSize.y : filmHeight;
        var isWide = Aspect * filmHeight > filmWidth;
        var (width, height) = gateFit switch
        {
            GateFit.None => (filmWidth, filmHeight),
            GateFit.Vertical => (filmHeight * Aspect, filmHeight),
            GateFit.Horizontal => (filmWidth, filmWidth / Aspect),
            GateFit.Fill => isWide ? (filmWidth, filmWidth / Aspect) : (filmHeight * Aspect, filmHeight),
            _ => isWide ? (filmHeight * Aspect, filmHeight) : (filmWidth, filmWidth / Aspect),
        };
        float x = lensShift.x * filmWidth * 2, y = lensShift.y * filmHeight * 2;
        return Matrix4x4.Frustum(x - width, x + width, y - height, y + height, near, far);
    }
}
