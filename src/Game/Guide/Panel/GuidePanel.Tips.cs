using System;
using System.Collections;
using System.Collections.Generic;
using System.Text.RegularExpressions;
using Brimhold.Engine;

namespace Framework.Guide;

// What the guide says.
public partial class GuidePanel
{
    private const int m_DescBgMinHeight = 200;

    /// <summary>Seconds that a frame counts for when it sets the pace of the writing.</summary>
    private const float LongestFrame = 1f / 30;

    private static readonly Vector2 usualSize = new(1080, 1920);

    private EDescBGType m_TipsType = EDescBGType.None;
    private int m_nTipsDockWidgetGUID;
    private string? m_nTipsDockWidgetTag;

    /// <summary>Counted from 1; below 1 for the widget itself.</summary>
    private int m_nTipsDockListIndex = -1;
    private string? m_TipsSearchListenName;
    private Transform? m_pTipDockWidget;
    private Vector3 m_TipDockOffset;
    private bool m_bTipsDockPosUse3D;

    /// <summary>Seconds until the tip goes; 0 for never.</summary>
    private float tipTime;

    private string m_DialogContent = "";
    private Routine? m_DialogCoroutine;
    private Dictionary<int, WaitSeconds>? m_WaiteSendond;

    /// <summary>The tip is still being written.</summary>
    public bool IsShowingDialog => m_isShowingDialog;

    private bool m_isShowingDialog;

    /// <summary>Tells the player once more what he reads now; null while that is nothing.</summary>
    public Action? TellsAgain { get; private set; }

    /// <summary>Tells the player something.</summary>
    /// <param name="speed">Frames for each letter; 0 for all at once.</param>
    /// <param name="autoHideTime">Milliseconds until the tip goes; 0 for never.</param>
    /// <param name="is3D">The widget that the tip follows stands in the world.</param>
    /// <param name="dockWidget">The widget that the tip follows; 0 for none. The next two say which one, and which of its items, from 1.</param>
    /// <param name="listenerName">What is meant below the item.</param>
    public void AddTipDock(EDescBGType tipType, string? tipTitle, string? tipsContext, Color tipColor, float speed, int autoHideTime, Vector3 offset,
        bool is3D, int dockWidget, string? dockWidgetTag, int listIndex, string? listenerName, bool enableArrow)
    {
        ClearTipDock();
        TellsAgain = () => AddTipDock(tipType, tipTitle, tipsContext, tipColor, speed, autoHideTime, offset,
            is3D, dockWidget, dockWidgetTag, listIndex, listenerName, enableArrow);
        Elements?.GuideAvatarTip.CustomSetActive(true);
        SetAvatarTipsActive(!string.IsNullOrEmpty(tipsContext));
        SetAvatarTitleActive(!string.IsNullOrEmpty(tipTitle));
        SetAvatarTipsLabel(tipsContext, speed);
        SetAvatarTipsTitle(tipTitle);
        SetAvatarTipsLabelColor(tipColor);
        SetDialogArrowEnable(enableArrow);
        CalcDescBgHeight(tipType, tipsContext);
        (m_TipsType, m_TipDockOffset, m_bTipsDockPosUse3D) = (tipType, offset, is3D);
        (m_nTipsDockWidgetGUID, m_nTipsDockWidgetTag, m_nTipsDockListIndex, m_TipsSearchListenName) = (dockWidget, dockWidgetTag, listIndex, listenerName);
        tipTime = Math.Max(0, autoHideTime) / 1000f;
        ListenTipDockWidget();
        if (dockWidget < 1)
            GetDescBG(tipType);
    }

    public void ClearTipDock()
    {
        TellsAgain = null;
        StopWriting();
        GetDescBG(EDescBGType.None);
        SetAvatarTipsActive(false);
        (m_pTipDockWidget, m_nTipsDockWidgetTag, m_nTipsDockListIndex, m_TipsType) = (null, null, -1, EDescBGType.None);
        (m_nTipsDockWidgetGUID, m_TipDockOffset, m_bTipsDockPosUse3D, m_TipsSearchListenName) = (0, default, false, "");
        tipTime = 0;
        SetAvatarEnable(false, null);
        Elements?.GuideAvatarTip.CustomSetActive(false);
    }

    /// <summary>Brings the tip to where its widget is.</summary>
    public void ListenTipDockWidget()
    {
        if (m_nTipsDockWidgetGUID > 0)
        {
            if (GuideGuidUtl.FindGuide(m_nTipsDockWidgetGUID, m_nTipsDockWidgetTag) is not { } widget)
                return;
            m_pTipDockWidget = DockOf(widget);
            GetDescBG(m_TipsType);
            SetAvatarTipsActive(true);
        }
        else if (m_TipsType == EDescBGType.None)
            return;
        SetAvatarTipsPos(m_pTipDockWidget ? m_pTipDockWidget.Position : default, m_bTipsDockPosUse3D, m_TipsType, m_pTipDockWidget);
    }

    /// <param name="position">In the world, of what the tip follows.</param>
    public void SetAvatarTipsPos(Vector3 position, bool is3D, EDescBGType type, bool isFollowGuid)
    {
        if (is3D)
            WorldPosToUIPos(position, false, ref position);
        SetAvatarTipsPos(position, type, isFollowGuid);
    }

    /// <inheritdoc cref="SetAvatarTipsPos(Vector3, bool, EDescBGType, bool)"/>
    public void SetAvatarTipsPos(Vector3 position, EDescBGType type, bool isFollowGuid)
    {
        if (!(Elements?.AvatarTipLabel) || GetDescBG(type) is not { } box)
            return;
        if (isFollowGuid)
            box.Position = position;
        box.LocalPosition = isFollowGuid ? box.LocalPosition + m_TipDockOffset : m_TipDockOffset;
        LimitAvatarTipsPos(type);
    }

    /// <summary>Keeps the tip between the left and the right edge of the screen, with the avatar that looks out of it on the left.</summary>
    public void LimitAvatarTipsPos(EDescBGType type)
    {
        if (GetDescBG(type) is not RectTransform box)
            return;
        var (half, edge) = (box.Rect.width / 2, GetReallyResolution().x / 2);
        var beyond = Elements?.Avatar is { IsDestroyed: false } avatar ? avatar.RectTransform.Rect.XMin / 2 : 0;
        var place = box.AnchoredPosition;
        if (place.x + half > edge)
            place.x -= place.x + half - edge;
        else if (place.x - half - beyond < -edge)
            place.x += -edge - (place.x - half - beyond);
        box.AnchoredPosition = place;
    }

    /// <summary>Writes the tip letter by letter, or at once with a speed of 0.</summary>
    public void SetAvatarTipsLabel(string? content, float speed)
    {
        StopWriting();
        m_DialogContent = content ?? "";
        if (speed > 0 && Elements?.AvatarTipLabel is { IsDestroyed: false } label && Writer is { IsActiveAndEnabled: true } writer)
            m_DialogCoroutine = writer.StartRoutine(LabelTransition(label, m_DialogContent, speed));
        else
            SetAvatarTipsLabel(content);
    }

    public void SetAvatarTipsLabel(string? content)
    {
        if (Elements?.AvatarTipLabel is { IsDestroyed: false } label)
            label.text = content ?? "";
    }

    public void SetAvatarTipsTitle(string? title)
    {
        if (Elements?.AvatarTitleLabel is { IsDestroyed: false } label)
            label.text = title ?? "";
    }

    public void SetAvatarTipsLabelColor(Color color)
    {
        if (Elements?.AvatarTipLabel is { IsDestroyed: false } label)
            label.Color = color;
    }

    public void SetAvatarTipsActive(bool active) => Elements?.AvatarTipLabel?.GameObject.CustomSetActive(active);

    public void SetAvatarTitleActive(bool active) => Elements?.AvatarTitleLabel?.GameObject.CustomSetActive(active);

    public void SetDialogArrowEnable(bool enable) => Elements?.DialogArrow.CustomSetActive(enable);

    public void SetAvatarEnable(bool enable, string? avatarFile)
    {
        if (Elements?.Avatar is not { IsDestroyed: false } avatar)
            return;
        avatar.enabled = enable;
        if (!enable)
            return;
        SetAvatarHero(avatarFile);
        TellsAgain += () => SetAvatarEnable(true, avatarFile);
    }

    /// <param name="avatarFile">Empty for the usual one.</param>
    public void SetAvatarHero(string? avatarFile)
    {
        if (Elements is not { } all)
            return;
        avatarFile = string.IsNullOrEmpty(avatarFile) ? all.defaultAvatarFile : avatarFile;
        if (all.Avatar && !string.IsNullOrEmpty(avatarFile))
            GuideSystem.getInstance().LoadAsset(all.Avatar, avatarFile, false);
    }

    /// <summary>Makes the box about as high as its text needs.</summary>
    public void CalcDescBgHeight(EDescBGType type, string? content)
    {
        if (GetDescBG(type) is not RectTransform box)
        {
            EngineLog.Warn("descBg为null,不计算高度");
            return;
        }
        if (content is null)
        {
            EngineLog.Warn("显示的文本内容为null,不计算高度");
            return;
        }
        if (Elements?.AvatarTipLabel is not { IsDestroyed: false } label)
            return;
        var letters = content.Length;
        foreach (var tag in Tags.EnumerateMatches(content))
            letters -= tag.Length;
        var perLine = Math.Max(1, MathF.Ceiling(box.Rect.width / label.FontSize));
        var lines = MathF.Ceiling(letters / perLine);
        var height = (lines + 2) * (label.FontSize + 4 * label.LineSpacing) + MathF.Abs(label.RectTransform.Rect.height);
        box.SetSize(RectAxis.Vertical, MathF.Max(m_DescBgMinHeight, height));
    }

    /// <summary>A tap while a tip is being written only completes it.</summary>
    /// <returns>Whether the tap counts for the guide.</returns>
    public bool OnDialogClick()
    {
        if (!m_isShowingDialog)
            return true;
        var content = m_DialogContent;
        StopWriting();
        SetAvatarTipsLabel(content);
        SetGuideText(content);
        return false;
    }

    public void SetGuideText(string? content)
    {
        m_DialogContent = content ?? "";
        if (Elements?.GuideText is { IsDestroyed: false } text)
            text.text = m_DialogContent;
        else
            EngineLog.Error("找不到GuideText对象");
    }

    /// <summary>Shows this box and no other.</summary>
    public Transform? GetDescBG(EDescBGType type)
    {
        var boxes = Elements?.DescBgs ?? [];
        for (var i = 0; i < boxes.Length; i++)
            boxes[i].CustomSetActive(i == (int)type);
        return (uint)type < boxes.Length && boxes[(int)type] is { IsDestroyed: false } box ? box : null;
    }

    public WaitSeconds WaitForSecond(float seconds)
    {
        m_WaiteSendond ??= [];
        var key = (int)(seconds * 1000);
        if (!m_WaiteSendond.TryGetValue(key, out var wait))
            m_WaiteSendond[key] = wait = new WaitSeconds(seconds);
        return wait;
    }

    /// <summary>The size of the interface in its own units.</summary>
    public Vector2 GetReallyResolution() => m_pRootUI ? m_pRootUI.Rect.Size : usualSize;

    /// <summary>What the writing runs on.</summary>
    private Image? Writer => Elements?.TargetContainer is { IsDestroyed: false } container ? container.GetComponent<Image>() : null;

    [GeneratedRegex("(<).+?(>)", RegexOptions.Singleline)]
    private static partial Regex Tags { get; }

    private Transform? DockOf(GuideGuid widget)
    {
        if (m_nTipsDockListIndex < 1)
            return widget.Transform;
        var item = GetListIndexTransform(widget, m_nTipsDockListIndex - 1);
        return item && !string.IsNullOrEmpty(m_TipsSearchListenName)
            ? Array.Find(item.GetComponentsInChildren<EventTriggerListener>(true), listener => listener.Name == m_TipsSearchListenName)?.Transform
            : item;
    }

    private void PassTipTime(float seconds)
    {
        if (tipTime <= 0)
            return;
        tipTime -= seconds;
        if (tipTime <= 0)
            ClearTipDock();
    }

    private void StopWriting()
    {
        m_DialogCoroutine?.Stop();
        (m_DialogCoroutine, m_isShowingDialog, m_DialogContent) = (null, false, "");
    }

    private IEnumerator LabelTransition(RichText label, string content, float speed)
    {
        m_isShowingDialog = true;
        // Guides begin where something has just been loaded, and such a frame says nothing about those that follow.
        var pace = Math.Min(Time.DeltaTime, LongestFrame) * speed;
        var wait = WaitForSecond(pace);
        var (shown, letters, began) = (0, 0, Time.GameTime);
        while (label)
        {
            label.text = content[..shown];
            yield return wait;
            if (shown == content.Length)
                break;
            // A slow frame brings all that its time is worth.
            do
            {
                shown = AfterLetter(content, shown);
                letters++;
            }
            while (shown < content.Length && (letters + 1.01) * pace <= Time.GameTime - began);
        }
        m_isShowingDialog = false;
    }

    /// <summary>One letter further, past all tags that begin there: they are never seen half.</summary>
    private static int AfterLetter(string content, int shown)
    {
        while (shown < content.Length && content[shown] == '<' && Tags.Match(content, shown) is { Success: true } tag && tag.Index == shown)
            shown += tag.Length;
        return Math.Min(shown + (shown < content.Length && char.IsHighSurrogate(content[shown]) ? 2 : 1), content.Length);
    }
}
