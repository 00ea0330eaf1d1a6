using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.Job;

namespace Quarn.Runtime.Driving.AStar;

/// <summary>Finds ways over maps of nodes on thread lane 0 and calls back on the main thread. The maps must not change meanwhile.</summary>
public class AStarJobSystem : TSingleton<AStarJobSystem>
{
    private const int PoolSize = 64;
    private const int RestMilliseconds = 500;

    private readonly Stack<FindPathThread> m_vPools = new(PoolSize);

    /// <param name="vPaths">From the first step to the goal; empty when there is no way. It is used again after the call: copy it.</param>
    public delegate void OnPathNodeFound(int worker, Vector3 freeEnd, int moveWay, List<Node> vPaths, string? actionName);

    /// <param name="workerId">Who wants to move; 0 makes the request void.</param>
    /// <param name="map">By x + mapLength * y.</param>
    /// <returns>The task's id for <see cref="AJobSystem.AbortJob"/>, or -1 when no job system is active. A callback may still come after an abort.</returns>
    public int FindPath(int workerId, Dictionary<int, Node> map, Node? startNode, Node? endNode, int mapLength, int mapWidth,
        Vector3 freeEnd, int moveWay, string? actionName, OnPathNodeFound? callback)
    {
        var request = m_vPools.Count > 0 ? m_vPools.Pop() : new FindPathThread();
        request.SetData(workerId, map, startNode, endNode, mapLength, mapWidth, freeEnd, moveWay, actionName, callback);
        request.SetFreeFunc(Free);
        var id = AJobSystem.jobSystem?.AddThread(request, RestMilliseconds, null) ?? -1;
        if (id == -1)
            Free(request);
        return id;
    }

    private void Free(FindPathThread request)
    {
        request.Clear();
        if (m_vPools.Count < PoolSize)
            m_vPools.Push(request);
    }

    /// <summary>One search; used again after its callback.</summary>
    public class FindPathThread : IThread
    {
        private readonly NodeSearch search = new();
        private readonly List<Node> m_vResultPaths = new(32);

        private int m_nWorkerId;
        private Dictionary<int, Node>? m_vMapNodes;
        private Node? m_pStartNode;
        private Node? m_pEndNode;
        private int m_nMapLength;
        private int m_nMapWidth;
        private Vector3 m_nFreeEnd;
        private int m_nMoveWay;
        private string? m_sActionName;
        private OnPathNodeFound? m_pCallback;
        private Action<FindPathThread>? m_onFree;

        public FindPathThread() => Clear();

        public void SetData(int workerId, Dictionary<int, Node>? map, Node? startNode, Node? endNode, int mapLength, int mapWidth,
            Vector3 freeEnd, int moveWay, string? actionName, OnPathNodeFound? callback)
        {
            Clear();
            m_nWorkerId = workerId;
            m_vMapNodes = map;
            m_pStartNode = startNode;
            m_pEndNode = endNode;
            m_nMapLength = mapLength;
            m_nMapWidth = mapWidth;
            m_nFreeEnd = freeEnd;
            m_nMoveWay = moveWay;
            m_sActionName = actionName;
            m_pCallback = callback;
        }

        public void SetFreeFunc(Action<FindPathThread>? onFree) => m_onFree = onFree;

        public bool IsValid() => m_nWorkerId != 0 && m_pStartNode != null && m_pEndNode != null && m_vMapNodes is { Count: > 0 };

        public void Clear()
        {
            m_nWorkerId = 0;
            m_vMapNodes = null;
            m_pStartNode = null;
            m_pEndNode = null;
            m_nMapLength = 0;
            m_nMapWidth = 0;
            m_nFreeEnd = new Vector3(float.NegativeInfinity, float.NegativeInfinity, float.NegativeInfinity);
            m_nMoveWay = 0;
            m_sActionName = null;
            m_pCallback = null;
            m_onFree = null;
            m_vResultPaths.Clear();
            search.Reset();
        }

        public int GetThread() => 0;

        /// <summary>The whole search in one slice.</summary>
        public bool OnThreadUpdate(float fFrame, IJobTakeData? takeData)
        {
            m_vResultPaths.Clear();
            try
            {
                if (IsValid())
                    search.Run(m_vMapNodes!, m_pStartNode!, m_pEndNode!, m_nMapLength, m_nMapWidth, m_vResultPaths);
            }
            catch (Exception e)
            {
                // Whoever asked would wait for ever.
                m_vResultPaths.Clear();
                EngineLog.Exception(e, $"finding a way for {m_nWorkerId}");
            }
            return false;
        }

        public void OnThreadComplete(IJobTakeData? takeData)
        {
            try
            {
                if (IsValid())
                    m_pCallback?.Invoke(m_nWorkerId, m_nFreeEnd, m_nMoveWay, m_vResultPaths, m_sActionName);
            }
            finally
            {
                m_onFree?.Invoke(this);
            }
        }
    }
}
