using System;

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
public sealed partial class Camera : Behaviour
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
    [Stored] private RenderTarget? targetTexture;
    private float aspect;

    /// <summary>The first active camera whose object is tagged <c>MainCamera</c>, possibly none.</summary>
    public static Camera? Main => null;

    public CameraKind Kind => CameraKind.Game;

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
        get => aspect > 0 ? aspect : 1;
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

    public int PixelWidth => 1;

    public int PixelHeight => 1;

    /// <summary>From the world to the camera's space, z forward.</summary>
    public Matrix4x4 ViewMatrix => Matrix4x4.Identity;

    public Matrix4x4 ProjectionMatrix => Matrix4x4.Identity;

    /// <summary>Projection times view.</summary>
    public Matrix4x4 CullingMatrix => ProjectionMatrix * ViewMatrix;

    /// <summary>Pixels from the lower left of the target; z is the distance along the view direction.</summary>
    public Vector3 WorldToScreen(Vector3 world) => default;

    public Vector3 ScreenToWorld(Vector3 screen) => default;

    /// <summary>0 to 1 across the camera's picture.</summary>
    public Vector3 WorldToViewport(Vector3 world) => default;

    public Vector3 ViewportToWorld(Vector3 viewport) => default;

    public Vector3 ScreenToViewport(Vector3 screen) => default;

    public Vector3 ViewportToScreen(Vector3 viewport) => default;

    public Ray ScreenPointToRay(Vector3 screen) => default;

    public Ray ViewportPointToRay(Vector3 viewport) => default;
}
