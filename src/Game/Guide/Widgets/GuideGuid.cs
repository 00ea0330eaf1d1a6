using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>
/// Gives a widget the number by which guides point at it. It stays known while it is hidden. Several may share a number if tags on them
/// or above them differ.
/// </summary>
public class GuideGuid : Behaviour
{
    /// <summary>0 for none.</summary>
    public int guid;

    /// <summary>The item of a list that is meant if nobody says which; -1 for the widget itself.</summary>
    public int listIndex = -1;

    /// <summary>It stands in the world, and the guide points at where it is seen.</summary>
    public bool ConvertUIPos;

    /// <summary>The list with the items. One on the same object is found by itself.</summary>
    public Component? listViewComp;

    /// <param name="index">An item's; below 0 for what <see cref="listIndex"/> says.</param>
    public Transform? GetWidget(int index)
    {
        if (index < 0)
            index = listIndex;
        if (index < 0)
            return Transform;
        if (!listViewComp)
            listViewComp = GetComponent<IGuideScroll>() as Component;
        switch (listViewComp)
        {
            case null or { IsDestroyed: true }:
                return null;
            case IGuideScroll list:
                return list.GetItemByIndex(index);
            case ScrollView view:
                return view.Content && index < view.Content.ChildCount ? view.Content.GetChild(index) : null;
            default:
                EngineLog.Warn("listViewComp is not IScrollListView or ScrollRect");
                return null;
        }
    }

    protected override void Awake() => Register();

    protected override void OnEnable() => Register();

    protected override void OnDestroy()
    {
        if (guid != 0)
            GuideGuidUtl.OnRemove(this);
    }

    private void Register()
    {
        if (guid != 0)
            GuideGuidUtl.OnAdd(this, false);
    }
}
