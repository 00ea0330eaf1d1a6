using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Game.GPUSkinning;
using Xunit;

namespace Brimhold.Game.Tests.Crowds;

public class EntityTests
{
    [Fact]
    public void SoldiersAreSeenWhileTheyAreThereAndInTheColoursOfTheirSide()
    {
        using var stage = new CrowdStage(60, 60);
        RenderSettings.Ambient = Color.White;
        stage.Camera.Transform.Position = new Vector3(0, 0.9f, -10);
        stage.Camera.FieldOfView = 14;
        int[] Colours()
        {
            stage.Frame(2);
            var picture = stage.Files.Picture();
            var seen = new HashSet<int>();
            for (var i = 0; i < 3600; i++)
            {
                var pixel = picture[i % 60, i / 60];
                if (pixel.r + pixel.g + pixel.b > 0)
                    seen.Add(pixel.r << 16 | pixel.g << 8 | pixel.b);
            }
            return [.. seen];
        }
        var soldier = stage.AddSoldier("Swordsman", Vector3.Zero);
        soldier.IsCheckHeight = false;
        var guard = Colours();
        Assert.True(guard.Length > 5);
        soldier.MatType = 1;
        var bandit = Colours();
        Assert.NotEqual(guard, bandit);
        soldier.Activate = false;
        Assert.Empty(Colours());
        soldier.Activate = true;
        Assert.Equal(bandit, Colours());
        soldier.Position = new Vector3(30, 0, 0);
        Assert.Empty(Colours());
        soldier.Position = Vector3.Zero;
        soldier.ShowModel("Archer", null);
        Assert.NotEqual(bandit, Colours());
        stage.Crowds.RemoveModelEntity(soldier.GetHashCode());
        Assert.Empty(Colours());
        // The model is gone as well, and comes back for the next one.
        stage.Crowds.CleanMemory();
        var next = stage.AddSoldier("Swordsman", Vector3.Zero);
        next.IsCheckHeight = false;
        Assert.Equal(guard, Colours());
        stage.Camera.GameObject.SetActive(false);
    }

    [Fact]
    public void AMarchEndsAboveItsGoalAndTellsOnce()
    {
        using var stage = new CrowdStage();
        var soldier = stage.AddSoldier("Spearman", Vector3.Zero, "march");
        var arrived = 0;
        soldier.MoveEndCallBack = () => arrived++;
        // The goal lies on a hill; only the ground decides about a soldier's height.
        soldier.SetEntityMoveInfo(new Vector3(3, 8, 4), 10);
        stage.Frame(29);
        Assert.Equal((0, true), (arrived, soldier.IsMoving()));
        stage.Frame(10);
        Assert.Equal((1, false), (arrived, soldier.IsMoving()));
        Assert.True(soldier.Position == new Vector3(3, 0, 4));
        soldier.SetEntityMoveInfo(new Vector3(3, 0, 0), 2, true, Quaternion.Euler(0, 90, 0));
        stage.Frame(130);
        Assert.Equal(2, arrived);
        Assert.True(soldier.Position == new Vector3(3, 0, 0));
        // Right above him, where he needn't walk and has nothing to look at.
        soldier.SetEntityMoveInfo(new Vector3(3, 5, 0), 2, false, Quaternion.Identity);
        stage.Frame(2);
        Assert.Equal(3, arrived);
        Assert.InRange(soldier.Rotation.EulerAngles.y, 89, 91);
    }

    [Fact]
    public void TheNextUserGetsAnEntityLikeNew()
    {
        using var stage = new CrowdStage();
        var first = stage.Crowds.CreateObjectEntity(true);
        (first.IsCheckHeight, first.floatPropertyValue, first.MatType) = (false, 0.2f, 1);
        first.SetObjectVectorParam(new Vector4(1, 0, 0, 1));
        first.SetChildPosOffset(Vector3.Up);
        first.GetChild(false);
        var (id, child) = (first.GetHashCode(), first.GetChild(false).GetHashCode());
        stage.Crowds.RemoveObjectEntity(id);
        Assert.Equal((null, null), (stage.Crowds.GetEntity(id), stage.Crowds.GetEntity(child)));
        ObjectEntityItem again;
        do
            again = stage.Crowds.CreateObjectEntity(false);
        while (!ReferenceEquals(again, first));
        Assert.Equal(id, again.GetHashCode());
        Assert.Equal((true, 1f, new Vector4(1, 1, 1, 1), 0, false), (again.IsCheckHeight, again.floatPropertyValue, again.vectorPropertyValue, again.MatType, again.IsLightShadow));
        again.GetChild(false);
        again.Position = Vector3.One;
        Assert.Equal(Vector3.One, again.GetChild(false).Position);
    }

    [Fact]
    public void ASlowTurnIsSeen()
    {
        var figure = new GPUSkinObject { IsHeightOffset = false };
        for (var i = 1; i <= 900; i++)
        {
            figure.Rotation = Quaternion.Euler(0, i * 0.1f, 0);
            Assert.InRange((figure.Worldmatrix.MultiplyPoint(Vector3.Forward) - figure.Rotation * Vector3.Forward).Length, 0, 0.01f);
        }
    }

    [Fact]
    public void MovementsRepeatOrEndAndScriptsHearWhenATimeIsOver()
    {
        using var stage = new CrowdStage();
        var rounds = 0;
        var over = new List<int>();
        stage.Crowds.SetLuaEntityTimeEnd(over.Add);
        var soldier = stage.AddSoldier("Archer", Vector3.Zero);
        soldier.PlayAnimator("march", 0, oneTimeCallback: () => rounds++);
        soldier.SetCountDown(1.5f);
        stage.Frame(20, 0.1f);
        Assert.Equal((2, 1), (rounds, over.Count));
        Assert.InRange(soldier.SkinObj!.AnimatorTime, 0.35f, 0.45f);
        soldier.PlayAnimator("fall", 0, 2, true, oneTimeCallback: () => rounds++);
        stage.Frame(10, 0.1f);
        Assert.Equal((2, false, true), (rounds, soldier.SkinObj.Activate, soldier.SkinObj.AnimatorTime > 0.85f));
        // Somebody who ends others, or himself, while all are being updated.
        var others = new[] { stage.AddSoldier("Archer", Vector3.Zero), stage.AddSoldier("Archer", Vector3.Zero) };
        foreach (var other in others)
            other.SetCountDown(0.05f);
        stage.Crowds.SetLuaEntityTimeEnd(_ =>
        {
            foreach (var other in others)
                stage.Crowds.RemoveModelEntity(other.GetHashCode());
            stage.AddSoldier("Spearman", Vector3.Zero);
        });
        stage.Frame(3, 0.1f);
        Assert.Null(stage.Crowds.GetEntity(others[1].GetHashCode()));
        // Somebody who is hidden and shown again in that moment goes on.
        stage.Crowds.SetLuaEntityTimeEnd(id =>
        {
            over.Add(id);
            soldier.Activate = false;
            soldier.Activate = true;
            soldier.SetCountDown(0.05f);
        });
        over.Clear();
        soldier.SetCountDown(0.05f);
        stage.Frame(3, 0.1f);
        Assert.Equal(3, over.Count);
    }

    [Fact]
    public void WithoutCrowdsAThingBorrowsAnObjectAndGivesItBack()
    {
        using var stage = new CrowdStage(write: files =>
        {
            files.WriteTemplate("parts", "Wall");
            files.WriteTemplate("parts", "Roof");
        });
        GPUSkinningManager.UseGPUSkinning = false;
        var thing = stage.Crowds.CreateModelEntity();
        thing.Position = Vector3.One;
        thing.PlayAnimator("Run", 0);
        thing.ShowModel("Wall", null);
        thing.ShowModel("Roof", null);
        stage.Files.Until(() => thing.Activate);
        var shown = GameObject.Find("Roof(Clone)")!;
        Assert.Equal(Vector3.One, shown.Transform.Position);
        var animator = shown.AddComponent<Animator>();
        AnimatorState State(string name) => new() { name = name, clip = new AnimationClip(name, 1, true) };
        animator.Controller = new AnimatorController("Moves", [new AnimatorLayer { states = [State("Run"), State("Rest")] }]);
        thing.PlayAnimator("Rest", 0);
        thing.SetActionTime(0.5f);
        stage.Frame();
        Assert.True(animator.GetCurrentState().Is("Rest"));
        stage.Crowds.RemoveModelEntity(thing.GetHashCode());
        Assert.False(shown.ActiveSelf);
    }

    [Fact]
    public void WhatHungOnABoneIsFreeForOthersOnceItHasEnded()
    {
        using var stage = new CrowdStage();
        var soldier = stage.AddSoldier("Spearman", new Vector3(5, 0, 0), "march");
        var first = stage.Crowds.CreateObjectEntity(false);
        soldier.SkinObj!.AddBonePart("HandR", first);
        stage.Frame();
        Assert.InRange(first.Position.x, 4, 6);
        stage.Crowds.RemoveObjectEntity(first.GetHashCode());
        ObjectEntityItem tree;
        do
            tree = stage.Crowds.CreateObjectEntity(false);
        while (!ReferenceEquals(tree, first));
        tree.Position = new Vector3(100, 0, 0);
        stage.Frame(2);
        Assert.Equal(100, tree.Position.x);
    }

    [Fact]
    public void WhatIsMissingIsToldOnceAndTheRestGoesOn()
    {
        using var stage = new CrowdStage();
        using var log = new LogLines();
        for (var i = 0; i < 3; i++)
            stage.AddSoldier("Archer", Vector3.Zero, "dance");
        var nobody = stage.AddSoldier("Ghost", Vector3.Zero, "march");
        var soldier = stage.AddSoldier("Spearman", Vector3.Zero);
        soldier.SkinObj!.AddBonePart("Tail", nobody);
        stage.Frame(5);
        Assert.Equal((0, 6), (nobody.GetActionCount(), soldier.GetActionCount()));
        Assert.Equal(3, log.Lines.Count);
        Assert.All(new[] { "dance", "Ghost", "Tail" }, missing => Assert.Single(log.Lines, l => l.Contains(missing)));
    }
}
