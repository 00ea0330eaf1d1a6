using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Reads a node's settings by their places. What the data leaves out is 0 or empty.</summary>
internal static class NodePorts
{
    public static int Int(this TypedNode node, int port) => Find(node, port)?.fillValue ?? 0;

    /// <summary>A number in thousandths.</summary>
    public static float Part(this TypedNode node, int port) => node.Int(port) * 0.001f;

    public static bool Is(this TypedNode node, int port) => node.Int(port) == 1;

    public static string? Str(this TypedNode node, int port) => Find(node, port)?.fillStrValue;

    public static Color Color(this TypedNode node, int port) => Find(node, port)?.ToColor() ?? default;

    /// <summary>What is left out is as large as it is.</summary>
    public static Vector2 Scale(this TypedNode node, int port) => Find(node, port) is { fillValue: not 0 } found ? found.ToVec2() : Vector2.One;

    private static ArgvPort? Find(TypedNode node, int port) => port < node._Ports.Count ? node._Ports[port] : null;
}
