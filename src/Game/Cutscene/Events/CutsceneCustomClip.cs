using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>A clip whose meaning the game gives by a number of its own, with arguments.</summary>
public class CutsceneCustomClip : ABaseClip, ICustomSerialize
{
    public const ushort TypeId = 1;

    public uint customType;
    public Variables? inputVariables;

    public override ushort GetIdType() => TypeId;

    /// <summary>The game knows who does it.</summary>
    public override ACutsceneDriver? CreateDriver() => null;

    public bool OnDeserialize(string content)
    {
        JsonMap.Fill(content, this);
        inputVariables?.Deserialize();
        return true;
    }

    public int GetArgvCount() => inputVariables?.GetVarCount() ?? 0;

    public int GetInInt(int index, int defVal) => inputVariables?.GetInt(index, defVal) ?? defVal;
}
