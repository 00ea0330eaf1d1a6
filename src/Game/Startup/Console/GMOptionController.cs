using Brimhold.Engine;
using Brimhold.Toolkit.Console;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Game.Startup;

/// <summary>Puts the commands for game masters into the developers' panel.</summary>
public class GMOptionController
{
    public void Init()
    {
        var loader = ResourceLoader.Create();
        loader.LoadAsset("GMScriptObject", OnLoadDone, ResourceLoadMethod.Sync);
        ResourceLoader.Destroy(loader);
    }

    /// <summary>Without that asset there are no commands.</summary>
    public void OnLoadDone(EngineObject? loaded)
    {
        if (loaded is not GMScriptObject commands)
            return;
        foreach (var command in commands.gMOptions)
            AddOptionCommand(command);
    }

    /// <summary>A command, and each of its parameters as a value of the same piece of Lua.</summary>
    public void AddOptionCommand(GMOptionCommand command)
    {
        var panel = DebugConsoleHost.LuaService;
        panel.AddMethod(command.displayName, command.methodName, command.group, command.tip, command.category, 0);
        for (var i = 0; i < command.progertys.Count; i++)
        {
            var parameter = command.progertys[i];
            switch (parameter.eType)
            {
                case GMOptionCommand.EType.Number:
                    AddValue(parameter.defaultVal);
                    break;
                case GMOptionCommand.EType.Bool:
                    AddValue(parameter.defaultVal > 0);
                    break;
                case GMOptionCommand.EType.String:
                    AddValue("");
                    break;
            }

            void AddValue<T>(T value) =>
                panel.AddProperty(parameter.displayName, value, command.methodName, command.group, command.tip, command.category, i);
        }
    }
}
