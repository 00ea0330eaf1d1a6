using Brimhold.Engine;

namespace Brimhold.Toolkit.Script;

public interface IScriptLuaService
{
    /// <summary>The running interpreter, if any.</summary>
    LuaHost? Env { get; }

    LuaTable? NewTable();

    /// <returns>The module's table; null for a module that gives something else.</returns>
    LuaTable? Require(string fileName);
}
