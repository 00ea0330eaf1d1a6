/*
 * Moves an actor at even speed along straight stretches, in the time that the clip lasts. The way
 * is planned once, when the actor is bound on entry or on a later frame, and kept in a pooled list
 * with its total length; each frame turns the time into a distance along it, then sets rotation,
 * place and, if wanted, the ground request. Leaving only drops the plan.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>The actor walks along straight stretches, looks where he goes, and stays where he has arrived.</summary>
public class TransformMovePathClip : ABaseClip
{
    public const ushort TypeId = 4;

    /// <summary>He finds the way himself, to any one of the points.</summary>
    public bool autoFindPath;
    /// <summary>The way begins where he stands, not at the first point.</summary>
    public bool startFromNowPosition;
    /// <summary>He goes on the ground, whatever height the way has.</summary>
    public bool terrianHeight;
    public List<Vector3>? vPaths;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new TransformMovePathDriver();
}

public class TransformMovePathDriver : ACutsceneDriver
{
    /// <summary>
    /// Stretches no longer than this are skipped: they give no usable direction, and one of length
    /// 0 would be divided by.
    /// </summary>
    private const float ShortestChord = 0.001f;

    /// <summary>Where one goes who finds his way himself and isn't told where to.</summary>
    private static readonly Vector3 usualGoal = new(0, 0, 5);

    /// <summary>
    /// Shared by all drivers as scratch space; Plan copies the corners out before it returns, so no
    /// driver relies on it later.
    /// </summary>
    private static readonly NavPath ms_NavPath = new();

    private ICutsceneObject? m_Object;
    private List<Vector3>? m_pathPoints;
    private float totalLength;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        Forget();
        CheckApplayObject(track, frame);
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        // A single point makes no way, so he is neither moved nor turned.
        if (!CheckApplayObject(track, frame) || m_pathPoints is not { Count: > 1 })
            return true;
        var seconds = frame.clip!.GetDuration();
        // A clip without duration counts as one second, which avoids a division by 0. Time beyond
        // the end is cut to 1 and leaves him at the last point.
        var position = EvaluatePath(m_pathPoints, Maths.Clamp01(frame.subTime / (seconds > 0 ? seconds : 1)), out var way);
        // The direction stays zero when every stretch was skipped; he then keeps his rotation.
        if (way.SqrLength > 0.0001f)
            CutsceneObjectUtil.SetParamQuaternion(m_Object, Quaternion.LookRotation(way));
        CutsceneObjectUtil.SetParamPosition(m_Object, position);
        if (frame.clip.Cast<TransformMovePathClip>()!.terrianHeight)
            CutsceneObjectUtil.SetParamTerrainHeightCheck(m_Object);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        Forget();
        return true;
    }

    public override void OnDestroy() => Forget();

    /// <summary>Plans the way as soon as the actor is there.</summary>
    private bool CheckApplayObject(CutsceneTrack track, in FrameData frame)
    {
        if (CutsceneUtil.IsThere(m_Object))
            return true;
        Forget();
        m_Object = track.GetActor();
        if (m_Object is null)
            return false;
        m_pathPoints = ListPool<Vector3>.Get();
        Plan(frame.clip.Cast<TransformMovePathClip>()!, m_Object, m_pathPoints);
        for (var i = 1; i < m_pathPoints.Count; i++)
            totalLength += Vector3.Distance(m_pathPoints[i - 1], m_pathPoints[i]);
        return true;
    }

    private static void Plan(TransformMovePathClip clip, ICutsceneObject actor, List<Vector3> way)
    {
        var sceneObject = actor.GetUniyObject() is { IsDestroyed: false } found ? found : null;
        if (clip.autoFindPath)
        {
            if (sceneObject is null)
                return;
            var from = sceneObject.Transform.Position;
            // The goal is drawn at each planning, so entering the clip again may lead elsewhere.
            var to = clip.vPaths is { Count: > 0 } goals ? goals[GameRandom.Range(0, goals.Count)] : usualGoal;
            // Without a complete path he goes straight to the goal.
            if (Navigation.FindPath(from, to, ms_NavPath) && ms_NavPath.IsComplete)
                way.AddRange(ms_NavPath.Corners);
            else
                way.AddRange(from, to);
        }
        else if (clip.vPaths is { Count: > 0 } points)
        {
            if (clip.startFromNowPosition)
            {
                // The first point serves as the starting value. If it stays, it stands in the way
                // twice, and EvaluatePath skips the empty stretch between.
                var from = points[0];
                if (sceneObject is not null)
                    from = sceneObject.Transform.Position;
                else
                    CutsceneObjectUtil.GetParamPosition(actor, ref from);
                way.Add(from);
            }
            way.AddRange(points);
        }
    }

    /// <param name="way">The direction of the stretch on which he is.</param>
    private Vector3 EvaluatePath(List<Vector3> points, float t, out Vector3 way)
    {
        // With stretches of 2 and 6 and t = 0.5, 4 is left; the first takes 2, and the remaining 2
        // lie a third along the second.
        var left = totalLength * t;
        way = default;
        for (var i = 1; i < points.Count; i++)
        {
            var chord = points[i] - points[i - 1];
            var length = chord.Length;
            if (length <= ShortestChord)
                continue;
            way = chord;
            if (left <= length)
                return points[i - 1] + chord * (left / length);
            left -= length;
        }
        // Reached when rounding or skipped stretches leave a rest; the direction is that of the
        // last usable stretch.
        return points[^1];
    }

    private void Forget()
    {
        // The list goes back to the pool before the field is cleared, and the length returns to 0
        // because the next planning adds to it.
        ListPool<Vector3>.Release(m_pathPoints);
        (m_Object, m_pathPoints, totalLength) = (null, null, 0);
    }
}
