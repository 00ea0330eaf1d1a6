using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>What developers can run and set in the panel, each tied to a piece of Lua.</summary>
public interface ILuaService
{
    /// <summary>
    /// A value to be set: a number, a flag or a text. An entry with the same piece of Lua gets it among its arguments; without one
    /// the piece runs with every change.
    /// </summary>
    /// <param name="sortPriority">The value's place among the arguments, lowest first.</param>
    void AddProperty<T>(string name, T val, string luaString, string group, string tip, string category, int sortPriority);

    void AddMethod(string name, string luaString, string group, string tip, string category, int sortPriority);
}

/// <summary>One line of the panel.</summary>
/// <param name="Value">null for something that is run.</param>
public sealed record PanelEntry(string Name, string Snippet, string Group, string Tip, string Category, int Priority, object? Value)
{
    public object? Value { get; internal set; } = Value;
}

/// <summary>Keeps the entries and runs their pieces of Lua, which find the values as <c>...</c>.</summary>
public sealed class PanelEntries : Behaviour, ILuaService
{
    private readonly List<PanelEntry> entries = [];

    public IReadOnlyList<PanelEntry> Entries => entries;

    /// <summary>The interpreter of the game, asked at each run; without one nothing can run.</summary>
    public Func<LuaHost?>? Scripts { get; set; }

    public void AddProperty<T>(string name, T val, string luaString, string group, string tip, string category, int sortPriority)
    {
        if (val is int or bool or string)
            entries.Add(new PanelEntry(name, luaString, group, tip, category, sortPriority, val));
        else
            EngineLog.Error($"The developer panel can't show \"{name}\": {typeof(T).Name} is no number, flag or text");
    }

    public void AddMethod(string name, string luaString, string group, string tip, string category, int sortPriority) =>
        entries.Add(new PanelEntry(name, luaString, group, tip, category, sortPriority, null));

    /// <summary>The values that an entry takes, in the order of its arguments.</summary>
    public IEnumerable<PanelEntry> ValuesOf(PanelEntry entry) =>
        entries.Where(e => e.Value is not null && e.Snippet == entry.Snippet && e.Category == entry.Category).OrderBy(static e => e.Priority);

    /// <param name="value">Of the kind that the entry has had so far.</param>
    public void Set(PanelEntry entry, object value)
    {
        if (value.GetType() != entry.Value?.GetType())
            throw new ArgumentException($"\"{entry.Name}\" takes no {value.GetType().Name}");
        entry.Value = value;
        if (!entries.Exists(e => e.Value is null && e.Snippet == entry.Snippet))
            Run(entry);
    }

    /// <summary>Results and failures go to the log.</summary>
    public void Run(PanelEntry entry)
    {
        if (Scripts?.Invoke() is not { } host)
        {
            EngineLog.Error($"\"{entry.Name}\" can't run: there are no scripts yet");
            return;
        }
        try
        {
            using var piece = (LuaFunction)host.Run($"return function(...) {entry.Snippet}\nend", entry.Name)[0]!;
            var results = piece.Call([.. ValuesOf(entry).Select(static e => e.Value)]);
            if (results.Length > 0)
                EngineLog.Write($"{entry.Name}: {string.Join(", ", results)}");
        }
        catch (LuaException e)
        {
            EngineLog.Exception(e, $"\"{entry.Name}\" of the developer panel");
        }
    }
}
