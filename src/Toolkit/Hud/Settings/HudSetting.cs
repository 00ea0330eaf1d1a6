/*
 * Holds one shared set of values that the numbers, titles and talk bubbles read while they lay
 * themselves out. Init computes the screen scale, then loads a bundle and walks through its
 * assets; each template is copied, and each settings component on the copy goes through
 * ApplySetting, which picks the overload for its class. Those overloads are static and write to
 * the shared instance, so they do nothing until Instance has been used. The two dictionaries are
 * merged by key, while the single values are overwritten.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// How everything over heads looks and moves. It begins with the values below; content brings others each time the head-up display starts.
/// </summary>
public class HudSetting
{
    private const string SettingBundle = "hud/hudsetting.bundle";

    /// <summary>The screen that all lengths are meant for, lying on its side.</summary>
    private const float ReferenceWidth = 1920, ReferenceHeight = 1080;

    /// <summary>
    /// The target of the static ApplySetting methods, which never create it themselves.
    /// </summary>
    private static HudSetting? made;
    /// <summary>
    /// The bundle on which this object has a hold, so that a repeated Init does not add another.
    /// </summary>
    private AbstractResourceInfo? kept;

    public static HudSetting Instance => made ??= new HudSetting();

    /// <summary>The kinds of floating texts.</summary>
    public Dictionary<int, HudAnimAttibute> numberAttibuteDict = [];

    /// <summary>The kinds of items of titles.</summary>
    public Dictionary<int, HudTitleAttribute> titleAttibuteDict = [];

    public float m_fNumberScaleMin = 0.8f, m_fNumberScaleMax = 0.8f;
    public float m_fTitleScaleMin = 0.1f, m_fTitleScaleMax = 0.8f;
    public float CameraNearDist = 6.5f, CameraFarDist = 60;
    public float m_fTitleOffsetY;
    public int m_maxTitleLine = 3;
    public int m_TalkBkId;
    /// <summary>
    /// The width at which talk lines wrap. HUDTalk also places the left edge by half of it, however
    /// wide the text turns out.
    /// </summary>
    public int m_nTalkWidth = 300;
    public int TalkBorderWidth = 15, TalkBorderHeight = 20;
    /// <summary>
    /// Less the border's height this is how far the frame is shifted: -10 - 20 = -30.
    /// </summary>
    public int m_nTalkBkOffsetY = -10;

    /// <summary>In seconds.</summary>
    public float m_fTalkShowTime = 5;

    /// <summary>Height in the world.</summary>
    public float m_fTalkOffsetY = 8.5f;
    public HudTitleAttribute m_talkTitleAttr;
    public bool HideAllTitle;

    /// <summary>The screen's size in parts of the reference screen's.</summary>
    public float m_fScreenScaleX = 1, m_fScreenScaleY = 1;
    public float m_fCameraBaseScale = 1;

    /// <summary>Takes over what content brings. Entries that it has no more stay from before.</summary>
    public void Init()
    {
        RefreshScreenScale(Screen.Height < Screen.Width);
        var loader = ResourceLoader.Create();
        // The loader is destroyed right after this call, so an asynchronous load would have to
        // keep it until the callback has run.
        loader.LoadAssetbundle(SettingBundle, Apply, ResourceLoadMethod.Sync);
        ResourceLoader.Destroy(loader);
    }

    public void RefreshScreenScale(bool isLandScape)
    {
        // The reference is turned with the screen, and each axis has its own scale. Lying, 1280 by
        // 720 gives 2/3 for both; upright, 1080 by 2400 gives 1080/1080 = 1 and 2400/1920 = 1.25.
        m_fScreenScaleX = Screen.Width / (isLandScape ? ReferenceWidth : ReferenceHeight);
        m_fScreenScaleY = Screen.Height / (isLandScape ? ReferenceHeight : ReferenceWidth);
    }

    public static void ApplySetting(HudSettingBase? setting)
    {
        // Class and setType must agree. A HudFloatSetting whose setType is still HUDType_None is
        // passed over without a message, as is null.
        switch (setting)
        {
            case HudTitleSetting { setType: HUDSettingType.HUDType_Title } title:
                ApplySetting(title);
                break;
            case HudFloatSetting { setType: HUDSettingType.HUDType_Float } floating:
                ApplySetting(floating);
                break;
            case HudCommonSetting { setType: HUDSettingType.HUDType_Common } common:
                ApplySetting(common);
                break;
        }
    }

    public static void ApplySetting(HudCommonSetting from)
    {
        if (made is not { } to)
            return;
        (to.m_fNumberScaleMin, to.m_fNumberScaleMax) = (from.m_fNumberScaleMin, from.m_fNumberScaleMax);
        (to.m_fTitleScaleMin, to.m_fTitleScaleMax) = (from.m_fTitleScaleMin, from.m_fTitleScaleMax);
        (to.CameraNearDist, to.CameraFarDist) = (from.CameraNearDist, from.CameraFarDist);
        (to.m_TalkBkId, to.m_nTalkWidth, to.m_nTalkBkOffsetY) = (from.m_TalkBkId, from.m_nTalkWidth, from.m_nTalkBkOffsetY);
        (to.TalkBorderWidth, to.TalkBorderHeight) = (from.TalkBorderWidth, from.TalkBorderHeight);
        (to.m_fTalkShowTime, to.m_fTalkOffsetY) = (from.m_fTalkShowTime, from.m_fTalkOffsetY);
        (to.m_talkTitleAttr, to.HideAllTitle) = (from.m_talkTitleAttr, from.HideAllTitle);
    }

    public static void ApplySetting(HudFloatSetting from)
    {
        // A second setting with the same m_FloatType replaces the first.
        if (made is { } to)
            to.numberAttibuteDict[from.m_FloatType] = from.m_floatAttibute;
    }

    public static void ApplySetting(HudTitleSetting from)
    {
        if (made is not { } to)
            return;
        (to.m_fTitleOffsetY, to.m_maxTitleLine) = (from.m_fTitleOffsetY, from.m_maxTitleLine);
        foreach (var attribute in from.hudtitleAttrs)
            to.titleAttibuteDict[attribute.titleType] = attribute;
    }

    private void Apply(AbstractResourceInfo? bundle)
    {
        // Without the bundle the values in force stay as they are.
        if (bundle is null)
        {
            CAtlasMng.instance.TellOnce($"The settings of the head-up display are missing: there is no {SettingBundle}");
            return;
        }
        // It stays open for the next start; one hold is enough.
        if (!ReferenceEquals(bundle, kept) || kept.IsClosed)
        {
            kept?.Release();
            bundle.Retain();
            kept = bundle;
        }
        // Runs also when the bundle is the one already held, so each Init applies its settings
        // again.
        bundle.LoadAllAsset(ResourceLoadMethod.Sync, assets =>
        {
            foreach (var asset in assets ?? [])
                Apply(asset);
        });
    }

    private static void Apply(EngineObject? asset)
    {
        if (asset is not GameObject template || !template)
            return;
        // This local hides the static field of the same name, to which ApplySetting writes.
        // HudCommonSetting gets its setType in Awake, and the match in ApplySetting depends on it.
        var made = EngineObject.Copy(template);
        foreach (var setting in made.GetComponents<HudSettingBase>())
            ApplySetting(setting);
        EngineObject.DestroyNow(made);
    }
}
