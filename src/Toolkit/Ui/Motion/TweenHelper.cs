using System;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Toolkit.Ui;

/// <summary>Starts tweens for scripts in one call. Times are in seconds, eases are the numbers of <see cref="Ease"/>; a callback gets the end that was reached.</summary>
public static class TweenHelper
{
    /// <summary>Scales to (1, 1, <paramref name="endValue"/>).</summary>
    public static Tween TweenScaleZ(Transform transform, float endValue, float duration, Action<float>? callback, int ease) =>
        Tweens.Scale(transform, new Vector3(1, 1, endValue), duration).SetEase(ease).OnComplete(Reaching(callback, endValue));

    /// <inheritdoc cref="TweenScaleZ"/>
    /// <param name="curveIndex">One of the start scene's curves; without it the usual ease counts. Likewise below.</param>
    public static Tween TweenScaleZCurve(Transform transform, float endValue, float duration, Action<float>? callback, int curveIndex) =>
        TweenScaleZ(transform, endValue, duration, callback, 0).SetEase(CurveAt(curveIndex));

    public static Tween TweenScale(Transform transform, Vector3 endValue, float duration, Action<Vector3>? callback, int ease) =>
        Tweens.Scale(transform, endValue, duration).SetEase(ease).OnComplete(Reaching(callback, endValue));

    public static Tween TweenScaleCurve(Transform transform, Vector3 endValue, float duration, Action<Vector3>? callback, int curveIndex) =>
        TweenScale(transform, endValue, duration, callback, 0).SetEase(CurveAt(curveIndex));

    /// <summary>Hands the setter one value after the other.</summary>
    public static Tween TweenTo(Action<float> setter, float startValue, float endValue, float duration, int ease) =>
        Tweens.Value(setter, startValue, endValue, duration).SetEase(Math.Max(0, ease));

    public static Tween TweenLocalMove(Transform transform, Vector3 endValue, float duration, Action<Vector3>? callback, int ease) =>
        Tweens.LocalMove(transform, endValue, duration).SetEase(ease).OnComplete(Reaching(callback, endValue));

    public static Tween TweenLocalMoveCurve(Transform transform, Vector3 endValue, float duration, Action<Vector3>? callback, int curveIndex) =>
        TweenLocalMove(transform, endValue, duration, callback, 0).SetEase(CurveAt(curveIndex));

    /// <summary>Moves in the world.</summary>
    public static void TweenMove(Transform transform, Vector3 endValue, float duration, Action<Vector3>? callback) =>
        Tweens.Move(transform, endValue, duration).OnComplete(Reaching(callback, endValue));

    /// <param name="pathType">A number of <see cref="PathKind"/>.</param>
    public static Tween TweenPath(Transform transform, Vector3[] path, float duration, int pathType, int ease, Action? callback) =>
        Tweens.LocalPath(transform, path, duration, (PathKind)pathType).SetEase(ease).OnComplete(callback);

    /// <summary>Counts up from 0 in whole numbers.</summary>
    public static void TweenTextNumber(TextGraphic text, float endValue, float duration) =>
        Tweens.Value(value => text.text = MathF.Floor(value).ToString("F0", CultureInfo.InvariantCulture), 0, endValue, duration).BindTo(text);

    /// <summary>Ends all tweens with that id where they were to end, without their callbacks.</summary>
    /// <returns>How many there were.</returns>
    // A script's number is a long one when it comes as an id.
    public static int KillTweenerByID(int id) => Tweens.Kill(id, true) + Tweens.Kill((long)id, true);

    /// <inheritdoc cref="KillTweenerByID"/>
    public static int KillTweener(Tween? tween) => tween is null ? 0 : Tweens.Kill(tween, true);

    /// <summary>Starts the tweens with that id which the element and the active ones below it were given by their screen.</summary>
    public static void PlayAllTweenAnimation(GameObject go, string id)
    {
        foreach (var tween in AuthoredTween.Find(go, id))
            tween.Restart();
    }

    public static void PlayAllTweenAnimation(UIWrapper wrapper, string id) => PlayAllTweenAnimation(wrapper.GameObject, id);

    /// <summary>Takes the same tweens back to their start, where they wait.</summary>
    public static void StopAllTweenAnimation(GameObject go, string id)
    {
        foreach (var tween in AuthoredTween.Find(go, id))
        {
            tween.Pause();
            tween.Rewind();
        }
    }

    public static void StopAllTweenAnimation(UIWrapper wrapper, string id) => StopAllTweenAnimation(wrapper.GameObject, id);

    private static Action? Reaching<T>(Action<T>? callback, T end) => callback is null ? null : () => callback(end);

    private static Curve? CurveAt(int index) => index >= 0 && GameConfig.HasInstance() ? GameConfig.Instance.GetAnimationCurve(index) : null;
}
