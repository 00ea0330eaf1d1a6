using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// Reads numbers from tables where they lie in memory: a script hands over several vectors for each thing on a map, and through
/// the library each field costs four calls. The layout is that of Lua 5.4; a table of known content tells whether it holds.
/// </summary>
internal static unsafe class LuaFields
{
    private const byte ShortString = 0x44, Float = 0x13, Integer = 0x03;

    [StructLayout(LayoutKind.Explicit)]
    private struct Table
    {
        [FieldOffset(11)] public byte SizeLog;
        [FieldOffset(24)] public Node* Nodes;
    }

    [StructLayout(LayoutKind.Explicit, Size = 24)]
    private struct Node
    {
        [FieldOffset(0)] public double Number;
        [FieldOffset(0)] public long Whole;
        [FieldOffset(8)] public byte Kind;
        [FieldOffset(9)] public byte KeyKind;
        /// <summary>Nodes from here to the next whose key falls on the same place; 0 at the end.</summary>
        [FieldOffset(12)] public int Next;
        [FieldOffset(16)] public nint Key;
    }

    [StructLayout(LayoutKind.Explicit)]
    private struct Name
    {
        [FieldOffset(12)] public uint Hash;
    }

    /// <summary>Whether the library keeps its tables as this class believes.</summary>
    public static bool IsKnown { get; private set; }

    /// <param name="table">The address of a table.</param>
    /// <param name="name">The address of a short text of the same interpreter.</param>
    /// <returns>false when the field holds neither a number nor nothing, which gives 0.</returns>
    public static bool TryRead(nint table, nint name, out double value)
    {
        var node = ((Table*)table)->Nodes + (((Name*)name)->Hash & ((1u << ((Table*)table)->SizeLog) - 1));
        while (node->Key != name || node->KeyKind != ShortString)
        {
            if (node->Next == 0)
            {
                value = 0;
                return true;
            }
            node += node->Next;
        }
        value = node->Kind == Float ? node->Number : node->Kind == Integer ? node->Whole : 0;
        return node->Kind is Float or Integer || (node->Kind & 0xF) == (int)LuaKind.Nil;
    }

    /// <summary>Looks at a table through the library and by itself.</summary>
    public static void Check(KeraLua.Lua lua)
    {
        var state = lua.Handle;
        if (sizeof(nint) != 8 || !BitConverter.IsLittleEndian || lua.Version() != 504)
            return;
        LuaApi.NewTable(state, 0, 0);
        var isKnown = true;
        for (var i = 0; i < 20; i++)
        {
            lua.PushString($"field{i}");
            lua.PushCopy(-1);
            if (i % 2 == 0)
                lua.PushNumber(i + 0.5);
            else
                lua.PushInteger(i);
            LuaApi.RawSet(state, -4);
            isKnown &= TryRead(LuaApi.ToPointer(state, -2), LuaApi.ToPointer(state, -1), out var value) && value == (i % 2 == 0 ? i + 0.5 : i);
            LuaApi.Pop(state);
        }
        LuaApi.Pop(state);
        IsKnown = isKnown;
    }
}
