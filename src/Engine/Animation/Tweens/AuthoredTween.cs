using System;

namespace Brimhold.Engine;

public enum AuthoredTweenKind
{
    Scale,
    LocalPosition,
    LocalRotation,
    AnchoredPosition,
    Alpha,
    Color,
    Fill,
}

/// <summary>A tween that content gives to an object. Code finds it by its id.</summary>
public sealed class AuthoredTween : Behaviour
{
    [Stored] private string id = "";
    [Stored] private AuthoredTweenKind kind;

    /// <summary>A vector, Euler degrees, or in x the alpha or amount.</summary>
    [Stored] private Vector3 to;

    [Stored] private Color color = Color.White;
    [Stored] private float seconds = 1;
    [Stored] private float delay;
    [Stored] private Ease ease;

    /// <summary>Takes the place of the ease.</summary>
    [Stored] private Curve? curve;

    /// <summary>How often it runs; below 0 without end.</summary>
    [Stored] private int rounds = 1;

    [Stored] private bool thereAndBack;
    [Stored] private bool ignoreTimeScale;
    [Stored] private bool playAutomatically = true;

    private Tween? tween;

    public string Id => id;

    /// <summary>Null until it has been played, or where the object lacks what is to be changed.</summary>
    public Tween? Tween => tween;

    /// <summary>Those with that id on the object and the active ones below it.</summary>
    public static AuthoredTween[] Find(GameObject root, string id) =>
        Array.FindAll(root.GetComponentsInChildren<AuthoredTween>(), t => t.id == id);

    public void Restart()
    {
        tween ??= Create();
        // Whoever has ended all tweens of the object meant those that ran.
        tween?.Revive();
        tween?.Restart();
    }

    public void Rewind()
    {
        tween?.Revive();
        tween?.Rewind();
    }

    public void Pause() => tween?.Pause();

    protected internal override void OnEnable()
    {
        if (playAutomatically)
            Restart();
    }

    protected internal override void OnDisable() => tween?.Pause();

    protected internal override void OnDestroy() => tween?.Kill();

    private Tween? Create()
    {
        var made = kind switch
        {
            AuthoredTweenKind.Scale => Tweens.Scale(Transform, to, seconds),
            AuthoredTweenKind.LocalPosition => Tweens.LocalMove(Transform, to, seconds),
            AuthoredTweenKind.LocalRotation => Tweens.LocalRotate(Transform, to, seconds),
            AuthoredTweenKind.AnchoredPosition when Transform is RectTransform rect => Tweens.AnchoredMove(rect, new Vector2(to.x, to.y), seconds),
            AuthoredTweenKind.Alpha when GetComponent<CanvasGroup>() is { } group => Tweens.Fade(group, to.x, seconds),
            AuthoredTweenKind.Alpha when GetComponent<Graphic>() is { } graphic => Tweens.Fade(graphic, to.x, seconds),
            AuthoredTweenKind.Color when GetComponent<Graphic>() is { } graphic => Tweens.Color(graphic, color, seconds),
            AuthoredTweenKind.Fill when GetComponent<Image>() is { } image => Tweens.Fill(image, to.x, seconds),
            _ => null,
        };
        if (made is null)
        {
            EngineLog.Warn($"The tween \"{id}\" of \"{Name}\" has nothing there whose {kind} it could change");
            return null;
        }
        made.SetEase(ease).SetDelay(delay).SetRounds(rounds, thereAndBack).SetTarget(GameObject).Keep().BindTo(this);
        if (curve is { KeyCount: > 0 })
            made.SetEase(curve);
        return ignoreTimeScale ? made.IgnoreTimeScale() : made;
    }
}
