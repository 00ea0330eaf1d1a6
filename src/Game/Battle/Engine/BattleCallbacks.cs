using System.Runtime.InteropServices;

namespace Brimhold.Game.Battle;

// How the engine that decides fights calls back. It keeps bare pointers, so whoever gives it one keeps the delegate alive.

[UnmanagedFunctionPointer(CallingConvention.Cdecl)]
public delegate void LogCallbackDelegate(
    [MarshalAs(UnmanagedType.LPUTF8Str)] string codeFile, int codeLine, [MarshalAs(UnmanagedType.LPUTF8Str)] string message);

[UnmanagedFunctionPointer(CallingConvention.Cdecl)]
internal delegate void SendMsgToPlayerDelegate(long roleId, uint msgId, [MarshalAs(UnmanagedType.LPUTF8Str)] string msg);

[UnmanagedFunctionPointer(CallingConvention.Cdecl)]
internal delegate void NotifyBattleResultDelegate([MarshalAs(UnmanagedType.LPUTF8Str)] string msg);
