using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Effects;

/// <summary>What a fade works on: renderers, an element of the interface, or both.</summary>
public enum TargetType
{
    Particle = 1,
    UI = 2,
    ParticleAndUI = 3,
}

public enum FadeType
{
    None = 0,
    FadeIn = 1,
    FadeOut = 2,
    Reset = 3,
}

/// <summary>
/// Fades an effect in whenever it is shown, and out when it is told to: its alpha, size and place, each along its author's curves.
/// A curve needs two keys to count. All three share one clock, so starting one begins the others anew.
/// </summary>
public class EffectFade : Behaviour
{
    private const string strAlphaFade = "_AlphaFade";

    public TargetType _targetType = TargetType.Particle;

    /// <summary>A note of the author.</summary>
    public FadeType _fadeType;

    public Curve? _alphaFadeInCurve, _alphaFadeOutCurve;

    public bool _isScaleFadeInSeparateAxes;
    public Curve? _scaleFadeInCurve, _scaleFadeInXCurve, _scaleFadeInYCurve, _scaleFadeInZCurve;
    public bool _isScaleFadeOutSeparateAxes;
    public Curve? _scaleFadeOutCurve, _scaleFadeOutXCurve, _scaleFadeOutYCurve, _scaleFadeOutZCurve;

    // Places of particles, beside the object's parent.
    public Curve? _moveFadeInXCurve, _moveFadeInYCurve, _moveFadeInZCurve;
    public Curve? _moveFadeOutXCurve, _moveFadeOutYCurve, _moveFadeOutZCurve;

    // Corners of elements of the interface.
    public Curve? _offsetMinFadeInXCurve, _offsetMinFadeInYCurve, _offsetMaxFadeInXCurve, _offsetMaxFadeInYCurve;
    public Curve? _offsetMinFadeOutXCurve, _offsetMinFadeOutYCurve, _offsetMaxFadeOutXCurve, _offsetMaxFadeOutYCurve;

    private readonly List<Renderer> _renderers = [];
    private readonly CurveGroup scales = new(), moves = new(), offsets = new();
    private CanvasGroup? _canvasGroup;
    private RectTransform? _rectTransform;
    private Action? _fadeInCB, _fadeOutCB;
    private FadeType _alphaFadeType, _scaleFadeType, _moveFadeType;
    private Curve? alphas;
    private float _time;
    private float _initAlpha = 1;
    private Vector3 _initPos;

    /// <summary>Of an element, which keeps them when its parent gets another size.</summary>
    private Vector2 initAnchored, initSize;

    /// <summary>What its last move has left.</summary>
    private Vector3 movedTo;
    private Vector2 sizedTo;
    private Vector3 _initScale = Vector3.One;
    private bool isMoved, isScaled;

    private bool HasParticles => _targetType != TargetType.UI;

    private bool HasElement => _targetType != TargetType.Particle;

    /// <summary>Shows it as it was made, and fades it in.</summary>
    public void PlayFadeIn()
    {
        Reset();
        PlayAlphaFadeIn();
        PlayScaleFadeIn();
        PlayMoveFadeIn();
    }

    public void PlayFadeOut()
    {
        PlayAlphaFadeOut();
        PlayScaleFadeOut();
        PlayMoveFadeOut();
    }

    public void PlayAlphaFadeIn() => StartAlpha(FadeType.FadeIn, _alphaFadeInCurve);

    public void PlayAlphaFadeOut() => StartAlpha(FadeType.FadeOut, _alphaFadeOutCurve);

    public void PlayScaleFadeIn() => StartScale(FadeType.FadeIn, _isScaleFadeInSeparateAxes
        ? scales.Take(_scaleFadeInXCurve, _scaleFadeInYCurve, _scaleFadeInZCurve)
        : scales.Take(_scaleFadeInCurve, _scaleFadeInCurve, _scaleFadeInCurve));

    public void PlayScaleFadeOut() => StartScale(FadeType.FadeOut, _isScaleFadeOutSeparateAxes
        ? scales.Take(_scaleFadeOutXCurve, _scaleFadeOutYCurve, _scaleFadeOutZCurve)
        : scales.Take(_scaleFadeOutCurve, _scaleFadeOutCurve, _scaleFadeOutCurve));

    // With both targets the particles decide whether there is a move at all.
    public void PlayMoveFadeIn()
    {
        if (HasElement)
            PlayUIMoveFadeIn();
        if (HasParticles)
            PlayParticleMoveFadeIn();
    }

    public void PlayMoveFadeOut()
    {
        if (HasElement)
            PlayUIMoveFadeOut();
        if (HasParticles)
            PlayParticleMoveFadeOut();
    }

    public void PlayUIMoveFadeIn() => StartOffset(FadeType.FadeIn,
        offsets.Take(_offsetMinFadeInXCurve, _offsetMinFadeInYCurve, _offsetMaxFadeInXCurve, _offsetMaxFadeInYCurve));

    public void PlayUIMoveFadeOut() => StartOffset(FadeType.FadeOut,
        offsets.Take(_offsetMinFadeOutXCurve, _offsetMinFadeOutYCurve, _offsetMaxFadeOutXCurve, _offsetMaxFadeOutYCurve));

    public void PlayParticleMoveFadeIn() => StartMove(FadeType.FadeIn, moves.Take(_moveFadeInXCurve, _moveFadeInYCurve, _moveFadeInZCurve));

    public void PlayParticleMoveFadeOut() => StartMove(FadeType.FadeOut, moves.Take(_moveFadeOutXCurve, _moveFadeOutYCurve, _moveFadeOutZCurve));

    /// <param name="callback">Called whenever the last part of a fade-in has ended; never when no curve counts.</param>
    public void SetFadeInCallback(Action? callback) => _fadeInCB = callback;

    /// <inheritdoc cref="SetFadeInCallback"/>
    public void SetFadeOutCallback(Action? callback) => _fadeOutCB = callback;

    public void SetFadeType(FadeType fadeType) => _fadeType = fadeType;

    /// <summary>Alpha and size as they were when it was made, and the place where it was put last: one from the pool stands elsewhere each time.</summary>
    public void Reset()
    {
        SetAlphaFade(_initAlpha);
        if (isScaled)
            SetScaleFade(_initScale);
        if (isMoved)
        {
            NotePlace();
            Transform.LocalPosition = _initPos;
            if (_rectTransform)
                (_rectTransform.AnchoredPosition, _rectTransform.SizeDelta) = (initAnchored, initSize);
        }
        isScaled = isMoved = false;
    }

    /// <summary>Lets its particles and animations begin anew.</summary>
    public void RestartEffect() => EffectReplay.Below(GameObject, false);

    public void SetAlphaFade(float alpha)
    {
        if (HasElement)
            Group().Alpha = alpha;
        if (!HasParticles)
            return;
        foreach (var renderer in _renderers)
        {
            if (renderer && renderer.SharedMaterial is { IsDestroyed: false } material && material.HasProperty(strAlphaFade))
                MaterialParamKit.SetObjectFloatParam(renderer, strAlphaFade, alpha, true);
        }
    }

    public void SetScaleFade(Vector3 scale) => (Transform.LocalScale, isScaled) = (scale, true);

    public void SetMoveFade(Vector3 position)
    {
        NotePlace();
        Transform.LocalPosition = position;
        (movedTo, sizedTo, isMoved) = (Place, Size, true);
    }

    public void SetOffset(Vector2 offsetMin, Vector2 offsetMax)
    {
        if (!_rectTransform)
            return;
        NotePlace();
        (_rectTransform.OffsetMin, _rectTransform.OffsetMax) = (offsetMin, offsetMax);
        (movedTo, sizedTo, isMoved) = (Place, Size, true);
    }

    public void OnFadeInCallback()
    {
        if (HasEnded)
            _fadeInCB?.Invoke();
    }

    public void OnFadeOutCallback()
    {
        if (HasEnded)
            _fadeOutCB?.Invoke();
    }

    public void UpdateAlphaFade()
    {
        if (_alphaFadeType == FadeType.None)
            return;
        var last = alphas!.Keys[^1];
        var hasEnded = _time > last.time;
        var alpha = hasEnded ? last.value : alphas.Evaluate(_time);
        SetAlphaFade(_alphaFadeType == FadeType.FadeIn ? Math.Min(alpha, 1) : Math.Max(alpha, 0));
        if (hasEnded)
            End(ref _alphaFadeType);
    }

    public void UpdateScaleFade()
    {
        if (_scaleFadeType == FadeType.None)
            return;
        SetScaleFade(ToVector3(scales.At(_time, Transform.LocalScale)));
        if (_time >= scales.Length)
            End(ref _scaleFadeType);
    }

    public void UpdateMoveFade()
    {
        if (_moveFadeType == FadeType.None)
            return;
        var hasEnded = false;
        if (HasElement && offsets.IsUsed)
        {
            SetOffsets(offsets.At(_time, Offsets));
            hasEnded = _time >= offsets.Length;
        }
        if (HasParticles)
        {
            SetMoveFade(ToVector3(moves.At(_time, Transform.LocalPosition)));
            hasEnded |= _time >= moves.Length;
        }
        if (hasEnded)
            End(ref _moveFadeType);
    }

    protected override void Awake()
    {
        GameObject.GetComponentsInChildren(true, _renderers);
        if (HasElement)
        {
            _rectTransform = Transform as RectTransform;
            _initAlpha = Group().Alpha;
        }
        _initScale = Transform.LocalScale;
    }

    protected override void OnEnable() => PlayFadeIn();

    protected override void Update()
    {
        _time += Time.DeltaTime;
        UpdateAlphaFade();
        UpdateScaleFade();
        UpdateMoveFade();
    }

    /// <summary>Whoever has put it elsewhere since its last move wants it there. One that gets other words gets another size, but no other place.</summary>
    private void NotePlace()
    {
        if (!isMoved || !Place.Equals(movedTo))
            (_initPos, initAnchored) = (Transform.LocalPosition, (Vector2)Place);
        if (!isMoved || !Size.Equals(sizedTo))
            initSize = Size;
    }

    private Vector3 Place => _rectTransform ? _rectTransform.AnchoredPosition : Transform.LocalPosition;

    private Vector2 Size => _rectTransform ? _rectTransform.SizeDelta : default;

    private bool HasEnded => (_alphaFadeType, _scaleFadeType, _moveFadeType) == (FadeType.None, FadeType.None, FadeType.None);

    private Vector4 Offsets => _rectTransform
        ? new Vector4(_rectTransform.OffsetMin.x, _rectTransform.OffsetMin.y, _rectTransform.OffsetMax.x, _rectTransform.OffsetMax.y)
        : default;

    private void SetOffsets(Vector4 corners) => SetOffset(new Vector2(corners.x, corners.y), new Vector2(corners.z, corners.w));

    private void StartAlpha(FadeType direction, Curve? curve)
    {
        if (!Start(ref _alphaFadeType, direction, CurveGroup.IsUsable(curve)))
            return;
        alphas = curve;
        SetAlphaFade(curve![0].value);
    }

    private void StartScale(FadeType direction, bool isUsable)
    {
        if (Start(ref _scaleFadeType, direction, isUsable))
            SetScaleFade(ToVector3(scales.First(Transform.LocalScale)));
    }

    private void StartMove(FadeType direction, bool isUsable)
    {
        if (Start(ref _moveFadeType, direction, isUsable))
            SetMoveFade(ToVector3(moves.First(Transform.LocalPosition)));
    }

    // An element stands at its goal until the first step, so that layouts around it can take its measure.
    private void StartOffset(FadeType direction, bool isUsable)
    {
        if (Start(ref _moveFadeType, direction, isUsable && _rectTransform))
            SetOffsets(offsets.Last(Offsets));
    }

    private bool Start(ref FadeType part, FadeType direction, bool isUsable)
    {
        part = isUsable ? direction : FadeType.None;
        if (isUsable)
            _time = 0;
        return isUsable;
    }

    private void End(ref FadeType part)
    {
        var direction = part;
        part = FadeType.None;
        if (direction == FadeType.FadeIn)
            OnFadeInCallback();
        else
            OnFadeOutCallback();
    }

    private CanvasGroup Group()
    {
        if (!_canvasGroup)
            _canvasGroup = GetComponent<CanvasGroup>() ?? GameObject.AddComponent<CanvasGroup>();
        return _canvasGroup;
    }

    private static Vector3 ToVector3(Vector4 value) => new(value.x, value.y, value.z);
}

/// <summary>Gives all fades below its object the same note, for their author.</summary>
public class EffectFadePreview : Behaviour
{
    public FadeType _fadeType;

    public void PlayAll()
    {
        foreach (var fade in GetComponentsInChildren<EffectFade>())
            fade.SetFadeType(_fadeType);
    }
}
