using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Text;
using System.Threading;
using Brimhold.Engine.Tests;
using Xunit;
using Xunit.Sdk;
using Xunit.v3;

[assembly: Parallelization(Mode = ParallelMode.None)]
[assembly: TestCollectionOrderer(typeof(TestOrder))]
[assembly: TestMethodOrderer(typeof(TestOrder))]
[assembly: TestCaseOrderer(typeof(TestOrder))]
[assembly: AssemblyFixture(typeof(TestConsole))]
[assembly: TestWatch]

namespace Brimhold.Engine.Tests;

/// <summary>
/// Runs the tests one after another in the same order on every machine; xunit's own order depends on the checkout's path.
/// A text in BRIMHOLD_TEST_ORDER stands for another order: a test that fails in some of them leans on what others leave behind.
/// The tested program keeps its state for its whole process, so only processes run side by side: BRIMHOLD_TEST_PART gives each
/// its part of the classes, such as "2/4".
/// </summary>
public sealed class TestOrder : ITestCollectionOrderer, ITestMethodOrderer, ITestCaseOrderer
{
    private static readonly string seed = Environment.GetEnvironmentVariable("BRIMHOLD_TEST_ORDER") ?? "";

    static TestOrder()
    {
        if (Environment.GetEnvironmentVariable("BRIMHOLD_TEST_PART")?.Split('/') is not [var part, var parts])
            return;
        (Part, Parts) = (int.Parse(part) - 1, int.Parse(parts));
        // The programs that tests start have all their tests.
        Environment.SetEnvironmentVariable("BRIMHOLD_TEST_PART", null);
    }

    /// <summary>Counted from 0.</summary>
    private static int Part { get; }

    private static int Parts { get; } = 1;

    /// <summary>
    /// The classes whose tests share something made once for all of them take longest, so these are dealt out evenly, those with most tests first, and
    /// then the rest.
    /// </summary>
    public IReadOnlyCollection<T> OrderTestCollections<T>(IReadOnlyCollection<T> collections) where T : ITestCollection
    {
        var sharing = typeof(TestOrder).Assembly.GetTypes()
            .Where(type => type.GetInterfaces().Any(i => i.IsGenericType && i.GetGenericTypeDefinition() == typeof(IClassFixture<>)))
            .Select(type => (Name: $" {type.FullName} ", Tests: CountTests(type))).ToArray();
        // A project with one class gives it to the second part, since the first already begins with the dearest of all others.
        var dealt = Order(collections, collection => collection.TestCollectionDisplayName)
            .OrderByDescending(collection => Array.Find(sharing, type => $"{collection.TestCollectionDisplayName} ".Contains(type.Name)).Tests)
            .Where((_, i) => (i + (collections.Count == 1 ? 1 : 0)) % Parts == Part);
        return Order([.. dealt], collection => collection.TestCollectionDisplayName);
    }

    public IReadOnlyCollection<T?> OrderTestMethods<T>(IReadOnlyCollection<T?> methods) where T : ITestMethod =>
        Order(methods, method => method?.MethodName);

    public IReadOnlyCollection<T> OrderTestCases<T>(IReadOnlyCollection<T> cases) where T : ITestCase =>
        Order(cases, test => test.TestCaseDisplayName);

    private static T[] Order<T>(IReadOnlyCollection<T> items, Func<T, string?> name) =>
        [.. items.OrderBy(item => Hash(seed + name(item)))];

    /// <summary>Each row of data is one.</summary>
    private static int CountTests(Type type) => type.GetMethods()
        .Sum(method => Math.Max(method.GetCustomAttributes<InlineDataAttribute>().Count(), method.IsDefined(typeof(FactAttribute), true) ? 1 : 0));

    /// <summary>FNV-1a: unlike the texts' own hash, it is the same in every run.</summary>
    private static uint Hash(string text) => text.Aggregate(2166136261u, (hash, letter) => (hash ^ letter) * 16777619u);
}

/// <summary>
/// Tests provoke many errors. What is written to the console during a test is shown only when the test fails, below its failure.
/// </summary>
public sealed class TestConsole : TextWriter
{
    private readonly TextWriter output = Console.Out, error = Console.Error;

    public TestConsole()
    {
        Console.SetOut(this);
        Console.SetError(this);
    }

    public override Encoding Encoding => output.Encoding;

    public override void Write(char value) => Write(value.ToString());

    public override void Write(char[] buffer, int index, int count) => Write(new string(buffer, index, count));

    public override void Write(string? value)
    {
        try
        {
            TestContext.Current.TestOutputHelper?.Write(value ?? "");
        }
        catch (InvalidOperationException)
        {
            // A thread has outlived the test that began it.
        }
    }

    public override void WriteLine(string? value) => Write(value + Environment.NewLine);

    protected override void Dispose(bool disposing)
    {
        Console.SetOut(output);
        Console.SetError(error);
        base.Dispose(disposing);
    }
}

/// <summary>Ends a run that hangs, and names the test.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class TestWatch : BeforeAfterTestAttribute
{
    private static readonly TimeSpan patience = TimeSpan.FromMinutes(5);
    private static string running = "";
    private static readonly Timer watch = new(_ => Environment.FailFast($"Nothing has moved for {patience.TotalMinutes} minutes since the test {running} began"));

    // Not stopped between two tests: what a test leaves behind may hang too.
    public override void Before(MethodInfo methodUnderTest, IXunitTest test)
    {
        running = test.TestDisplayName;
        watch.Change(patience, Timeout.InfiniteTimeSpan);
    }
}
