using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class ContactTests : IDisposable
{
    private static readonly List<string> heard = [];
    private readonly Stage stage = new();

    public ContactTests() => heard.Clear();

    public void Dispose() => stage.Dispose();

    private sealed class Ear : Behaviour
    {
        protected internal override void OnVolumeEntered(Collider other) => heard.Add($"{Name} +{other.Name}");
        protected internal override void OnVolumeLeft(Collider other) => heard.Add($"{Name} -{other.Name}");
        protected internal override void OnCollisionBegan(Collider other) => heard.Add($"{Name} !{other.Name}");
        protected internal override void OnVolumeEntered2D(Collider2D other) => heard.Add($"{Name} +{other.Name}");
        protected internal override void OnVolumeLeft2D(Collider2D other) => heard.Add($"{Name} -{other.Name}");
        protected internal override void OnCollisionBegan2D(Collider2D other) => heard.Add($"{Name} !{other.Name}");
    }

    private static T Make<T>(string name, Vector3 position, bool isTrigger, bool listens) where T : AnyCollider
    {
        var made = new GameObject(name);
        made.Transform.Position = position;
        var collider = made.AddComponent<T>();
        collider.IsTrigger = isTrigger;
        if (listens)
            made.AddComponent<Ear>();
        return collider;
    }

    private string[] HeardAfter(Action change)
    {
        heard.Clear();
        change();
        stage.Frame(1, Time.FixedStep);
        return heard.ToArray();
    }

    [Theory]
    [InlineData(typeof(BoxCollider))]
    [InlineData(typeof(BoxCollider2D))]
    public void WhoeverListensHearsWhatEntersLeavesAndCollides(Type kind)
    {
        var make = new Func<string, Vector3, bool, bool, AnyCollider>(Make<BoxCollider>);
        if (kind == typeof(BoxCollider2D))
            make = Make<BoxCollider2D>;
        var room = make("room", default, true, true);
        var hero = make("hero", new(3, 0, 0), false, true);
        var deaf = make("deaf", new(3, 5, 0), false, false);
        var place = hero.Transform;

        Assert.Empty(HeardAfter(() => { }));
        Assert.Equal(["room +hero", "hero +room"], HeardAfter(() => place.Position = new(0.9f, 0, 0)));
        Assert.Empty(HeardAfter(() => place.Position = new(-0.9f, 0, 0)));
        Assert.Equal(["room -hero", "hero -room"], HeardAfter(() => place.Position = new(1.1f, 0, 0)));
        // Only what is solid collides, and parting is no news then.
        Assert.Equal(["hero !deaf"], HeardAfter(() => place.Position = deaf.Transform.Position + new Vector3(0.5f, 0.5f, 0)));
        Assert.Equal(["room +hero", "hero +room"], HeardAfter(() => place.Position = default));
        // Switching off is leaving, but a destroyed listener hears nothing.
        Assert.Equal(["room -hero"], HeardAfter(() => hero.enabled = false));
        Assert.Equal(["room +hero", "hero +room"], HeardAfter(() => hero.enabled = true));
        Assert.Equal(["room -hero"], HeardAfter(() => EngineObject.DestroyNow(hero.GameObject)));
    }

    [Fact]
    public void TurnedAndSlopingShapesTouchWhereTheyReallyAre()
    {
        var crate = Make<BoxCollider>("crate", default, true, true);
        crate.Transform.Rotation = Quaternion.Euler(0, 45, 0);
        var ball = Make<BoxCollider>("ball", new(0.9f, 0, 0.9f), false, false);
        var hill = Make<MeshCollider>("hill", new(0, 20, 0), false, false);
        var mesh = new Mesh();
        mesh.SetPositions([new(-5, 0, -5), new(-5, 0, 5), new(5, 10, 0), new(0, 0, 0)]);
        mesh.SetTriangles([0, 1, 2, 3, 3, 3]);
        hill.Mesh = mesh;

        // Their boxes along the axes overlap, they themselves don't.
        Assert.Empty(HeardAfter(() => { }));
        Assert.Equal(["crate +ball"], HeardAfter(() => ball.Transform.Position = new(0.6f, 0, 0.6f)));
        Assert.Equal(["crate -ball"], HeardAfter(() => crate.Transform.Position = new(0, 22, 0)));
        Assert.Equal(["crate +hill"], HeardAfter(() => crate.Transform.Position = new(0, 25, 0)));
        // Below the slope, far inside the box around it.
        Assert.Equal(["crate -hill"], HeardAfter(() => crate.Transform.Position = new(2, 23, 0)));
        Assert.Equal(["crate +hill"], HeardAfter(() => hill.Transform.Position += new Vector3(2, -1, 0)));
    }

    [Fact]
    public void PhysicsCanWaitForStepsByHandWhileFixedStepsGoOn()
    {
        var steps = 0;
        new GameObject("clock").AddComponent<Clock>().Ticked = () => steps++;
        Make<BoxCollider>("room", default, true, true);
        PhysicsWorld.StepsItself = false;
        Assert.Empty(HeardAfter(() => Make<BoxCollider>("hero", default, false, false)));
        PhysicsWorld.Step(0);
        Assert.Empty(heard);
        PhysicsWorld.Step(0.016f);
        Assert.Equal(["room +hero"], heard);
        steps = 0;
        stage.Frame(5, Time.FixedStep);
        Assert.Equal(5, steps);
    }

    private sealed class Clock : Behaviour
    {
        public Action? Ticked;
        protected internal override void FixedUpdate() => Ticked!();
    }

    [Fact]
    public void APolygonWithABayContainsWhatLiesInItAsItStands()
    {
        var area = Make<PolygonCollider2D>("area", new(10, 0, 7), false, false);
        // A U that opens upwards.
        area.Points = [new(0, 0), new(0, 3), new(1, 3), new(1, 1), new(2, 1), new(2, 3), new(3, 3), new(3, 0)];
        foreach (var (x, y, inside) in new[] { (0.5f, 2f, true), (1.5f, 2f, false), (1.5f, 0.5f, true), (2.5f, 2.9f, true), (3.1f, 1f, false), (-0.1f, 0f, false) })
            Assert.Equal(inside, area.Contains(new Vector2(10 + x, y)));
        area.Transform.Rotation = Quaternion.Euler(0, 0, 90);
        Assert.True(area.Contains(new Vector2(10 - 2, 0.5f)));
        Assert.False(area.Contains(new Vector2(10 - 2, 1.5f)));
    }
}
