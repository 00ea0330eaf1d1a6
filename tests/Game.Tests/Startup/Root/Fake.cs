using System;
using System.Collections.Generic;
using System.Reflection;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Tests.Startup;

/// <summary>A service that notes its calls and answers what it was told to.</summary>
public class Fake<T> : DispatchProxy where T : class
{
    /// <summary>Names and arguments, in order.</summary>
    public List<(string Name, object?[] Arguments)> Calls { get; } = [];

    public Dictionary<string, object> Answers { get; } = [];

    public static Fake<T> Bind()
    {
        var service = Create<T, Fake<T>>();
        IoCRepository.Instance.Bind<T>(service);
        return (Fake<T>)(object)service;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments)
    {
        Calls.Add((method!.Name, arguments ?? []));
        if (Answers.TryGetValue(method.Name, out var answer))
            return answer;
        return method.ReturnType == typeof(string) ? ""
            : method.ReturnType.IsValueType && method.ReturnType != typeof(void) ? Activator.CreateInstance(method.ReturnType)
            : null;
    }
}
