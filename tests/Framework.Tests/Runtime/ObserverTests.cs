using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Framework.Tests.Logging;
using Quarn.Base;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Observer;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class ObserverTests
{
    private readonly List<string> calls = [];

    private sealed class Slot(Action<int, int, int> change) : IDataEvent
    {
        public void OnDataChange(int dataIndex, int cur, int last) => change(dataIndex, cur, last);
    }

    private sealed class Handler(Action<int, object?> onEvent) : IEventHandler
    {
        public void OnEvent(int eventID, object? param) => onEvent(eventID, param);
    }

    private sealed class Arguments : TEventArgs<Arguments>, IClear
    {
        public string? Text;
        public void Clear() => Text = null;
    }

    private void Note<T>(T current, T previous) => calls.Add($"{current} {previous}");

    private string Taken()
    {
        var taken = string.Join(", ", calls);
        calls.Clear();
        return taken;
    }

    [Fact]
    public void AValueTellsItsListenersOfEachChange()
    {
        var value = new StructNotifier<int>(5);
        value.AddListener(Note);
        value.AddListener(Note);
        value.Value = 5;
        value.Value = 6;
        value.RemoveListener(Note);
        value.IgnoreSameV = false;
        value.Value = 6;
        Assert.Equal("5 0, 5 0, 6 5, 6 5, 6 6", Taken());
        value.Clear();
        value.Value = 7;
        Assert.Equal("", Taken());
    }

    [Fact]
    public void EachKindOfValueHasItsOwnIdeaOfAChange()
    {
        var number = new StructNotifier<float>(float.NaN);
        number.AddListener(Note);
        number.Value = float.NaN;
        number.Value = 0f;
        number.Value = -0f;
        Assert.Equal("NaN 0, 0 NaN", Taken());

        var text = new ClassNotifier<string>();
        text.AddListener(Note);
        text.Value = null;
        text.Value = "a";
        text.Value = new string('a', 1);
        text.Value = null;
        Assert.Equal(" , a ,  a", Taken());

        var day = new EnumNotifier<DayOfWeek>(DayOfWeek.Monday);
        day.AddListener(Note);
        day.Value = DayOfWeek.Monday;
        day.Value = DayOfWeek.Friday;
        Assert.Equal("Monday Sunday, Friday Monday", Taken());
        Assert.Equal("T must be an enumerated type", Assert.Throws<ArgumentException>(() => new EnumNotifier<int>(1)).Message);

        var slot = new DataNotifier(3, 9);
        slot.AddListener(new Slot((index, current, last) => calls.Add($"{index}: {current} {last}")));
        slot.Value = 4;
        slot.Value = 4;
        Assert.Equal("9: 3 3, 9: 4 3", Taken());
    }

    /// <summary>Scripts rely on it: the list is walked live.</summary>
    [Fact]
    public void ListenersMayChangeTheListAndTheValueMeanwhile()
    {
        var value = new StructNotifier<int>();
        void Leave(int current, int previous)
        {
            if (current == 1)
                value.RemoveListener(Leave);
        }
        value.AddListener(Leave);
        value.AddListener((_, _) => calls.Add("skipped once"));
        value.AddListener((current, _) =>
        {
            if (current == 1)
                value.Value = 2;
        });
        value.AddListener(Note);
        Taken();
        value.Value = 1;
        Assert.Equal("skipped once, 2 1, 2 1", Taken());
    }

    [Fact]
    public void EventsReachTheListenersOfTheirNumber()
    {
        var objects = new EventHandlerListener();
        var handler = new Handler((id, param) => calls.Add($"{id} {param}"));
        objects.AddListener(1, handler);
        objects.AddListener(1, handler);
        objects.RemoveListener(1, handler);
        objects.Raise(1, "a");
        objects.Raise(2, "b");
        Assert.Equal("1 a", Taken());

        var keyed = new TEventDispatcher<string, ObserverTests>();
        void Keyed(object? sender, EventArgs e) => calls.Add($"{ReferenceEquals(sender, this)} {e is Arguments}");
        keyed.PreCacheListener("k");
        keyed.AddListener("k", Keyed);
        keyed.RaiseEvent("k", this, new Arguments());
        keyed.Clear();
        keyed.RaiseEvent("k", this, new Arguments());
        Assert.Equal("True True", Taken());
    }

    [Fact]
    public void AnEventRaisedAgainMeanwhileIsReportedButNotAfterAFailure()
    {
        using var log = new FrameworkLog();
        var events = new EventListenerUnityAction();
        events.AddListener(5, p =>
        {
            if (p is "outer")
                events.Raise(5, "inner");
        });
        events.AddListener(5, p => calls.Add($"{p}"));
        events.Raise(5, "outer");
        Assert.Equal("inner, outer", Taken());

        events.AddListener(6, _ => throw new InvalidOperationException("bad listener"));
        Assert.Throws<InvalidOperationException>(() => events.Raise(6, null));
        Assert.Throws<InvalidOperationException>(() => events.Raise(6, null));
        Assert.Equal(["ERROR Raise event = 5 has same eventType"], log.All.Where(l => l.StartsWith("ERROR")));
        events.Clear();
        events.Raise(6, null);
    }

    [Fact]
    public void EventArgumentsAreUsedAgainLastFirst()
    {
        Arguments a = Arguments.AutoCreate(), b = Arguments.AutoCreate();
        b.Text = "used";
        Arguments.Recycle(a);
        Arguments.Recycle(b);
        Arguments.Recycle(null);
        Assert.Equal(2, Arguments.GetFreeCount());
        Assert.Same(b, Arguments.AutoCreate());
        Assert.Null(b.Text);
        Assert.Same(a, Arguments.AutoCreate());
    }
}
