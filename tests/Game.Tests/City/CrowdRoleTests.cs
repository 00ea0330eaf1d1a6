using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.City;
using Brimhold.Toolkit.Crowds;
using Xunit;

namespace Brimhold.Game.Tests.City;

public sealed class CrowdRoleTests : IDisposable
{
    private readonly CityStage stage = new();
    private int ended;

    private static NpcAIManager People => CityStage.People;

    public void Dispose() => stage.Dispose();

    private void AddResident(int id) => People.AddResident(id, 11, () => ended++, null, "", "Spearman", false);

    [Fact]
    public void AResidentWalksAndEveryWalkEndsOnce()
    {
        AddResident(1);
        People.Move(1, [new(0, 0)], 1);
        Assert.Equal(0, ended);
        stage.Frame(2);
        Assert.Equal(1, ended);
        People.SetWorkerOriginalPosition(1, People.TransformGridToPosition(0, 0), true);
        // The walk before had nowhere to go, and mustn't end this one.
        People.Move(1, [new(0, 0)], 1);
        People.Move(1, [new(0, 0), new(1, 0), new(1, 1)], 1);
        stage.Frame(10);
        Assert.Equal(1, ended);
        stage.Frame(100);
        Assert.Equal((2, People.TransformGridToPosition(1, 1)), (ended, People.GetWorkerPosition(1)));
        // This one is over when the next way is looked for.
        People.Move(1, [new(0, 0)], 1);
        People.MoveTo(1, 1, 1, 4, 1, 1);
        stage.Crowds.Files.Until(() => ended > 2);
        Assert.Equal(People.TransformGridToPosition(4, 1), People.GetWorkerPosition(1));
    }

    /// <summary>In the ground itself it would flicker.</summary>
    [Theory]
    [InlineData(true, 4)]
    [InlineData(false, 9)]
    public void AShadowLiesJustAboveWhatAResidentStandsOn(bool isOnGround, float height)
    {
        var ground = new GameObject("Ground", typeof(BoxCollider)) { Layer = Layers.PhysicLayer };
        ground.Transform.LocalScale = new Vector3(100, 6, 100);
        People.AddResident(1, 11, null, null, "", "Spearman", isOnGround);
        People.SetWorkerOriginalPosition(1, new Vector3(5, 8, 5), true);
        stage.Frame();
        var shadow = Enumerable.Range(1, 100_000).Select(stage.Crowds.Crowds.GetEntity).First(thing => thing?.Name == "gpu_model_shadow")!;
        Assert.Equal(height, shadow.SkinObj!.Worldmatrix.Position.y, 0.001f);
    }

    [Fact]
    public void FadesEndWithWhoFades()
    {
        AddResident(1);
        var told = new List<int>();
        People.FadeOut(1, 0.2f, told.Add);
        stage.Frame(3);
        People.RemoveRole(1);
        var next = stage.Crowds.AddSoldier("Spearman", Vector3.Zero);
        var shadow = next.GetChild(false);
        stage.Frame(20);
        Assert.Equal((1f, 1f, 0), (next.floatPropertyValue, shadow.floatPropertyValue, told.Count));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnEffectThatComesTooLateGoesBack(bool playsAgain)
    {
        var particle = new ResCollectionParticle();
        particle.SetParticleData("Puff", 100, null);
        particle.Play();
        if (playsAgain)
            particle.Play();
        else
            particle.Stop();
        // What is asked for later comes later.
        var later = new ResCollectionParticle();
        later.SetParticleData("Elf", 100, null);
        later.Play();
        stage.Crowds.Files.Until(() => Follows(later, "Elf") == 1);
        stage.Frame(5);
        Assert.Equal(playsAgain ? 1 : 0, Follows(particle, "Puff"));
        // It goes and comes with its bone.
        later.Hide();
        Assert.Equal((0, 1), (Shown("Elf"), Follows(later, "Elf")));

        static int Follows(ResCollectionParticle effect, string name)
        {
            effect.OnUpdateBonePart(Vector3.Up, Quaternion.Identity, Vector3.One);
            return Shown(name);
        }

        static int Shown(string name) => GameObject.FindAll<Transform>().Count(t => t.Name.StartsWith(name, StringComparison.Ordinal));
    }

    [Fact]
    public void AShipGathersWhatFliesInAndLeavesNothingBehind()
    {
        People.AddCollectionShip(5, 2, () => ended++, null, "Spearman", "Archer", "Swordsman", "Puff", 10, false);
        People.SetDir(5, Vector3.Forward, true);
        People.DoPartAction(5, (int)E_ShipPartType.Arm, "gather", true, "", 0, 0, 0);
        Assert.Equal(0, Flying());
        People.DoPartAction(5, (int)E_ShipPartType.Arm, "Gather", true, "", 0, 0, 0);
        Assert.Equal(10, Flying());
        stage.Frame(60);
        Assert.InRange(Flying(), 1, 9);
        People.RemoveRole(5);
        Assert.Equal(0, Flying());

        int Flying() => Enumerable.Range(1, 100_000).Count(id => stage.Crowds.Crowds.GetEntity(id) is ResCollectionEntitytItem);
    }
}
