using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.UI;
using Quarn.Runtime.Observer;

namespace Brimhold.Toolkit.Ui;

/// <summary>Items such as tabs, of which one at most is selected. Scripts listen to <see cref="OnSelected"/>.</summary>
public class UISelectGroup : UINode
{
    /// <summary>Whether the selection outlasts hiding the group.</summary>
    public bool KeepSelected;

    /// <summary>Whether inactive items belong to the group as well.</summary>
    public bool includeInactive;

    /// <summary>Whether selecting the selected item again does nothing.</summary>
    public bool IgnoreSameV = true;

    private readonly List<UISelectItem> m_groupItemlst = new(8);
    private UISelectItem? m_Selected;

    /// <summary>The index of the selected item; -1 when there is none, 0 after the group was hidden.</summary>
    public StructNotifier<int> OnSelected { get; } = new();

    public int Count => m_groupItemlst.Count;

    /// <returns>null when there is no such item</returns>
    public GameObject? Item(int index) => At(index)?.GameObject;

    public GameObject? GetSelectItem => Item(OnSelected.Value);

    /// <summary>Moves the item into the group, as its last one.</summary>
    public void AddItem(GameObject item, string text)
    {
        item.Transform.SetParentEX(Transform);
        if (item.GetComponent<UISelectItem>() is not { } member)
            return;
        member.SetText(text);
        Append(member);
    }

    public void SetItemText(int index, string text) => At(index)?.SetText(text);

    /// <summary>An index that no item has clears the selection.</summary>
    public void SelectItem(int index) => _SetSelect(At(index));

    public void SelectItem(UISelectItem? item) => _SetSelect(item);

    public void ActiveTabItem(int index, bool active) => Item(index).CustomSetActive(active);

    /// <summary>Lets clicks on the item change nothing.</summary>
    public void InvalidTabItemClick(int index, bool invalid) => At(index)?.InvalidClick(invalid);

    /// <summary>Whether the item is the one to be selected when the group is shown.</summary>
    public void SetDefault(int index, bool isDefault)
    {
        if (At(index) is { } item)
            item.IsDefault = isDefault;
    }

    /// <summary>Looks for the items anew, after some have come or gone.</summary>
    public void ReCollect() => _OnStaticCollect();

    public void _OnStaticCollect()
    {
        m_groupItemlst.Clear();
        foreach (var item in GetComponentsInChildren<UISelectItem>(true))
        {
            if (includeInactive || IsOn(item.Transform))
                Append(item);
        }
        if (m_Selected is null)
            return;
        // The selected one may have moved up, or be gone.
        if (!m_groupItemlst.Contains(m_Selected))
            m_Selected = null;
        OnSelected.Value = m_Selected?.Index ?? -1;
    }

    public void _SetSelect(UISelectItem? item)
    {
        if (IgnoreSameV && item == m_Selected)
            return;
        if (m_Selected)
            m_Selected.Selected = false;
        m_Selected = item ? item : null;
        if (m_Selected)
            m_Selected.Selected = true;
        OnSelected.Value = m_Selected ? m_Selected.Index : -1;
    }

    protected override void OnInit()
    {
        base.OnInit();
        OnSelected.IgnoreSameV = IgnoreSameV;
        _OnStaticCollect();
    }

    protected override void OnShow()
    {
        base.OnShow();
        if (KeepSelected && m_Selected)
            return;
        foreach (var item in m_groupItemlst)
        {
            if (item)
                item.Selected = false;
        }
        m_Selected = null;
        _SetSelect(m_groupItemlst.Find(static item => item && item.IsDefault) ?? At(0));
    }

    protected override void OnHide()
    {
        base.OnHide();
        if (KeepSelected)
            return;
        m_Selected = null;
        OnSelected.Value = 0;
    }

    /// <summary>Whether nothing below the group hides it. The group itself may be hidden meanwhile.</summary>
    private bool IsOn(Transform place)
    {
        for (var at = place; at != Transform; at = at.Parent!)
        {
            if (!at.GameObject.ActiveSelf)
                return false;
        }
        return true;
    }

    private UISelectItem? At(int index) => index >= 0 && index < m_groupItemlst.Count && m_groupItemlst[index] ? m_groupItemlst[index] : null;

    private void Append(UISelectItem item)
    {
        item.SelectGroup = this;
        item.Index = m_groupItemlst.Count;
        m_groupItemlst.Add(item);
    }
}
