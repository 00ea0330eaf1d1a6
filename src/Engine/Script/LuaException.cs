using System;

namespace Brimhold.Engine;

/// <summary>A chunk or function of the scripts has failed. The message holds the place in the script and its call trace.</summary>
public sealed class LuaException(string message, Exception? inner = null) : Exception(message, inner)
{
    /// <summary>Whether it only follows from another one that has been told already.</summary>
    internal bool IsEcho { get; init; }
}

/// <summary>A script uses a type or member in a way that there isn't. The message goes to the script as it is.</summary>
internal class LuaUsageException(string message) : Exception(message);

/// <summary>A value that a script gave does not fit what C# wants there.</summary>
internal sealed class LuaArgumentException(int index, string what) : Exception
{
    public string What => what;

    /// <summary>The same, for a value that was found inside a table.</summary>
    public LuaArgumentException Within(int table, string part) => new(table, $"{part}: {what}");

    /// <summary>Counts arguments as a script does, without the object that a method belongs to.</summary>
    public string Describe(bool isMethod) =>
        isMethod && index == 1 ? $"call it with ':' ({what})" : $"argument {(isMethod ? index - 1 : index)}: {what}";
}
