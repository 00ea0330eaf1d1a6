/*
 * Plays short effects on randomly chosen clouds and brightens those clouds meanwhile.
 * PlayEffectAtClouds records each effect twice: with its end time in m_vActiveEffects, and as an
 * exposure with its own clock. UpdateFrame first works out the brightness, then draws, then
 * returns ended effects to a pool, and lastly starts a new burst if one is due.
 * GenerateCloudMatrices drops running exposures but leaves the effects playing, and EndEffects
 * destroys both playing and pooled ones.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Audio;

namespace Brimhold.Game.WorldMap;

// Effects that play on clouds now and then, such as lightning. The cloud lights up with them.
public partial class ClusterCloudEffect
{
    public GameObject? effectPrefab;

    /// <summary>Seconds.</summary>
    public float effectDuration = 5;

    /// <summary>The least and the most effects at once.</summary>
    public Vector2Int effectRandomCnt = new(1, 5);

    /// <summary>Degrees about the upright axis.</summary>
    public Vector2 effectAngleRange = new(0, 360);
    public Vector2 effectScaleRange = new(0.8f, 1.2f);
    public bool autoEfect;

    /// <summary>Seconds.</summary>
    public float autoEffectInterval = 10;

    /// <summary>How bright the cloud is, from the effect's begin (0) to its end (1).</summary>
    public Curve? colorExposureCurve;

    /// <summary>The name of an event.</summary>
    [NamesSound] public string cloudEffectSound = "";

    /// <summary>
    /// The time is the number of seconds since the effect began.
    /// </summary>
    private record struct ColorExposure(int cloudIndex, float time);

    private readonly List<ColorExposure> m_vExposureControlls = [];
    private readonly Stack<GameObject> m_vEffectPool = [];
    private readonly List<(GameObject Effect, double Ends)> m_vActiveEffects = [];
    /// <summary>
    /// Negative until the first wait has been drawn.
    /// </summary>
    private float m_fAutoEffectTimer = -1;

    internal int EffectsPlaying => m_vActiveEffects.Count;

    internal int EffectsAtRest => m_vEffectPool.Count;

    /// <summary>
    /// Needs GenerateCloudMatrices to have run, as the array is null before, and an index below the
    /// number of clouds.
    /// </summary>
    internal float BrightnessOf(int cloud) => m_arrColorExposures![cloud].x;

    public void PlayEffectAtClouds()
    {
        if (!effectPrefab || m_arrMatrices is not { Length: > 0 })
            return;
        // The upper bound is exclusive, hence the + 1: (1, 5) draws from 1 up to 5 effects. Two of
        // them may land on the same cloud.
        for (var left = GameRandom.Range(effectRandomCnt.x, effectRandomCnt.y + 1); left > 0; left--)
        {
            var effect = TakeEffect();
            var cloud = GameRandom.Range(0, m_arrMatrices.Length);
            PlaceEffect(effect.Transform, m_arrMatrices[cloud]);
            effect.SetActive(true);
            m_vActiveEffects.Add((effect, Time.GameTime + effectDuration));
            m_vExposureControlls.Add(new ColorExposure(cloud, 0));
            if (!string.IsNullOrEmpty(cloudEffectSound))
                AudioHelper.PostEventByName(cloudEffectSound, effect);
        }
    }

    private GameObject TakeEffect()
    {
        // Pooled objects may have been destroyed in the meantime; those are skipped until a living
        // one turns up or the pool is empty.
        while (m_vEffectPool.TryPop(out var idle))
        {
            if (idle)
                return idle;
        }
        return Copy(effectPrefab!);
    }

    private void PlaceEffect(Transform effect, in Matrix4x4 cloud)
    {
        // The matrix's first three columns are the cloud's turned axes, and their lengths are its
        // scale. A cloud scaled by 40 has columns of length 40, which a random factor of 1.1 makes
        // 44 for the effect.
        Vector3 right = (Vector3)cloud.GetColumn(0), up = (Vector3)cloud.GetColumn(1), ahead = (Vector3)cloud.GetColumn(2);
        effect.SetParent(Transform, false);
        var turn = Quaternion.AngleAxis(GameRandom.Range(effectAngleRange.x, effectAngleRange.y), Vector3.Up);
        // Multiplied on the right, the turn is about the cloud's own up axis, so the effect keeps
        // the cloud's tilt.
        effect.SetPositionAndRotation(cloud.Position, Quaternion.LookRotation(ahead, up) * turn);
        effect.LocalScale = new Vector3(right.Length, up.Length, ahead.Length) * GameRandom.Range(effectScaleRange.x, effectScaleRange.y);
    }

    private void FreeEffects()
    {
        // Runs backwards, because RemoveAt moves the later entries down.
        for (var i = m_vActiveEffects.Count - 1; i >= 0; i--)
        {
            var (effect, ends) = m_vActiveEffects[i];
            if (effect && Time.GameTime < ends)
                continue;
            m_vActiveEffects.RemoveAt(i);
            if (!effect)
                continue;
            effect.SetActive(false);
            // The pool holds no more than the largest burst needs. With a limit of 5, an effect
            // that ends while five are at rest is destroyed.
            if (m_vEffectPool.Count < effectRandomCnt.y)
                m_vEffectPool.Push(effect);
            else
                Destroy(effect);
        }
    }

    private void EndEffects()
    {
        foreach (var (effect, _) in m_vActiveEffects)
            Destroy(effect);
        foreach (var effect in m_vEffectPool)
            Destroy(effect);
        m_vActiveEffects.Clear();
        m_vEffectPool.Clear();
    }

    private void UpdateExposures()
    {
        if (m_arrColorExposures == null)
            return;
        // Clears the dissolve and turn values as well, so this has to run before UpdateDisslove,
        // which sets them again while the clouds dissolve.
        Array.Clear(m_arrColorExposures);
        // Keeps the division below from dividing by zero.
        var duration = MathF.Max(effectDuration, 0.01f);
        var kept = 0;
        // In the order in which they began, so that the last one on a cloud sets its brightness.
        for (var i = 0; i < m_vExposureControlls.Count; i++)
        {
            var (cloud, time) = m_vExposureControlls[i];
            // Drops exposures that have ended, and those for clouds beyond the end of the array.
            if (time >= duration || cloud >= m_arrColorExposures.Length)
                continue;
            // Advanced after the check, so the end is still shown once: with a duration of 5, 4.99
            // becomes 5.01, counts as 1 through the clamp, and is dropped in the next frame.
            time += Time.DeltaTime;
            // Entries that stay move forward within the list. kept never exceeds i, so no unread
            // entry is overwritten.
            m_vExposureControlls[kept++] = new ColorExposure(cloud, time);
            m_arrColorExposures[cloud].x = colorExposureCurve is { KeyCount: > 0 } curve
                ? curve.Evaluate(Maths.Clamp01(time / duration))
                : MathF.Sin(Maths.Clamp01(90 * time / duration));
        }
        // Cuts off the leftover tail: of five entries with two dropped, kept is 3 and the last two
        // go.
        m_vExposureControlls.RemoveRange(kept, m_vExposureControlls.Count - kept);
    }

    private void BurstWhenDue()
    {
        // The first wait is a random part of the interval, so groups that start together don't all
        // flash together. Later waits are the full interval.
        if (m_fAutoEffectTimer < 0)
            m_fAutoEffectTimer = GameRandom.Range(0, autoEffectInterval);
        // Counts only in frames in which UpdateFrame allows bursts; otherwise the wait stands
        // still.
        m_fAutoEffectTimer -= Time.DeltaTime;
        if (m_fAutoEffectTimer > 0)
            return;
        PlayEffectAtClouds();
        m_fAutoEffectTimer = autoEffectInterval;
    }
}
