using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using GameApp.Dungeon;
using Xunit;

namespace Brimhold.Game.Tests.Dungeon;

public sealed class RoleTests : IDisposable
{
    private readonly DungeonStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void TheScriptsHearOnceWhoHasArrivedIfTheyWantTo()
    {
        stage.Listen(1);
        stage.Listen(1, "second");
        var role = DungeonStage.AddRole(1);
        DungeonUtility.RoleNavMove(1, 3, 5, 4);
        Assert.True(role.IsNavMoving() && DungeonStage.Runs(role));
        stage.Frame(100);
        Assert.InRange(Vector3.Distance(new(3, 0, 4), role.Transform.Position), 0, 0.01f);
        Assert.False(role.IsNavMoving() || DungeonStage.Runs(role));
        Assert.Equal("", stage.Heard);

        DungeonUtility.NeedNavigateFinishEvent(true);
        DungeonUtility.RoleNavMove(1, 0, 0, 0);
        stage.Frame(3);
        DungeonUtility.SetActive(1, false);
        stage.Frame(3);
        DungeonUtility.SetActive(1, true);
        stage.Frame();
        Assert.Equal("", stage.Heard);
        stage.Frame(100);
        Assert.InRange(role.Transform.Position.Length, 0, 0.01f);
        Assert.Equal("1:1", stage.Heard);
        DungeonUtility.UnRegisterFunc(1);
        stage.Listen(1, "third");
        DungeonUtility.RoleNavMove(1, 3, 0, 0);
        stage.Frame(100);
        Assert.Equal("third1:1", stage.Heard);

        // Off the ground there is no way, and nobody arrives.
        DungeonUtility.SetRolePos(1, 90, 0, 90);
        DungeonUtility.RoleNavMove(1, 5, 0, 5);
        stage.Frame();
        Assert.Equal((new Vector3(5, 0, 5), ""), (role.Transform.Position, stage.Heard));
    }

    [Fact]
    public void RoomsNoticeTheLeaderAlone()
    {
        stage.Listen(2);
        stage.Listen(3);
        var room = new GameObject("Room", typeof(BoxCollider), typeof(DungeonRoomPropertyEntity));
        room.Transform.Position = new Vector3(0, 0, 20);
        room.GetComponent<BoxCollider>()!.IsTrigger = true;
        room.GetComponent<DungeonRoomPropertyEntity>()!.Init(7);
        DungeonStage.AddRole(1);
        DungeonStage.AddRole(2);
        DungeonUtility.SetRoleAsLeader(1);
        // Walls are no visitors, nor is what a role carries.
        new GameObject("Wall", typeof(BoxCollider)).Transform.Position = room.Transform.Position;
        new GameObject("Shield", typeof(BoxCollider)).Transform.SetParent(DungeonStage.Find(2)!.Transform, false);
        Assert.Equal("", Visit(2));
        Assert.Equal("2:7 3:7", Visit(1));
        // Whoever takes the lead in there has come, and nobody has gone.
        Assert.Equal("2:7", Put(1, 20) + Put(2, 20));
        DungeonUtility.SetRoleAsLeader(2);
        Assert.Equal("2:7", Put(1, 20));
        Assert.Equal("3:7", Put(1, 0) + Put(2, 0));
        Assert.Equal("", Visit(1));
        // Whoever gets the leader's view later is no leader.
        var view = DungeonStage.Find(2)!;
        view.Clear();
        view.Init(2, "Knight", 1, 1, 0, "", 1);
        Assert.Equal("", Visit(2));

        string Visit(int id) => $"{Put(id, 20)} {Put(id, 0)}".Trim();

        string Put(int id, float z)
        {
            DungeonUtility.SetRolePos(id, 0, 0, z);
            stage.Frame(3);
            return stage.Heard;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoIsHiddenOnHisWayGoesOnWithHisLegsMoving(bool isSteered)
    {
        var role = DungeonStage.AddRole(1);
        if (isSteered)
            role.PlayMoveAction(true);
        else
            role.NavMove(40, 0, 0);
        stage.Frame(3);
        DungeonUtility.SetActive(1, false);
        stage.Frame(3);
        DungeonUtility.SetActive(1, true);
        stage.Frame(3);
        Assert.True(DungeonStage.Runs(role));
        // Who has stopped meanwhile stands.
        DungeonUtility.SetActive(1, false);
        role.StopNavMove();
        role.PlayMoveAction(false);
        DungeonUtility.SetActive(1, true);
        stage.Frame(3);
        Assert.False(DungeonStage.Runs(role));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoIsPutElsewhereWhileHeIsHiddenStaysThere(bool isPutBefore)
    {
        var role = DungeonStage.AddRole(1);
        role.NavMove(40, 0, 0);
        stage.Frame(3);
        if (isPutBefore)
            DungeonUtility.SetRolePos(1, 0, 0, 20);
        DungeonUtility.SetActive(1, false);
        if (!isPutBefore)
            DungeonUtility.SetRolePos(1, 0, 0, 20);
        DungeonUtility.SetActive(1, true);
        stage.Frame(20);
        Assert.Equal((new Vector3(0, 0, 20), false), (role.Transform.Position, DungeonStage.Runs(role)));
        // His next way is one like any other.
        role.NavMove(0, 0, 0);
        stage.Frame(3);
        DungeonUtility.SetActive(1, false);
        DungeonUtility.SetActive(1, true);
        stage.Frame(100);
        Assert.InRange(role.Transform.Position.Length, 0, 0.01f);
    }

    [Fact]
    public void ARoleKeepsTheLayerOfItsTemplate()
    {
        var make = stage.Things.Makers["DungeonRolePrefab"];
        stage.Things.Makers["DungeonRolePrefab"] = () =>
        {
            var made = (GameObject)make();
            made.Layer = Layers.Player;
            return made;
        };
        DungeonStage.AddRole(1);
        DungeonStage.AddRole(100001, model: "Robber");
        Assert.Equal((Layers.Player, Layers.Player, 0), (DungeonStage.Find(1)!.GameObject.Layer, stage.Things.Find("Knight").Layer, stage.Things.Find("Robber").Layer));
    }

    /// <summary>The pools of these tests end what comes back, so the view itself is cleared and used again.</summary>
    [Fact]
    public void AViewThatIsLentAgainShowsNothingOfItsFormerRole()
    {
        var role = DungeonStage.AddRole(1);
        DungeonUtility.RoleNavMove(1, 9, 0, 0);
        var model = stage.Things.Find("Knight");
        role.Clear();
        Assert.Equal(0, model.GetComponent<Animator>()!.IsDestroyed ? 0 : model.GetComponent<Animator>()!.GetFloat("IsMoving") > 0 ? 1 : 0);
        stage.Things.IsLate = true;
        Begin("Knight");
        role.Clear();
        Begin("Robber");
        // It sets out before it can be seen.
        role.NavMove(9, 0, 0);
        stage.Things.Deliver();
        Assert.Equal(["1", "Robber", "model_shadow"], stage.Things.Lent);
        Assert.True(DungeonStage.Runs(role));

        stage.Things.IsLate = false;
        DungeonStage.AddRole(100001, model: "Robber");
        DungeonUtility.ExitWorld();
        Assert.Empty(stage.Things.Lent);

        void Begin(string name) => role.Init(1, name, 1, 1, 0, "", 1);
    }

    [Fact]
    public void ANumberBelongsToOneRoleAndTellsItsSide()
    {
        DungeonStage.AddRole(1);
        DungeonUtility.SetRoleAsLeader(1);
        DungeonUtility.EnablePlayerMovement(true);
        var second = DungeonStage.AddRole(1, model: "Robber");
        Assert.Equal(["1", "Robber", "model_shadow"], stage.Things.Lent);
        stage.Frame(3);
        Assert.False(second.collider!.enabled);

        DungeonStage.AddRole(100000);
        DungeonStage.AddRole(100001);
        Assert.Equal([1, 100000], DungeonManager.Instance.GetAllRole(RoleType.OurSide).Keys.Order());
        Assert.Equal((RoleType.OurSide, RoleType.Enemy), (DungeonManager.GetRoleType(100000), DungeonManager.GetRoleType(100001)));
        DungeonUtility.RemoveRole(100001);
        Assert.False(DungeonUtility.IsActive(100001));
    }

    [Fact]
    public void ASideOfARoomHasADoorOrAWall()
    {
        var control = new GameObject("Room").AddComponent<DungeonDoorControl>();
        GameObject top = new("TopDoor"), other = new("Other"), topWall = new("TopWall"), leftWall = new("LeftWall");
        control.DoorDatas = [new() { key = DoorDefine.RoomTop, go = top }, new() { key = DoorDefine.RoomTop, go = other }];
        control.WallDatas = [new() { key = DoorDefine.RoomTop, go = topWall }, new() { key = DoorDefine.RoomLeft, go = leftWall }];
        control.SetDoorStatus(new Dictionary<int, int> { [1] = -1, [4] = 0, [3] = 1 });
        Assert.Equal((false, true, false), (top.ActiveSelf, topWall.ActiveSelf, leftWall.ActiveSelf));
        control.SetDoorStatus(new Dictionary<int, int> { [1] = 1 });
        Assert.Equal((true, false, false), (top.ActiveSelf, topWall.ActiveSelf, leftWall.ActiveSelf));
        Assert.Equal((top.Transform, null), (control.GetDoorTransform(1), control.GetWallTransform(3)));
    }
}
