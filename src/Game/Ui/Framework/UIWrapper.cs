using Brimhold.Engine;

namespace Brimhold.Game.Ui;

/// <summary>Stand-in: will be the scripts' handle of an element. So far it keeps who wants the element to be shown.</summary>
public class UIWrapper : Behaviour
{
    public bool SystemUnlockFlag { get; set; } = true;
    public bool GuideUnlockFlag { get; set; } = true;
    public bool ComUnlockFlag { get; set; } = true;
}
