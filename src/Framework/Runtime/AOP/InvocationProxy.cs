using System;
using System.Reflection;
using Brimhold.Engine;

namespace Quarn.Runtime.Driving.AOP;

/// <summary>Makes a call and may act before and after it.</summary>
[HiddenFromScripts]
public interface IInvocationHandler
{
    void PreProcess();
    object? Invoke(object proxy, MethodInfo method, object?[]? args);
    void PostProcess();
}

/// <summary>Calls a public operation of an object by its name, through a handler. It would lead scripts past what is hidden from them.</summary>
[HiddenFromScripts]
public class InvocationProxy : TSingleton<InvocationProxy>
{
    private IInvocationHandler? _invocationHandler;
    private object? _target;
    private string _method = "";
    private object?[]? _args;

    public void SetProxy(IInvocationHandler invocationHandler, object target, string method, object?[]? args)
    {
        _invocationHandler = invocationHandler;
        _target = target;
        _method = method;
        _args = args;
    }

    public void SetInvocationHandler(IInvocationHandler invocationHandler) => _invocationHandler = invocationHandler;
    public void SetTarget(object target) => _target = target;
    public void SetMethod(string method) => _method = method;
    public void SetArgs(object?[]? args) => _args = args;

    /// <summary>Fails when the operation is missing or doesn't take the arguments, and when the call does.</summary>
    public void Invoke()
    {
        if (_invocationHandler == null || _target == null)
            throw new InvalidOperationException("The proxy needs a handler and a target");
        var method = _target.GetType().GetMethod(_method) ?? throw new MissingMethodException(_target.GetType().FullName, _method);
        _invocationHandler.Invoke(_target, method, _args);
    }
}

/// <summary>Logs before and after the call.</summary>
[HiddenFromScripts]
public class LogInvocationHandler : IInvocationHandler
{
    public void PreProcess() => Log.Debug("Pre Process");

    public void PostProcess() => Log.Debug("Post Process");

    public object? Invoke(object proxy, MethodInfo method, object?[]? args)
    {
        PreProcess();
        var result = method.Invoke(proxy, BindingFlags.DoNotWrapExceptions, null, args, null);
        PostProcess();
        return result;
    }
}
