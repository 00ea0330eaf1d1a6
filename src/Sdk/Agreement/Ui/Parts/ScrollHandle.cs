using System.Collections;
using Brimhold.Engine;

namespace Brimhold.Sdk.Agreement;

/// <summary>The handle beside a long text: it can be seen while the text moves.</summary>
/// <param name="staysVisible">Otherwise it hides a second later.</param>
internal sealed class ScrollHandle(Behaviour panel, bool staysVisible)
{
    private ScrollView? view;
    private Routine? hiding;

    private GameObject? Handle => view?.VerticalBar?.Transform.Find("Sliding Area/Handle")?.GameObject;

    /// <summary>May be called at each showing.</summary>
    public void Watch(ScrollView? view)
    {
        this.view?.PositionChanged.Remove(OnMoved);
        this.view = view;
        view?.PositionChanged.Add(OnMoved);
        if (!staysVisible)
            Handle?.SetActive(false);
    }

    private void OnMoved(Vector2 position)
    {
        Handle?.SetActive(true);
        if (staysVisible || !panel.IsActiveAndEnabled)
            return;
        if (hiding != null)
            panel.StopRoutine(hiding);
        hiding = panel.StartRoutine(Hide());
    }

    private IEnumerator Hide()
    {
        yield return new WaitSeconds(1);
        Handle?.SetActive(false);
    }
}
