using Brimhold.Engine;

namespace Framework.Guide;

public enum ETouchType
{
    None = 0,
    Begin = 1,
    Move = 2,
    End = 3,
}

/// <summary>What has just happened: whoever decides whether a node is done looks here.</summary>
public class CallbackParam
{
    /// <summary>0 when it was no widget.</summary>
    public int widgetGuid;
    public string? widgetTag;

    /// <summary>-1 for the widget itself.</summary>
    public int listIndex = -1;
    public EUIWidgetTriggerType triggerType;
    public ETouchType touchType;
    public int touchId = -1;

    /// <summary>Pixels from the lower left.</summary>
    public Vector2 mousePos;
    public Vector2 deltaMose;
    public int customType;
    public int userData;

    private VariableList? vArgvs;

    public VariableList Argvs => vArgvs ??= new VariableList();

    public void Clear()
    {
        (widgetGuid, widgetTag, listIndex, triggerType) = (0, null, -1, EUIWidgetTriggerType.None);
        (touchType, touchId, mousePos, deltaMose) = (ETouchType.None, -1, default, default);
        (customType, userData) = (0, 0);
        vArgvs?.Clear();
    }
}
