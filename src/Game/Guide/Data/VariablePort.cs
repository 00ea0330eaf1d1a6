using System;
using System.Collections.Generic;

namespace Framework.Guide;

/// <summary>What the game has to say to a node: a number or a text for each of the node's ports that it knows, by the port's place.</summary>
public class VariablePort
{
    private Dictionary<byte, PortData>? m_vPorts;
    private byte m_nMaxPortIndex;

    public record struct PortData(EVariableType type, int value, string? strValue);

    public void Clear()
    {
        m_nMaxPortIndex = 0;
        m_vPorts?.Clear();
    }

    /// <summary>null before the first one was set.</summary>
    public Dictionary<byte, PortData>? GetPorts() => m_vPorts;

    /// <summary>Adds all of them to the list; what was never set, between two others, is 0 there.</summary>
    public void Build(VariableList? list)
    {
        if (list is null || m_vPorts is not { Count: > 0 })
            return;
        for (var i = 0; i <= m_nMaxPortIndex; i++)
        {
            var port = m_vPorts.GetValueOrDefault((byte)i);
            if (port.type == EVariableType.eString)
                list.AddString(port.strValue);
            else
                list.AddInt(port.value);
        }
    }

    public void SetInt(byte portIndex, int value) => Change(portIndex) = Change(portIndex) with { type = EVariableType.eInt, value = value };

    public void SetString(byte portIndex, string? value) => Change(portIndex) = Change(portIndex) with { type = EVariableType.eString, strValue = value };

    private ref PortData Change(byte portIndex)
    {
        m_nMaxPortIndex = Math.Max(m_nMaxPortIndex, portIndex);
        m_vPorts ??= new Dictionary<byte, PortData>(2);
        return ref System.Runtime.InteropServices.CollectionsMarshal.GetValueRefOrAddDefault(m_vPorts, portIndex, out _);
    }
}
