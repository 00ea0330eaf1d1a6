using Brimhold.Toolkit.Console;
using ORN.Base.Foundation.UI.Framework;
using Quarn.Modular;
using Quarn.Modular.UI;

namespace Brimhold.Game.Startup;

/// <summary>Owns the developers' panel. The game doesn't open it by itself; those who test call <see cref="LoadConsole"/>.</summary>
public class ConsoleModule : ModuleBase
{
    private bool _isInit;

    /// <summary>Starts the panel with the commands for game masters.</summary>
    public void LoadConsole()
    {
        DebugConsoleHost.Init();
        new GMOptionController().Init();
        DebugConsoleHost.AddTab("Platform", new PanelWorkshop(() => UIRoot.Instance.GetTivUI().GameObject).Show);
    }

    protected override void OnInit()
    {
        base.OnInit();
        _isInit = true;
    }

    protected override void OnEnd()
    {
        base.OnEnd();
        if (!_isInit)
            return;
        _isInit = false;
        DebugConsoleHost.Destroy();
    }
}
