using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

public enum CameraClear
{
    Sky = 1,
    Color = 2,
    Depth = 3,
    None = 4,
}

public enum CameraKind
{
    Game = 1,
    SceneView = 2,
}

/// <summary>Shows the world from its place along its forward axis.</summary>
public sealed class Camera : Behaviour
{
    [Stored] private int cullingMask = -1;
    [Stored] private CameraClear clearMode = CameraClear.Sky;
    [Stored] private Color background = new(0.19f, 0.3f, 0.47f, 0);
    [Stored] private Rect viewportRect = new(0, 0, 1, 1);
    [Stored] private float near = 0.3f;
    [Stored] private float far = 1000;
    [Stored] private float fieldOfView = 60;
    [Stored] private bool orthographic;
    [Stored] private float orthographicSize = 5;
    [Stored] private float depth;
    [Stored] private int rendererIndex;
    [Stored] private bool drawsShadows = true;
    [Stored] private bool postProcessing;
    [Stored] private int volumeMask = -1;
    [Stored] private RenderTarget? targetTexture;
    private float aspect;
    private Matrix4x4? givenView, givenProjection;

    /// <summary>Every camera that draws, in the order in which they were switched on.</summary>
    internal static List<Camera> Active { get; } = [];

    /// <summary>The first active camera whose object is tagged <c>MainCamera</c>, possibly none.</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in Active)
            {
                if (camera.GameObject.Tag == "MainCamera")
                    return camera;
            }
            return null;
        }
    }

    public CameraKind Kind { get; set; } = CameraKind.Game;

    /// <summary>One bit for each layer that is drawn.</summary>
    public int CullingMask
    {
        get => cullingMask;
        set => cullingMask = value;
    }

    public CameraClear ClearMode
    {
        get => clearMode;
        set => clearMode = value;
    }

    public Color Background
    {
        get => background;
        set => background = value;
    }

    /// <summary>The part of the target that is drawn into, 0 to 1 from the lower left.</summary>
    public Rect ViewportRect
    {
        get => viewportRect;
        set => viewportRect = value;
    }

    public float Near
    {
        get => near;
        set => near = value;
    }

    public float Far
    {
        get => far;
        set => far = value;
    }

    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView
    {
        get => fieldOfView;
        set => fieldOfView = value;
    }

    /// <summary>Width by height. Follows the target until it is set.</summary>
    public float Aspect
    {
        get => aspect > 0 ? aspect : (float)PixelWidth / PixelHeight;
        set => aspect = value;
    }

    public bool Orthographic
    {
        get => orthographic;
        set => orthographic = value;
    }

    /// <summary>Half the height of the view in world units.</summary>
    public float OrthographicSize
    {
        get => orthographicSize;
        set => orthographicSize = value;
    }

    /// <summary>Cameras draw in growing order of this number.</summary>
    public float Depth
    {
        get => depth;
        set => depth = value;
    }

    /// <summary>Null: the screen.</summary>
    public RenderTarget? TargetTexture
    {
        get => targetTexture;
        set => targetTexture = value;
    }

    /// <summary>The position of its renderer in the pipeline asset: 0 default, 1 main, 2 UI, 3 UI3D.</summary>
    public int RendererIndex
    {
        get => rendererIndex;
        set => rendererIndex = value;
    }

    public bool DrawsShadows
    {
        get => drawsShadows;
        set => drawsShadows = value;
    }

    /// <summary>Whether volumes change this camera's picture.</summary>
    public bool PostProcessing
    {
        get => postProcessing;
        set => postProcessing = value;
    }

    /// <summary>The layers whose volumes count for this camera.</summary>
    public int VolumeMask
    {
        get => volumeMask;
        set => volumeMask = value;
    }

    public int PixelWidth => Math.Max(1, (int)MathF.Round(PixelRect.width));

    public int PixelHeight => Math.Max(1, (int)MathF.Round(PixelRect.height));

    /// <summary>The part of the target that is drawn into, in pixels from its lower left.</summary>
    public Rect PixelRect
    {
        get
        {
            var (width, height) = targetTexture ? (targetTexture.Width, targetTexture.Height) : (Screen.Width, Screen.Height);
            var shown = viewportRect.Intersect(new Rect(0, 0, 1, 1));
            return new Rect(shown.x * width, shown.y * height, shown.width * width, shown.height * height);
        }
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
                return Matrix4x4.Perspective(fieldOfView, Aspect, near, far);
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

    protected internal override void OnSwitchedOn() => Active.Add(this);

    protected internal override void OnSwitchedOff() => Active.Remove(this);
}
