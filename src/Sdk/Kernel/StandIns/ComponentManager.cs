namespace ORN.Core.Components;

/// <summary>The SDK's components.</summary>
public static class ComponentManager
{
    private static readonly EngineComponent engine = new();
    private static readonly EventComponent events = new();

    public static EngineComponent EngineCmpt() => engine;

    public static EventComponent EventCmpt() => events;
}
