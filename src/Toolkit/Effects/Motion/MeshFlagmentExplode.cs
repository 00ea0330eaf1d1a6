/*
 * Breaks an object into flying pieces and can make it whole again for another go. Awake copies the
 * whole model; the first ExplodeFragments copies the pieces, notes how each lies, and swaps the
 * two by scale. Each blow takes the nearest pieces still in place and hands them to
 * m_physicsFragments, whose entries Update then moves in world space with its own arithmetic.
 * ResetFragments puts the noted places back and empties the records, so the same copies serve the
 * next break.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace GameApp.Effect;

/// <summary>
/// Something that breaks. It is shown whole until it is hit; then its pieces fly off, those nearest to the blow first, and more with each
/// further blow.
/// </summary>
public class MeshFlagmentExplode : Behaviour
{
    private struct FragmentPhysics
    {
        public Transform fragment;
        public Vector3 position, velocity;
        public float time;
    }

    /// <summary>How a piece lies in the whole.</summary>
    private readonly record struct FragmentInitial(Vector3 position, Quaternion rotation, Vector3 scale);

    public GameObject? noramlPrefab;

    /// <summary>The same in pieces: each is a child.</summary>
    public GameObject? explodePrefab;

    /// <summary>How many fly off at a blow that doesn't say it.</summary>
    public int explodeCount = 5;

    /// <summary>A note of the author.</summary>
    public int fragmentCount = 20;

    /// <summary>The least and the greatest speed, sideways and upwards.</summary>
    public Vector2 explodeForce = new(500, 600);
    public Vector2 explodeUpForce = new(80, 120);

    public float gravity = -120;

    /// <summary>What is left of the speed sideways after each frame.</summary>
    public float drag = 0.98f;

    /// <summary>How much chance there is in the direction.</summary>
    public float explodeDir = 0.7f;

    /// <summary>A piece's size over the seconds of its flight.</summary>
    public Curve explodeScaleCurve = new(new CurveKey(0, 1), new CurveKey(1, 0));

    /// <summary>Its turns.</summary>
    public Curve explodeRotateCurve = new(new CurveKey(0, 0), new CurveKey(2, -60), new CurveKey(5, 60));

    private readonly List<Transform> candidates = [];
    private readonly List<FragmentPhysics> m_physicsFragments = [];
    /// <summary>
    /// Pieces already released since the last reset. Without it a second blow would release a piece
    /// again, and two flight entries would move it.
    /// </summary>
    private readonly HashSet<Transform> m_explodedFragments = [];
    /// <summary>
    /// Kept in the pieces' local space, so a reset is right wherever the object has moved since.
    /// </summary>
    private readonly Dictionary<Transform, FragmentInitial> m_initialPositions = [];
    private GameObject? m_pCurrentInstance, m_pCurrentExplodeInstance;
    private bool m_isExploded;

    /// <param name="explodePosition">Where it is hit, in the world.</param>
    /// <param name="explodeCnt">How many pieces fly off; 0: <see cref="explodeCount"/>.</param>
    public void ExplodeFragments(Vector3 explodePosition, int explodeCnt)
    {
        // Must come before any distance is measured: after a reset the pieces' root has scale
        // zero, which would draw all their world positions together in one point.
        if (!m_isExploded)
            ShowPieces();
        // A failed first blow leaves m_isExploded false, so the whole model stays in view and the
        // next blow tries again.
        if (!m_pCurrentExplodeInstance)
        {
            Log.Warn("\"{0}\" has no pieces to break into", Name);
            return;
        }
        m_isExploded = true;
        candidates.Clear();
        foreach (var piece in m_pCurrentExplodeInstance.Transform)
        {
            if (!m_explodedFragments.Contains(piece))
                candidates.Add(piece);
        }
        // With 20 pieces and explodeCnt 0, five go by default; a next blow of 30 then gets the 15
        // left.
        var count = Math.Min(explodeCnt >= 1 ? explodeCnt : explodeCount, candidates.Count);
        for (var i = 0; i < count; i++)
        {
            // A selection sort that stops after count places; those before i are already released.
            // Squared distances 9, 4, 1 with count 2 become 1, 4, 9, and the first two go.
            var nearest = NearestFrom(i, explodePosition);
            (candidates[i], candidates[nearest]) = (candidates[nearest], candidates[i]);
            Release(candidates[i], explodePosition);
        }
    }

    /// <summary>Makes it whole again, also for the next blow.</summary>
    public void ResetFragments()
    {
        Show(m_pCurrentExplodeInstance, false);
        Show(m_pCurrentInstance, true);
        foreach (var (piece, initial) in m_initialPositions)
        {
            if (piece)
                (piece.LocalPosition, piece.LocalRotation, piece.LocalScale) = initial;
        }
        m_physicsFragments.Clear();
        m_explodedFragments.Clear();
        m_isExploded = false;
    }

    public void DestroyInstance(GameObject? instance) => Destroy(instance);

    protected override void Awake()
    {
        if (!noramlPrefab)
            return;
        m_pCurrentInstance = Copy(noramlPrefab, Transform);
        (m_pCurrentInstance.Transform.LocalPosition, m_pCurrentInstance.Transform.LocalRotation) = (default, Quaternion.Identity);
        Transform.LocalScale = Vector3.One;
    }

    protected override void Update()
    {
        if (m_isExploded)
            UpdateFrame();
    }

    private void ShowPieces()
    {
        if (!m_pCurrentExplodeInstance && explodePrefab)
        {
            m_pCurrentExplodeInstance = Copy(explodePrefab, Transform);
            m_pCurrentExplodeInstance.Transform.SetPositionAndRotation(Transform.Position, Transform.Rotation);
            CacheInitialPositions(m_pCurrentExplodeInstance.Transform);
        }
        if (!m_pCurrentExplodeInstance)
            return;
        Show(m_pCurrentExplodeInstance, true);
        Show(m_pCurrentInstance, false);
    }

    private void CacheInitialPositions(Transform pieces)
    {
        m_initialPositions.Clear();
        foreach (var piece in pieces)
            m_initialPositions[piece] = new FragmentInitial(piece.LocalPosition, piece.LocalRotation, piece.LocalScale);
    }

    private int NearestFrom(int first, Vector3 place)
    {
        var nearest = first;
        var least = float.MaxValue;
        for (var i = first; i < candidates.Count; i++)
        {
            var distance = (candidates[i].Position - place).SqrLength;
            if (distance < least)
                (nearest, least) = (i, distance);
        }
        return nearest;
    }

    private void Release(Transform piece, Vector3 blow)
    {
        var position = piece.Position;
        // The random part is at most 0.7 long beside a unit vector, so by default it turns the
        // direction by no more than about 44 degrees.
        var direction = ((blow - position).Normalized + GameRandom.InsideUnitSphere * explodeDir).Normalized;
        var speed = GameRandom.Range(explodeForce.x, explodeForce.y);
        var upwards = GameRandom.Range(explodeUpForce.x, explodeUpForce.y);
        // Only the sideways parts of direction count: with (0.6, 0.8, 0) and speed 500 the piece
        // gets 300 along x, and its rise comes from upwards alone.
        m_physicsFragments.Add(new FragmentPhysics
        {
            fragment = piece,
            position = position,
            velocity = new Vector3(direction.x * speed, upwards, direction.z * speed),
        });
        m_explodedFragments.Add(piece);
    }

    private void UpdateFrame()
    {
        var seconds = Time.DeltaTime;
        for (var i = 0; i < m_physicsFragments.Count; i++)
        {
            // A copy of the struct, so changes are lost unless written back at the end of the
            // loop.
            var piece = m_physicsFragments[i];
            if (!piece.fragment)
                continue;
            piece.time += seconds;
            piece.velocity.y += gravity * seconds;
            piece.position += new Vector3(piece.velocity.x * drag, piece.velocity.y, piece.velocity.z * drag) * seconds;
            piece.fragment.Position = piece.position;
            if (explodeScaleCurve is { KeyCount: > 0 })
            {
                // Replaces the piece's own scale rather than multiplying it, which is why a reset
                // needs the noted one.
                var size = explodeScaleCurve.Evaluate(piece.time);
                piece.fragment.LocalScale = new Vector3(size, size, size);
            }
            if (explodeRotateCurve is { KeyCount: > 0 })
            {
                // The curve counts whole turns: -60 at 2 seconds is -21600 degrees, on each axis.
                var angle = explodeRotateCurve.Evaluate(piece.time) * 360;
                piece.fragment.LocalEulerAngles = new Vector3(angle, angle, angle);
            }
            piece.velocity.x *= drag;
            piece.velocity.z *= drag;
            m_physicsFragments[i] = piece;
        }
    }

    private static void Show(GameObject? instance, bool isShown)
    {
        // Hides by scale, so the object stays active. Showing sets scale one, whatever the prefab
        // had.
        if (instance)
            instance.Transform.LocalScale = isShown ? Vector3.One : default;
    }
}
