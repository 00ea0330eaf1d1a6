using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>One item of a <see cref="UISelectGroup"/>. A click selects it.</summary>
public class UISelectItem : Behaviour
{
    /// <summary>What is shown while the item is selected, and while it is not.</summary>
    [Stored] private GameObject? selected;
    [Stored] private GameObject? noSelected;

    [Stored] private bool isDefault;

    /// <summary>Belongs to the item, as a page does to its tab.</summary>
    [Stored] private GameObject? Content;

    /// <summary>For scripts to read.</summary>
    public string sound = "ui_button";

    /// <summary>Raised by every click, whether it selects or not.</summary>
    public UiEvent m_OnClick { get; } = new();

    [NotStored] public UISelectGroup? SelectGroup;

    private bool m_Selected;
    private bool m_invalidClick;

    public int Index { get; set; }

    public bool IsDefault { get => isDefault; set => isDefault = value; }

    /// <summary>Only the looks; the group selects.</summary>
    public bool Selected
    {
        get => m_Selected;
        set
        {
            m_Selected = value;
            selected.CustomSetActive(value);
            noSelected.CustomSetActive(!value);
            Content.CustomSetActive(value);
        }
    }

    /// <summary>Writes into all labels of the item.</summary>
    public void SetText(string text)
    {
        foreach (var label in GetComponentsInChildren<Text>(true))
            label.text = text;
    }

    public void InvalidClick(bool invalid) => m_invalidClick = invalid;

    public void OnClick(Transform trans, PointerEvent eventData)
    {
        if (!m_invalidClick && SelectGroup)
            SelectGroup.SelectItem(this);
        m_OnClick.Raise();
    }

    protected override void Awake() => ClickListenerHelper.AddClick(this, OnClick, false, 0.1f);

    protected override void OnDestroy() => ClickListenerHelper.RemoveClick(this, OnClick);
}
