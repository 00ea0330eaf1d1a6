/*
 * Calls between C# and Lua through direct imports of the Lua library, without a general binder.
 * The constructor fills the global table "native" with a vector class and four callbacks; Function
 * then turns a script into a reference, and the Call overloads run it. They follow one pattern:
 * push the function, push the arguments, call in protected mode and check the result. The
 * callbacks are static and get only the state, so what they need beyond it is in a static field.
 */
using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using KeraLua;

namespace Brimhold.Bench;

/// <summary>Lua and C# tied together with bare calls of the library, each written for one purpose: the neighbour of our binder.</summary>
internal sealed unsafe class ByHand : IDisposable
{
    /// <summary>
    /// The pseudo-index by which Lua 5.4 reaches its registry, where the references are kept.
    /// </summary>
    private const int Registry = -1001000;

    /// <summary>
    /// Static because LerpVectors cannot reach an instance. Each constructor overwrites it, so it
    /// belongs to the state made last.
    /// </summary>
    private static int vectorClass;
    private readonly Lua lua = new();
    private readonly nint state;

    public ByHand()
    {
        state = lua.Handle;
        // The table must be global before the script below runs, as that adds native.vector to it.
        lua.NewTable();
        lua.SetGlobal("native");
        lua.DoString("local class = {} class.__index = class function native.vector(x, y, z) return setmetatable({ x = x, y = y, z = z }, class) end return class");
        // The script leaves the class on the stack; Ref pops it and gives the number under which
        // the registry holds it.
        vectorClass = lua.Ref(LuaRegistry.Index);
        Add("add", &AddTwo);
        Add("take", &TakeTwo);
        Add("minutes", &GiveMinutes);
        Add("lerp", &LerpVectors);
    }

    public void Dispose() => lua.Dispose();

    /// <summary>Makes a callback a member of the global table "native".</summary>
    private void Add(string name, delegate* unmanaged[Cdecl]<nint, int> function)
    {
        lua.GetGlobal("native");
        PushClosure(state, function, 0);
        // The closure lies on top and the table just below it, hence -2. Setting the field pops
        // the closure, and the next line the table.
        lua.SetField(-2, name);
        lua.Pop(1);
    }

    /// <summary>Runs a script that returns a function, and keeps that by reference.</summary>
    public int Function(string code)
    {
        // DoString returns true on failure, with the message on top of the stack.
        if (lua.DoString(code))
            throw new InvalidOperationException(lua.ToString(-1));
        return lua.Ref(LuaRegistry.Index);
    }

    // Not inlined, any more than a game's calls are: they come from many places, not from one loop.
    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Call(int reference, int a)
    {
        RawGet(state, Registry, reference);
        PushInteger(state, a);
        Check(Call(state, 1, 0, 0, 0, 0));
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public double Call(int reference, double a, double b, double c)
    {
        RawGet(state, Registry, reference);
        PushNumber(state, a);
        PushNumber(state, b);
        PushNumber(state, c);
        Check(Call(state, 3, 1, 0, 0, 0));
        var result = ToNumber(state, -1, null);
        // Setting the top to -2 pops one value, the result, so the stack is as high as before the
        // call.
        SetTop(state, -2);
        return result;
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Call(int reference, int a, int b, int c)
    {
        RawGet(state, Registry, reference);
        PushInteger(state, a);
        PushInteger(state, b);
        PushInteger(state, c);
        Check(Call(state, 3, 0, 0, 0, 0));
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Call(int reference, int a, int b, byte[] c)
    {
        RawGet(state, Registry, reference);
        PushInteger(state, a);
        PushInteger(state, b);
        // The array is pinned only while Lua copies the bytes into a string of its own. The length
        // goes along, so zero bytes inside are kept.
        fixed (byte* bytes = c)
            PushBytes(state, bytes, (nuint)c.Length);
        Check(Call(state, 3, 0, 0, 0, 0));
    }

    private void Check(int result)
    {
        if (result != 0)
            throw new InvalidOperationException(lua.ToString(-1));
    }

    /// <summary>
    /// Lua calls this with the arguments from index 1 upwards, and the returned number says how
    /// many values on top of the stack are results. The other callbacks keep the same rule.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int AddTwo(nint state)
    {
        PushNumber(state, ToNumber(state, 1, null) + ToNumber(state, 2, null));
        return 1;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int TakeTwo(nint state)
    {
        ToInteger(state, 1, null);
        ToInteger(state, 2, null);
        return 0;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int GiveMinutes(nint state)
    {
        // The three numbers are hours, minutes and seconds, so this pushes 2.
        PushInteger(state, new TimeSpan(1, 2, 3).Minutes);
        return 1;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int LerpVectors(nint state)
    {
        var (a, b) = (ReadVector(state, 1), ReadVector(state, 2));
        var v = Engine.Vector3.Lerp(a, b, (float)ToNumber(state, 3, null));
        // Room for three named fields is made at once, so the table need not grow while they are
        // set.
        NewTable(state, 0, 3);
        Set(state, "x\0"u8, v.x);
        Set(state, "y\0"u8, v.y);
        Set(state, "z\0"u8, v.z);
        // The class goes on top of the new table, which is then at -2. SetMetaTable pops the class
        // and leaves the table as the result.
        RawGet(state, Registry, vectorClass);
        SetMetaTable(state, -2);
        return 1;
    }

    private static Engine.Vector3 ReadVector(nint state, int index) =>
        new(Get(state, index, "x\0"u8), Get(state, index, "y\0"u8), Get(state, index, "z\0"u8));

    /// <summary>
    /// The index must count from the bottom, as 1 and 2 do, because pushing the name shifts indices
    /// counted from the top. RawGet replaces the name by the value, and a missing field is read as
    /// 0.
    /// </summary>
    private static float Get(nint state, int index, ReadOnlySpan<byte> name)
    {
        PushName(state, name);
        RawGet(state, index);
        var value = (float)ToNumber(state, -1, null);
        SetTop(state, -2);
        return value;
    }

    private static void Set(nint state, ReadOnlySpan<byte> name, float value)
    {
        PushName(state, name);
        PushNumber(state, value);
        // With name and value pushed, the table lies at -3. The call pops both, so the table is on
        // top again for the next field.
        RawSet(state, -3);
    }

    /// <summary>Literals stay at one address, by which Lua finds them again.</summary>
    private static void PushName(nint state, ReadOnlySpan<byte> name) =>
        PushName(state, (byte*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(name)));

    /// <summary>
    /// SuppressGCTransition makes a call cheaper, but it suits only short functions that do not
    /// block or come back into C#.
    /// </summary>
    [DllImport("lua54", EntryPoint = "lua_settop"), SuppressGCTransition]
    private static extern void SetTop(nint state, int index);

    [DllImport("lua54", EntryPoint = "lua_tonumberx"), SuppressGCTransition]
    private static extern double ToNumber(nint state, int index, int* isNumber);

    [DllImport("lua54", EntryPoint = "lua_tointegerx"), SuppressGCTransition]
    private static extern long ToInteger(nint state, int index, int* isNumber);

    [DllImport("lua54", EntryPoint = "lua_pushnumber"), SuppressGCTransition]
    private static extern void PushNumber(nint state, double value);

    [DllImport("lua54", EntryPoint = "lua_pushinteger"), SuppressGCTransition]
    private static extern void PushInteger(nint state, long value);

    [DllImport("lua54", EntryPoint = "lua_rawget"), SuppressGCTransition]
    private static extern int RawGet(nint state, int table);

    /// <summary>
    /// Looks up a whole number given as an argument, while the overload above takes its key from
    /// the stack.
    /// </summary>
    [DllImport("lua54", EntryPoint = "lua_rawgeti"), SuppressGCTransition]
    private static extern int RawGet(nint state, int table, long key);

    [DllImport("lua54", EntryPoint = "lua_pushstring")]
    private static extern byte* PushName(nint state, byte* name);

    [DllImport("lua54", EntryPoint = "lua_pushlstring")]
    private static extern byte* PushBytes(nint state, byte* bytes, nuint length);

    [DllImport("lua54", EntryPoint = "lua_pushcclosure")]
    private static extern void PushClosure(nint state, delegate* unmanaged[Cdecl]<nint, int> function, int upValues);

    [DllImport("lua54", EntryPoint = "lua_createtable")]
    private static extern void NewTable(nint state, int elements, int records);

    [DllImport("lua54", EntryPoint = "lua_rawset")]
    private static extern void RawSet(nint state, int table);

    [DllImport("lua54", EntryPoint = "lua_setmetatable")]
    private static extern int SetMetaTable(nint state, int index);

    /// <summary>
    /// Has no SuppressGCTransition, as the Lua code it runs may call the C# callbacks. Handler 0
    /// leaves the error message as it is, and continuation 0 means none.
    /// </summary>
    [DllImport("lua54", EntryPoint = "lua_pcallk")]
    private static extern int Call(nint state, int arguments, int results, int handler, nint context, nint continuation);
}
