using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// The calls of the Lua library that the binder needs often, without conversions on the way.
/// Those marked to suppress the transition return at once and never run a collection, which could call back into C#.
/// None of these may be called in a way that raises a Lua error: it would jump over C# frames.
/// </summary>
internal static unsafe class LuaApi
{
    public const int Registry = -1001000;
    public const int MultipleResults = -1;
    public const int RefNil = -1;

    private const string Library = "lua54";

    public static int UpValue(int index) => Registry - index;

    [DllImport(Library, EntryPoint = "lua_gettop"), SuppressGCTransition]
    public static extern int Top(nint state);

    [DllImport(Library, EntryPoint = "lua_settop"), SuppressGCTransition]
    public static extern void SetTop(nint state, int index);

    public static void Pop(nint state, int count = 1) => SetTop(state, -count - 1);

    [DllImport(Library, EntryPoint = "lua_type"), SuppressGCTransition]
    public static extern LuaKind Kind(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_isinteger"), SuppressGCTransition]
    public static extern int IsInteger(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_tointegerx"), SuppressGCTransition]
    public static extern long ToInteger(nint state, int index, int* isNumber);

    [DllImport(Library, EntryPoint = "lua_tonumberx"), SuppressGCTransition]
    public static extern double ToNumber(nint state, int index, int* isNumber);

    [DllImport(Library, EntryPoint = "lua_toboolean"), SuppressGCTransition]
    public static extern int ToBoolean(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_touserdata"), SuppressGCTransition]
    public static extern void* ToUserData(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_topointer"), SuppressGCTransition]
    public static extern nint ToPointer(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_rawlen"), SuppressGCTransition]
    public static extern ulong RawLength(nint state, int index);

    /// <summary>Turns a number on the stack into a string, which may start a collection.</summary>
    [DllImport(Library, EntryPoint = "lua_tolstring")]
    public static extern byte* ToBytes(nint state, int index, nuint* length);

    [DllImport(Library, EntryPoint = "lua_pushnil"), SuppressGCTransition]
    public static extern void PushNil(nint state);

    [DllImport(Library, EntryPoint = "lua_pushboolean"), SuppressGCTransition]
    public static extern void PushBoolean(nint state, int value);

    [DllImport(Library, EntryPoint = "lua_pushinteger"), SuppressGCTransition]
    public static extern void PushInteger(nint state, long value);

    [DllImport(Library, EntryPoint = "lua_pushnumber"), SuppressGCTransition]
    public static extern void PushNumber(nint state, double value);

    [DllImport(Library, EntryPoint = "lua_pushlightuserdata"), SuppressGCTransition]
    public static extern void PushPointer(nint state, nint value);

    [DllImport(Library, EntryPoint = "lua_pushvalue"), SuppressGCTransition]
    public static extern void PushCopy(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_rotate"), SuppressGCTransition]
    public static extern void Rotate(nint state, int index, int count);

    /// <summary>Takes the value out of the stack; those above it move down.</summary>
    public static void Remove(nint state, int index)
    {
        Rotate(state, index, -1);
        Pop(state);
    }

    [DllImport(Library, EntryPoint = "lua_pushlstring")]
    public static extern byte* PushBytes(nint state, byte* bytes, nuint length);

    /// <summary>For names that stay at one address: Lua finds them again by it.</summary>
    [DllImport(Library, EntryPoint = "lua_pushstring")]
    public static extern byte* PushName(nint state, byte* name);

    [DllImport(Library, EntryPoint = "lua_pushcclosure")]
    public static extern void PushClosure(nint state, delegate* unmanaged[Cdecl]<nint, int> function, int upValues);

    [DllImport(Library, EntryPoint = "lua_createtable")]
    public static extern void NewTable(nint state, int elements, int records);

    [DllImport(Library, EntryPoint = "lua_newuserdatauv")]
    public static extern void* NewUserData(nint state, nuint size, int values);

    [DllImport(Library, EntryPoint = "lua_rawget"), SuppressGCTransition]
    public static extern LuaKind RawGet(nint state, int table);

    [DllImport(Library, EntryPoint = "lua_rawgeti"), SuppressGCTransition]
    public static extern LuaKind RawGet(nint state, int table, long key);

    /// <summary>Looks up under an address, a kind of key that no script can make.</summary>
    [DllImport(Library, EntryPoint = "lua_rawgetp"), SuppressGCTransition]
    public static extern LuaKind RawGetHidden(nint state, int table, nint key);

    [DllImport(Library, EntryPoint = "lua_rawsetp")]
    public static extern void RawSetHidden(nint state, int table, nint key);

    /// <summary>The key must be neither nil nor NaN.</summary>
    [DllImport(Library, EntryPoint = "lua_rawset")]
    public static extern void RawSet(nint state, int table);

    [DllImport(Library, EntryPoint = "lua_rawseti")]
    public static extern void RawSet(nint state, int table, long key);

    [DllImport(Library, EntryPoint = "lua_getmetatable"), SuppressGCTransition]
    public static extern int GetMetaTable(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_setmetatable")]
    public static extern int SetMetaTable(nint state, int index);

    /// <summary>Makes sure that there is room. It hardly ever has to move the stack, so it suppresses the transition, too.</summary>
    [DllImport(Library, EntryPoint = "lua_checkstack"), SuppressGCTransition]
    public static extern int Reserve(nint state, int slots);

    /// <summary>Lets Lua call the value's <c>__close</c> as soon as the running function has returned.</summary>
    [DllImport(Library, EntryPoint = "lua_toclose")]
    public static extern void CloseOnReturn(nint state, int index);

    [DllImport(Library, EntryPoint = "lua_tothread"), SuppressGCTransition]
    public static extern nint ToThread(nint state, int index);

    /// <summary>Has the function called after every so many instructions of the thread; null ends that.</summary>
    [DllImport(Library, EntryPoint = "lua_sethook")]
    public static extern void SetHook(nint state, nint function, int events, int count);

    [DllImport(Library, EntryPoint = "lua_gethookmask"), SuppressGCTransition]
    public static extern int HookedEvents(nint state);

    /// <summary>Pushes a description of where another thread is.</summary>
    [DllImport(Library, EntryPoint = "luaL_traceback")]
    public static extern void PushTrace(nint state, nint thread, byte* message, int level);

    /// <summary>The address of one of the library's functions.</summary>
    public static nint Export(string name) => NativeLibrary.GetExport(NativeLibrary.Load(Library, typeof(KeraLua.Lua).Assembly, null), name);

    [DllImport(Library, EntryPoint = "luaL_ref")]
    public static extern int Ref(nint state, int table);

    [DllImport(Library, EntryPoint = "luaL_unref")]
    public static extern void Unref(nint state, int table, int reference);

    [DllImport(Library, EntryPoint = "luaL_loadbufferx")]
    public static extern int Load(nint state, byte* code, nuint length, byte* name, byte* mode);

    /// <returns>0 when the call succeeded; else the error stands in place of the results.</returns>
    [DllImport(Library, EntryPoint = "lua_pcallk")]
    public static extern int Call(nint state, int arguments, int results, int handler, nint context, nint continuation);

    public static int Call(nint state, int arguments, int results, int handler) => Call(state, arguments, results, handler, 0, 0);
}

internal enum LuaKind
{
    None = -1,
    Nil,
    Boolean,
    Pointer,
    Number,
    String,
    Table,
    Function,
    UserData,
    Thread,
}
