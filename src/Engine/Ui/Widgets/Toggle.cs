using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A switch with a mark that shows while it is on.</summary>
public class Toggle : Selectable, IPointerClick, ISubmit
{
    private const float FadeSeconds = 0.1f;

    private static long choices;

    [Stored] private bool value;
    [Stored] private Graphic? mark;
    [Stored] private ToggleGroup? group;

    /// <summary>Raised inside the set, and only on a real change.</summary>
    public UiEvent<bool> ValueChanged { get; } = new();

    public bool IsOn { get => value; set => Set(value, true); }

    /// <summary>What is seen only while the toggle is on.</summary>
    public Graphic? Mark
    {
        get => mark;
        set
        {
            mark = value;
            ShowMark(0);
        }
    }

    /// <summary>Of the toggles in a group one is on.</summary>
    public ToggleGroup? Group
    {
        get => group;
        set
        {
            if (group)
                group.Leave(this);
            group = value;
            if (group && IsActiveAndEnabled)
                group.Join(this);
        }
    }

    /// <summary>Tells which of two toggles was switched on later; 0 while nobody has done so.</summary>
    internal long ChosenAt { get; private set; }

    /// <summary>Changes the value and what is seen of it, without an event.</summary>
    public void SetSilently(bool value) => Set(value, false);

    public virtual void OnClicked(PointerEvent e)
    {
        if (e.Button == 0)
            Turn();
    }

    public virtual void OnSubmitted(EventData e)
    {
        // One that comes from a pointer is followed by its click.
        if (e is not PointerEvent)
            Turn();
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (group)
            group.Join(this);
        ShowMark(0);
    }

    protected internal override void OnDisable()
    {
        if (group)
            group.Leave(this);
        base.OnDisable();
    }

    private void Turn()
    {
        if (enabled && IsInteractable())
            IsOn = !value;
    }

    private void Set(bool wanted, bool tell)
    {
        if (wanted)
            ChosenAt = ++choices;
        if (wanted == value || (!wanted && group && group.MustStayOn(this)))
            return;
        value = wanted;
        ShowMark(FadeSeconds);
        if (wanted && group && IsActiveAndEnabled)
            group.TurnOffOthers(this, tell);
        if (tell)
            ValueChanged.Raise(wanted);
    }

    private void ShowMark(float seconds)
    {
        if (mark)
            mark.FadeTo(value ? 1 : 0, seconds, true);
    }
}

/// <summary>Lets at most one of its toggles be on.</summary>
public class ToggleGroup : Behaviour
{
    [Stored] private bool allowNone;

    private readonly List<Toggle> toggles = [];

    /// <summary>Whether the player may switch the last one off.</summary>
    public bool AllowNone { get => allowNone; set => allowNone = value; }

    /// <summary>The active toggles of the group.</summary>
    public IReadOnlyList<Toggle> Toggles => toggles;

    public Toggle? Chosen => toggles.Find(static t => t.IsOn);

    /// <summary>Switches all off, whether that is allowed to the player or not.</summary>
    public void TurnAllOff()
    {
        var before = allowNone;
        allowNone = true;
        for (var i = toggles.Count - 1; i >= 0; i--)
            toggles[i].IsOn = false;
        allowNone = before;
    }

    internal void Join(Toggle toggle)
    {
        if (toggles.Contains(toggle))
            return;
        toggles.Add(toggle);
        // It may have been chosen while it was hidden, or another one meanwhile.
        if (toggle.IsOn)
            TurnOffOthers(toggles.Find(t => t.IsOn && t.ChosenAt > toggle.ChosenAt) ?? toggle, true);
    }

    internal void Leave(Toggle toggle) => toggles.Remove(toggle);

    internal bool MustStayOn(Toggle toggle) => !allowNone && IsActiveAndEnabled && toggles.Contains(toggle) && !toggles.Exists(t => t != toggle && t.IsOn);

    internal void TurnOffOthers(Toggle chosen, bool tell)
    {
        for (var i = toggles.Count - 1; i >= 0; i--)
        {
            if (i >= toggles.Count || toggles[i] == chosen)
                continue;
            if (tell)
                toggles[i].IsOn = false;
            else
                toggles[i].SetSilently(false);
        }
    }
}
