/*
 * Passes the moments of a panel's life (about to be shown, shown, closed) on to whoever registered
 * with the one shared instance. Each of the three methods that take only a panel wraps the
 * matching listener call in a lambda and gives it to Tell, which runs it for the registered
 * listeners in the order they were added. Listeners get the panel along with its runtime type, so
 * they can tell panels apart without casting.
 */
using System;
using System.Collections.Generic;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Hears of every panel of the SDK.</summary>
public interface ORNSDKBehaviourLifecycleListener
{
    /// <summary>The panel is about to be shown; nothing of it is bound yet.</summary>
    void UIModulePreparing(ORNBaseBehaviour behaviour, Type typeOfBehaviour);
    void UIModuleShown(ORNBaseBehaviour behaviour, Type typeOfBehaviour);
    void UIModuleClosed(ORNBaseBehaviour behaviour, Type typeOfBehaviour);
}

/// <summary>Tells the listeners, of whom one that fails doesn't keep the others from hearing.</summary>
public sealed class UIModuleLifecycleManager
{
    private const string TAG = "UIModuleLifecycleManager";

    private readonly List<ORNSDKBehaviourLifecycleListener> listeners = [];

    private UIModuleLifecycleManager()
    {
    }

    public static UIModuleLifecycleManager Instance { get; } = new();

    public void AddLifecycleListener(ORNSDKBehaviourLifecycleListener? listener)
    {
        // A second registration is ignored, so a listener hears of each event once and one removal
        // is enough.
        if (listener != null && !listeners.Contains(listener))
            listeners.Add(listener);
    }

    public void RemoveLifecycleListener(ORNSDKBehaviourLifecycleListener? listener)
    {
        if (listener != null)
            listeners.Remove(listener);
    }

    public void UIModulePreparing(ORNBaseBehaviour behaviour) =>
        Tell(nameof(UIModulePreparing), listener => listener.UIModulePreparing(behaviour, behaviour.GetType()), alsoRemoved: true);

    public void UIModuleShown(ORNBaseBehaviour behaviour) =>
        Tell(nameof(UIModuleShown), listener => listener.UIModuleShown(behaviour, behaviour.GetType()), alsoRemoved: false);

    public void UIModuleClosed(ORNBaseBehaviour behaviour) =>
        Tell(nameof(UIModuleClosed), listener => listener.UIModuleClosed(behaviour, behaviour.GetType()), alsoRemoved: false);

    /// <summary>
    /// Walks a copy of the list, because a listener may add or remove listeners while it is being
    /// told. One that is added meanwhile first hears of the next event.
    /// </summary>
    private void Tell(string what, Action<ORNSDKBehaviourLifecycleListener> call, bool alsoRemoved)
    {
        foreach (var listener in listeners.ToArray())
        {
            // With A and B registered, if A removes B on hearing of a shown panel, B is skipped;
            // for preparing, B is still told.
            if (!alsoRemoved && !listeners.Contains(listener))
                continue;
            try
            {
                call(listener);
            }
            catch (Exception e)
            {
                FoundationLog.Exception(TAG, $"Exception while calling livecycle {what}: {e.Message}", e);
            }
        }
    }
}
