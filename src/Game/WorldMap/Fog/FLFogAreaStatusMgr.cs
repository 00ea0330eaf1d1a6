using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Knows the fog areas below its object, and leads the port into which fog is drawn: a sector of the world that is open in the
/// clouds' mask, and towards which effects fly from what has been unlocked.
/// </summary>
public class FLFogAreaStatusMgr : Behaviour
{
    private const float ArrivedSqr = 0.1f, VisibleSqr = 0.001f;

    private static readonly int absorbParams = Shader.PropertyId("_AbsorbParams");

    /// <summary>Ends with its object, which is of a scene.</summary>
    private static FLFogAreaStatusMgr? ms_Instance;

    private readonly record struct Effect(ParticleSystem particleSystem, Transform rootTransform, double startTime);

    /// <summary>Whether some area changed in the last frame.</summary>
    public static bool FinalIsUpdated { get; private set; } = true;

    public GameObject? particleEffect;
    public Vector3 particleEffectScale = new(20, 20, 20);

    /// <summary>The port follows it.</summary>
    public Transform? transporter;

    /// <summary>Where an effect begins, as seen along the port's direction.</summary>
    public Vector3 absorbEffectOffset = new(0, 0, 160);
    public float m_AbsortRadius = 100;

    /// <summary>In degrees, of the whole opening.</summary>
    public float m_AbsortAngle = 60;

    /// <summary>From the port to where the effects fly.</summary>
    public Vector3 absortPosOffset;

    /// <summary>The part of the way that effects cover in a second.</summary>
    public float absortSpeed = 3;
    public float worldCellSize = 7;
    public float absortAdjustCellSize = 0.25f;
    public float absortRadiusOffset = 30;
    public float absortInnerFactor = 0.8f;
    public float absortMaskRadiusOffset = 10;
    public string WorldMaskName = WorldMaskManager.CLOUD_UNLOCK_MASK;

    /// <summary>The global texture by which the clouds' shaders read the mask.</summary>
    public string CloudUnlockMaskTex = "_CloudUnlockMaskTex";
    public int blurIteration = 1;
    public float blurStrength = 0.25f;

    private readonly Dictionary<int, FLFogAreaStatus> fogAreaStatuses = [];
    private readonly FogEffectPool m_vEffectPools = new();

    /// <summary>Effects under way, one for each cell from which they come.</summary>
    private readonly Dictionary<long, Effect> m_vSiteEffectHash = new(64);
    private readonly List<long> m_vSiteDestroy = [];
    private Vector3 m_AbsortPosition, m_AbsortDirection;

    /// <summary>The port has changed since it was last painted.</summary>
    private bool m_bDirtyAbsort;

    public Dictionary<int, FLFogAreaStatus> FogAreaStatuses => fogAreaStatuses;

    internal int EffectsUnderWay => m_vSiteEffectHash.Count;

    private bool HasMask => !string.IsNullOrEmpty(WorldMaskName) && !string.IsNullOrEmpty(CloudUnlockMaskTex);

    /// <param name="isGrid">Accepted; makes no difference.</param>
    public void SetState(int areaId, UnlockState state, bool isGrid = false)
    {
        if (!fogAreaStatuses.TryGetValue(areaId, out var area) || area.targetState == state)
            return;
        area.SetState(state);
        area.isUpdated = FinalIsUpdated = true;
    }

    public void SetAbsortPosition(float posX, float posY, float posZ) => Change(ref m_AbsortPosition, new Vector3(posX, posY, posZ));

    public void SetAbsortDirection(float dirX, float dirY, float dirZ) => Change(ref m_AbsortDirection, new Vector3(dirX, dirY, dirZ));

    public void SetAbsortPortParam(float radius, float angle, bool updateImediately = true)
    {
        if (m_AbsortRadius == radius && m_AbsortAngle == angle)
            return;
        (m_AbsortRadius, m_AbsortAngle, m_bDirtyAbsort) = (radius, angle, true);
        if (updateImediately)
            UpdateMask();
    }

    public Vector3 GetAbsortPosition() => m_AbsortPosition + absortPosOffset;

    public Vector3 GetAbsortDirection() => m_AbsortDirection;

    public float GetAbsortRadius() => m_AbsortRadius;

    public float GetAbsortAngle() => m_AbsortAngle;

    /// <summary>Opens the clouds over the port, if it has changed.</summary>
    public void UpdateMask()
    {
        if (!m_bDirtyAbsort)
            return;
        m_bDirtyAbsort = false;
        if (!HasMask)
            return;
        if (!WorldMaskManager.HasMaskData(WorldMaskName))
            WorldMaskManager.ApplayMaskData(WorldMaskName, CloudUnlockMaskTex);
        var radius = m_AbsortRadius + absortMaskRadiusOffset * 0.5f;
        WorldMaskManager.UpdateMask(
            WorldMaskName, m_AbsortPosition - m_AbsortDirection * absortMaskRadiusOffset, m_AbsortDirection, radius, radius, 0, m_AbsortAngle);
        if (blurIteration >= 1 && blurStrength > 0)
            WorldMaskManager.BlurMask(WorldMaskName, blurIteration, blurStrength);
    }

    /// <summary>Lets an effect fly from the place into the port, unless one from the same cell is still under way.</summary>
    /// <param name="areaId">Accepted; makes no difference.</param>
    public void UnlockBlockState(int areaId, float posX, float posY, float posZ)
    {
        if (!HasMask)
            return;
        UpdateMask();
        var cell = MathF.Max(worldCellSize * particleEffectScale.x * absortAdjustCellSize, 1);
        var key = (long)MathF.Floor(posX / cell) << 32 | (long)MathF.Floor(posZ / cell);
        if (m_vSiteEffectHash.ContainsKey(key) || Pool(Transform, out var root) is not { } particles || !root)
            return;
        particles.Time = 0;
        particles.Play();
        root.Position = Transform.Position + new Vector3(posX, posY, posZ) + m_AbsortDirection * absorbEffectOffset.z
            + Vector3.Cross(m_AbsortDirection, Vector3.Up) * absorbEffectOffset.x + Vector3.Up * absorbEffectOffset.y;
        m_vSiteEffectHash.Add(key, new Effect(particles, root, Time.GameTime));
    }

    /// <exception cref="ArgumentException">There is an area of this number.</exception>
    public void AddState(int areaId, FLFogAreaStatus statue)
    {
        fogAreaStatuses.Add(areaId, statue);
        var place = statue.Transform.Position;
        UnlockBlockState(areaId, place.x, place.y, place.z);
    }

    /// <summary>Forgets all areas, and the effects under way, which stay where they are.</summary>
    public void ClearState()
    {
        fogAreaStatuses.Clear();
        m_vSiteEffectHash.Clear();
    }

    /// <param name="controllTransform">Moves the effect.</param>
    /// <returns>null without a manager in the scene, or without an effect to take</returns>
    internal static ParticleSystem? Pool(Transform parentTransform, out Transform? controllTransform)
    {
        controllTransform = null;
        return ms_Instance
            ? ms_Instance.m_vEffectPools.Take(ms_Instance.particleEffect, ms_Instance.particleEffectScale, parentTransform, out controllTransform)
            : null;
    }

    internal static void Free(ParticleSystem? particleSystem, Transform? rootTransfrom)
    {
        if (!rootTransfrom)
            return;
        if (ms_Instance)
            ms_Instance.m_vEffectPools.Return(particleSystem, rootTransfrom, ms_Instance.Transform);
        else
            Destroy(rootTransfrom.GameObject);
    }

    protected override void Start()
    {
        ms_Instance = this;
        fogAreaStatuses.Clear();
        foreach (var area in GetComponentsInChildren<FLFogAreaStatus>(true))
        {
            fogAreaStatuses.TryAdd(area.areaId, area);
            (area.absorbPosition, area.absorbDirection, area.absorbSpeed) = (GetAbsortPosition(), m_AbsortDirection, absortSpeed);
            area.SetParticleEffectOffset(absorbEffectOffset);
        }
        FinalIsUpdated = true;
    }

    protected override void OnEnable() => FinalIsUpdated = true;

    protected override void OnDisable()
    {
        FinalIsUpdated = true;
        foreach (var effect in m_vSiteEffectHash.Values)
            Free(effect.particleSystem, effect.rootTransform);
        m_vSiteEffectHash.Clear();
        WorldMaskManager.ClearMask(WorldMaskName);
        // What was open has just been closed, the port too.
        m_bDirtyAbsort = true;
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(ms_Instance, this))
            ms_Instance = null;
        m_vEffectPools.Clear();
    }

    protected override void LateUpdate()
    {
        if (transporter)
            (m_AbsortDirection, m_AbsortPosition) = (transporter.Forward, transporter.Position);
        var goal = GetAbsortPosition();
        FindChanges(goal);
        MoveEffects(goal);
        m_vEffectPools.EndOld();
        var reach = m_AbsortRadius + absortRadiusOffset;
        Shader.SetGlobalVector(absorbParams, new Vector4(m_AbsortPosition.x, m_AbsortPosition.z, reach, reach * absortInnerFactor));
    }

    private void Change(ref Vector3 value, Vector3 to)
    {
        m_bDirtyAbsort |= !value.Equals(to);
        value = to;
    }

    private void FindChanges(Vector3 goal)
    {
        FinalIsUpdated = false;
        foreach (var area in fogAreaStatuses.Values)
        {
            // Scripts add areas of their own, which may have gone meanwhile.
            if (!area)
                continue;
            area.absorbPosition = goal;
            if (!area.isUpdated)
                continue;
            FinalIsUpdated = true;
            return;
        }
    }

    private void MoveEffects(Vector3 goal)
    {
        foreach (var (key, effect) in m_vSiteEffectHash)
        {
            var root = effect.rootTransform;
            if (!root)
            {
                m_vSiteDestroy.Add(key);
                continue;
            }
            root.Position = Vector3.Lerp(root.Position, goal, Time.DeltaTime * absortSpeed);
            root.Forward = m_AbsortDirection;
            root.LocalScale = particleEffectScale;
            if (particleEffectScale.SqrLength <= VisibleSqr || (root.Position - goal).SqrLength <= ArrivedSqr)
                m_vSiteDestroy.Add(key);
        }
        foreach (var key in m_vSiteDestroy)
        {
            m_vSiteEffectHash.Remove(key, out var effect);
            Free(effect.particleSystem, effect.rootTransform);
        }
        m_vSiteDestroy.Clear();
    }
}
