/*
 * Holds fade and input switches for a subtree, and is reachable through the group field of its
 * RectTransform while switched on. A new alpha or parent rule reports a changed order to the
 * canvas layer that draws the object, while a new interactable value refreshes the selectables
 * below.
 */
namespace Brimhold.Engine;

/// <summary>Fades, disables or lets pointers through everything below its object.</summary>
[Needs(typeof(RectTransform))]
public class CanvasGroup : Behaviour
{
    [Stored] private float alpha = 1;
    [Stored] private bool interactable = true;
    [Stored] private bool blocksRaycasts = true;
    [Stored] private bool ignoreParentGroups;

    public float Alpha
    {
        get => alpha;
        set
        {
            // Clamped before the comparison, so setting 1.5 on a group already at 1 returns early
            // and tells no layer.
            value = Maths.Clamp01(value);
            if (alpha == value)
                return;
            alpha = value;
            TellLayer();
        }
    }

    /// <summary>Whether the widgets below can be used.</summary>
    public bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            Selectable.RefreshBelow(Transform);
        }
    }

    public bool BlocksRaycasts { get => blocksRaycasts; set => blocksRaycasts = value; }

    public bool IgnoreParentGroups
    {
        get => ignoreParentGroups;
        set
        {
            ignoreParentGroups = value;
            TellLayer();
        }
    }

    protected internal override void OnSwitchedOn()
    {
        ((RectTransform)Transform).group = this;
        TellLayer();
        Selectable.RefreshBelow(Transform);
    }

    protected internal override void OnSwitchedOff()
    {
        ((RectTransform)Transform).group = null;
        // Has to follow the clearing of group, since TellLayer accepts a null group whatever isOn
        // says by then.
        TellLayer();
        Selectable.RefreshBelow(Transform);
    }

    private void TellLayer()
    {
        // Without a canvas on the object or above it, LayerOf gives null and nothing is told.
        if (isOn || ((RectTransform)Transform).group is null)
            CanvasSystem.LayerOf(Transform)?.OrderChanged();
    }
}
