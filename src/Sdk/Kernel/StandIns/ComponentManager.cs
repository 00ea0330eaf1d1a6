namespace ORN.Core.Components;

/// <summary>The SDK's components.</summary>
public static class ComponentManager
{
    private static readonly EngineComponent engine = new();
    private static readonly EventComponent events = new();
    private static readonly DataCenterComponent dataCenter = new();
    private static readonly I18NComponent i18N = new();

    public static EngineComponent EngineCmpt() => engine;

    public static EventComponent EventCmpt() => events;

    public static DataCenterComponent DataCenterCmpt() => dataCenter;

    public static I18NComponent I18NCmpt() => i18N;
}
