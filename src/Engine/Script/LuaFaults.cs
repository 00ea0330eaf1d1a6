using System;
using System.Collections.Generic;
using System.Threading;

namespace Brimhold.Engine;

/// <summary>
/// Writes down what fails in functions of the scripts that C# has called. A function that fails in each frame would fill the log, so of
/// each place in a script only some failures are told, each text once in a while, and how many there were besides.
/// </summary>
internal sealed class LuaFaults
{
    /// <summary>Milliseconds, and the texts that one place may write within them.</summary>
    private const long While = 10_000;
    private const int MostTexts = 5, MostPlaces = 1000;

    private readonly Lock gate = new();
    private readonly Dictionary<string, Place> places = [];

    private sealed class Place
    {
        public readonly HashSet<string> Told = [];
        public long Since;
        public int Untold;
    }

    public void Write(Exception e)
    {
        if (e is LuaException { IsEcho: true })
            return;
        var more = CountUntold(e.Message);
        if (more < 0)
            return;
        if (more > 0)
            EngineLog.Warn($"There were {more} more failures like the next one");
        if (e is LuaException)
            EngineLog.Error(e.InnerException == null ? e.Message : $"{e.Message}\n{e.InnerException}");
        else
            EngineLog.Exception(e, "calling a script function");
    }

    /// <returns>The beginning of "file:line: what"; null when there is no such place.</returns>
    public static string? PlaceIn(string message) =>
        message.Split(':', 3) is [var file, var line, _] && int.TryParse(line, out _) ? $"{file}:{line}" : null;

    /// <returns>How many failures of that place have not been told; -1 when this one isn't either.</returns>
    private int CountUntold(string message)
    {
        var text = message.Split('\n', 2)[0];
        var name = PlaceIn(text) ?? text;
        lock (gate)
        {
            if (places.Count > MostPlaces)
                places.Clear();
            if (!places.TryGetValue(name, out var place))
                places.Add(name, place = new Place());
            var now = Environment.TickCount64;
            var untold = 0;
            if (place.Told.Count == 0 || now - place.Since > While)
            {
                (untold, place.Untold, place.Since) = (place.Untold, 0, now);
                place.Told.Clear();
            }
            if (place.Told.Count < MostTexts && place.Told.Add(text))
                return untold;
            place.Untold++;
            return -1;
        }
    }
}
