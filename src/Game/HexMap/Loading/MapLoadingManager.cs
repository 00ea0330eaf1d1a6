using System;
using System.Collections.Generic;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>
/// Loads a map step by step. A step begins when all before it are finished: it runs its action, then waits for the assets that
/// were registered with it.
/// </summary>
public class MapLoadingManager : TSingleton<MapLoadingManager>
{
    private const string LOG_HEAD = "地图加载:";

    private readonly SortedList<LoadStepType, LoadingStep> m_loadingSteps = [];
    private Action<float>? m_LoadingCallback;
    private bool m_bLoading;

    /// <param name="callback">Gets the progress every frame, at the end 1.</param>
    public void StartLoading(Action<float>? callback)
    {
        if (m_bLoading || m_LoadingCallback != null)
            Log.Error("地图加载:StartLoading还在加载中，*******重复注册未处理*******");
        m_bLoading = true;
        m_LoadingCallback = callback;
    }

    /// <summary>Only while something is loading.</summary>
    public void RegisterLoadStep(LoadStepType stepType, Action? action)
    {
        if (!m_bLoading)
            return;
        var step = stepType == LoadStepType.Wait_Show ? new LoadingReplaceStep(action) : new LoadingStep(action);
        if (!m_loadingSteps.TryAdd(stepType, step))
            Log.Error("{0}重复注册{1}", LOG_HEAD, stepType);
        if (stepType == LoadStepType.Show)
            m_loadingSteps.Remove(LoadStepType.Wait_Show);
    }

    public void UnRegisterLoadStep(LoadStepType stepType) => m_loadingSteps.Remove(stepType);

    /// <summary>Has the proof's step wait until <see cref="LoadAssetFinish"/> has reported as many parts. Ignored when there is no such step.</summary>
    public void RegisterLoadAsset(MapLoadStepProof? proof, int maxStep)
    {
        if (!m_bLoading)
            return;
        if (proof == null)
            Log.Error("{0}AddUnit proof为空", LOG_HEAD);
        else if (m_loadingSteps.TryGetValue(proof.stepType, out var step))
            step.AddUnit(proof, maxStep);
    }

    public void LoadAssetFinish(MapLoadStepProof? proof, int step)
    {
        if (!m_bLoading)
            return;
        if (proof == null)
            Log.Warn("地图加载:LoadStepFinish proof为空");
        else if (m_loadingSteps.TryGetValue(proof.stepType, out var waiting))
            waiting.UnitLoadComplete(proof, step);
    }

    /// <summary>Once a frame. At most one step finishes in it.</summary>
    public void Update()
    {
        if (m_loadingSteps.Count == 0)
            return;
        var share = 1f / m_loadingSteps.Count;
        var progress = 0f;
        var finished = 0;
        // A step's action may add and remove steps, or end the whole load.
        for (var i = 0; i < m_loadingSteps.Count; i++)
        {
            var step = m_loadingSteps.GetValueAtIndex(i);
            var wasFinished = step.IsFinish;
            step.Update();
            if (!step.IsFinish)
            {
                if (step.nMaxStep != 0)
                    progress += share * step.nStep / step.nMaxStep;
                break;
            }
            progress += share;
            finished++;
            if (!wasFinished)
                break;
        }
        if (m_loadingSteps.Count == 0)
            return;
        var callback = m_LoadingCallback;
        if (finished < m_loadingSteps.Count)
        {
            callback?.Invoke(progress);
            return;
        }
        // Before the last report, since who gets it may begin the next load.
        LoadComplete();
        callback?.Invoke(1);
    }

    public void LoadComplete()
    {
        m_bLoading = false;
        m_LoadingCallback = null;
        m_loadingSteps.Clear();
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        LoadComplete();
    }

    internal class LoadingStep(Action? action)
    {
        /// <summary>After so many updates a step that waits for nothing is finished.</summary>
        private const int MAX_ACCESS_TIME = 3;

        private readonly HashSet<int> tickets = [];
        private bool m_bAccess;
        private int _accessTime;

        /// <summary>Parts done, and parts expected.</summary>
        public int nStep { get; private set; }
        public int nMaxStep { get; private set; }

        public bool IsFinish { get; private set; }

        public virtual void Update()
        {
            if (IsFinish)
                return;
            if (!m_bAccess && action != null)
            {
                m_bAccess = true;
                // Assets may have been registered before, when the view moved first.
                nStep++;
                nMaxStep++;
                action();
            }
            else
            {
                m_bAccess = true;
                if (nMaxStep == 0)
                    _accessTime++;
            }
            IsFinish = _accessTime >= MAX_ACCESS_TIME || nMaxStep != 0 && nStep >= nMaxStep;
        }

        public void AddUnit(MapLoadStepProof proof, int maxStep)
        {
            if (tickets.Add(proof.IdTicket))
                nMaxStep += maxStep;
            else
                Log.Error("{0}重复添加{1}", LOG_HEAD, proof);
        }

        public void UnitLoadComplete(MapLoadStepProof proof, int step)
        {
            if (tickets.Contains(proof.IdTicket))
                nStep += step;
            else
                Log.Error("{0}加载完成,找不到凭证{1}", LOG_HEAD, proof);
        }
    }

    /// <summary>Holds the load until another step takes its place.</summary>
    internal sealed class LoadingReplaceStep(Action? action) : LoadingStep(action)
    {
        public override void Update()
        {
        }
    }
}
