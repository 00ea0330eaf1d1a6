using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// The head-up display as the scripts see it. A title consists of lines; each kind of item must be added to a line before it can show
/// a text, a sprite or a bar. What names a title or unit that has gone does nothing.
/// </summary>
public static class HUDUtility
{
    private static HUDTitleRender Titles => HUDTitleRender.Instance;

    /// <summary>A scene with units begins.</summary>
    public static void HudInit()
    {
        _ = HudSession.Instance; // from its first use on it hears of the session's end
        CAtlasMng.instance.InitCfg();
        HudSetting.Instance.Init();
        Titles.OnEnterGame();
        HUDLineRender.Instance.OnEnterGame();
    }

    public static void HudDestroy()
    {
        Titles.OnLeaveGame();
        HUDLineRender.Instance.OnLeaveGame();
        CAtlasMng.instance.DestroyAll();
    }

    /// <summary>A screen of the interface covers the world.</summary>
    public static void HideHud()
    {
        Titles.OnOpenUI();
        HUDLineRender.Instance.OnOpenUI();
        HudNumberRender.Instance.OnOpenUI();
        HUDTalkRender.Instance.ShowAllTalk(false);
    }

    public static void OpenHud()
    {
        Titles.OnCloseUI();
        HUDLineRender.Instance.OnCloseUI();
        HudNumberRender.Instance.OnCloseUI();
        HUDTalkRender.Instance.ShowAllTalk(true);
    }

    public static void RefreshIsLandscape(bool isLandScape)
    {
        HudSetting.Instance.RefreshScreenScale(isLandScape);
        Titles.OnScreenChanged();
        HUDLineRender.Instance.SetDirty();
        HudNumberRender.Instance.SetDirty();
    }

    public static void LoadHudAtlas(string? atlasName)
    {
        if (!string.IsNullOrEmpty(atlasName))
            CAtlasMng.instance.LoadAtlasByName(atlasName);
    }

    public static void SetTroopLineAtlas(int atlasId) => HUDLineRender.Instance.SetAtlasID(atlasId);

    /// <param name="fShowTime">Seconds; less than one stands for the usual time.</param>
    /// <param name="fOffsetY">The height in the world; 0 stands for the usual one.</param>
    public static void ShowHudTalk(GameObject? obj, string? szTalk, float fShowTime, float fOffsetY)
    {
        if (obj && !string.IsNullOrEmpty(szTalk))
            HUDTalkRender.Instance.ShowTalk(obj.Transform, szTalk, fShowTime, fOffsetY);
    }

    public static void EraseTalk(GameObject? obj)
    {
        if (obj)
            HUDTalkRender.Instance.EraseTalk(obj.Transform);
    }

    /// <inheritdoc cref="HudNumberRender.AddFloatText"/>
    public static void HudFloatText(
        Transform? tf, int floatType, string? text, bool isShowHead, bool isHeadLeft, int headHudId, int font, int layer, bool bLeft)
    {
        if (tf)
            HudNumberRender.Instance.AddFloatText(tf, default, floatType, text, isShowHead, isHeadLeft, headHudId, font, layer, bLeft);
    }

    /// <inheritdoc cref="HudNumberRender.AddNumberFloatText"/>
    public static void HudNumberFloatText(
        Transform? tf, int floatType, string? text, bool isShowHead, bool isHeadLeft, int headHudId, int font, int layer, bool bLeft)
    {
        if (tf)
            HudNumberRender.Instance.AddNumberFloatText(tf, default, floatType, text, isShowHead, isHeadLeft, headHudId, font, layer, bLeft);
    }

    /// <inheritdoc cref="HudFloatText"/>
    public static void HudFloatTextByObj(
        GameObject? obj, int floatType, string? text, bool isShowHead, bool isHeadLeft, int headHudId, int font, int layer, bool bLeft) =>
        HudFloatText(obj ? obj.Transform : null, floatType, text, isShowHead, isHeadLeft, headHudId, font, layer, bLeft);

    /// <inheritdoc cref="HudNumberRender.AddFloatText"/>
    public static void HudFloatTextByPos(
        Vector3 pos, int floatType, string? text, bool isShowHead, bool isHeadLeft, int headHudId, int font, int layer, bool bLeft) =>
        HudNumberRender.Instance.AddFloatText(null, pos, floatType, text, isShowHead, isHeadLeft, headHudId, font, layer, bLeft);

    /// <inheritdoc cref="HUDTitleRender.TitleShowSelf"/>
    public static void TitleShowSelf(bool bShow) => Titles.TitleShowSelf(bShow);

    /// <summary>Shows or hides titles and talk bubbles of units.</summary>
    public static void TitleShowDynamic(bool bShow)
    {
        Titles.DynamicTitleShow(bShow);
        HUDTalkRender.Instance.ShowAllTalk(bShow);
    }

    /// <returns>the title's number; 0 when the target has gone</returns>
    public static int RegisterTitle(Transform? tf, float fOffsetY, bool bBuild, bool bIsMain) =>
        tf ? Titles.RegisterTitle(tf, fOffsetY, bBuild, bIsMain, 0) : 0;

    /// <inheritdoc cref="HUDTitleRender.RegisterTitlePos"/>
    public static int RegisterTitlePos(Transform? tf, Vector3 position, float fOffsetY, bool bBuild, bool bIsMain) =>
        Titles.RegisterTitlePos(tf, position, fOffsetY, bBuild, bIsMain, 0);

    public static void ReleaseTitle(int titleId) => Titles.ReleaseTitle(titleId);

    public static void ShowTitle(int titleId, bool bShow) => Titles.GetTitle(titleId)?.ShowTitle(bShow);

    /// <param name="spriteId">Shown when there is no text.</param>
    /// <param name="bgID">A sprite behind it; 0 for none.</param>
    public static void SetTitleItemInfo(int titleId, int lineType, string? text, int spriteId, int bgID, int fontIndex) =>
        Titles.GetTitle(titleId)?.PushTitleItem(lineType, text, spriteId, bgID, fontIndex);

    /// <param name="color">Hexadecimal, without "#".</param>
    public static void SetTitleItemInfoAndColor(int titleId, int lineType, int spriteId, int bgID, string? color) =>
        Titles.GetTitle(titleId)?.PushTitleItemAndColor(lineType, spriteId, bgID, color);

    /// <inheritdoc cref="HUDTitleInfo.AddTitleLine"/>
    public static void AddTitleLine(int titleId, int nLineId, int OffsetY, int OffsetX, int titleBgType, int spriteID) =>
        Titles.GetTitle(titleId)?.AddTitleLine(nLineId, OffsetY, OffsetX, titleBgType, spriteID);

    public static void AddTitleLineItem(int titleId, int nLineId, int titleType) => Titles.GetTitle(titleId)?.AddTitleLineItem(nLineId, titleType, false);

    public static void RemoveTitleLineItem(int titleId, int titleType) => Titles.GetTitle(titleId)?.RemoveTitleItem(titleType);

    /// <param name="fBloodPos">From 0 to 1.</param>
    public static void AddTitleBlood(int titleId, int titleType, int spriteID, int bgID, float fBloodPos) =>
        Titles.GetTitle(titleId)?.PushBlood(titleType, spriteID, bgID, fBloodPos);

    /// <param name="spriteID">0: the same as before.</param>
    public static void UpdateTitleBlood(int titleId, int titleType, int spriteID, float fBloodPos) =>
        Titles.GetTitle(titleId)?.UpdateBloodPos(titleType, spriteID, fBloodPos);

    public static void RegisterTitleClick(int titleId, int titleType, Action? callback) => Titles.GetTitle(titleId)?.AddTitleClick(titleType, callback);

    public static void UnRegisterTitleClick(int titleId, int titleType) => Titles.GetTitle(titleId)?.RemoveTitleClick(titleType);
}
