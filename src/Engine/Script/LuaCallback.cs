using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Linq.Expressions;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>
/// A function of the scripts behind C# delegates. There is one for each function, and it keeps one delegate for each type,
/// so that handing the same function over again gives an equal delegate: removing a listener depends on it.
/// </summary>
internal sealed class LuaCallback
{
    private static readonly ConcurrentDictionary<Type, Func<LuaCallback, Delegate>> factories = [];
    private static readonly ConditionalWeakTable<Delegate, LuaCallback> origins = [];

    private readonly Dictionary<Type, Delegate> delegates = [];

    private LuaCallback(LuaHost host, int reference)
    {
        Host = host;
        Reference = reference;
    }

    ~LuaCallback() => Host.Release(Reference);

    public LuaHost Host { get; }

    public int Reference { get; }

    /// <summary>The callback of the function on the stack.</summary>
    public static LuaCallback At(LuaHost host, nint state, int index)
    {
        var identity = LuaApi.ToPointer(state, index);
        if (host.callbacks.TryGetValue(identity, out var known) && known.TryGetTarget(out var callback))
            return callback;
        // The address belongs to this function for as long as the reference keeps it alive.
        callback = new LuaCallback(host, host.Reference(state, index));
        host.callbacks[identity] = new WeakReference<LuaCallback>(callback);
        return callback;
    }

    /// <returns>null for a delegate that no script function stands behind.</returns>
    public static LuaCallback? Behind(Delegate function) => origins.TryGetValue(function, out var callback) ? callback : null;

    public T As<T>() where T : Delegate
    {
        if (delegates.TryGetValue(typeof(T), out var ready))
            return (T)ready;
        var made = factories.GetOrAdd(typeof(T), MakeFactory)(this);
        delegates.Add(typeof(T), made);
        origins.Add(made, this);
        return (T)made;
    }

    /// <summary>Begins a call with the function pushed.</summary>
    /// <returns>The top of the stack; -1 when there can be no call: C# may hold a delegate for longer than the interpreter lives.</returns>
    private static int Begin(LuaHost host, int reference)
    {
        if (host.Refusal() is { } reason)
        {
            if (!host.IsDisposed)
                host.faults.Write(reason);
            return -1;
        }
        var top = host.OpenCall();
        LuaApi.RawGet(host.state, LuaApi.Registry, reference);
        return top;
    }

    /// <summary>A result, or the default when there is none or one that doesn't fit.</summary>
    private static T? Result<T>(LuaCallback callback, nint state, int index)
    {
        if (typeof(T) == typeof(double) && LuaApi.Kind(state, index) == LuaKind.Number)
            return (T)(object)LuaRead.Double(state, index);
        try
        {
            return typeof(T) != typeof(bool) && LuaConverter.IsNothing(state, index) ? default : LuaConverter<T>.Read(callback.Host, state, index);
        }
        catch (Exception e)
        {
            var host = callback.Host;
            host.faults.Write(e is LuaArgumentException misfit ? new LuaException($"{host.PlaceOf(callback.Reference)}: the function's result: {misfit.What}") : e);
            return default;
        }
    }

    /// <summary>
    /// Compiles, for a type of delegate: push the arguments, call, read the result and the values of out parameters.
    /// A failure is logged and gives defaults, as does a call after the interpreter's end.
    /// </summary>
    private static Func<LuaCallback, Delegate> MakeFactory(Type type)
    {
        var signature = type.GetMethod("Invoke")!;
        var callback = Expression.Parameter(typeof(LuaCallback));
        var parameters = signature.GetParameters().Select(p => Expression.Parameter(p.ParameterType, p.Name)).ToArray();
        // Compiled code reaches what it encloses through several objects, so it does that once.
        var self = Expression.Variable(typeof(LuaCallback));
        var (host, state, top, index) =
            (Expression.Variable(typeof(LuaHost)), Expression.Variable(typeof(nint)), Expression.Variable(typeof(int)), Expression.Variable(typeof(int)));
        var hasResult = signature.ReturnType != typeof(void);
        var result = Expression.Variable(hasResult ? signature.ReturnType : typeof(int));

        var sent = parameters.Where((_, i) => !signature.GetParameters()[i].IsOut).ToArray();
        var received = parameters.Where((_, i) => signature.GetParameters()[i].ParameterType.IsByRef && !signature.GetParameters()[i].IsIn).ToArray();
        var targets = hasResult ? received.Prepend(result).ToArray() : received;
        var steps = new List<Expression> { Expression.Assign(state, Expression.Field(host, nameof(LuaHost.state))) };
        steps.AddRange(sent.Select(parameter => LuaMembers.Push(host, state, parameter)));
        steps.Add(Expression.Assign(index,
            Expression.Call(host, nameof(LuaHost.TryCall), null, top, Expression.Constant(sent.Length), Expression.Constant(targets.Length),
                Expression.Property(self, nameof(Reference)))));
        if (targets.Length > 0)
        {
            steps.Add(Expression.IfThen(Expression.GreaterThan(index, Expression.Constant(0)), Expression.Block(targets.Select((target, i) =>
                Expression.Assign(target, Expression.Call(typeof(LuaCallback), nameof(Result), [target.Type], self, state, Expression.Add(index, Expression.Constant(i))))))));
        }
        Expression work = Expression.Block(typeof(void), steps);
        // Numbers and texts always find their way, and a guard would take a fifth of the call's time.
        if (!sent.All(p => p.Type.IsPrimitive || p.Type == typeof(string)))
        {
            var error = Expression.Parameter(typeof(Exception));
            work = Expression.TryCatch(work, Expression.Catch(error, Expression.Call(Expression.Field(host, nameof(LuaHost.faults)), nameof(LuaFaults.Write), null, error)));
        }

        var outDefaults = received.Except(sent).Select(Expression (p) => Expression.Assign(p, Expression.Default(p.Type)));
        var body = Expression.Block([self, host, state, top, index, result], [
            .. outDefaults,
            Expression.Assign(self, callback),
            Expression.Assign(host, Expression.Property(self, nameof(Host))),
            Expression.Assign(top, Expression.Call(typeof(LuaCallback), nameof(Begin), null, host, Expression.Property(self, nameof(Reference)))),
            Expression.IfThen(Expression.GreaterThanOrEqual(top, Expression.Constant(0)),
                Expression.Block(work, Expression.Call(host, nameof(LuaHost.CloseCall), null, top))),
            hasResult ? result : Expression.Empty()]);
        return Expression.Lambda<Func<LuaCallback, Delegate>>(Expression.Lambda(type, body, parameters), callback).Compile();
    }
}
