namespace Brimhold.Engine;

public enum ImageType
{
    Simple,
    /// <summary>Borders keep their size, the middle stretches.</summary>
    Sliced,
    /// <summary>Borders keep their size, the middle repeats.</summary>
    Tiled,
    /// <summary>Only a share of the picture shows.</summary>
    Filled,
}

public enum FillMethod
{
    /// <summary>Origins: 0 left, 1 right.</summary>
    Horizontal,
    /// <summary>Origins: 0 bottom, 1 top.</summary>
    Vertical,
    /// <summary>A quarter turn about a corner. Origins: 0 lower left, 1 upper left, 2 upper right, 3 lower right.</summary>
    Radial90,
    /// <summary>A half turn about the middle of an edge. Origins: 0 bottom, 1 left, 2 top, 3 right.</summary>
    Radial180,
    /// <summary>A full turn about the centre, starting at an edge. Origins: 0 bottom, 1 right, 2 top, 3 left.</summary>
    Radial360,
}

/// <summary>Draws a sprite in its rectangle.</summary>
public partial class Image : MaskableGraphic
{
    [Stored] private Sprite? sprite;
    [Stored] private ImageType type;
    [Stored] private bool preserveAspect;
    [Stored] private bool fillCenter = true;
    [Stored] private FillMethod fillMethod = FillMethod.Radial360;
    [Stored] private int fillOrigin;
    [Stored] private float fillAmount = 1;
    [Stored] private bool fillClockwise = true;
    [Stored] private float pixelsPerUnitMultiplier = 1;
    [Stored] private float alphaHitThreshold;

    public Sprite? Sprite { get => sprite; set => sprite = value; }

    public ImageType Type { get => type; set => type = value; }

    /// <summary>Simple and filled images keep the sprite's proportions inside the rectangle.</summary>
    public bool PreserveAspect { get => preserveAspect; set => preserveAspect = value; }

    /// <summary>Sliced and tiled images also draw what lies within the borders.</summary>
    public bool FillCenter { get => fillCenter; set => fillCenter = value; }

    public FillMethod FillMethod { get => fillMethod; set => fillMethod = value; }

    /// <summary>Where filling starts; the meaning depends on the method.</summary>
    public int FillOrigin { get => fillOrigin; set => fillOrigin = value; }

    public float FillAmount { get => fillAmount; set => fillAmount = value; }

    public bool FillClockwise { get => fillClockwise; set => fillClockwise = value; }

    public float PixelsPerUnitMultiplier { get => pixelsPerUnitMultiplier; set => pixelsPerUnitMultiplier = value; }

    /// <summary>Sprite pixels for each unit of the canvas.</summary>
    public float PixelsPerUnit => 1;

    /// <summary>A pointer meets the image only where the sprite is at least this opaque; 0 switches the test off.</summary>
    public float AlphaHitThreshold { get => alphaHitThreshold; set => alphaHitThreshold = value; }
}
