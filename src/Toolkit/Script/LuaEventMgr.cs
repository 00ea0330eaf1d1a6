using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Script;

/// <summary>
/// Calls the scripts by the numbers of <see cref="LuaEventDefine"/>; they register one function for each.
/// A number without a function does nothing, and a function that fails is logged and gives no result. Main thread only.
/// </summary>
public class LuaEventMgr : TSingleton<LuaEventMgr>
{
    private readonly Dictionary<int, Handler> m_functions = [];

    private sealed class Handler(LuaFunction function)
    {
        public readonly LuaFunction Function = function;
        private Delegate? latest;

        /// <summary>A number is nearly always raised with the same kinds of arguments, so the last form is kept.</summary>
        public T As<T>() where T : Delegate => latest as T ?? (T)(latest = Function.As<T>());
    }

    /// <summary>Keeps the first function of a number: to replace it, a script removes it first.</summary>
    public void RegisterFunc(int eventid, LuaFunction? func)
    {
        if (func != null)
            m_functions.TryAdd(eventid, new Handler(func));
    }

    public void UnRegisterFunc(int eventid)
    {
        if (m_functions.Remove(eventid, out var handler))
            handler.Function.Dispose();
    }

    public LuaFunction? GetFunc(int eventid) => m_functions.GetValueOrDefault(eventid)?.Function;

    public void RemoveAllListeners()
    {
        foreach (var handler in m_functions.Values)
            handler.Function.Dispose();
        m_functions.Clear();
    }

    public void CallFunc(int eventid) => Find<Action>(eventid)?.Invoke();

    public void CallFunc<T1>(int eventid, T1 t1) => Find<Action<T1>>(eventid)?.Invoke(t1);

    public void CallFunc<T1, T2>(int eventid, T1 t1, T2 t2) => Find<Action<T1, T2>>(eventid)?.Invoke(t1, t2);

    public void CallFunc<T1, T2, T3>(int eventid, T1 t1, T2 t2, T3 t3) => Find<Action<T1, T2, T3>>(eventid)?.Invoke(t1, t2, t3);

    public void CallFunc<T1, T2, T3, T4>(int eventid, T1 t1, T2 t2, T3 t3, T4 t4) =>
        Find<Action<T1, T2, T3, T4>>(eventid)?.Invoke(t1, t2, t3, t4);

    public void CallFunc<T1, T2, T3, T4, T5>(int eventid, T1 t1, T2 t2, T3 t3, T4 t4, T5 t5) =>
        Find<Action<T1, T2, T3, T4, T5>>(eventid)?.Invoke(t1, t2, t3, t4, t5);

    public void CallFunc<T1, T2, T3, T4, T5, T6>(int eventid, T1 t1, T2 t2, T3 t3, T4 t4, T5 t5, T6 t6) =>
        Find<Action<T1, T2, T3, T4, T5, T6>>(eventid)?.Invoke(t1, t2, t3, t4, t5, t6);

    public void CallFunc<T1, T2, T3, T4, T5, T6, T7>(int eventid, T1 t1, T2 t2, T3 t3, T4 t4, T5 t5, T6 t6, T7 t7) =>
        Find<Action<T1, T2, T3, T4, T5, T6, T7>>(eventid)?.Invoke(t1, t2, t3, t4, t5, t6, t7);

    public void CallFunc<T1, T2, T3, T4, T5, T6, T7, T8>(int eventid, T1 t1, T2 t2, T3 t3, T4 t4, T5 t5, T6 t6, T7 t7, T8 t8) =>
        Find<Action<T1, T2, T3, T4, T5, T6, T7, T8>>(eventid)?.Invoke(t1, t2, t3, t4, t5, t6, t7, t8);

    /// <returns>All results; null without a function or when it fails.</returns>
    public object?[]? InvokeFunc(int eventid, params object?[]? args)
    {
        if (GetFunc(eventid) is not { } function)
            return null;
        try
        {
            return function.Call(args);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"calling the scripts' function for event {eventid}");
            return null;
        }
    }

    /// <inheritdoc cref="InvokeFunc"/>
    public object?[]? CallGetFunc3<T1, T2, T3>(int eventId, T1 t1, T2 t2, T3 t3) => InvokeFunc(eventId, t1, t2, t3);

    /// <returns>The first result as text; an empty text when there is none.</returns>
    public string CallGetStrFunc<T1>(int eventid, T1 t1) => Find<Func<T1, string?>>(eventid)?.Invoke(t1) ?? "";

    /// <summary>Calls one of the scripts' own interfaces by name.</summary>
    public void CallLuaInterface(string luaFuncName, object? param, Action<object?>? callback) =>
        CallFunc((int)LuaEventDefine.LUA_CallLuaInterface, luaFuncName, param, callback);

    private T? Find<T>(int eventid) where T : Delegate =>
        m_functions.TryGetValue(eventid, out var handler) ? handler.As<T>() : null;
}
