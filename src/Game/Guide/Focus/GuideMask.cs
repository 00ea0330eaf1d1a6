using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;

namespace Brimhold.Game.Guide;

public enum FocusShapeType
{
    None = 0,
    Circular = 1,
    Rect = 2,
}

public enum GuideType
{
    /// <summary>Only the target can be touched.</summary>
    Force = 0,

    /// <summary>Everything can be touched, and the first touch ends the focus.</summary>
    Weak = 1,
}

/// <summary>Darkens the screen around one element, and tells the scripts when the player has touched it.</summary>
public class GuideMask : UINode, IRaycastFilter
{
    private const float _smoothTime = 0.3f;

    private static readonly Color _focusColor = new(0, 0, 0, 230 / 255f);

    /// <summary>Told the kind of focus and whether the touch that ended it was on the target.</summary>
    public Action<int, bool>? HoleClick;

    /// <summary>Told of each click beside the target, as long as only that may be touched.</summary>
    public Action? BlackAreaClick;

    [Stored] private Material? _materialRect;
    [Stored] private Material? _materialCir;

    private readonly Vector3[] _corners = new Vector3[4];
    private RectTransform? _target;
    private Image? _sourceImage;
    private IUIFocusMaterial? _focusRect;
    private IUIFocusMaterial? _focusCir;
    private IUIFocusMaterial? _UIFocusMaterial;
    private FocusShapeType _focusShapeType;
    private GuideType _guideType;
    private bool _isClick;
    private bool _isPlayingFocusAni;
    private bool _bWeakClick;
    private bool _bWeakClickTarget = true;

    /// <summary>The press that lasts began in the target.</summary>
    private bool bClickTarget;
    private bool bToInvokeClick;

    /// <param name="guideType">1 lets only the target be touched.</param>
    public void FocusOn(RectTransform? target, int focusShapeType, int guideType)
    {
        Init();
        ClearTarget();
        if (!target)
            return;
        _target = target;
        _focusShapeType = (FocusShapeType)focusShapeType;
        _guideType = guideType == 1 ? GuideType.Force : GuideType.Weak;
        switch (_focusShapeType)
        {
            case FocusShapeType.None:
                Look(null, null, default);
                break;
            case FocusShapeType.Circular:
                Look(_focusCir, _materialCir, _focusColor);
                break;
            case FocusShapeType.Rect:
                Look(_focusRect, _materialRect, _focusColor);
                break;
        }
        _isPlayingFocusAni = _bWeakClick = false;
    }

    /// <summary>Lets the hole close on the target from around the whole screen.</summary>
    public void PlayFocusAni()
    {
        if (_focusShapeType == FocusShapeType.None)
            return;
        InitMat();
        _isPlayingFocusAni = true;
    }

    /// <summary>From now on nothing can be touched, until there is another target.</summary>
    public void ClearTarget()
    {
        _target = null;
        _isClick = bClickTarget = bToInvokeClick = false;
    }

    public void Clear()
    {
        ClearTarget();
        HoleClick = null;
        BlackAreaClick = null;
    }

    public void ClearFocusType()
    {
        _focusShapeType = FocusShapeType.None;
        _UIFocusMaterial?.ResetMaterial();
        Look(null, null, default);
    }

    public void OnTargetClick()
    {
        ClearTarget();
        ClearFocusType();
        HoleClick?.Invoke((int)_guideType, true);
    }

    public void OnClick(Transform transform, PointerEvent eventData)
    {
        _isClick = true;
        if (_guideType == GuideType.Force)
            BlackAreaClick?.Invoke();
    }

    public bool Accepts(Vector2 screenPoint, Camera? camera)
    {
        // A target that has gone by itself still ends a weak focus; with none at all, nothing may be touched.
        if (_target is null || (!_target && _guideType == GuideType.Force))
            return true;
        var isInside = _target && RectTools.Contains(_target, screenPoint, camera);
        if (_isClick)
        {
            _isClick = false;
            if (!isInside && _guideType == GuideType.Weak)
                _bWeakClick = true;
            else if (!isInside)
                PlayFocusAni();
        }
        if (Input.ButtonPressed(0))
            bClickTarget = isInside;
        else if (Input.ButtonReleased(0))
        {
            _bWeakClick |= _guideType == GuideType.Weak;
            bToInvokeClick |= _guideType == GuideType.Force && isInside && bClickTarget;
        }
        if (_guideType == GuideType.Force)
            return !isInside;
        _bWeakClickTarget = isInside;
        return false;
    }

    protected override void OnInit()
    {
        base.OnInit();
        _sourceImage = GetComponent<Image>();
        if (!_sourceImage)
            return;
        _focusRect = FocusHoles.Make(new UIFocusMaterialRect(), _materialRect);
        _focusCir = FocusHoles.Make(new UIFocusMaterialCircular(), _materialCir);
        _focusRect?.SetDriveFinishCallback(OnDriveFinish);
        _focusCir?.SetDriveFinishCallback(OnDriveFinish);
        ClickListenerHelper.AddClick(_sourceImage, OnClick, false, 0.1f);
    }

    protected override void OnDeinit()
    {
        base.OnDeinit();
        Clear();
        if (_sourceImage)
            ClickListenerHelper.RemoveClick(_sourceImage, OnClick);
    }

    protected override void OnDisable() => ClearFocusType();

    protected override void Update()
    {
        if (_focusShapeType != FocusShapeType.None && _UIFocusMaterial is { } hole)
        {
            if (_isPlayingFocusAni)
                hole.DriveMaterialSlider();
            else
            {
                InitMat();
                hole.SetTargetSlider();
            }
        }
        if (_bWeakClick)
        {
            _bWeakClick = false;
            ClearFocusType();
            HoleClick?.Invoke((int)_guideType, _bWeakClickTarget);
        }
        else if (bToInvokeClick)
        {
            bToInvokeClick = false;
            OnTargetClick();
        }
    }

    private void OnDriveFinish() => _isPlayingFocusAni = false;

    private void InitMat()
    {
        if (_target && _UIFocusMaterial is { } hole)
            FocusHoles.Begin(hole, _target, _corners, 0, _smoothTime);
    }

    private void Look(IUIFocusMaterial? hole, Material? material, Color color)
    {
        _UIFocusMaterial = hole;
        if (!_sourceImage)
            return;
        _sourceImage.Material = material;
        _sourceImage.Color = color;
    }
}
