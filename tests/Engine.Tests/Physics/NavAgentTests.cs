using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

/// <summary>Agents on a floor of 20 x 20 with a wall of 8 across its middle.</summary>
public sealed class NavAgentTests : IDisposable
{
    private readonly Stage stage = new();

    public NavAgentTests()
    {
        Box(new Vector3(0, -0.5f, 0), new Vector3(20, 1, 20));
        Box(new Vector3(0, 1, 0), new Vector3(8, 2, 0.4f));
        new GameObject("Builder").AddComponent<LocalNavMeshBuilder>().Size = new Vector3(20, 10, 20);
    }

    public void Dispose() => stage.Dispose();

    private static void Box(Vector3 position, Vector3 size)
    {
        var box = new GameObject("Box").AddComponent<BoxCollider>();
        box.Transform.Position = position;
        box.Size = size;
    }

    private static NavAgent Agent(float x, float z)
    {
        var made = new GameObject("Agent");
        made.Transform.Position = new Vector3(x, 0.3f, z);
        return made.AddComponent<NavAgent>();
    }

    [Fact]
    public void AnAgentWalksRoundTheWallStopsAndArrives()
    {
        var agent = Agent(0, -3);
        Assert.True(agent.IsOnMesh);
        Assert.True(agent.SetGoal(new Vector3(0, 0, 3)));
        Assert.True(agent.IsPending);
        stage.Frame();
        Assert.True(agent is { IsPending: false, HasPath: true, IsPathComplete: true });
        Assert.InRange(agent.RemainingDistance, 10, 11.5f);

        stage.Frame(30);
        var (way, left) = (agent.Transform.Position, agent.RemainingDistance);
        Assert.Equal(agent.Speed, agent.Velocity.Length, 0.1f);
        Assert.True(Vector3.Dot(agent.Transform.Forward, agent.Velocity.Normalized) > 0.95f);
        agent.IsStopped = true;
        stage.Frame(60);
        Assert.Equal(Vector3.Zero, agent.Velocity);
        Assert.True(agent.HasPath && Vector3.Distance(way, agent.Transform.Position) < 1 && agent.RemainingDistance <= left);
        agent.IsStopped = false;

        for (var i = 0; i < 600 && agent.HasPath; i++)
        {
            stage.Frame();
            var at = agent.Transform.Position;
            var toWall = new Vector2(MathF.Max(0, MathF.Abs(at.x) - 4), MathF.Max(0, MathF.Abs(at.z) - 0.2f)).Length;
            Assert.True(toWall > 0.33f, $"{at} is only {toWall} from the wall");
        }
        Assert.Equal((Vector3.Zero, 0), (agent.Velocity, agent.RemainingDistance));
        Assert.True(Vector3.Distance(new Vector3(0, 0, 3), agent.Transform.Position) < 0.05f);

        agent.StoppingDistance = 2;
        agent.SetGoal(new Vector3(7, 0, 3));
        stage.Frame(240);
        Assert.Equal(5, agent.Transform.Position.x, 0.1f);
    }

    [Fact]
    public void GoalsAreRefusedOffTheGroundAndEndNearUnreachableOnes()
    {
        var agent = Agent(0, -3);
        Assert.False(agent.SetGoal(new Vector3(0, 0, 30)));
        Assert.False(agent.IsPending);
        // Into the wall: as near as can be.
        Assert.True(agent.SetGoal(new Vector3(0, 0, 0)));
        stage.Frame(200);
        Assert.InRange(agent.Transform.Position.z, -0.9f, -0.5f);

        Assert.False(agent.Warp(new Vector3(0, 50, 0)));
        Assert.False(agent.IsOnMesh || agent.SetGoal(new Vector3(1, 0, 3)));
        Assert.Equal(new Vector3(0, 50, 0), agent.Transform.Position);
        Assert.True(agent.Warp(new Vector3(5, 1, 5)));
        Assert.Equal(new Vector3(5, 0, 5), agent.Transform.Position);
        agent.SetGoal(new Vector3(1, 0, 3));
        agent.ResetPath();
        stage.Frame(10);
        Assert.Equal((new Vector3(5, 0, 5), false), (agent.Transform.Position, agent.HasPath));
        agent.enabled = false;
        Assert.False(agent.IsOnMesh || agent.SetGoal(new Vector3(1, 0, 3)));
    }

    [Fact]
    public void AnAgentThatCodeMovesSlidesAlongWalls()
    {
        var agent = Agent(-2, -3);
        stage.Frame();
        for (var i = 0; i < 60; i++)
        {
            agent.Transform.Position += new Vector3(0.05f, 0, 0.1f);
            stage.Frame();
        }
        // 3 to the right, and forward only up to the wall.
        Assert.Equal(1, agent.Transform.Position.x, 0.1f);
        Assert.InRange(agent.Transform.Position.z, -0.9f, -0.5f);
    }

    [Fact]
    public void AgentsMakeWayForEachOther()
    {
        var agents = new List<NavAgent>();
        for (var i = 0; i < 12; i++)
        {
            var angle = i * MathF.Tau / 12;
            agents.Add(Agent(5 * MathF.Cos(angle), 6 + 3.2f * MathF.Sin(angle)));
            agents[i].SetGoal(new Vector3(-5 * MathF.Cos(angle), 0, 6 - 3.2f * MathF.Sin(angle)));
        }
        stage.Frame();
        var closest = float.MaxValue;
        for (var frame = 0; frame < 900 && agents.Exists(a => a.HasPath); frame++)
        {
            stage.Frame();
            foreach (var a in agents)
                closest = MathF.Min(closest, agents.Where(b => b != a).Min(b => Vector3.Distance(a.Transform.Position, b.Transform.Position)));
        }
        Assert.DoesNotContain(agents, a => a.HasPath);
        Assert.True(closest > 0.6f, $"two came as near as {closest}");
    }

    [Fact]
    public void AllWhoGoToOnePlaceComeToRestAroundIt()
    {
        var goal = new Vector3(0, 0, 5);
        var agents = new List<NavAgent>();
        for (var i = 0; i < 5; i++)
        {
            agents.Add(Agent(-6 + 3 * i, 8));
            agents[i].SetGoal(goal);
        }
        stage.Frame(300);
        Assert.All(agents, agent =>
        {
            Assert.Equal((false, Vector3.Zero), (agent.HasPath, agent.Velocity));
            Assert.True(Vector3.Distance(goal, agent.Transform.Position) < 1.7f);
        });
    }

    /// <summary>He came no farther because somebody stood behind it, who has left since.</summary>
    [Theory]
    [InlineData(-4)]
    [InlineData(4)]
    public void WhoGaveUpInADoorLetsOthersThrough(float from)
    {
        const float Door = 4.6f;
        Box(new Vector3(7.6f, 1, 0), new Vector3(4.8f, 2, 0.4f));
        var first = Agent(Door, 1.4f);
        first.Radius = 1;
        var second = Agent(Door, -3);
        second.SetGoal(first.Transform.Position);
        stage.Frame(240);
        Assert.True(!second.HasPath && MathF.Abs(second.Transform.Position.z) < 0.5f, $"{second.Transform.Position} is not in the door");
        first.Warp(new Vector3(-8, 0, 8));

        var third = Agent(Door, from);
        third.SetGoal(new Vector3(Door, 0, -from));
        stage.Frame(480);
        Assert.False(third.HasPath);

        // Who is put there stands firm.
        var place = new Vector3(Door, 0, 0);
        second.Transform.Position = place;
        third.SetGoal(new Vector3(Door, 0, from));
        stage.Frame(240);
        Assert.True(Vector3.Distance(place, second.Transform.Position) < 0.01f);
    }

    /// <summary>Only others make it content with a place beside its goal.</summary>
    [Fact]
    public void WhoIsSlowGetsToTheGoalAllTheSame()
    {
        var agent = Agent(-8, 5);
        agent.Acceleration = 2;
        agent.SetGoal(new Vector3(8, 0, 5));
        stage.Frame(150);
        var goal = agent.Transform.Position - new Vector3(1, 0, 0); // long behind it when it has turned round
        agent.SetGoal(goal);
        stage.Frame(400);
        Assert.True(Vector3.Distance(goal, agent.Transform.Position) < 0.1f);
    }
}
