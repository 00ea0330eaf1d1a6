using System;
using System.Threading.Tasks;

namespace Brimhold.Engine;

/// <summary>
/// Lets C# code stand in for a Java interface. A subclass has public methods with the interface's exact names;
/// the classes behind the bridge call them.
/// </summary>
[HiddenFromScripts]
public abstract class JavaProxy(string interfaceName)
{
    public string InterfaceName { get; } = interfaceName;

    /// <summary>Runs the method of that name. Override it to answer every name in one place.</summary>
    public virtual object? Invoke(string method, object?[] arguments) => JavaCalls.Call(GetType(), this, method, arguments);

    /// <summary>For the classes behind the bridge: calls once, soon, on a worker thread, as the phone does. A failure is logged.</summary>
    public void InvokeLater(string method, params object?[] arguments) => Task.Run(() =>
    {
        try
        {
            Invoke(method, arguments);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{method} of a {InterfaceName}");
        }
    });
}
