using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

public enum CanvasMode
{
    /// <summary>Drawn after all cameras, in screen pixels.</summary>
    Overlay,
    /// <summary>Hangs before a camera and fills its view; without one it is an overlay.</summary>
    Camera,
    /// <summary>Stands in the world where its transform says.</summary>
    World,
}

/// <summary>Something that wants to run after all graphics have been rebuilt and before they are drawn.</summary>
public interface ILateRebuild
{
    void LateRebuild();
}

/// <summary>Draws the graphics below its object. A canvas inside another may bring its own place in the drawing order.</summary>
[Needs(typeof(RectTransform))]
public class Canvas : Behaviour
{
    /// <summary>A sprite made for that many pixels per unit has one pixel in each UI unit.</summary>
    internal const float SpritePixelsPerUnit = 100;

    private static Material? defaultMaterial;

    [Stored] private CanvasMode renderMode;
    [Stored] private Camera? worldCamera;
    [Stored] private float planeDistance = 100;
    [Stored] private int sortingLayer;
    [Stored] private int sortingOrder;
    [Stored] private bool overrideSorting;
    [Stored] private float scaleFactor = 1;

    internal readonly List<Graphic> graphics = [];
    private CanvasLayer? layer;
    private CanvasScaler? scaler;
    private (float Scale, Rect Pixels) grid;
    private (Vector2 Size, Vector3 Position, Quaternion Rotation, float Scale, Matrix4x4 Parent) placed;

    public CanvasMode RenderMode { get => renderMode; set => renderMode = value; }

    /// <summary>The camera that a canvas hangs before, or that sees a canvas in the world.</summary>
    public Camera? Camera { get => worldCamera; set => worldCamera = value; }

    /// <summary>How far before its camera the canvas hangs.</summary>
    public float PlaneDistance { get => planeDistance; set => planeDistance = value; }

    public int SortingLayer { get => sortingLayer; set => sortingLayer = value; }

    public int SortingOrder { get => sortingOrder; set => sortingOrder = value; }

    /// <summary>On a nested canvas: use its own sorting layer and order. A root canvas always does.</summary>
    public bool OverrideSorting
    {
        get => overrideSorting;
        set
        {
            if (overrideSorting == value)
                return;
            overrideSorting = value;
            CanvasSystem.CanvasChanged(this);
        }
    }

    /// <summary>Screen pixels per UI unit. A scaler on the root canvas decides on it.</summary>
    public float ScaleFactor
    {
        get => RootCanvas.scaleFactor;
        set => RootCanvas.scaleFactor = value > 0 ? value : 1;
    }

    public bool IsRoot => ReferenceEquals(RootCanvas, this);

    public Canvas RootCanvas
    {
        get
        {
            var root = this;
            for (var at = Transform.parent; at is not null; at = at.parent)
            {
                if (at is RectTransform { canvas: { } above })
                    root = above;
            }
            return root;
        }
    }

    public RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>The part of the screen that the canvas fills, in pixels from the lower left.</summary>
    public Rect PixelRect
    {
        get
        {
            var root = RootCanvas;
            if (root.renderMode == CanvasMode.Overlay || !root.worldCamera)
                return new Rect(0, 0, Screen.Width, Screen.Height);
            var camera = root.worldCamera;
            return new Rect(camera.ViewportRect.x * Screen.Width, camera.ViewportRect.y * Screen.Height, camera.PixelWidth, camera.PixelHeight);
        }
    }

    /// <summary>The camera that pointers look through: none for a screen overlay.</summary>
    public Camera? EventCamera
    {
        get
        {
            var root = RootCanvas;
            if (root.renderMode == CanvasMode.Overlay)
                return null;
            return root.worldCamera ? root.worldCamera : root.renderMode == CanvasMode.World ? Camera.Main : null;
        }
    }

    /// <summary>The active graphics of this canvas, nested canvases left out, in drawing order as of the last layout.</summary>
    public IReadOnlyList<Graphic> Graphics => graphics;

    /// <summary>The material of graphics that have none of their own.</summary>
    public static Material DefaultMaterial
    {
        get
        {
            if (!defaultMaterial)
                defaultMaterial = new Material("UI/Default") { Name = "UI default", Flags = ObjectFlags.KeepWhenUnused };
            return defaultMaterial;
        }
    }

    /// <summary>How many draws the canvas takes at present, nested ones included.</summary>
    public int BatchCount => Layer.CountBatches();

    internal CanvasLayer Layer => layer ??= new CanvasLayer(this);

    internal PixelGrid Grid { get; private set; }

    /// <summary>Lays out and rebuilds everything that is marked dirty, now.</summary>
    public static void ForceUpdate() => CanvasSystem.Update();

    /// <summary>Lets something run once in this frame, after all graphics have been rebuilt and before they are drawn.</summary>
    public static void RebuildLate(ILateRebuild late) => CanvasSystem.QueueLate(late);

    protected internal override void OnAttached()
    {
        // Stored objects may get their rectangle last; it then finds the canvas.
        if (Transform is RectTransform rect)
            rect.canvas = this;
    }

    protected internal override void OnSwitchedOn() => CanvasSystem.Add(this);

    protected internal override void OnSwitchedOff()
    {
        graphics.Clear();
        CanvasSystem.Remove(this);
    }

    protected override void OnRelease()
    {
        if (Transform is RectTransform rect && ReferenceEquals(rect.canvas, this))
            rect.canvas = null;
    }

    internal static void Reset() => defaultMaterial = null;

    internal void SetScaler(CanvasScaler? next) => scaler = next;

    internal bool IsSeenBy(Camera? camera) => renderMode switch
    {
        CanvasMode.World => camera is not null,
        CanvasMode.Camera when worldCamera => ReferenceEquals(worldCamera, camera),
        _ => camera is null,
    };

    /// <summary>Root canvases only: of equal sorting order the nearer one is drawn over the farther one.</summary>
    internal float DistanceFrom(Camera? camera) =>
        camera ? Vector3.Dot(Transform.Position - camera.Transform.Position, camera.Transform.Forward) : 0;

    /// <summary>Root canvases only: takes the place and size that mode, screen and scaler ask for.</summary>
    internal void Place()
    {
        var rect = RectTransform;
        var pixels = PixelRect;
        if (scaler)
            scaleFactor = scaler.FactorFor(pixels.Size);
        if (renderMode != CanvasMode.World)
        {
            var (position, rotation, scale) = (new Vector3(pixels.width / 2, pixels.height / 2, 0), Quaternion.Identity, scaleFactor);
            if (renderMode == CanvasMode.Camera && worldCamera)
            {
                var eye = worldCamera.Transform;
                var height = worldCamera.Orthographic
                    ? worldCamera.OrthographicSize * 2
                    : planeDistance * 2 * MathF.Tan(worldCamera.FieldOfView * Maths.DegToRad / 2);
                position = eye.Position + eye.Forward * planeDistance;
                rotation = eye.Rotation;
                scale = height / pixels.height * scaleFactor;
            }
            // Compared with what was asked for last time: what comes back from the transform differs by rounding errors.
            var wanted = (pixels.Size / scaleFactor, position, rotation, scale, rect.parent?.LocalToWorld ?? Matrix4x4.Identity);
            if (!placed.Equals(wanted))
            {
                placed = wanted;
                rect.Fill(wanted.Item1, position, rotation, scale);
            }
        }
        if (grid != (scaleFactor, pixels))
        {
            grid = (scaleFactor, pixels);
            Layer.PixelsChanged();
        }
        var isParallel = renderMode != CanvasMode.World && (renderMode == CanvasMode.Overlay || !worldCamera || worldCamera.Orthographic);
        Grid = new PixelGrid(rect.WorldToLocal, renderMode == CanvasMode.World ? 0 : scaleFactor, pixels.Size / 2, isParallel);
    }
}
