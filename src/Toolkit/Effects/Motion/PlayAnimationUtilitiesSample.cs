/*
 * Plays a clip on the object's Animator through a graph that Update starts on a key press, with a
 * timed log after K, and destroys the last graph when disabled.
 */
using System;
using System.Collections;
using System.Globalization;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>For trying out a clip: the key I plays it forwards, K backwards and five times as fast.</summary>
public class PlayAnimationUtilitiesSample : Behaviour
{
    public AnimationClip? clip;

    private ClipGraph? playableGraph;
    private Animator? _animator;

    /// <param name="length">Seconds after which the callback comes.</param>
    public void AniPlay(float length, Action? callback) => StartRoutine(DelayAni(length, callback));

    public IEnumerator DelayAni(float length, Action? callback)
    {
        // An iterator: nothing runs, not even the wait, until StartRoutine steps through it.
        yield return new WaitSeconds(length);
        callback?.Invoke();
    }

    protected override void Start() => _animator = GetComponent<Animator>();

    protected override void Update()
    {
        if (!_animator || !clip)
            return;
        if (Input.KeyPressed(KeyCode.I))
            Play(_animator, clip, 1);
        if (!Input.KeyPressed(KeyCode.K))
            return;
        // The animator gives the pace and the graph's negative speed the direction, hence the
        // returned graph.
        Play(_animator, clip, 5).Speed = -1;
        var length = clip.Length;
        EngineLog.Error("时间为:" + length.ToString(CultureInfo.InvariantCulture));
        AniPlay(length, () => EngineLog.Error("完成回调时间为:" + length.ToString(CultureInfo.InvariantCulture)));
    }

    protected override void OnDisable() => playableGraph?.Destroy();

    private ClipGraph Play(Animator animator, AnimationClip played, float speed)
    {
        animator.Speed = speed;
        return playableGraph = ClipGraph.Play(animator, played);
    }
}
