using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;

namespace Brimhold.Toolkit.Console;

/// <summary>How the game reaches the developers' panel.</summary>
public static class DebugConsoleHost
{
    private static readonly Dictionary<string, Action<bool>> OtherTab = [];
    private static ILuaService? _luaService;

    public static DeveloperPanel Instance => PanelServices.Get<DeveloperPanel>();

    /// <summary>Takes commands and values for the panel.</summary>
    public static ILuaService LuaService => _luaService ??= PanelServices.Get<ILuaService>();

    /// <summary>Starts the panel, also again after <see cref="Destroy"/>. Starting it twice changes nothing.</summary>
    public static void Init()
    {
        PanelServices.Get<PanelEntries>().Scripts = static () => ScriptLuaModule.LuaModule?.Env;
        PanelServices.Get<PanelLog>();
        foreach (var (name, action) in OtherTab)
            Instance.AddTab(name, action);
        _ = Instance;
    }

    /// <param name="action">Gets whether the tab is shown.</param>
    public static void AddTab(string name, Action<bool> action)
    {
        OtherTab[name] = action;
        if (PanelServices.AreRunning)
            Instance.AddTab(name, action);
    }

    public static void ClearTab()
    {
        OtherTab.Clear();
        PanelServices.Destroy();
    }

    public static void Destroy()
    {
        ClearTab();
        _luaService = null;
    }
}
