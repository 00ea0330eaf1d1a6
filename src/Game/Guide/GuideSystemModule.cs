/*
 * Connects the guide system with assets, UI, touches and the Lua scripts. OnInit switches the
 * guide off, requests its data and panel and registers this module for callbacks; OnLoadGuideDatas
 * switches it on once the data are there. OnUpdate then advances the guide and, while one is
 * running, polls the touches, which are passed to GuideWrapper. When the guide calls back about a
 * step or an execute node, the custom handlers come first where there is one for the question, and
 * Ask turns to the scripts if they decline.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Framework.Guide;
using Quarn.Modular;
using Quarn.Modular.UI;
using TouchInput = Framework.Guide.TouchInput;

/// <summary>
/// Brings the guide into the game: its data, its panel and the player's fingers. It decides on the game's own nodes, and asks the scripts
/// about all others.
/// </summary>
public class GuideSystemModule : UpdateModule, IGuideSystemCallback
{
    private readonly TouchInput m_pTouchInput = new();
    private readonly List<object?> m_vTestCaches = new(16);
    private ResourceLoader? m_pLoader;

    /// <summary>-1 before the first scene.</summary>
    public static int ms_nGameSceneId { get; private set; } = -1;

    /// <inheritdoc cref="ms_nGameSceneId"/>
    public static int ms_nGameMapId { get; private set; } = -1;

    private static GuideSystem Guide => GuideSystem.getInstance();

    /// <summary>Guides may start there, if it is another place than before.</summary>
    public static void SetGameSceneMap(int sceneId, int mapId)
    {
        // A change of either id is enough to go on. After (3, 1), a call with (3, 2) is reported,
        // and a second (3, 2) is not.
        if (ms_nGameSceneId == sceneId && ms_nGameMapId == mapId)
            return;
        (ms_nGameSceneId, ms_nGameMapId) = (sceneId, mapId);
        // The ids are stored first, so whatever this call sets off already reads the new place
        // from the getters.
        GuideWrapper.OnSceneChangeState(sceneId, mapId);
    }

    public static int GetGameSceneId() => ms_nGameSceneId;

    public static int GetGameMapId() => ms_nGameMapId;

    public static void EnableSystem(bool bEnable) => Guide.Enable(bEnable);

    /// <inheritdoc cref="GuideSystem.ResetRefresh"/>
    public static void UpdateGuideFlags(List<ulong>? vFlags, bool bMaskFlags) => Guide.ResetRefresh(vFlags, bMaskFlags);

    /// <summary>Says which guides are done; <see cref="RefreshTriggers"/> then takes account of it.</summary>
    /// <param name="flag">A mask of 64 tags.</param>
    public static void SetGuideFlag(int key, ulong flag) => Guide.SetFlagValue(key, flag);

    /// <inheritdoc cref="GuideSystem.RefreshTriggers"/>
    public static void RefreshTriggers() => Guide.RefreshTriggers();

    /// <summary>An empty list for the arguments of one call.</summary>
    public List<object?> GetCacheArgvs()
    {
        // The same list is handed out each time, so a caller must be done with it before the next
        // call empties it.
        m_vTestCaches.Clear();
        return m_vTestCaches;
    }

    public void OnLoadGuideDatas(EngineObject? obj)
    {
        // Null, an object of another type or a destroyed one ends here, and the guide stays off as
        // OnInit left it.
        if (obj is not GuideDatas { IsDestroyed: false } datas)
            return;
        datas.Init(false);
        // The data are set before the refresh and the switching on, so that both work with the new
        // guides.
        Guide.datas = datas.allDatas;
        Guide.ResetRefresh(null, true);
        Guide.Enable(true);
    }

    public void OnInstanceGuidePanel(EngineObject? obj)
    {
        if (!obj)
            return;
        // The panel arrives in a callback, and the UI root may have gone since the request. The
        // object then returns to the pool, as it has no parent to go to.
        if (!UIRoot.HasInstance())
        {
            AssetPoolModule.assetPoolModule?.RecyleAsset(obj);
            return;
        }
        if (obj is not GameObject instance)
            return;
        // Both the UIGuideSerialize component and a RectTransform are needed. An instance that
        // lacks either is hidden and recycled, and the guide gets no panel from it.
        if (instance.GetComponent<UIGuideSerialize>() is not { Transform: RectTransform place } elements)
        {
            instance.SetActive(false);
            AssetPoolModule.assetPoolModule?.RecyleAsset(instance);
            return;
        }
        place.SetParent(UIRoot.Instance.Transform, false);
        place.SetAsLastSibling();
        place.LocalScale = Vector3.One;
        place.AnchoredPosition3D = default;
        (place.AnchorMin, place.AnchorMax) = (Vector2.Zero, Vector2.One);
        // With the anchors at (0, 0) and (1, 1), zero offsets stretch the panel over the whole of
        // its parent.
        place.OffsetMin = place.OffsetMax = default;
        instance.SetActive(false);
        var panel = new GuidePanel();
        panel.Awake(UIRoot.Instance.Canvas, UIRoot.Instance.Canvas.EventCamera, elements);
        Guide.SetGuidePanel(panel);
        panel.Hide();
    }

    public void OnMouseDown(TouchInput.TouchData data) => GuideWrapper.OnTouchBegin(data.touchID, data.position, data.deltaPosition);

    public void OnMouseMove(TouchInput.TouchData data) => GuideWrapper.OnTouchMove(data.touchID, data.position, data.deltaPosition);

    public void OnMouseUp(TouchInput.TouchData data) => GuideWrapper.OnTouchEnd(data.touchID, data.position, data.deltaPosition);

    public void OnGuideGroupStatus(BaseNode triggerNode, bool bDoing)
    {
        if (triggerNode is TriggerNode)
            Ask(LuaEventDefine.LUA_GuideGroupStatus, triggerNode, false);
    }

    public IUserData? OnGuideBuildEvent(string strEvent) => null;

    public bool OnTriggerGuideEvent(IUserData pEvent, IUserData? pTrigger) => true;

    public void OnGuideExecuteNode(BaseNode pNode)
    {
        GuideWrapper.ClearCache();
        // A handler that returns true has dealt with the step, and the scripts aren't asked.
        // IsUnknown matters only after Ask returns true, which it also does when no script
        // function is registered; after a failure Ask has already tried to give up.
        if (pNode is StepNode step && !GuideCustomStepHandler.OnGuideExecuteNode(step))
        {
            if (Ask(LuaEventDefine.LUA_GuideExecuteNode, step, true) && IsUnknown(step))
                GiveUp(step, $"nobody knows steps of the type {step.type}");
        }
        else if (pNode is ExcudeNode execute && !GuideCustomExcudeHandler.OnGuideExecuteNode(execute))
            Ask(LuaEventDefine.LUA_GuideExecuteNode, execute, true);
        // Runs for each node, whether a handler, the scripts or nobody dealt with it, and closes
        // what ClearCache began above.
        GuideWrapper.FillNodePort(pNode, true);
    }

    public bool OnGuideCheckSign(BaseNode pNode, CallbackParam param)
    {
        GuideWrapper.ClearCache();
        // isDone comes from the handler if it takes the step, and otherwise from the scripts. If
        // no script function is registered, Ask sets it to false and the node counts as not done.
        if (!(pNode is StepNode step && GuideCustomStepHandler.OnGuideCheckSign(step, param, out var isDone)))
            Ask(LuaEventDefine.LUA_GuideCheckSign, pNode, true, out isDone);
        GuideWrapper.FillNodePort(pNode, true);
        return isDone;
    }

    public void OnGuideNodeAutoNext(BaseNode pNode)
    {
        GuideWrapper.ClearCache();
        if (!(pNode is StepNode step && GuideCustomStepHandler.OnGuideNodeAutoNext(step)))
            Ask(LuaEventDefine.LUA_GuideAutoNextDo, pNode, true);
        GuideWrapper.FillNodePort(pNode, true);
    }

    public bool OnGuideSuccssedListener(BaseNode pNode) => true;

    public string? OnGuideLanguageContent(string codeName) => codeName;

    public bool OnGuideLoadAsset(EngineObject? pCall, string file, bool bAsync)
    {
        // Only living images of these two types are served, by giving them the file name. For
        // anything else, null included, false tells the caller that nothing was set here.
        switch (pCall)
        {
            case UIDynamicImage { IsDestroyed: false } image:
                image.CurrentSprite = file;
                return true;
            case UIDynamicRawImage { IsDestroyed: false } image:
                image.CurrentTexture = file;
                return true;
            default:
                return false;
        }
    }

    /// <returns>Whether there was nothing to unload.</returns>
    public virtual bool OnGuideUnLoadAsset(string file, EngineObject? obj)
    {
        if (!obj)
            return true;
        // The loader exists from OnInit until ReleaseLoader. An object handed in outside that time
        // is destroyed directly.
        if (m_pLoader is not null)
            m_pLoader.UnLoadAsset(obj);
        else
            EngineObject.Destroy(obj);
        return false;
    }

    protected override void OnInit()
    {
        base.OnInit();
        ms_nGameSceneId = ms_nGameMapId = -1;
        m_pTouchInput.Init();
        m_pLoader ??= ResourceLoader.Create();
        // Has to come before the load request: OnLoadGuideDatas switches the guide on, and
        // switching it off afterwards could undo that if the callback has already run.
        Guide.Enable(false);
        m_pLoader.LoadAsset("GuideDatas", OnLoadGuideDatas, false);
        Guide.Register(this);
        (m_pTouchInput.OnMouseDown, m_pTouchInput.OnMouseMove, m_pTouchInput.OnMouseUp) = (OnMouseDown, OnMouseMove, OnMouseUp);
        if (UIRoot.HasInstance())
            AssetPoolModule.assetPoolModule?.RequestAsset("GuidePanel", false, OnInstanceGuidePanel, null, ResourceLoadType.NormalLoad, 1);
    }

    protected override void OnUpdate(float deltaTime)
    {
        // The guide goes first, so one that starts in this update has its touches polled in the
        // same frame.
        Guide.Update(deltaTime);
        if (Guide.IsEnable && Guide.bDoing)
            m_pTouchInput.Update(deltaTime);
    }

    protected override void OnEnd()
    {
        Guide.Clear();
        ReleaseLoader();
        base.OnEnd();
    }

    protected override void OnDispose()
    {
        ReleaseLoader();
        // Clearing comes before unregistering, so any callback that it causes still reaches this
        // module.
        Guide.Clear();
        Guide.UnRegister(this);
    }

    /// <summary>Only the scripts could ever complete it, and they hear neither of its beginning nor the question whether it is done.</summary>
    private static bool IsUnknown(StepNode step) =>
        step.type is not (>= (int)GuideStepType.ClickUI and <= (int)GuideStepType.WaitGameobjectCanClick or (int)GuideCustomStepDef.WaitCutscenePlayEnd)
        && !step.IsAutoNext() && !step.IsSuccessedListenerBreak() && LuaEventMgr.Instance.GetFunc((int)LuaEventDefine.LUA_GuideExecuteNode) is null
        && LuaEventMgr.Instance.GetFunc((int)LuaEventDefine.LUA_GuideCheckSign) is null;

    /// <summary>
    /// Ends the running guide only if the node belongs to the same group. With no running node, a
    /// node that has a group changes nothing.
    /// </summary>
    private static void GiveUp(BaseNode node, string reason)
    {
        // A guide that is only tried may be executed while another one runs.
        if (Guide.DoingSeqNode?.guideGroup == node.guideGroup)
            Guide.GiveUp(reason);
    }

    private void ReleaseLoader()
    {
        ResourceLoader.Destroy(m_pLoader);
        m_pLoader = null;
    }

    private bool Ask(LuaEventDefine question, BaseNode node, bool withPorts) => Ask(question, node, withPorts, out _);

    /// <summary>Calls the scripts with guide, node, type, tag, false, and what the ports hold.</summary>
    /// <param name="says">Whether they answer with true.</param>
    /// <returns>false when they fail, which ends the guide: it would wait for them for ever.</returns>
    private bool Ask(LuaEventDefine question, BaseNode node, bool withPorts, out bool says)
    {
        says = false;
        var scripts = LuaEventMgr.Instance;
        // A question that no script listens to counts as put successfully, with says left false.
        // Only a call that was made and gave null is a failure.
        if (scripts.GetFunc((int)question) is null)
            return true;
        var argvs = GetCacheArgvs();
        argvs.AddRange([node.guideGroupGUID, node.Guid, node.GetEnumType(), node.GetTag(), false]);
        // Each port adds one argument, its text if that isn't empty and otherwise its number: 7
        // with an empty text gives 7, 7 with "a" gives "a". Their order is that of GetArgvPorts,
        // after the five fixed arguments.
        foreach (var port in (withPorts ? node.GetArgvPorts() : null) ?? [])
            argvs.Add(string.IsNullOrEmpty(port.fillStrValue) ? port.fillValue : port.fillStrValue);
        // The spread copies the arguments, so a script whose work leads to another Ask can have
        // the shared list refilled without changing this call.
        var answer = scripts.InvokeFunc((int)question, [.. argvs]);
        // Only a first result that is the boolean true counts; no results, a number or a text all
        // leave says false.
        says = answer is [true, ..];
        // The pattern covers both questions, and null ends the guide for these alone. For the
        // group status and the automatic next step, a failure is only returned as false.
        if (answer is null && question is LuaEventDefine.LUA_GuideExecuteNode or LuaEventDefine.LUA_GuideCheckSign)
            GiveUp(node, "the scripts have failed");
        return answer is not null;
    }
}
