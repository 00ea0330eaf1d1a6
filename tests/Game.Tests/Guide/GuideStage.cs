using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Framework.Guide;

namespace Brimhold.Game.Tests.Guide;

/// <summary>Runs guides that are put together on the spot, and notes what the game would hear of them.</summary>
internal sealed class GuideStage : IDisposable, IGuideSystemCallback
{
    private readonly Stage engine;

    public GuideStage(Stage? engine = null)
    {
        this.engine = engine ?? new Stage();
        System.Register(this);
        System.datas = Guides;
        System.Enable(true);
    }

    public static GuideSystem System => GuideSystem.getInstance();

    public Dictionary<int, GuideGroup> Guides { get; } = [];

    /// <summary>Such as "start 1", "do 12" and "end 1".</summary>
    public List<string> Heard { get; } = [];

    /// <summary>Runs with each line that is heard.</summary>
    public Action<string>? Then { get; set; }

    /// <summary>Whether a step is done; by default none ever is.</summary>
    public Func<BaseNode, CallbackParam, bool> IsDone { get; set; } = (_, _) => false;

    /// <summary>A guide with its number as its tag, and a trigger of type 1.</summary>
    public GuideGroup Add(int id, int first, params BaseNode[] nodes) => Add(id, 0, first, nodes);

    public GuideGroup Add(int id, int priority, int first, params BaseNode[] nodes)
    {
        var group = new GuideGroup { Guid = id, Tag = (ushort)id };
        group.vTriggers.Add(new TriggerNode { Guid = 1000, type = 1, priority = priority, nextGuid = first });
        group.vSteps.AddRange(nodes.OfType<StepNode>());
        group.vExcudes.AddRange(nodes.OfType<ExcudeNode>());
        group.vOperates.AddRange(nodes.OfType<GuideOperate>());
        group.Init(true);
        Guides[id] = group;
        System.RefreshTriggers();
        return group;
    }

    public static StepNode Step(int id, int next) => new() { Guid = id, type = 5001, nextGuid = next };

    public static ExcudeNode Deed(int id, int next) => new() { Guid = id, type = 6001, nextGuid = next };

    public static bool Fire(int type = 1) => System.OnTrigger(type, null, false, null);

    public static void Frame(int count = 1)
    {
        for (var i = 0; i < count; i++)
            System.Update(0.1f);
    }

    public void Dispose()
    {
        Then = null;
        System.Enable(false);
        System.Clear();
        System.UnRegister(this);
        System.datas = null;
        engine.Dispose();
    }

    public void OnGuideGroupStatus(BaseNode triggerNode, bool bDoing) => Note($"{(bDoing ? "start" : "end")} {triggerNode.guideGroupGUID}");

    public IUserData? OnGuideBuildEvent(string strEvent) => null;

    public bool OnTriggerGuideEvent(IUserData pEvent, IUserData? pTrigger) => true;

    public void OnGuideExecuteNode(BaseNode pNode)
    {
        if (pNode is not TriggerNode)
            Note($"do {pNode.Guid}");
    }

    public bool OnGuideCheckSign(BaseNode pNode, CallbackParam param) => IsDone(pNode, param);

    public void OnGuideNodeAutoNext(BaseNode pNode)
    {
    }

    public bool OnGuideSuccssedListener(BaseNode pNode) => true;

    public string? OnGuideLanguageContent(string codeName) => null;

    public bool OnGuideLoadAsset(EngineObject? pCall, string file, bool bAsync) => false;

    private void Note(string line)
    {
        Heard.Add(line);
        Then?.Invoke(line);
    }
}
