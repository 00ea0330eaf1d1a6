using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets content say what a button does: it calls a public method of another component.</summary>
public class ClickCall : Behaviour
{
    [Stored] private Component? target;
    [Stored] private string method = "";

    protected override void Awake()
    {
        if (GetComponent<Button>() is not { } button || target == null)
            return;
        if (target.GetType().GetMethod(method, Type.EmptyTypes) is { } found)
            button.Clicked.Add(found.CreateDelegate<Action>(target));
        else
            EngineLog.Error($"The button \"{Name}\" calls {method}, which {target.GetType().Name} doesn't have");
    }
}
