namespace Brimhold.Engine;

/// <summary>Fades, disables or lets pointers through everything below its object.</summary>
public class CanvasGroup : Behaviour
{
    [Stored] private float alpha = 1;
    [Stored] private bool interactable = true;
    [Stored] private bool blocksRaycasts = true;
    [Stored] private bool ignoreParentGroups;

    public float Alpha { get => alpha; set => alpha = value; }

    public bool Interactable { get => interactable; set => interactable = value; }

    public bool BlocksRaycasts { get => blocksRaycasts; set => blocksRaycasts = value; }

    public bool IgnoreParentGroups { get => ignoreParentGroups; set => ignoreParentGroups = value; }
}
