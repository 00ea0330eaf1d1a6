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

/// <summary>Whether a camera draws a picture of its own or over that of another one.</summary>
public enum CameraRole
{
    Base = 0,
    /// <summary>Draws only as a member of some base camera's <see cref="Camera.Stack"/>.</summary>
    Overlay = 1,
}

/// <summary>How the film of a lens is fitted into the picture.</summary>
public enum GateFit
{
    /// <summary>Stretched over the whole picture.</summary>
    None = 0,
    /// <summary>Its height is that of the picture.</summary>
    Vertical = 1,
    Horizontal = 2,
    /// <summary>All of the picture lies on the film.</summary>
    Fill = 3,
    /// <summary>All of the film lies in the picture.</summary>
    Overscan = 4,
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
    [Stored] private CameraRole role;
    [Stored] private List<Camera> stack = [];
    [Stored] private bool physical;
    [Stored] private Vector2 sensorSize = new(36, 24);
    [Stored] private Vector2 lensShift;
    [Stored] private GateFit gateFit = GateFit.Horizontal;
    [Stored] private int rendererIndex;
    [Stored] private bool drawsShadows = true;
    [Stored] private bool postProcessing;
    [Stored] private int volumeMask = -1;
    [Stored] private RenderTarget? targetTexture;
    private float aspect;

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

    public CameraRole Role
    {
        get => role;
        set => role = value;
    }

    /// <summary>Overlay cameras that draw over this one's picture, in this order. Only base cameras have any.</summary>
    public List<Camera> Stack => stack;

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

    /// <summary>An overlay camera leaves the picture below it.</summary>
    internal bool ClearsColors => role == CameraRole.Base && clearMode is (CameraClear.Color or CameraClear.Sky);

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

    /// <summary>
    /// The camera whose picture this one draws into: of an overlay camera the base camera below it, and where there are several, the
    /// last one that draws.
    /// </summary>
    internal Camera Ground
    {
        get
        {
            var ground = this;
            if (role == CameraRole.Base)
                return ground;
            foreach (var camera in Active)
            {
                if (camera.role == CameraRole.Base && (ground == this || camera.depth >= ground.depth) && camera.stack.Contains(this))
                    ground = camera;
            }
            return ground;
        }
    }

    public int PixelWidth => Math.Max(1, (int)MathF.Round(PixelRect.width));

    public int PixelHeight => Math.Max(1, (int)MathF.Round(PixelRect.height));

    /// <summary>The part of the target that is drawn into, in pixels from its lower left.</summary>
    public Rect PixelRect
    {
        get
        {
            var target = Ground.targetTexture;
            var (width, height) = target ? (target.Width, target.Height) : (Screen.Width, Screen.Height);
            var shown = viewportRect.Intersect(new Rect(0, 0, 1, 1));
            return new Rect(shown.x * width, shown.y * height, shown.width * width, shown.height * height);
        }
    }

    protected internal override void OnSwitchedOn() => Active.Add(this);

    protected internal override void OnSwitchedOff() => Active.Remove(this);
}
