using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Framework.Guide;

[Flags]
public enum ELogType
{
    Info = 1,
    Warning = 2,
    Error = 4,
    Break = 8,
    Asset = 16,
    Exception = 32,
}

/// <summary>
/// Runs guides, one at a time. The game says what happens and is asked back through its callbacks, which may do anything here, also end
/// the guide or start another one: after each of them only what still is the same run goes on. Main thread only.
/// </summary>
public partial class GuideSystem
{
    private static GuideSystem? ms_Instance;

    /// <summary>The player has come to a step that isn't a must.</summary>
    public static Action? OnGuideNoForce;

    public bool bGuideLogEnable;

    private readonly List<IGuideSystemCallback> m_vCallbacks = new(2);
    private readonly CallbackParam m_CallbackParam = new();
    private Dictionary<int, GuideGroup>? m_vDatas;
    private GuidePanel? m_GuidePanel;
    private bool m_bEnableSystem;
    private bool m_bEnableStuckSkip;

    static GuideSystem() => GameSession.Ended += static () => OnGuideNoForce = null;

    /// <summary>The guides by their numbers.</summary>
    public Dictionary<int, GuideGroup>? datas { set => m_vDatas = value; }

    public bool IsEnable => m_bEnableSystem;

    public bool IsEnableStuckSkip => m_bEnableStuckSkip;

    /// <summary>Also true while a guide's end is being told.</summary>
    public bool bDoing => m_pDoingTriggerNode is not null;

    /// <summary>The current step isn't a must.</summary>
    public bool bNoForceDoing => m_pDoingNode is StepNode { bOption: true };

    public SeqNode? DoingSeqNode => m_pDoingNode;

    public static GuideSystem getInstance() => ms_Instance ??= new GuideSystem();

    public static void Log(string log, ELogType logType)
    {
        if (ms_Instance is not { m_bEnableSystem: true, bGuideLogEnable: true })
            return;
        if (logType == ELogType.Error)
            EngineLog.Error("GuideLog: " + log);
        else if (logType == ELogType.Warning)
            EngineLog.Warn("GuideLog: " + log);
        else
            EngineLog.Write("GuideLog: " + log);
    }

    public void Enable(bool bEnable)
    {
        if (m_bEnableSystem == bEnable)
            return;
        m_bEnableSystem = bEnable;
        if (!bEnable)
            OverGuide(true);
    }

    public bool IsValid() => m_pDoingTriggerNode is not null && m_pDoingNode is not null;

    public GuidePanel? GetGuidePanel() => m_GuidePanel;

    public void SetGuidePanel(GuidePanel? panel) => m_GuidePanel = panel;

    public void Register(IGuideSystemCallback callback)
    {
        if (!m_vCallbacks.Contains(callback))
            m_vCallbacks.Add(callback);
    }

    public void UnRegister(IGuideSystemCallback callback) => m_vCallbacks.Remove(callback);

    /// <summary>Forgets what runs, what could start and what is done. The guides themselves stay, as do panel and callbacks.</summary>
    public void Clear()
    {
        OverGuide(true);
        m_vTriggers.Clear();
        m_fAutoNextDelta = m_fDeltaDelta = m_fDeltaSign = 0;
        m_nTouchID = -1;
        m_CallbackParam.Clear();
        m_vGuideFlags.Clear();
    }

    public IUserData? BuildEvent(string strCmd)
    {
        for (var i = 0; i < m_vCallbacks.Count; i++)
        {
            if (m_vCallbacks[i].OnGuideBuildEvent(strCmd) is { } built)
                return built;
        }
        return null;
    }

    /// <returns>The id itself if nobody knows a text for it.</returns>
    public string ConvertLanguage(string? id)
    {
        if (string.IsNullOrEmpty(id))
            return "";
        for (var i = 0; i < m_vCallbacks.Count; i++)
        {
            if (m_vCallbacks[i].OnGuideLanguageContent(id) is { Length: > 0 } text)
                return text;
        }
        return id;
    }

    /// <returns>Whether somebody takes care of it.</returns>
    public bool LoadAsset(EngineObject? pCall, string file, bool bAsync)
    {
        for (var i = 0; i < m_vCallbacks.Count; i++)
        {
            if (m_vCallbacks[i].OnGuideLoadAsset(pCall, file, bAsync))
                return true;
        }
        return false;
    }

    /// <summary>Skips a guide for good for a player who can't go on. Does nothing unless that is allowed.</summary>
    public void OnStuckSkipGuide(ushort tag)
    {
        if (!m_bEnableStuckSkip)
            return;
        if (m_pDoingNode is not null)
            UpdateFlag(tag);
        OverGuide(true);
    }

    public void OnNodeSignCompleted()
    {
    }
}
