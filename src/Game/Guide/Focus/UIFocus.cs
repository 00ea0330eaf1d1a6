/*
 * Holds the focus on a single target: FocusOn moves the click listener to it, picks the hole and
 * material by shape and opens the hole, and Update drives it closed. Accepts lets touches on the
 * target through and keeps those beside it. A click on the overlay only sets isClick; the next
 * Accepts beside the target uses it up and calls FocusOn again with the stored settings.
 * isAttachListener tells whether _target carries the listener, so Detach has to run before _target
 * changes.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;

namespace Brimhold.Game.Guide;

/// <summary>Darkens the screen around one element, which alone can then be touched, until the scripts choose another or clear it.</summary>
public class UIFocus : UINode, IRaycastFilter
{
    /// <summary>Told the name of the target at each click on it.</summary>
    public Action<string>? HoleClick;

    [Stored] private Material? _materialRect;
    [Stored] private Material? _materialCir;

    private readonly Vector3[] _corners = new Vector3[4];
    private RectTransform? _target;
    private Image? sourceImage;
    private IUIFocusMaterial? focusRect;
    private IUIFocusMaterial? focusCir;
    private IUIFocusMaterial? mIUIFocusMaterial;
    private int focusShapeType;
    private bool isAttachListener;
    private bool isRepeatRemind;
    private bool isClick;
    private float smoothMillisecond = 300;
    private float offset;

    /// <param name="target">null for the one that there is already.</param>
    /// <param name="offset">How much larger than the target the hole is.</param>
    /// <param name="isRepeatRemind">Whether a click beside the target lets the hole close on it again.</param>
    public void FocusOn(RectTransform? target, int focusShapeType, float smoothMillisecond, float offset, bool isRepeatRemind)
    {
        Init();
        Detach();
        // Detach has already freed the old target, so when that one is kept it gets its listener
        // back below, and not a second one.
        if (target)
            _target = target;
        if (!_target || !sourceImage)
            return;
        ClickListenerHelper.AddClick(_target, OnTargetClick, false, 0.1f);
        isAttachListener = true;
        (this.isRepeatRemind, this.focusShapeType) = (isRepeatRemind, focusShapeType);
        (this.smoothMillisecond, this.offset) = (smoothMillisecond, offset);
        if ((FocusShapeType)focusShapeType == FocusShapeType.Circular)
            (mIUIFocusMaterial, sourceImage.Material) = (focusCir, _materialCir);
        else if ((FocusShapeType)focusShapeType == FocusShapeType.Rect)
            (mIUIFocusMaterial, sourceImage.Material) = (focusRect, _materialRect);
        // The hole is null if its material is missing; the target still reports its clicks then,
        // but nothing closes on it. An unknown shape keeps the hole used before.
        if (mIUIFocusMaterial is { } hole)
            FocusHoles.Begin(hole, _target, _corners, offset, smoothMillisecond / 1000);
    }

    public void Clear()
    {
        Detach();
        _target = null;
        HoleClick = null;
    }

    public void OnClick(Transform transform, PointerEvent eventData) => isClick = true;

    public void OnTargetClick(Transform transform, PointerEvent eventData) => HoleClick?.Invoke(transform.GameObject.Name);

    public bool Accepts(Vector2 screenPoint, Camera? camera)
    {
        // Without a living target the overlay takes nothing and the whole screen can be touched,
        // unlike GuideMask, which takes every touch when it has no target.
        if (!_target)
            return false;
        if (RectTools.Contains(_target, screenPoint, camera))
            return false;
        if (isRepeatRemind && isClick)
        {
            // Reset before the restart, so that one click gives one restart however often the
            // filter is asked.
            isClick = false;
            FocusOn(_target, focusShapeType, smoothMillisecond, offset, isRepeatRemind);
        }
        return true;
    }

    protected override void OnInit()
    {
        base.OnInit();
        sourceImage = GetComponent<Image>();
        // Without an image there are no holes and no listener on the overlay, and FocusOn stops
        // early; OnDeinit makes the same check before it removes the listener.
        if (!sourceImage)
            return;
        focusRect = FocusHoles.Make(new UIFocusMaterialRect(), _materialRect);
        focusCir = FocusHoles.Make(new UIFocusMaterialCircular(), _materialCir);
        ClickListenerHelper.AddClick(sourceImage, OnClick, false, 0.1f);
    }

    protected override void OnDeinit()
    {
        base.OnDeinit();
        Clear();
        if (sourceImage)
            ClickListenerHelper.RemoveClick(sourceImage, OnClick);
    }

    protected override void Update() => mIUIFocusMaterial?.DriveMaterialSlider();

    private void Detach()
    {
        // A destroyed target is skipped, but the flag is cleared all the same, so a later target
        // starts without a listener on record.
        if (isAttachListener && _target)
            ClickListenerHelper.RemoveClick(_target, OnTargetClick);
        isAttachListener = false;
    }
}
