using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>Asks the scripts to show a tip beside the element when it is clicked.</summary>
public class UITips : UIAnchor
{
    /// <summary>The tip for elements without a text of their own; 0 is none.</summary>
    [Stored] private int tipId;

    /// <summary>For the scripts.</summary>
    [Stored] private bool mult;

    [Stored] private string mTxt = "";
    [Stored] private string mTitle = "";
    [Stored] private string mTitleIcon = "";

    public void SetTipsContext(string? txt, string? title, string? titleIcon) =>
        (mTxt, mTitle, mTitleIcon) = (txt ?? "", title ?? "", titleIcon ?? "");

    public void ShowTips(bool isShow)
    {
        if (!isShow)
            _CloseTips();
        else if (mTxt.Length == 0)
            _OpenTips();
        else
            _OpenTipsStr();
    }

    public override void OnPointerClick(PointerEvent eventData)
    {
        base.OnPointerClick(eventData);
        ShowTips(true);
    }

    public void _OpenTips()
    {
        if (tipId != 0)
            Open("OpenTips", tipId);
    }

    public void _OpenTipsStr() => Open("OpenTipsStr", mTxt);

    public void _CloseTips() => ScriptLuaModule.LuaModule?.Function<Action>("CloseTips")?.Invoke();

    private void Open<T>(string function, T content) =>
        ScriptLuaModule.LuaModule?.Function<Action<T, RectTransform, UIAnchorHelper.Alignment, UIAnchorHelper.AlignmentMirror, Vector2, string, string, bool>>(function)
            ?.Invoke(content, (RectTransform)Transform, alignment, alignmentMirror, offset, mTitle, mTitleIcon, mult);
}

/// <summary>Keeps a panel beside another element and inside the screen.</summary>
public class UITipsContainer : UIAnchor
{
    [Stored] private RectTransform? startTarget;
    [Stored] private RectTransform? moveTarget;

    /// <param name="startRt">Where the panel belongs.</param>
    /// <param name="moveRt">The panel.</param>
    public void SetContainer(RectTransform? startRt, RectTransform? moveRt) => (startTarget, moveTarget) = (startRt, moveRt);

    /// <summary>To be called after either has changed its place or size.</summary>
    public void UpdateBound()
    {
        if (startTarget && moveTarget && UIRoot.HasInstance())
            UIAnchorHelper.AnchorToCorrect(moveTarget, startTarget, UIRoot.Instance.Transform, alignment, alignmentMirror, offset, false);
    }
}
