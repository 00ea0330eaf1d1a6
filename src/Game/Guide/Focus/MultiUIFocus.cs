/*
 * Fits several holes in a dark overlay to UI elements and reports clicks on those by name. FocusOn
 * checks the list, drops the former targets, gives each usable new one a click listener and calls
 * Begin, which picks the holes for the shape and starts them; Update then drives them closed.
 * Accepts decides whether the overlay takes a touch, and can start the closing again. _targetList
 * and offsetList are filled and emptied together, so one index means the same target in both.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;

namespace Brimhold.Game.Guide;

/// <summary>As <see cref="UIFocus"/>, with several targets at once.</summary>
public class MultiUIFocus : UINode, IRaycastFilter
{
    /// <inheritdoc cref="UIFocus.HoleClick"/>
    public Action<string>? HoleClick;

    [Stored] private Material? _materialRect;
    [Stored] private Material? _materialCir;

    private readonly List<RectTransform> _targetList = [];
    private readonly List<Vector3[]> _cornersList = [];
    private readonly List<float> offsetList = [];
    private Image? sourceImage;
    private IMultiUIFocusMaterial? focusRect;
    private IMultiUIFocusMaterial? focusCir;
    private IMultiUIFocusMaterial? mIUIFocusMaterial;
    private int focusShapeType;
    private bool isRepeatRemind;
    private float smoothMillisecond;

    /// <param name="offsetList">For each target, how much larger its hole is.</param>
    /// <param name="isRepeatRemind">Whether a press beside the targets lets the holes close on them again.</param>
    public void FocusOn(List<RectTransform?>? targetList, int focusShapeType, float smoothMillisecond, List<float>? offsetList, bool isRepeatRemind)
    {
        // One living target is enough to go on. With none, the call ends before anything is
        // changed, so the present focus stays.
        if (targetList is null || !targetList.Exists(static target => target))
        {
            EngineLog.Error("targetList is null or empty!");
            return;
        }
        Init();
        DropTargets();
        for (var i = 0; i < targetList.Count; i++)
        {
            if (targetList[i] is not { IsDestroyed: false } target)
                continue;
            _targetList.Add(target);
            // The index is that of the caller's list, so skipped entries don't shift the offsets.
            // Targets [A, null, B] with offsets [5, 9] give A 5 and B 0, as there is no offset at
            // index 2.
            this.offsetList.Add(offsetList != null && i < offsetList.Count ? offsetList[i] : 0);
            ClickListenerHelper.AddClick(target, OnTargetClick, false, 0.1f);
        }
        (this.focusShapeType, this.smoothMillisecond, this.isRepeatRemind) = (focusShapeType, smoothMillisecond, isRepeatRemind);
        Begin();
    }

    public void OnTargetClick(Transform transform, PointerEvent eventData) => HoleClick?.Invoke(transform.GameObject.Name);

    public void Clear()
    {
        DropTargets();
        HoleClick = null;
    }

    /// <summary>Takes what lies beside the targets, as long as there is one that can be touched.</summary>
    public bool Accepts(Vector2 screenPoint, Camera? camera)
    {
        var hasTarget = false;
        foreach (var target in _targetList)
        {
            if (!target)
                continue;
            if (RectTools.Contains(target, screenPoint, camera))
                return false;
            hasTarget = true;
        }
        // Comes after the loop, so a press on any of the targets has already returned and doesn't
        // restart the holes.
        if (hasTarget && isRepeatRemind && Input.ButtonPressed(0))
            Begin();
        return hasTarget;
    }

    protected override void OnInit()
    {
        base.OnInit();
        sourceImage = GetComponent<Image>();
        focusRect = FocusHoles.Make(new MultiUIFocusMaterialRect(), _materialRect);
        focusCir = FocusHoles.Make(new MultiUIFocusMaterialCircular(), _materialCir);
    }

    protected override void OnDeinit()
    {
        base.OnDeinit();
        Clear();
    }

    protected override void Update() => mIUIFocusMaterial?.DriveMaterialSlider();

    private void Begin()
    {
        if ((FocusShapeType)focusShapeType == FocusShapeType.Circular)
            Look(focusCir, _materialCir);
        else if ((FocusShapeType)focusShapeType == FocusShapeType.Rect)
            Look(focusRect, _materialRect);
        // Null when the chosen shape has no material, or when no known shape was ever chosen. An
        // unknown shape value keeps the holes of the one before.
        if (mIUIFocusMaterial is not { } holes)
            return;
        // The holes write the canvas's corners into the arrays, so each time they get those of the targets anew.
        _cornersList.Clear();
        foreach (var target in _targetList)
        {
            // A target destroyed since FocusOn keeps its place with four zero corners, so that the
            // corners still match offsetList by index.
            var corners = new Vector3[4];
            if (target)
                target.GetWorldCorners(corners);
            _cornersList.Add(corners);
        }
        holes.SetOffetset(offsetList);
        holes.SetSmoothTime(smoothMillisecond / 1000);
        holes.InitCorners(_cornersList);
        holes.CalculateDistance();
        holes.InitMaterialMultiCenter();
        holes.InitMaterialSlider();
    }

    private void Look(IMultiUIFocusMaterial? holes, Material? material)
    {
        mIUIFocusMaterial = holes;
        if (sourceImage)
            sourceImage.Material = material;
    }

    /// <summary>
    /// Runs before new targets are added, so one that is named in two successive calls doesn't end
    /// up with two listeners. HoleClick is left alone here, which lets it outlast a change of
    /// targets.
    /// </summary>
    private void DropTargets()
    {
        foreach (var target in _targetList)
        {
            if (target)
                ClickListenerHelper.RemoveClick(target, OnTargetClick);
        }
        _targetList.Clear();
        offsetList.Clear();
    }
}
