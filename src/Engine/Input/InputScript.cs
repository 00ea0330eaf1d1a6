using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Threading;
using Brimhold.Formats.Content;

namespace Brimhold.Engine;

/// <summary>
/// Plays a text file of timed touches and keys as if a player did them. Each line is a time in seconds since the start, an
/// action and its values; points are pixels from the upper left, as a picture viewer counts them, and <c>#</c> starts a comment:
/// <code>
/// 1.5 tap 300 400
/// 2   hold 300 400 0.8              seconds
/// 3   drag 300 400 100 400 0.4      from, to, seconds
/// 4   move 300 400                  the mouse, without a button
/// 5   wheel -2                      notches where the mouse is
/// 6   pinch 300 400 100 250 0.5     centre, distance of the fingers at first and at last, seconds
/// 7   tilt 0.3 -0.9 -0.3            where down is on a machine with a motion sensor
/// 8   text hello
/// 9   key Escape                    or with modifiers: Control+V
/// 9   touch Panel/Enter             a part of the interface by name or path, as soon as it can be touched
/// </code>
/// The file <c>-</c> is the standard input, whose lines count from when they come.
/// </summary>
[HiddenFromScripts]
public static class InputScript
{
    private const double TapTime = 0.05;
    private const float Gravity = 9.8f;
    private const float LongestGesture = 60;
    private const double MoveStep = 1 / 60.0;
    private const long FirstFinger = -10, SecondFinger = -11;

    private static readonly string[] actions = ["tap", "hold", "drag", "move", "wheel", "pinch", "tilt", "text", "key", "touch"];
    private static readonly PriorityQueue<Action, (double Time, int Order)> steps = new();
    private static readonly ConcurrentQueue<string> spoken = new();
    private static readonly Queue<AwaitedTouch> awaited = new();
    private static int order;

    /// <summary>Adds the file's actions to those that are still to come. A line that makes no sense is logged and left out.</summary>
    /// <returns>false when the file can't be read.</returns>
    public static bool Play(string path)
    {
        if (path == "-")
        {
            new Thread(Listen) { IsBackground = true, Name = "Input script" }.Start();
            return true;
        }
        string[] lines;
        try
        {
            lines = File.ReadAllLines(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The input script can't be read: {e.Message}");
            return false;
        }
        for (var i = 0; i < lines.Length; i++)
        {
            if (ReadLine(lines[i], 0) is { } problem)
                EngineLog.Error($"{path}:{i + 1}: {problem}");
        }
        return true;
    }

    internal static void Feed()
    {
        while (spoken.TryDequeue(out var line))
        {
            if (ReadLine(line, Time.UnscaledTime) is { } problem)
                EngineLog.Error($"{line}: {problem}");
        }
        while (steps.TryPeek(out var step, out var due) && due.Time <= Time.UnscaledTime)
        {
            steps.Dequeue();
            step();
        }
        // A player sees first what his last touch has done. With few frames in a second that one is still to come when the next has been aimed.
        if (InputQueue.Clicks == 0 && awaited.TryPeek(out var touch))
        {
            if (!touch.IsThere(out var place))
            {
                touch.TellWhenLate();
                return;
            }
            awaited.Dequeue();
            EngineLog.Write($"Touches {touch.Name}");
            Press(Time.UnscaledTime, place.x, FromBelow(place.y), TapTime);
        }
    }

    internal static void Reset()
    {
        steps.Clear();
        awaited.Clear();
    }

    private static void Listen()
    {
        while (Console.In.ReadLine() is { } line)
            spoken.Enqueue(line);
    }

    /// <param name="began">Its time counts from there.</param>
    /// <returns>What is wrong with the line, or null.</returns>
    private static string? ReadLine(string line, double began)
    {
        var content = line.TrimStart();
        if (content.Length == 0 || content[0] == '#')
            return null;
        var words = content.Split((char[]?)null, 3, StringSplitOptions.RemoveEmptyEntries);
        if (!TryNumber(words[0], out var time) || time < 0)
            return $"\"{words[0]}\" is no time in seconds";
        if (words.Length < 2)
            return "an action is missing";
        time += began;
        var rest = words.Length > 2 ? words[2] : "";
        switch (words[1])
        {
            case "text":
                At(time, () => InputQueue.Text(rest));
                return null;
            case "touch":
                return At(time, () => awaited.Enqueue(new AwaitedTouch(rest.Split('#')[0].Trim())));
            case "key":
                return ReadKey(time, rest.Split('#')[0].Trim());
        }
        var values = new List<float>();
        foreach (var word in rest.Split('#')[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
        {
            if (!TryNumber(word, out var value))
                return $"\"{word}\" is no number";
            values.Add((float)value);
        }
        if (words[1] is "hold" or "drag" or "pinch" && values is [.., var length] && length is < 0 or > LongestGesture)
            return $"{length} seconds is no length of a gesture";
        return (words[1], values) switch
        {
            ("tap", [var x, var y]) => Press(time, x, y, TapTime),
            ("hold", [var x, var y, var seconds]) => Press(time, x, y, seconds),
            ("drag", [var x, var y, var toX, var toY, var seconds]) => Drag(time, new(x, y), new(toX, toY), seconds),
            ("move", [var x, var y]) => At(time, () => InputQueue.PointerMoved(x, FromBelow(y))),
            ("wheel", [var notches]) => At(time, () => InputQueue.Wheel(0, notches)),
            ("pinch", [var x, var y, var from, var to, var seconds]) => Pinch(time, new(x, y), from, to, seconds),
            ("tilt", [var x, var y, var z]) => At(time, () => InputQueue.Accelerated(x * -Gravity, y * -Gravity, z * -Gravity)),
            ("tap" or "hold" or "drag" or "move" or "wheel" or "pinch" or "tilt", _) => $"\"{words[1]}\" doesn't take {values.Count} values",
            _ => $"\"{words[1]}\" is no action; there are {string.Join(", ", actions)}",
        };
    }

    private static string? ReadKey(double time, string keys)
    {
        var names = keys.Split('+', StringSplitOptions.TrimEntries);
        var modifiers = KeyModifiers.None;
        foreach (var name in names[..^1])
        {
            if (!Enum.TryParse<KeyModifiers>(name, true, out var modifier))
                return $"\"{name}\" is no modifier";
            modifiers |= modifier;
        }
        if (!Enum.TryParse<KeyCode>(names[^1], true, out var key) || !Enum.IsDefined(key) || key == KeyCode.None)
            return $"\"{names[^1]}\" is no key{NearNames.After(names[^1], Enum.GetNames<KeyCode>(), onlyAlike: true)}";
        At(time, () => InputQueue.KeyDown(key, modifiers));
        return At(time + TapTime, () => InputQueue.KeyUp(key));
    }

    private static string? Press(double time, float x, float y, double seconds)
    {
        At(time, () => InputQueue.ButtonDown(0, x, FromBelow(y)));
        return At(time + seconds, () => InputQueue.ButtonUp(0, x, FromBelow(y)));
    }

    private static string? Drag(double time, Vector2 from, Vector2 to, double seconds)
    {
        At(time, () => InputQueue.ButtonDown(0, from.x, FromBelow(from.y)));
        Glide(time, seconds, share =>
        {
            var point = Vector2.Lerp(from, to, share);
            InputQueue.PointerMoved(point.x, FromBelow(point.y));
        });
        return At(time + seconds, () => InputQueue.ButtonUp(0, to.x, FromBelow(to.y)));
    }

    private static string? Pinch(double time, Vector2 centre, float from, float to, double seconds)
    {
        At(time, () => Fingers(InputQueue.TouchBegan, from));
        Glide(time, seconds, share => Fingers(InputQueue.TouchMoved, Maths.Lerp(from, to, share)));
        return At(time + seconds, () => Fingers(InputQueue.TouchEnded, to));

        void Fingers(Action<long, float, float> report, float distance)
        {
            report(FirstFinger, centre.x - distance / 2, FromBelow(centre.y));
            report(SecondFinger, centre.x + distance / 2, FromBelow(centre.y));
        }
    }

    private static void Glide(double time, double seconds, Action<float> move)
    {
        for (var at = MoveStep; at < seconds; at += MoveStep)
        {
            var share = (float)(at / seconds);
            At(time + at, () => move(share));
        }
        At(time + seconds, () => move(1));
    }

    private static string? At(double time, Action step)
    {
        steps.Enqueue(step, (time, order++));
        return null;
    }

    private static float FromBelow(float y) => Screen.Height - y;

    private static bool TryNumber(string word, out double value) =>
        double.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out value) && double.IsFinite(value);
}
