using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.Tools.UI;

/// <summary>Marks an element of the interface by a tag.</summary>
public class IgnoredUI : Selectable
{
    public const string TAG_NAME = "IgnoredUI";

    protected override void Awake()
    {
        base.Awake();
        GameObject.Tag = TAG_NAME;
    }
}
