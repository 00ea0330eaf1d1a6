using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

public enum CanvasMode
{
    /// <summary>Drawn after all cameras, in screen pixels.</summary>
    Overlay,
    /// <summary>Hangs before a camera and fills its view.</summary>
    Camera,
    /// <summary>Stands in the world where its transform says.</summary>
    World,
}

/// <summary>Draws the graphics below its object. A canvas inside another may bring its own place in the drawing order.</summary>
[Needs(typeof(RectTransform))]
public class Canvas : Behaviour
{
    [Stored] private CanvasMode renderMode;
    [Stored] private Camera? worldCamera;
    [Stored] private float planeDistance = 100;
    [Stored] private int sortingLayer;
    [Stored] private int sortingOrder;
    [Stored] private bool overrideSorting;

    public CanvasMode RenderMode { get => renderMode; set => renderMode = value; }

    /// <summary>The camera that a canvas hangs before, or that sees a canvas in the world.</summary>
    public Camera? Camera { get => worldCamera; set => worldCamera = value; }

    /// <summary>How far before its camera the canvas hangs.</summary>
    public float PlaneDistance { get => planeDistance; set => planeDistance = value; }

    public int SortingLayer { get => sortingLayer; set => sortingLayer = value; }

    public int SortingOrder { get => sortingOrder; set => sortingOrder = value; }

    /// <summary>On a nested canvas: use its own sorting layer and order. A root canvas always does.</summary>
    public bool OverrideSorting { get => overrideSorting; set => overrideSorting = value; }

    /// <summary>Screen pixels per UI unit.</summary>
    public float ScaleFactor { get; set; } = 1;

    public bool IsRoot => throw new NotImplementedException();

    public Canvas RootCanvas => throw new NotImplementedException();

    /// <summary>The part of the screen that the canvas fills, in pixels.</summary>
    public Rect PixelRect => throw new NotImplementedException();

    /// <summary>The camera to ask for pointer positions: none for a screen overlay.</summary>
    public Camera? EventCamera => throw new NotImplementedException();

    /// <summary>The active graphics of this canvas, nested canvases left out, in drawing order as of the last layout.</summary>
    public IReadOnlyList<Graphic> Graphics => throw new NotImplementedException();

    /// <summary>The material of graphics that have none of their own.</summary>
    public static Material DefaultMaterial => throw new NotImplementedException();

    /// <summary>Lays out and rebuilds everything that is marked dirty, now.</summary>
    public static void ForceUpdate() => CanvasSystem.Update();
}
