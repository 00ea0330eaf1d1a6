using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>A part of the settings, as content brings it. <see cref="setType"/> must name the class.</summary>
public class HudSettingBase : Behaviour
{
    public HUDSettingType setType;
}

/// <summary>Sizes and times that all numbers, titles and talk bubbles share.</summary>
public class HudCommonSetting : HudSettingBase
{
    public float m_fNumberScaleMin = 0.8f, m_fNumberScaleMax = 0.8f;
    public float m_fTitleScaleMin = 0.1f, m_fTitleScaleMax = 0.8f;
    public float CameraNearDist = 6.5f, CameraFarDist = 40;
    public int m_TalkBkId;
    public int m_nTalkWidth = 300;
    public int TalkBorderWidth = 15, TalkBorderHeight = 20;
    public int m_nTalkBkOffsetY = -10;
    public float m_fTalkShowTime = 5;
    public float m_fTalkOffsetY = 9.5f;
    public HudTitleAttribute m_talkTitleAttr;
    public bool HideAllTitle;
    public bool bRefresh;

    protected override void Awake() => setType = HUDSettingType.HUDType_Common;
}

/// <summary>One kind of floating text.</summary>
public class HudFloatSetting : HudSettingBase
{
    public int m_FloatType;
    public HudAnimAttibute m_floatAttibute;
    public bool bRefresh;
}

/// <summary>The kinds of items that titles consist of.</summary>
public class HudTitleSetting : HudSettingBase
{
    public float m_fTitleOffsetY;
    public int m_maxTitleLine;
    public HudTitleAttribute[] hudtitleAttrs = [];
    public bool bRefresh;
}
