using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.Guide;

/// <summary>The button that skips a plot or, without one, asks the scripts to skip the guide's step.</summary>
public class GuideSkip : Behaviour
{
    private const float SecondsBetweenClicks = 0.1f;

    public TimelinePlotCSMgr? timelinePlotCSMgr;

    public void OnClick(Transform trans, PointerEvent eventData)
    {
        if (timelinePlotCSMgr)
            timelinePlotCSMgr.Skip();
        else
            ScriptLuaModule.LuaModule?.Env?.Get<Action>("SkipCurGuideStep")?.Invoke();
    }

    protected override void Awake() => ClickListenerHelper.AddClick(this, OnClick, false, SecondsBetweenClicks);

    protected override void OnDestroy() => ClickListenerHelper.RemoveClick(this, OnClick);
}
