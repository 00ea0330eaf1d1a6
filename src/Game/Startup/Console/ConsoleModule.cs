using Quarn.Modular;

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
