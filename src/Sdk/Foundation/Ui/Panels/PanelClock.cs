using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Panels also come and go while scripts have stopped the game's time: their animators go on in real time then.</summary>
internal static class PanelClock
{
    /// <param name="panel">Calls this in each frame. A panel that lies on it has its own turn.</param>
    public static void Advance<T>(T panel) where T : Component
    {
        if (Time.Scale > 0)
            return;
        foreach (var animator in panel.GetComponentsInChildren<Animator>())
        {
            if (animator.enabled && ReferenceEquals(animator.GetComponentInParent<T>(), panel))
                animator.Advance(Time.UnscaledDeltaTime);
        }
    }
}
