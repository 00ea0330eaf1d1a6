using Brimhold.Engine;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Toolkit.Effects;

/// <summary>Puts an effect on an element of the interface when the element is made.</summary>
public class UIEffect : Behaviour
{
    public GameObject? effectPrefab;

    protected override void Awake() => UITools.AddChild(Transform, effectPrefab);
}
