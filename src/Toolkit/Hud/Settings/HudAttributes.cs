using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

public enum HUDSettingType
{
    HUDType_None = 0,
    HUDType_Common = 1,
    HUDType_Float = 2,
    HUDType_Title = 3,
}

public enum HUDAlignType
{
    align_left = 0,
    align_center = 1,
    align_right = 2,
}

public enum HUDCameraType
{
    CameraType_Main = 0,
    CameraType_Float = 1,
}

public enum HUDFontEffect
{
    None = 0,
    /// <summary>One copy behind the text.</summary>
    Shadow = 1,
    /// <summary>Four copies, one to each corner.</summary>
    Outline = 2,
}

/// <summary>How a kind of text, sprite or bar looks, and where it stands on its line. Lengths are in pixels of the reference screen.</summary>
public struct HudTitleAttribute
{
    public int titleType;
    public HUDFontEffect Style;

    /// <summary>The size is <see cref="Width"/> by <see cref="Height"/>, whatever it holds.</summary>
    public bool bLockSize;

    /// <summary>Of sprites and bars; for texts the room to the left and right.</summary>
    public int Width, Height;
    public HUDAlignType alignType;

    /// <summary>The kind that this one stands beside; 0 for none.</summary>
    public int alignTitleType;

    /// <summary>For texts also how far the shadow is moved.</summary>
    public float m_fOffsetX, m_fOffsetY;
    public Color32 clrShadow;
    public Color clrLeftUp, clrLeftDown, clrRightUp, clrRightDown;
    public int CharGap, LineGap;

    /// <summary>Of the sprite within its item. For bars y makes the bar lower than its background.</summary>
    public float SpriteOffsetX, SpriteOffsetY;
    public float FontOffsetY;
}

/// <summary>How one kind of floating text moves and looks. The curves run over seconds.</summary>
public struct HudAnimAttibute
{
    public HUDCameraType m_cameraType;
    public float m_fDurationTime;
    public Curve? AlphaCurve, ScaleCurve, MoveCurveY, MoveCurveX;
    public float OffsetX, OffsetY;
    public int SpriteGap;
    public HUDAlignType AlignType;

    /// <summary>It stands at a place of the screen, measured from the side that <see cref="ScreenAlignType"/> names.</summary>
    public bool ScreenAlign;
    public HUDAlignType ScreenAlignType;
    public int hudFontIndex;
    public HudTitleAttribute textAttr;
}
