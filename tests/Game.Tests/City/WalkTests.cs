using System;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Cutscene.Roles;
using Brimhold.Toolkit.Render;
using Quarn.Modular.Job;
using Xunit;

namespace Brimhold.Game.Tests.City;

public sealed class WalkTests : IDisposable
{
    private readonly CityStage stage = new(write: files =>
    {
        files.Content.Write("city/Walker.template.json", """
            { "objects": [ { "name": "Walker", "components": [
              { "type": "Transform" }, { "type": "Animator", "fields": { "controller": { "asset": "WalkerMoves" } } }, { "type": "MeshRenderer" } ] } ] }
            """);
        files.Content.Write("city/WalkerMoves.data.json", """
            { "type": "AnimatorController", "fields": { "layers": [ { "states": [ { "name": "Idle" }, { "name": "Move" }, { "name": "Attack" } ] } ] } }
            """);
        files.Content.Write("city/npc_gongren.template.json", """
            { "objects": [ { "name": "npc_gongren", "components": [
              { "type": "Transform" }, { "type": "MeshRenderer", "fields": { "materials": [{ "asset": "UsualClothes" }] } } ] } ] }
            """);
        foreach (var clothes in new[] { "UsualClothes", "npc_gongren_t" })
            files.Content.Write($"city/{clothes}.data.json", """{ "type": "Material", "fields": { "shader": "Lit/Colour" } }""");
    });

    private static NpcAIManager People => CityStage.People;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AWorkerWalksRoundABuildingAndStandsExactlyWhereHeWasSent()
    {
        for (var row = 0; row < CityStage.Rows - 1; row++)
            People.RefreshTileData(4, row, (int)BlockType.Building, 0);
        var worker = stage.AddWorker(7);
        People.MoveTo(7, 0, 0, 9, 0, (int)MoveWay.Walk, 93, 0, 3);
        stage.Crowds.Files.Until(() => worker.Position != People.TransformGridToPosition(0, 0));
        var (last, longest, highest) = (worker.Position, 0f, 0f);
        for (var i = 0; stage.Ended.Count == 0 && i < 2000; i++)
        {
            stage.Frame();
            // His way leads past the corner.
            Assert.False(worker.Position is { x: > 40.5f and < 49.5f, z: < 69.5f });
            (longest, highest) = (MathF.Max(longest, Vector3.Distance(last, worker.Position)), MathF.Max(highest, worker.Position.z));
            last = worker.Position;
        }
        Assert.Equal([7], stage.Ended);
        Assert.True(worker.Position == new Vector3(93, 0, 3));
        Assert.InRange(longest, 0.29f, 0.31f);
        Assert.InRange(highest, 70, 80);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void ASearchThatComesTooLateDoesntTurnTheWorkerRound(bool isDone)
    {
        var worker = stage.AddWorker(7, 5, 5);
        People.MoveTo(7, 5, 5, 0, 5, 1);
        if (isDone)
            LaneMark.Wait();
        People.MoveTo(7, 5, 5, 9, 5, 1);
        stage.Crowds.Files.Until(() => worker.Position.x != 55);
        Assert.True(worker.Position.x > 55);
        Assert.Empty(stage.Ended);
    }

    /// <summary>Runs in the lane after all searches that were begun before it. Nothing is delivered before the next frame.</summary>
    private sealed class LaneMark : IThread
    {
        private readonly ManualResetEventSlim reached = new();

        public static void Wait()
        {
            var mark = new LaneMark();
            AJobSystem.jobSystem!.AddThread(mark, 0, null);
            Assert.True(mark.reached.Wait(10_000));
        }

        public bool OnThreadUpdate(float fFrame, IJobTakeData? takeData)
        {
            reached.Set();
            return false;
        }

        public int GetThread() => 0;

        public void OnThreadComplete(IJobTakeData? takeData)
        {
        }
    }

    [Fact]
    public void WhoArrivesWhileHisNextWayIsLookedForWaitsForIt()
    {
        var worker = stage.AddWorker(7, 5, 5);
        People.Move(7, [new(6, 5)], 1);
        for (var i = 0; worker.Position.x < 64.65f && i < 100; i++)
            stage.Frame();
        People.MoveTo(7, 6, 5, 7, 5, 1);
        stage.Frame();
        Assert.Empty(stage.Ended);
        stage.Crowds.Files.Until(() => stage.Ended.Count > 0);
        Assert.Equal(People.TransformGridToPosition(7, 5), worker.Position);
    }

    [Fact]
    public void WhoIsSentRoundANewHouseDoesntWalkIntoItFirst()
    {
        var worker = stage.AddWorker(7, 2, 2);
        People.SetSpeed(7, 1, 1);
        People.Move(7, [new(3, 2)], 1);
        stage.Frame(5);
        People.RefreshTileData(3, 2, (int)BlockType.Building, 0);
        People.MoveTo(7, 2, 2, 2, 5, 1);
        stage.Crowds.Files.Until(() => worker.Position.z > 25.1f);
        Assert.InRange(worker.Position.x, 25, 30);
    }

    [Fact]
    public void SomebodyWhoIsntSeenYetIsWhereHeWasPut()
    {
        People.AddHero(1, "Walker", null, null, "", 0, 10, false, 0);
        People.SetWorkerOriginalPosition(1, new Vector3(30, 0, 70), true);
        Assert.Equal((null, new Vector3(30, 0, 70)), (People.GetTransform(1), People.GetWorkerPosition(1)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoIsPlacedOrTurnedOnHisWayStillArrives(bool isAtOnce)
    {
        var worker = stage.AddWorker(7);
        var path = new List<Vector2Int> { new(5, 0), new(5, 5) };
        People.Move(7, path, 1);
        stage.Frame(50);
        People.SetDir(7, Vector3.Back, true);
        stage.Frame(50);
        People.SetWorkerOriginalPosition(7, new Vector3(30, 0, 70), isAtOnce);
        stage.Frame();
        Assert.InRange(worker.Position.z, 69, 71);
        for (var i = 0; stage.Ended.Count == 0 && i < 1000; i++)
            stage.Frame();
        Assert.Equal([7], stage.Ended);
        Assert.True(worker.Position == People.TransformGridToPosition(5, 5));

        // The leg on which he was stopped leads nowhere from his new place.
        People.Move(7, path, 1);
        stage.Frame(50);
        People.Stop(7);
        People.SetWorkerOriginalPosition(7, People.TransformGridToPosition(0, 7), true);
        People.Move(7, [new(1, 7)], 1);
        stage.Frame(20);
        Assert.Equal(75, worker.Position.z, 0.001f);
    }

    [Fact]
    public void WhoHearsOfAWalksEndMaySendSomebodyOnOrAway()
    {
        var rounds = 0;
        var worker = stage.AddWorker(7, ended: () =>
        {
            if (rounds++ == 0)
                People.Move(7, [new(2, 0)], 2);
            else
                People.RemoveRole(7);
        });
        People.Move(7, [new(1, 0)], 1);
        stage.Frame(200);
        Assert.Equal(2, rounds);
        // The next one gets his container.
        Assert.Same(worker, stage.AddWorker(8, 3, 3));
        stage.Frame(5);
        Assert.Equal(People.TransformGridToPosition(3, 3), worker.Position);
        Assert.Equal(-1, CutsceneRoleManager.Instance.GetRoleIntId(7));
    }

    [Theory]
    [InlineData(false, "Idle")]
    [InlineData(true, "Attack")]
    public void WhoHasArrivedDoesntWalkOnTheSpot(bool worksThere, string state)
    {
        GameObject? seen = null;
        People.AddHero(1, "Walker", () =>
        {
            if (worksThere)
                People.DoAction(1, true);
        }, shown => seen = shown, "", 0, 10, false, 0);
        stage.Crowds.Files.Until(() => seen is not null);
        var animator = seen!.GetComponentInChildren<Animator>()!;
        People.Move(1, [new(0, 0), new(1, 0)], 1);
        stage.Frame(10);
        Assert.Equal(Animator.HashOf("Move"), animator.GetCurrentState().Hash);
        stage.Frame(200);
        Assert.Equal(Animator.HashOf(state), animator.GetCurrentState().Hash);
    }

    [Fact]
    public void WhoIsHiddenAtWorkGoesOnWorking()
    {
        GameObject? seen = null;
        People.AddHero(1, "Walker", null, shown => seen = shown, "", 0, 10, false, 0);
        stage.Crowds.Files.Until(() => seen is not null);
        People.DoAction(1, true);
        stage.Frame(10);
        People.SetActive(1, false);
        stage.Frame(3);
        People.SetActive(1, true);
        stage.Frame(3);
        Assert.Equal(Animator.HashOf("Attack"), seen!.GetComponentInChildren<Animator>()!.GetCurrentState().Hash);
    }

    [Fact]
    public void AGathererWearsHisOwnClothesAndLeavesTheModelInItsUsualOnes()
    {
        Assert.Equal("npc_gongren_t", Clothes(1, WorkerTypeEnum.Gather));
        Assert.Equal("UsualClothes", Clothes(2, WorkerTypeEnum.Building));
        Assert.Equal("npc_gongren_t", Clothes(3, WorkerTypeEnum.Gather));

        string? Clothes(int id, WorkerTypeEnum type)
        {
            GameObject? seen = null;
            People.AddWorker(id, (int)type, null, shown => seen = shown, 0, "", false);
            stage.Crowds.Files.Until(() => seen is not null);
            stage.Frame();
            var worn = seen!.GetComponentInChildren<MeshRenderer>()!.SharedMaterial!.Name;
            People.RemoveRole(id);
            stage.Frame();
            return worn;
        }
    }

    [Fact]
    public void AModelThatComesTooLateGoesBack()
    {
        People.AddHero(1, "Elf", null, null, "", 0, 10, false, 0);
        People.RemoveRole(1);
        stage.Frame(20);
        Assert.Equal(0, stage.AddWorker(2).Find("Elf(Clone)")?.ChildCount ?? 0);
        Assert.Single(stage.AddWorker(3));
        Assert.Equal(1, People.GetTransform(2)!.ChildCount);
    }

    [Fact]
    public void TheNextOneAfterAHeroOnABridgeHasHisShadowAtHisFeet()
    {
        Transform? seen = null;
        var shadow = new GameObject("model_shadow").Transform;
        stage.Crowds.Pool.RequestAsset("InnerCityRolePrefab", false, container =>
        {
            shadow.SetParent(((GameObject)container!).Transform, false);
            shadow.LocalPosition = new Vector3(0, 0.5f, 0);
            stage.Crowds.Pool.RecyleAsset(container);
        });
        People.AddHero(1, "Walker", null, shown => seen = shown.Transform, "", 0, 10, false, 0);
        People.SetWorkerOriginalPosition(1, new Vector3(5, 8, 5), true);
        stage.Crowds.Files.Until(() => seen is not null);
        Assert.Equal(0.2f, shadow.Position.y, 0.001f);
        People.RemoveRole(1);
        People.AddWorker(2, 1, null, shown => seen = shown.Transform, 0, "", true);
        stage.Crowds.Files.Until(() => seen!.Find("npc_gongren(Clone)"));
        Assert.Same(shadow, seen!.Find("model_shadow"));
        Assert.Equal(new Vector3(0, 0.5f, 0), shadow.LocalPosition);
    }

    [Fact]
    public void WhoGetsAFadedModelIsSeen()
    {
        foreach (var id in new[] { 1, 2 })
        {
            Renderer? seen = null;
            People.AddHero(id, "Walker", null, shown => seen = shown.GetComponentInChildren<Renderer>(), "", 0, 10, false, 0);
            stage.Crowds.Files.Until(() => seen is not null);
            Assert.Equal(id == 1 ? default : Vector4.One, MaterialParamKit.GetObjectVectorParam(seen, "_BaseColor"));
            People.FadeOut(id, 0.5f, null);
            stage.Frame(10);
            People.RemoveRole(id);
        }
    }

    [Fact]
    public void FadesEndAtTheirTimeAndTellWho()
    {
        stage.AddWorker(7);
        var told = new List<int>();
        People.FadeOut(7, 0.5f, told.Add);
        stage.Frame(14);
        Assert.Empty(told);
        stage.Frame(4);
        Assert.Equal([7], told);
        // Hiding somebody ends his fade in silence.
        People.FadeIn(7, 0.5f, told.Add);
        People.SetActive(7, false);
        People.SetActive(7, true);
        stage.Frame(20);
        Assert.Single(told);
    }

    [Fact]
    public void ACutsceneLeadsOnlyWhoActsInIt()
    {
        stage.AddWorker(7, 1, 1);
        var role = CutsceneRoleManager.Instance.GetObject(CutsceneRoleManager.Instance.GetRoleIntId(7))!;
        var place = CutsceneParam.DEF;
        place.SetVector3(new Vector3(1, 2, 3));
        Assert.True(role.SetParameter(EParamType.ePosition, place));
        Assert.Equal(new Vector3(15, 0, 15), role.GetUniyTransform()!.Position);
        People.SetActByCutscene(7, true);
        role.SetParameter(EParamType.ePosition, place);
        Assert.Equal(new Vector3(1, 2, 3), role.GetUniyTransform()!.Position);
        Assert.False(role.SetParameter(EParamType.eScale, place));
    }

    [Fact]
    public void WaysThatLeadNowhereEndAtOnceAndUnknownPeopleAreIgnored()
    {
        stage.AddWorker(7);
        People.Move(7, [], 1);
        People.MoveTo(7, 0, 0, 99, 0, 1);
        People.FreeMoveTo(7, 0, 0, 0, 3, 0, 4, 1);
        Assert.Equal([7, 7, 7], stage.Ended);
        People.RefreshTileData(9, 7, (int)BlockType.Lock, 0);
        People.MoveTo(7, 0, 0, 9, 7, 1);
        stage.Crowds.Files.Until(() => stage.Ended.Count == 4);
        Assert.Null(People.FindPath(0, 0, 9, 7));
        People.RefreshTileData(-1, 6, (int)BlockType.Building, 0);
        Assert.Equal(9, People.FindPath(0, 0, 9, 5)!.Count);
        People.MoveTo(99, 0, 0, 1, 1, 1);
        People.RemoveRole(99);
        Assert.Equal((null, Vector3.Zero), (People.GetTransform(99), People.GetWorkerPosition(99)));
    }

    [Fact]
    public void ANewCityHasItsOwnPeople()
    {
        stage.AddWorker(7);
        EngineObject.DestroyNow(GameObject.Find("City"));
        People.Init(new GameObject("City").Transform, new() { [1] = new() { [0] = 0 } }, 1, 1);
        Assert.Same(GameObject.Find("City")!.Transform, stage.AddWorker(7).Parent);
    }

    [Fact]
    public void CellsAndPlacesFitTogether()
    {
        People.InitMapData([], 7, new Vector3(100, 5, 200));
        Assert.Equal(new Vector3(103.5f, 0, 203.5f), People.TransformGridToPosition(0, 0));
        Assert.Equal(new Vector2(-1, 0), People.TransformPositionToGrid(new Vector3(99.9f, 0, 200)));
    }
}
