using System;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>The base of panels that are parts of a <see cref="SubPanelContainer"/> and stay in it, hidden, when they close. While one goes, its buttons do nothing.</summary>
public abstract class MovingSubPanel : ORNUIModuleSubPanelBehaviour
{
    private readonly ORNAnimatorControllerInfo movement;

    /// <param name="enterState">The animator's state for coming, as the other is for going.</param>
    protected MovingSubPanel(string enterState, string exitState)
    {
        movement = new ORNAnimatorControllerInfo { EnterStateName = enterState, ExitStateName = exitState };
        DestroyOnClosed = false;
    }

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo => movement;

    /// <summary>Does nothing while the panel goes.</summary>
    protected void Do(Action action)
    {
        if (!IsClosing)
            action();
    }
}
