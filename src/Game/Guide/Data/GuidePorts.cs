using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

public abstract class IPort;

/// <summary>
/// A variable of the guide: a number and a text. Nodes that name the same port share it, so what one of them gets the others see.
/// </summary>
public class ArgvPort : IPort
{
    private const float Step = 0.01f, Farthest = 655.35f;

    public int guid;

    /// <summary>What it holds when the guide is read.</summary>
    public int value;

    /// <inheritdoc cref="value"/>
    public string? strValue;
    public EArgvFalg Flag;

    private int m_fillVaue;
    private string? m_strFillVaue;

    public int fillValue { get => m_fillVaue; set => m_fillVaue = value; }

    public string? fillStrValue { get => m_strFillVaue; set => m_strFillVaue = value; }

    public void Init() => (m_fillVaue, m_strFillVaue) = (value, strValue);

    /// <summary>The number read as 0xAARRGGBB.</summary>
    public Color ToColor()
    {
        var bits = (uint)m_fillVaue;
        return new Color(Share(bits >> 16), Share(bits >> 8), Share(bits), Share(bits >> 24));
    }

    /// <summary>The number's upper half, which may be negative, and its lower half, in hundredths.</summary>
    public Vector2 ToVec2() =>
        new(Math.Clamp((m_fillVaue >> 16) * Step, -Farthest, Farthest), Math.Clamp((m_fillVaue & 0xFFFF) * Step, -Farthest, Farthest));

    private static float Share(uint bits) => (bits & 0xFF) / 255f;
}

/// <summary>One condition: a port compared with a constant.</summary>
public class VarPort : IPort
{
    public EOpType type;
    public int value;
    public string? strValue;

    /// <summary>Which port is meant. Of several, the one at the node that the guide has come to last.</summary>
    public DummyPort[] dummys = [];

    private Dictionary<int, ArgvPort>? m_vDummyPort;

    public void Init(GuideGroup group)
    {
        m_vDummyPort = null;
        if (dummys is not { Length: > 0 })
            return;
        m_vDummyPort = [];
        foreach (var dummy in dummys)
        {
            if (group.GetPort(dummy.argvGuid) is { } port && group.GetNode<BaseNode>(dummy.nodeGuid) is not null)
                m_vDummyPort[dummy.nodeGuid] = port;
        }
    }

    public ArgvPort? GetDummyArgv(List<BaseNode> track)
    {
        if (m_vDummyPort is null)
            return null;
        if (m_vDummyPort.Count == 1)
        {
            foreach (var port in m_vDummyPort.Values)
                return port;
        }
        for (var i = track.Count - 1; i >= 0; i--)
        {
            if (m_vDummyPort.TryGetValue(track[i].Guid, out var port))
                return port;
        }
        return null;
    }

    /// <summary>A condition whose port can't be found holds.</summary>
    internal bool Holds(List<BaseNode> track) => GetDummyArgv(track) is not { } port || type switch
    {
        EOpType.None => true,
        EOpType.ValueGreater => port.fillValue > value,
        EOpType.ValueLess => port.fillValue < value,
        EOpType.ValueGreaterEqual => port.fillValue >= value,
        EOpType.ValueLessEqual => port.fillValue <= value,
        EOpType.ValueEqual => Equals(port),
        EOpType.UnEqual => !Equals(port),
        EOpType.Xor => (port.fillValue & value) != 0,
        _ => false,
    };

    private bool Equals(ArgvPort port) => string.IsNullOrEmpty(strValue) && string.IsNullOrEmpty(port.fillStrValue)
        ? port.fillValue == value
        : (strValue ?? "") == (port.fillStrValue ?? "");
}

/// <summary>A port as it is seen at a node.</summary>
public struct DummyPort
{
    public int nodeGuid;
    public int argvGuid;
}
