/*
 * Checks that a state machine lets its states refuse a change, and that a group of machines gives
 * defined answers for a machine it does not hold. A scripted state answers with switches the test
 * flips between calls and logs its callbacks in one string. The tests therefore depend on the
 * order of their statements: each change starts from the state the one before it left.
 */
using System.Collections.Generic;
using Quarn.Runtime.Driving.FSM;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class StateMachineTests
{
    /// <summary>
    /// CanInterrupt, TryChange, OnExit and OnEnter return the four switches; only callbacks that
    /// append to Calls show up in the final trace.
    /// </summary>
    private sealed class State : TState<string>
    {
        public bool Leaves = true, Exits = true, Enters = true, Accepts = true;
        public string? Context;
        public string Calls = "";

        public int Index { get; set; }
        public bool CanInterrupt(int iTargetIndex) => Leaves;
        public bool TryChange() => Accepts;
        public void SetContext(string? context) => Context = context;
        public void RemoveContext() => Calls += " forget";
        public void Dispose() => Calls += " dispose";
        public int FixedUpdate() => Index;

        public void Reset()
        {
        }

        public bool OnEnter()
        {
            Calls += " enter";
            return Enters;
        }

        public bool OnExit()
        {
            Calls += " exit";
            return Exits;
        }
    }

    [Fact]
    public void StatesMayForbidAChange()
    {
        var machine = new TFStateMachine<string>();
        State a = new(), b = new();
        var changes = new List<(int, int)>();
        machine.AddStateChangeListener((current, previous) => changes.Add((current, previous)));
        Assert.False(machine.ChangeState(1, true));
        Assert.True(machine.AddState(1, a));
        Assert.False(machine.AddState(1, b));
        Assert.True(machine.AddState(2, b));
        machine.SetContext("owner");
        Assert.Equal("owner", b.Context);

        Assert.True(machine.ChangeState(1, false));
        Assert.False(machine.ChangeState(1, true)); // it is there already
        a.Leaves = false;
        Assert.False(machine.ChangeState(2, false));
        a.Leaves = true;
        b.Accepts = false;
        Assert.False(machine.ChangeState(2, false));
        // A forced change skips CanInterrupt and TryChange, since both a.Leaves and b.Accepts are
        // false here, but a false OnExit still stops it.
        a.Leaves = false;
        a.Exits = false;
        Assert.False(machine.ChangeState(2, true));
        Assert.Same(a, machine.CurrentState);
        a.Exits = true;
        b.Enters = false;
        Assert.False(machine.ChangeState(2, true)); // the change stands all the same
        Assert.Equal((b, a), (machine.CurrentState, machine.PrevState));
        // The pair (0, 0) comes ahead of the first successful change, and refused changes add
        // nothing.
        Assert.Equal([(0, 0), (1, 0), (2, 1)], changes);
        // FixedUpdate returns the state's Index, which the test never sets, so the 2 comes from
        // the machine.
        Assert.Equal(2, machine.FixedUpdate());
        machine.Dispose();
        // The first exit belongs to the change that OnExit refused, the second to the one that
        // went through.
        Assert.Equal(" enter exit exit forget dispose", a.Calls);
    }

    [Fact]
    public void AGroupAnswersForMissingMachines()
    {
        var group = new FSMGroup<string>();
        var machine = new TFStateMachine<string>();
        var state = new State();
        machine.AddState(3, state);
        group.SetContext("owner");
        Assert.True(group.AddFSM(1, machine));
        Assert.False(group.AddFSM(1, new TFStateMachine<string>()));
        Assert.Equal("owner", state.Context);
        Assert.True(group.ChangeState(1, 3, false));
        // Machine 1 has no previous state and machine 2 is not in the group; both give -1.
        Assert.Equal((3, -1, -1), (group.CurrentStateIndex(1), group.PrevStateIndex(1), group.CurrentStateIndex(2)));
        Assert.False(group.ChangeState(2, 3, true));
    }
}
