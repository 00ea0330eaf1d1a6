using Brimhold.Engine;

namespace Framework.Guide;

public delegate void VoidDelegate(GameObject go, IUserData[] param);

public delegate void VoidEventDelegate(GameObject go, EventData e, IUserData[] param);

/// <summary>Tells the guide and the handlers that are set here what happens to a widget.</summary>
public class EventTriggerListener : Behaviour, IPrepareDrag, IWidgetEvents
{
    // A drag that may come to nothing has no kind: only handlers hear of it.
    private const EUIWidgetTriggerType PossibleDrag = EUIWidgetTriggerType.None;
    private const float StillSqr = 0.010000001f;

    private static readonly IUserData[] nothing = [];

    /// <summary>The event that the guide has heard of and that is being handed on: the listeners that it comes to don't report it again.</summary>
    internal static EventData? Reported;

    public VoidDelegate? onClick, onDown, onEnter, onExit, onUp, onSelect, onUpdateSelect, onDrag, onDrop, onDeselect, onScroll, onMove;
    public VoidDelegate? onInitializePotentialDrag, onBeginDrag, onEndDrag, onSubmit, onCancel;

    public VoidEventDelegate? onClickEvent, onDownEvent, onEnterEvent, onExitEvent, onUpEvent, onSelectEvent, onUpdateSelectEvent;
    public VoidEventDelegate? onDragEvent, onDropEvent, onDeselectEvent, onScrollEvent, onMoveEvent, onInitializePotentialDragEvent;
    public VoidEventDelegate? onBeginDragEvent, onEndDragEvent, onSubmitEvent, onCancelEvent;

    public UIParamArgv paramArgvs = new();

    [Stored] private GuideGuid? m_GuideGuid;
    private UIPenetrate? m_Parentrate;
    private int m_nListIndex = -1;

    public class UIParamArgv
    {
        /// <summary>The list that the widget is an item of.</summary>
        public Component? listBehavour;

        /// <summary>Given to the handlers instead of the widget.</summary>
        public GameObject? agentTrigger;
    }

    /// <summary>Which item the guide is told of; -1 for the widget itself.</summary>
    public int listIndex { get => m_nListIndex; set => m_nListIndex = value; }

    internal bool TellsGuide => m_GuideGuid && m_GuideGuid.guid != 0;

    /// <summary>The object's listener, which is added if need be.</summary>
    public static EventTriggerListener? Get(GameObject? go) =>
        go ? go.GetComponent<EventTriggerListener>() ?? go.AddComponent<EventTriggerListener>() : null;

    public GameObject GetTriggerObject() => paramArgvs.agentTrigger ? paramArgvs.agentTrigger : GameObject;

    /// <summary>In whose name the guide is told.</summary>
    public void SetGuideGuid(GuideGuid? guid) => m_GuideGuid = guid;

    /// <summary>Gets every event, too.</summary>
    public void SetParentrate(UIPenetrate? layer) => m_Parentrate = layer;

    public bool OnUIWidgetTrigger(EventData? e, EUIWidgetTriggerType type)
    {
        if (TellsGuide && type != EUIWidgetTriggerType.None && (e is null || !ReferenceEquals(e, Reported)))
            GuideSystem.getInstance().OnUIWidgetTrigger(m_GuideGuid!.guid, m_nListIndex, m_GuideGuid.Name, type, null);
        return false;
    }

    public bool CanFire(Vector2 delta) => delta.SqrLength < StillSqr;

    /// <returns>-1 outside a list.</returns>
    public int IndexListItem() => paramArgvs.listBehavour is IGuideScroll list and Component { IsDestroyed: false } ? list.GetIndexByItem(GameObject) : -1;

    public void OnDragPrepared(PointerEvent e) => Handle(PossibleDrag, e);

    void IWidgetEvents.Handle(EUIWidgetTriggerType type, EventData e) => Handle(type, e);

    protected override void Awake() => m_nListIndex = m_GuideGuid ? m_GuideGuid.listIndex : -1;

    protected virtual void Handle(EUIWidgetTriggerType type, EventData e)
    {
        if (type == EUIWidgetTriggerType.Click && e is PointerEvent { IsDragging: true } click && !CanFire(click.Position - click.PressPosition))
            return;
        OnUIWidgetTrigger(e, type);
        var (withEvent, plain) = HandlersOf(type);
        withEvent?.Invoke(GetTriggerObject(), e, nothing);
        plain?.Invoke(GetTriggerObject(), nothing);
        if (type != PossibleDrag && m_Parentrate)
            m_Parentrate.Handle(type, e);
    }

    private (VoidEventDelegate? WithEvent, VoidDelegate? Plain) HandlersOf(EUIWidgetTriggerType type) => type switch
    {
        EUIWidgetTriggerType.Click => (onClickEvent, onClick),
        EUIWidgetTriggerType.Down => (onDownEvent, onDown),
        EUIWidgetTriggerType.Enter => (onEnterEvent, onEnter),
        EUIWidgetTriggerType.Exit => (onExitEvent, onExit),
        EUIWidgetTriggerType.Up => (onUpEvent, onUp),
        EUIWidgetTriggerType.Select => (onSelectEvent, onSelect),
        EUIWidgetTriggerType.UpdateSelect => (onUpdateSelectEvent, onUpdateSelect),
        EUIWidgetTriggerType.Drag => (onDragEvent, onDrag),
        EUIWidgetTriggerType.Drop => (onDropEvent, onDrop),
        EUIWidgetTriggerType.Deselect => (onDeselectEvent, onDeselect),
        EUIWidgetTriggerType.Scroll => (onScrollEvent, onScroll),
        EUIWidgetTriggerType.Move => (onMoveEvent, onMove),
        EUIWidgetTriggerType.BeginDrag => (onBeginDragEvent, onBeginDrag),
        EUIWidgetTriggerType.EndDrag => (onEndDragEvent, onEndDrag),
        EUIWidgetTriggerType.Submit => (onSubmitEvent, onSubmit),
        EUIWidgetTriggerType.Cancel => (onCancelEvent, onCancel),
        _ => (onInitializePotentialDragEvent, onInitializePotentialDrag),
    };
}
