/*
 * Offers scripts C# members that differ in how arguments and results have to be converted, which
 * the tests reach as cs.Sample once this assembly has been added to a host. Most methods return
 * something that shows which overload ran or what arrived. Instances carry their own state, but
 * Total is static and keeps its value from one host to the next.
 */
using System;
using System.Collections.Frozen;
using System.Collections.Generic;

namespace Brimhold.Engine.Tests;

public enum Colour : byte
{
    Red,
    /// <summary>
    /// The gap makes the value differ from the position: Green is 7, although it is the second
    /// name.
    /// </summary>
    Green = 7,
}

public interface IShape
{
    double Area { get; }
}

/// <summary>
/// Combines the four ways to pass an argument: by value, in, ref and out.
/// </summary>
public delegate bool Judge(string name, in Vector3 place, ref int points, out string reason);

public struct Interval
{
    public int from, to;
}

/// <summary>What the tests' scripts play with.</summary>
public class Sample
{
    public const int Limit = 12;
    public static int Total { get; set; }

    public string name = "sample";
    public Colour colour = Colour.Green;
    public Func<int, int>? rule;
    public Vector3 place = new(1, 2, 3);
    public long Big { get; set; } = long.MaxValue;
    public List<int> Numbers { get; } = [5, 6, 7];
    public Dictionary<string, int> Ages { get; } = new() { ["ann"] = 30 };
    /// <summary>
    /// The object behind the interface is a frozen dictionary, not a Dictionary, so it has to be
    /// reached through what the interface offers.
    /// </summary>
    public IReadOnlyDictionary<Colour, int> Prices { get; } = new Dictionary<Colour, int> { [Colour.Green] = 4 }.ToFrozenDictionary();

    public event Action<string, float>? Changed;

    /// <summary>
    /// Throws a NullReferenceException as long as no rule has been set.
    /// </summary>
    public int Apply(int value) => rule!(value);

    public void Raise(string what, float value) => Changed?.Invoke(what, value);

    /// <summary>
    /// Counts subscriptions, so a handler that was added twice counts as two.
    /// </summary>
    public int CountListeners() => Changed?.GetInvocationList().Length ?? 0;

    public static double Add(double a, double b) => a + b;

    /// <summary>
    /// The text names the overload that was chosen. The one for object wants a second argument and
    /// so does not compete for calls with one.
    /// </summary>
    public static string Which(int value) => $"int {value}";
    public static string Which(long value) => $"long {value}";
    public static string Which(double value) => $"double {value}";
    public static string Which(string value) => $"string {value}";
    public static string Which(Vector3 value) => $"vector {value.x}";
    public static string Which(Action value) => "function";
    public static string Which(object value, int more) => $"{value?.GetType().Name ?? "null"} {more}";

    public static string Optional(string a, int b = 5, Colour c = Colour.Green) => $"{a} {b} {c}";

    public static string Join(string between, params object[] parts) => string.Join(between, parts);

    public static bool TryHalf(int value, out int half)
    {
        // Is set for odd numbers too: 7 gives false and 3.
        half = value / 2;
        return value % 2 == 0;
    }

    public static (int quotient, int rest) Divide(int a, int b) => (a / b, a % b);

    /// <summary>
    /// T does not occur among the parameters, so it cannot be inferred and the caller has to name
    /// it.
    /// </summary>
    public static string NameOf<T>(int times) => string.Concat(System.Linq.Enumerable.Repeat(typeof(T).Name, times));

    public static byte[] Reverse(byte[] bytes)
    {
        // Works in place: the caller's array is changed and returned.
        Array.Reverse(bytes);
        return bytes;
    }

    public static Interval Between(int from, int to) => new() { from = from, to = to };

    /// <summary>
    /// Counts the extra numbers instead of adding them: "sample" with "ab" and two numbers gives 6
    /// + 2 + 2 = 10.
    /// </summary>
    public static int NameLength(Sample sample, string ending = "", params int[] more) => sample.name.Length + ending.Length + more.Length;

    public static void Paint(Colour colour)
    {
    }

    public static void Fail(string message) => throw new InvalidOperationException(message);

    public static int Sum(int[] numbers)
    {
        var sum = 0;
        foreach (var number in numbers)
            sum += number;
        return sum;
    }

    public static IShape Square(double side) => new Hidden(side);

    /// <summary>
    /// Being private, the class is known to callers as an IShape, which has Area but not Secret.
    /// </summary>
    private sealed class Hidden(double side) : IShape
    {
        public double Area => side * side;
        public string Secret => "hidden";
    }
}
