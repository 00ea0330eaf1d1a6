using System;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;
using Quarn.Base;
using Quarn.Modular.Job;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Resources;

/// <summary>
/// Hides registered objects that have been out of the scene camera's view for a while, and shows them as soon as any part comes back.
/// A job looks at their places, which the main thread keeps up to date; it switches only those that change.
/// </summary>
public class InstnaceCullingJob : TSingleton<InstnaceCullingJob>, IUpdate
{
    private const int FirstRoom = 32;
    private const float HideAfterSeconds = 5;

    /// <summary>Half a screen around the view still counts as seen.</summary>
    private const float ViewMargin = 1.5f;

    /// <summary>Sizes change seldom and cost a search, so each is taken anew only once in so many frames.</summary>
    private const int FramesPerMeasuring = 64;

    private readonly Dictionary<int, GameObject> m_entityMap = [];
    private readonly List<(int Id, bool IsVisible)> changes = [];
    private readonly List<Renderer> parts = [];
    private readonly CullingJob job;
    private int m_nJobGuide = -1;
    private Camera? m_CullingCamera;
    private int nextMeasured;

    // Shared with the job; guarded by the lock. The nodes in use come first.
    private readonly Lock gate = new();
    private InstanceNode[] m_vCityBuilding = [];
    private int nodeCount;
    private Matrix4x4 m_vCullingMatrix;
    private bool isCameraOn;

    private struct InstanceNode
    {
        /// <summary>Since when the object has been out of view, in whole seconds; 0 while it is seen.</summary>
        public float lastVisibleTime;
        public int buildingEntityId;
        public Vector3 position;

        /// <summary>Around all that it shows, seen from its <see cref="position"/>.</summary>
        public Bounds box;
        public bool isVisible;

        /// <summary>The main thread has not applied <see cref="isVisible"/> yet.</summary>
        public bool bDirty;
    }

    public InstnaceCullingJob() => job = new CullingJob(this);

    /// <summary>Elements of the interface are left alone.</summary>
    public static void AddInstance(GameObject? obj) => Instance.Add(obj);

    public static void RemoveInstance(GameObject? obj) => Instance.Remove(obj);

    public virtual void Update(float deltaTime)
    {
        if (m_entityMap.Count == 0)
            return;
        CheckJob();
        ApplyChanges();
        FollowObjects();
        if (m_CullingCamera == null)
            m_CullingCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);
        if (m_CullingCamera == null)
            return;
        var matrix = m_CullingCamera.CullingMatrix;
        lock (gate)
        {
            m_vCullingMatrix = matrix;
            isCameraOn = m_CullingCamera.enabled;
        }
    }

    /// <summary>Runs on a job thread.</summary>
    /// <param name="now">Whole seconds of a clock that only grows.</param>
    internal void RunPass(float now)
    {
        lock (gate)
        {
            var view = new Frustum(m_vCullingMatrix);
            for (var i = 0; i < nodeCount; i++)
            {
                ref var node = ref m_vCityBuilding[i];
                if (isCameraOn && IsSeen(view, node))
                {
                    node.lastVisibleTime = 0;
                    node.bDirty |= !node.isVisible;
                    node.isVisible = true;
                    continue;
                }
                if (node.lastVisibleTime <= 0)
                    node.lastVisibleTime = now;
                if (!node.isVisible || now - node.lastVisibleTime <= HideAfterSeconds)
                    continue;
                node.isVisible = false;
                node.bDirty = true;
            }
        }
    }

    protected override void OnDispose()
    {
        m_entityMap.Clear();
        CheckEmpty();
        base.OnDispose();
    }

    private void Add(GameObject? obj)
    {
        if (obj == null || obj.Transform is RectTransform || obj.Transform.Parent is RectTransform || !m_entityMap.TryAdd(obj.InstanceId, obj))
            return;
        ForgetDestroyed();
        var box = Measure(obj);
        lock (gate)
        {
            if (nodeCount == m_vCityBuilding.Length)
                Array.Resize(ref m_vCityBuilding, Math.Max(FirstRoom, 2 * nodeCount));
            m_vCityBuilding[nodeCount++] = new InstanceNode { buildingEntityId = obj.InstanceId, position = obj.Transform.Position, box = box, isVisible = obj.ActiveSelf };
        }
        CheckJob();
        IGameRoot.Running?.GameCore?.AddUpdate(this);
    }

    private bool IsSeen(in Frustum view, in InstanceNode node) =>
        CullingJob.PositionInView(m_vCullingMatrix, node.position, ViewMargin)
        || view.Sees(new Bounds { Center = node.position + node.box.Center, Extents = node.box.Extents });

    /// <summary>Objects move and grow while they are registered.</summary>
    private void FollowObjects()
    {
        lock (gate)
        {
            for (var i = 0; i < nodeCount; i++)
            {
                ref var node = ref m_vCityBuilding[i];
                if (m_entityMap.GetValueOrDefault(node.buildingEntityId) is { } obj && obj)
                    node.position = obj.Transform.Position;
            }
        }
        for (var left = nodeCount / FramesPerMeasuring + 1; left > 0 && nodeCount > 0; left--)
        {
            nextMeasured = (nextMeasured + 1) % nodeCount;
            if (m_entityMap.GetValueOrDefault(m_vCityBuilding[nextMeasured].buildingEntityId) is not { } obj || !obj)
                continue;
            var box = Measure(obj);
            lock (gate)
                m_vCityBuilding[nextMeasured].box = box;
        }
    }

    /// <summary>Hidden parts count, since all of them are off while the object is hidden.</summary>
    private Bounds Measure(GameObject obj)
    {
        var place = obj.Transform.Position;
        var box = new Bounds(place, default);
        obj.GetComponentsInChildren(true, parts);
        foreach (var part in parts)
            box.Encapsulate(part.Bounds);
        parts.Clear();
        box.Center -= place;
        return box;
    }

    private void Remove(GameObject? obj)
    {
        if (obj is null || !m_entityMap.Remove(obj.InstanceId))
            return;
        RemoveNode(obj.InstanceId);
        ForgetDestroyed();
        CheckEmpty();
    }

    private void ForgetDestroyed()
    {
        foreach (var (id, obj) in m_entityMap)
        {
            if (obj != null)
                continue;
            m_entityMap.Remove(id); // doesn't disturb the walk
            RemoveNode(id);
        }
    }

    private void RemoveNode(int id)
    {
        lock (gate)
        {
            var at = Array.FindIndex(m_vCityBuilding, 0, nodeCount, node => node.buildingEntityId == id);
            if (at >= 0)
                m_vCityBuilding[at] = m_vCityBuilding[--nodeCount];
        }
    }

    private void CheckJob()
    {
        if (m_nJobGuide < 0)
            m_nJobGuide = AJobSystem.jobSystem?.AddJob(job, null) ?? -1;
    }

    private void CheckEmpty()
    {
        if (m_entityMap.Count > 0)
            return;
        // Not under the lock: removing waits for a pass that may be running, and the pass needs the lock.
        if (m_nJobGuide >= 0)
            AJobSystem.jobSystem?.RemoveJob(m_nJobGuide);
        m_nJobGuide = -1;
        lock (gate)
        {
            m_vCityBuilding = [];
            nodeCount = 0;
        }
        IGameRoot.Running?.GameCore?.RemoveUpdate(this);
    }

    /// <summary>Showing and hiding runs the objects' hooks, which may register others, so it happens outside the lock.</summary>
    private void ApplyChanges()
    {
        lock (gate)
        {
            for (var i = 0; i < nodeCount; i++)
            {
                ref var node = ref m_vCityBuilding[i];
                if (node.bDirty)
                    changes.Add((node.buildingEntityId, node.isVisible));
                node.bDirty = false;
            }
        }
        for (var i = 0; i < changes.Count; i++)
            m_entityMap.GetValueOrDefault(changes[i].Id).CustomSetActive(changes[i].IsVisible);
        changes.Clear();
    }

    /// <summary>The part that runs off the main thread, as long as there is something to look at.</summary>
    public sealed class CullingJob(InstnaceCullingJob owner) : IJobUpdate
    {
        public bool OnJobUpdate(float fFrame, IJobTakeData? takeData)
        {
            owner.RunPass((float)Math.Floor(Time.RealTime));
            return true;
        }

        public int GetJob() => 0;

        public void OnJobComplete(IJobTakeData? takeData)
        {
        }

        /// <param name="clipMatrix">Projection x view.</param>
        /// <param name="factor">1 for the view itself, more for a margin around it.</param>
        public static bool PositionInView(Matrix4x4 clipMatrix, Vector3 worldPos, float factor)
        {
            var point = clipMatrix.MultiplyPoint(worldPos);
            return Math.Abs(point.x) < factor && Math.Abs(point.y) < factor && point.z <= factor;
        }
    }
}
