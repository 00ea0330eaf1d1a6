using System;

namespace Brimhold.Game.Battle;

/// <summary>Marks a class whose fields are functions of a native library.</summary>
/// <param name="pluginName">The library's file name without its ending.</param>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PluginAttr(string pluginName) : Attribute
{
    public string pluginName { get; } = pluginName;
}

/// <summary>Marks a static field, a delegate, that a function of the library is put into.</summary>
/// <param name="functionName">As the library exports it.</param>
[AttributeUsage(AttributeTargets.Field)]
public sealed class PluginFunctionAttr(string functionName) : Attribute
{
    public string functionName { get; } = functionName;
}
