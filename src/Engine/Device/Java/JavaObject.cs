using System;

namespace Brimhold.Engine;

/// <summary>What a Java class reports as thrown, or what the bridge itself refuses: a missing class, method or field.</summary>
public class JavaException(string message) : Exception(message);

/// <summary>
/// A handle on an object of the phone's system, SDK or game classes. On the desktop the classes registered in
/// <see cref="JavaClasses"/> answer. Exceptions of a class reach the caller.
/// </summary>
/// <remarks>Arguments and results are texts, numbers, truth values, arrays of these, handles, proxies and null.</remarks>
[HiddenFromScripts]
public class JavaObject : IDisposable
{
    private readonly Type type;
    private readonly object? target;
    private bool released;

    /// <summary>Makes an object of the named class.</summary>
    public JavaObject(string className, params object?[] arguments)
    {
        type = JavaClasses.Find(className);
        target = JavaCalls.Create(type, arguments);
    }

    internal JavaObject(object target) => (type, this.target) = (target.GetType(), target);

    /// <summary>The class itself, without an object.</summary>
    private protected JavaObject(Type type) => this.type = type;

    /// <summary>The object that answers, for classes that get a handle back.</summary>
    internal object Target => released
        ? throw new ObjectDisposedException(nameof(JavaObject), $"A released handle on {JavaClasses.NameOf(type)} was used")
        : target ?? type;

    public void Call(string method, params object?[] arguments) => JavaCalls.Call(type, Target, method, arguments);
    public T Call<T>(string method, params object?[] arguments) => JavaCalls.Result<T>(JavaCalls.Call(type, Target, method, arguments), type, method);

    public void CallStatic(string method, params object?[] arguments) => JavaCalls.Call(type, null, method, arguments);
    public T CallStatic<T>(string method, params object?[] arguments) => JavaCalls.Result<T>(JavaCalls.Call(type, null, method, arguments), type, method);

    public T Get<T>(string field) => JavaCalls.Result<T>(JavaCalls.Get(type, Target, field), type, field);
    public void Set(string field, object? value) => JavaCalls.Set(type, Target, field, value);

    public T GetStatic<T>(string field) => JavaCalls.Result<T>(JavaCalls.Get(type, null, field), type, field);
    public void SetStatic(string field, object? value) => JavaCalls.Set(type, null, field, value);

    /// <summary>Releases the handle. The object itself lives on where others hold it, in a list for example.</summary>
    public void Dispose()
    {
        released = true;
        GC.SuppressFinalize(this);
    }

    public override string ToString() => released ? "(released)" : target?.ToString() ?? JavaClasses.NameOf(type);
}

/// <summary>A handle on a class, for its static members. Throws for a class that isn't there.</summary>
public sealed class JavaClass(string name) : JavaObject(JavaClasses.Find(name));
