using Brimhold.Engine;

namespace Brimhold.Game.Script;

/// <summary>Gives an object of the scene the table that stands for it in the scripts.</summary>
public class MonoLua : Behaviour
{
    /// <summary>Belongs to this component from then on.</summary>
    public LuaTable? lua { get; set; }

    protected override void OnDestroy() => lua?.Dispose();
}
