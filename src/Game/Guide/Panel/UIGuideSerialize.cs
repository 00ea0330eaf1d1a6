using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Names the elements of the guide's panel. Each may be missing; what it would show is then left out.</summary>
public class UIGuideSerialize : Behaviour
{
    /// <summary>By <see cref="EFingerType"/>.</summary>
    public Transform?[] Fingers = new Transform?[4];

    /// <summary>By <see cref="EDescBGType"/>.</summary>
    public Transform?[] DescBgs = new Transform?[1];

    /// <summary>Darkens the screen but for the target.</summary>
    public GuideHighlightMask? BgMask;

    /// <summary>Lies over the target and hands it what is done there.</summary>
    public UIPenetrate? uiPenetrate;

    /// <summary>Lies where the target lies. Holds its copy, if it is shown above the mask.</summary>
    public RectTransform? TargetContainer;
    public Canvas? Canvas;

    /// <summary>All that belongs to a tip.</summary>
    public Transform? GuideAvatarTip;
    public string defaultAvatarFile = "NoviceGuide_Img_King_Small_Texture";
    public RawImage? Avatar;
    public RichText? AvatarTitleLabel;
    public RichText? AvatarTipLabel;
    public RectTransform? DialogArrow;
    public Transform? GuideDescWidget;
    public Image? GuideImage;
    public Text? GuideText;
    public Image? ContinueImage;
    public Image? SkipBtn;

    /// <summary>Takes the taps for a target that stands in the world.</summary>
    public RectTransform? SimulationClickImage;
}
