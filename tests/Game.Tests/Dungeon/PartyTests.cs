using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using GameApp.Dungeon;
using Xunit;

namespace Brimhold.Game.Tests.Dungeon;

public sealed class PartyTests : IDisposable
{
    private const float Speed = 15, Behind = 3;

    private readonly DungeonStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AFingerLeadsTheLeaderAndTheOthersFollowInAFile()
    {
        var party = Party(3);
        // Twice as long a way is twice as fast.
        Drag(Vector3.Forward * 2, 50);
        Assert.InRange(party[0].Transform.Position.z, 2 * Speed - 0.01f, 2 * Speed + 0.01f);
        Drag(Vector3.Right, 50);
        Assert.All(party, role => Assert.True(DungeonStage.Runs(role)));
        Assert.InRange(party[0].Transform.Position.x, Speed - 0.01f, Speed + 0.01f);
        Assert.InRange(Vector3.Distance(Vector3.Right, party[0].Transform.Forward), 0, 0.01f);

        stage.Frame(2);
        Assert.False(DungeonStage.Runs(party[0]));
        stage.Frame(200);
        for (var i = 1; i < party.Length; i++)
            Assert.InRange(Vector3.Distance(party[i].Transform.Position, party[i - 1].Transform.Position), Behind * 0.7f, Behind * 1.3f);
        Assert.All(party, role => Assert.False(DungeonStage.Runs(role)));

        DungeonUtility.GatherTeam(2);
        stage.Frame(200);
        for (var i = 1; i < party.Length; i++)
            Assert.InRange(Vector3.Distance(party[0].Transform.Position - Vector3.Right * 2 * i, party[i].Transform.Position), 0, 0.2f);
    }

    /// <summary>Whoever is left in the middle of a drag must not run on the spot.</summary>
    [Theory]
    [InlineData("off", false)]
    [InlineData("other", false)]
    [InlineData("leave", false)]
    [InlineData("off", true)]
    public void ADragEndsWithTheSteeringAndWithItsLeader(string how, bool walks)
    {
        var party = Party(2);
        Drag(Vector3.Forward, 5);
        if (walks)
        {
            DungeonUtility.RoleNavMove(1, 0, 0, 40);
            stage.Frame();
        }
        InputDispatcher.Instance.RunKeyInputStep(Vector3.Forward);
        if (how == "off")
            DungeonUtility.EnablePlayerMovement(false);
        else if (how == "other")
            DungeonUtility.SetRoleAsLeader(2);
        else
            DungeonPlayerMovement.Instance.ExitWorld();
        Assert.Equal(walks, DungeonStage.Runs(party[0]));
        if (walks || how == "other")
            return;
        // Nothing of the drag is left when the steering begins again.
        var place = party[0].Transform.Position;
        DungeonUtility.EnablePlayerMovement(true);
        stage.Frame(3);
        Assert.Equal(place, party[0].Transform.Position);
    }

    [Fact]
    public void TheFileClosesUpWhenSomebodyDropsOut()
    {
        var party = Party(4);
        Drag(Vector3.Forward, 20);
        DungeonUtility.SetActive(2, false);
        DungeonUtility.RemoveRole(3);
        Drag(Vector3.Forward, 60);
        stage.Frame(200);
        Assert.InRange(Vector3.Distance(party[3].Transform.Position, party[0].Transform.Position), Behind * 0.7f, Behind * 1.3f);
    }

    [Fact]
    public void OnlyThePlayersActiveRolesMakeAParty()
    {
        using var log = new LogLines();
        var party = Party(2);
        DungeonStage.AddRole(100001, 10, 0, "Robber");
        DungeonUtility.SetRoleAsLeader(100001);
        Assert.True(party[0].collider!.enabled);
        DungeonUtility.SetRoleAsLeader(9);
        Assert.Contains("SetLeader找不到id=9的角色", log.Lines);
        Assert.DoesNotContain(party, role => role.collider!.enabled);
        Drag(Vector3.Forward, 5);
        Assert.Equal(0, party[0].Transform.Position.z);
    }

    private static DungeonRoleEntity[] Party(int count)
    {
        var party = Enumerable.Range(1, count).Select(id => DungeonStage.AddRole(id, 0, -Behind * (id - 1))).ToArray();
        DungeonUtility.SetRoleAsLeader(1);
        DungeonUtility.EnablePlayerMovement(true);
        return party;
    }

    private void Drag(Vector3 way, int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            InputDispatcher.Instance.RunKeyInputStep(way);
            stage.Frame();
        }
    }
}
