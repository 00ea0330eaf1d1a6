using System;
using System.Buffers;
using System.Collections.Generic;
using System.Text;
using KeraLua;

namespace Brimhold.Engine;

/// <summary>How values cross: plain ones as they are, structures of public fields as tables, all else as handles.</summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>Marks the handles of this binder among the userdata of other libraries.</summary>
    private const ulong HandleMark = 0x6C6F_6864_6D69_7262;

    private readonly Dictionary<object, int> slots = new(ReferenceEqualityComparer.Instance);
    private readonly List<object?> objects = [];
    private readonly Stack<int> freeSlots = [];
    private int nextLoosened;
    private readonly int objectCache;

    private static readonly List<string> names = [];
    private int[] nameReferences = new int[64];
    private nint[] nameAddresses = new nint[64];

    /// <summary>Stands in for a destroyed object that a script still names.</summary>
    internal sealed class Loosened(EngineObject target)
    {
        private readonly WeakReference<EngineObject> target = new(target);

        /// <summary>The object itself while C# has it, too.</summary>
        public object Found => target.TryGetTarget(out var found) ? found : this;
    }

    private struct Handle
    {
        public ulong Mark;
        public int Slot;
    }

    /// <summary>How many C# objects the scripts hold.</summary>
    public int ObjectCount => slots.Count;

    internal void PushString(nint state, string? text)
    {
        if (text == null)
            LuaApi.PushNil(state);
        else
            PushText(state, text);
    }

    private static void PushText(nint state, ReadOnlySpan<char> text)
    {
        byte[]? rented = null;
        var most = text.Length * 3;
        var bytes = most <= 768 ? stackalloc byte[768] : rented = ArrayPool<byte>.Shared.Rent(most);
        PushBytes(state, bytes[..Encoding.UTF8.GetBytes(text, bytes)]);
        if (rented != null)
            ArrayPool<byte>.Shared.Return(rented);
    }

    /// <summary>Lua keeps a copy: callers use their buffers again.</summary>
    internal static void PushBytes(nint state, ReadOnlySpan<byte> bytes)
    {
        fixed (byte* first = bytes)
            LuaApi.PushBytes(state, first, (nuint)bytes.Length);
    }

    /// <summary>A value whose type is only known now.</summary>
    internal void PushAny(nint state, object? value)
    {
        switch (value)
        {
            case null: LuaApi.PushNil(state); break;
            case bool v: LuaApi.PushBoolean(state, v ? 1 : 0); break;
            case int v: LuaApi.PushInteger(state, v); break;
            case long v: LuaApi.PushInteger(state, v); break;
            case float v: LuaApi.PushNumber(state, v); break;
            case double v: LuaApi.PushNumber(state, v); break;
            case string v: PushText(state, v); break;
            case byte[] v: PushBytes(state, v); break;
            case ValueType: LuaConverter.For(value.GetType()).PushBoxed(this, state, value); break;
            default: PushObject(state, value); break;
        }
    }

    /// <summary>The same object is the same handle as long as a script holds it.</summary>
    internal void PushObject(nint state, object? value)
    {
        switch (value)
        {
            case null:
            // Scripts shall see a destroyed object as gone, as C# does by ==.
            case EngineObject { IsDestroyed: true }:
                LuaApi.PushNil(state);
                return;
            case LuaReference reference:
                reference.Push(this, state);
                return;
            case Type type:
                PushType(state, type);
                return;
            case Delegate function when LuaCallback.Behind(function) is { } callback && callback.Host == this:
                LuaApi.RawGet(state, LuaApi.Registry, callback.Reference);
                return;
        }
        LuaApi.RawGet(state, LuaApi.Registry, objectCache);
        if (slots.TryGetValue(value, out var slot))
        {
            if (LuaApi.RawGet(state, -1, slot) == LuaKind.UserData)
            {
                LuaApi.Remove(state, -2);
                return;
            }
            // Collected, but its finaliser has not run yet: that one frees only its own slot.
            LuaApi.Pop(state);
        }
        slot = freeSlots.TryPop(out var free) ? free : objects.Count;
        if (slot == objects.Count)
            objects.Add(value);
        else
            objects[slot] = value;
        slots[value] = slot;
        PushHandle(state, slot);
        PushClass(state, value.GetType());
        LuaApi.SetMetaTable(state, -2);
        LuaApi.PushCopy(state, -1);
        LuaApi.RawSet(state, -3, slot);
        LuaApi.Remove(state, -2);
    }

    /// <returns>The object of a handle; null for anything else.</returns>
    internal object? ObjectAt(nint state, int index)
    {
        // Besides handles scripts have files only, which are as large and begin with an address.
        var handle = (Handle*)LuaApi.ToUserData(state, index);
        if (handle == null || handle->Mark != HandleMark)
            return null;
        var value = objects[handle->Slot];
        return value is Loosened loosened ? loosened.Found : value;
    }

    /// <summary>
    /// Holds destroyed objects no longer than C# does. A panel's listeners are functions that name the panel: neither of the two
    /// collectors sees the whole of such a ring, so it would stay for good.
    /// </summary>
    /// <param name="most">How many objects to look at; the next call goes on from there.</param>
    private void LoosenDestroyed(int most)
    {
        for (var i = Math.Min(most, objects.Count); i > 0; i--)
        {
            nextLoosened = (nextLoosened + 1) % objects.Count;
            if (objects[nextLoosened] is not EngineObject { IsDestroyed: true } gone)
                continue;
            slots.Remove(gone);
            objects[nextLoosened] = new Loosened(gone);
        }
    }

    /// <summary>The collector has found a handle that no script holds any more.</summary>
    private int Finalize(LuaHost host, nint state)
    {
        var slot = ((Handle*)LuaApi.ToUserData(state, 1))->Slot;
        if (objects[slot] is { } value && slots.TryGetValue(value, out var current) && current == slot)
            slots.Remove(value);
        objects[slot] = null;
        freeSlots.Push(slot);
        return 0;
    }

    private static void PushHandle(nint state, int slot)
    {
        var handle = (Handle*)LuaApi.NewUserData(state, (nuint)sizeof(Handle), 0);
        handle->Mark = HandleMark;
        handle->Slot = slot;
    }

    /// <summary>A value for which C# wants no particular type. Integers become long, floats double.</summary>
    internal object? ReadAny(nint state, int index)
    {
        switch (LuaApi.Kind(state, index))
        {
            case LuaKind.Boolean:
                return LuaApi.ToBoolean(state, index) != 0;
            case LuaKind.Number:
                return LuaApi.IsInteger(state, index) != 0 ? (object)LuaRead.Int64(state, index) : LuaRead.Double(state, index);
            case LuaKind.String:
                return LuaRead.String(state, index);
            case LuaKind.Table:
                return TypeAt(state, index) ?? (RecordAt(state, index) is { } record
                    ? LuaConverter.For(record).ReadBoxed(this, state, index)
                    : new LuaTable(this, Reference(state, index)));
            case LuaKind.Function:
                return new LuaFunction(this, Reference(state, index));
            case LuaKind.UserData:
                return ObjectAt(state, index);
            default:
                return null;
        }
    }

    /// <summary>Keeps a value of the stack alive until the reference is released.</summary>
    internal int Reference(nint state, int index)
    {
        LuaApi.PushCopy(state, index);
        return LuaApi.Ref(state, LuaApi.Registry);
    }

    /// <summary>The address of a referenced value, which stays the same while it lives.</summary>
    internal nint IdentityOf(int reference)
    {
        LuaApi.RawGet(state, LuaApi.Registry, reference);
        var identity = LuaApi.ToPointer(state, -1);
        LuaApi.Pop(state);
        return identity;
    }

    /// <summary>Where a referenced function begins in its script.</summary>
    internal string PlaceOf(int function)
    {
        LuaApi.RawGet(lua.Handle, LuaApi.Registry, function);
        var info = default(LuaDebug);
        lua.GetInfo(">S", ref info);
        return $"{info.ShortSource}:{info.LineDefined}";
    }

    /// <summary>Numbers a name for good, in all interpreters.</summary>
    internal static int NameNumber(string name)
    {
        lock (names)
        {
            var number = names.IndexOf(name);
            if (number < 0)
            {
                number = names.Count;
                names.Add(name);
            }
            return number;
        }
    }

    /// <summary>Pushes a name that this interpreter keeps, which is quicker than making the string again.</summary>
    internal void PushName(nint state, int number)
    {
        if (number >= nameReferences.Length)
        {
            Array.Resize(ref nameReferences, number + 64);
            Array.Resize(ref nameAddresses, number + 64);
        }
        ref var reference = ref nameReferences[number];
        if (reference == 0)
        {
            PushString(state, names[number]);
            nameAddresses[number] = LuaApi.ToPointer(state, -1);
            reference = LuaApi.Ref(state, LuaApi.Registry);
        }
        LuaApi.RawGet(state, LuaApi.Registry, reference);
    }

    /// <summary>Where Lua keeps the name: one place for all equal short texts.</summary>
    internal nint AddressOf(int number)
    {
        if (number < nameAddresses.Length && nameAddresses[number] is not 0 and var address)
            return address;
        PushName(state, number);
        LuaApi.Pop(state);
        return nameAddresses[number];
    }

    internal static string ReadText(nint state, int index) =>
        LuaApi.Kind(state, index) is LuaKind.String or LuaKind.Number ? LuaRead.String(state, index) : $"({LuaRead.KindName(state, index)})";
}
