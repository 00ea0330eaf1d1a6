using System;
using System.Linq;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Particles;

public class ParticleTests
{
    private static ParticleSystem Make(Action<ParticleSystem>? set = null, Transform? parent = null)
    {
        var made = new GameObject("Particles");
        made.SetActive(false);
        made.Transform.Parent = parent;
        var system = made.AddComponent<ParticleSystem>();
        (system.AutoSeed, system.Seed, system.StartLifetime) = (false, 7, 1);
        set?.Invoke(system);
        made.SetActive(true);
        return system;
    }

    private static string Places(ParticleSystem system) =>
        string.Join(' ', system.Particles[ParticleLane.X].ToArray().Concat(system.Particles[ParticleLane.Y].ToArray()));

    [Fact]
    public void ASeedGivesTheSameParticlesHoweverTimePasses()
    {
        using var stage = new Stage();
        var played = Make(s => s.Rate = 50);
        stage.Frame(30, 1 / 30f);
        var expected = Places(played);
        Assert.InRange(played.ParticleCount, 48, 51);

        played.Clear();
        played.Stop();
        played.Play();
        stage.Frame(90, 1 / 90f);
        Assert.Equal(expected, Places(played));

        // Told growing times, back to an earlier one, and in one leap.
        for (var i = 0; i <= 60; i++)
            played.Simulate(i / 60f);
        Assert.Equal(expected, Places(played));
        played.Simulate(0.3f);
        Assert.NotEqual(expected, Places(played));
        played.Simulate(1);
        Assert.Equal(expected, Places(played));
        stage.Frame(10);
        Assert.Equal(1, played.Time, 1e-5);

        played.Seed = 8;
        played.Stop();
        played.Simulate(1);
        Assert.NotEqual(expected, Places(played));
    }

    [Fact]
    public void ParticlesComeByTimeByWayAndInBursts()
    {
        using var stage = new Stage();
        var moving = Make(s => (s.Rate, s.RateOverDistance, s.StartSpeed, s.Shape.radius) = (0, 10, new NumberRange(0), 0));
        var delayed = Make(s => (s.Rate, s.StartDelay, s.Loop, s.Duration) = (100, 0.25f, false, 0.25f));
        var burst = Make(s =>
        {
            (s.Rate, s.Loop, s.Duration) = (0, true, 0.5f);
            s.Bursts = [new ParticleBurst { count = new NumberRange(5), repeats = 2, interval = 0.2f }];
        });
        var crowded = Make(s => (s.Rate, s.Most) = (1000, 30));
        stage.Frame(1, 0);
        Assert.Equal((0, 0, 5), (moving.ParticleCount, delayed.ParticleCount, burst.ParticleCount));
        for (var i = 0; i < 25; i++)
        {
            moving.Transform.Position += new Vector3(0.2f, 0, 0);
            stage.Frame(1, 0.0201f);
        }
        // 5 units of way, and the second burst's cycle has just begun.
        Assert.InRange(moving.ParticleCount, 48, 53);
        Assert.Equal(15, burst.ParticleCount);
        Assert.InRange(delayed.ParticleCount, 24, 26);
        Assert.Equal(30, crowded.ParticleCount);
        // They are left behind evenly along the way.
        var places = moving.Particles[ParticleLane.X].ToArray();
        for (var i = 1; i < places.Length; i++)
            Assert.Equal(0.1f, places[i] - places[i - 1], 0.02f);
    }

    [Fact]
    public void WhatIsWarmIsFullWheneverItAppears()
    {
        using var stage = new Stage();
        using var content = new Assets.ContentFolder();
        content.Write("a/Fire.template.json", """
            { "objects": [ { "id": 1, "name": "Fire", "components": [ { "type": "Transform" },
              { "type": "ParticleSystem", "fields": { "warm": true, "startDelay": 2, "rate": 50, "lifetime": { "min": 1, "max": 1 },
                "startSpeed": { "min": 0, "max": 0 }, "shape": { "origin": "Point" } } } ] } ] }
            """);
        var fire = EngineObject.Copy(Brimhold.Engine.Assets.OpenLoose(content.Path).Load<GameObject>("Fire")!).GetComponent<ParticleSystem>()!;
        var place = 0f;
        void AppearsBy(string way, Action act)
        {
            act();
            fire.Transform.Position = new Vector3(place += 100, 0, 0);
            for (var i = 0; i < 40; i++)
            {
                stage.Frame();
                Assert.True(fire.ParticleCount is >= 48 and <= 52, $"{fire.ParticleCount} in frame {i} after {way}");
                Assert.All(fire.Particles[ParticleLane.X].ToArray(), x => Assert.Equal(place, x));
            }
        }
        AppearsBy("being made", () => { });
        AppearsBy("being shown again", () =>
        {
            fire.GameObject.SetActive(false);
            fire.GameObject.SetActive(true);
        });
        AppearsBy("a pause before its beginning", () =>
        {
            fire.GameObject.SetActive(false);
            fire.GameObject.SetActive(true);
            fire.Pause();
            stage.Frame(5);
            Assert.Equal(0, fire.ParticleCount);
            fire.Play();
        });
        AppearsBy("being played anew", () =>
        {
            fire.Clear();
            fire.Play();
        });
        AppearsBy("a stop while the last ones still live", () =>
        {
            fire.Stop();
            stage.Frame(10);
            fire.Play();
        });
        AppearsBy("going back in time", () => fire.Time = 0);
        fire.Simulate(3);
        fire.Simulate(0);
        Assert.InRange(fire.ParticleCount, 48, 52);
    }

    [Fact]
    public void PlayingCanBePausedStoppedAndClearedWithOrWithoutThoseBelow()
    {
        using var stage = new Stage();
        var above = Make(s => (s.Rate, s.Loop, s.Duration, s.StartLifetime) = (50, false, 0.5f, 0.3f));
        var below = Make(s => s.Rate = 50, above.Transform);
        stage.Frame(12);
        above.Pause();
        var (count, time) = (below.ParticleCount, below.Time);
        stage.Frame(12);
        Assert.Equal((true, true, false, count, time), (above.IsPaused, below.IsPaused, above.IsPlaying, below.ParticleCount, below.Time));
        above.Play();
        stage.Frame(60);
        Assert.Equal((false, false, true, true), (above.IsPlaying, above.IsAlive(false), above.IsAlive(), below.IsPlaying));
        above.Stop();
        Assert.Equal((false, true), (below.IsPlaying, below.IsAlive()));
        above.Clear(withChildren: false);
        Assert.True(below.ParticleCount > 0);
        above.Clear();
        Assert.Equal((0, false), (below.ParticleCount, above.IsAlive()));
        // Whoever comes back into the scene begins anew.
        above.GameObject.SetActive(false);
        above.GameObject.SetActive(true);
        stage.Frame(10);
        Assert.True(above.IsPlaying && above.ParticleCount > 0 && below.IsPlaying);
    }

    [Fact]
    public void ParticlesLetOthersEmitWhereTheyDie()
    {
        using var stage = new Stage();
        var rocket = new GameObject("Rocket");
        rocket.SetActive(false);
        var sparks = new GameObject("Sparks") { Transform = { Parent = rocket.Transform } }.AddComponent<ParticleSystem>();
        (sparks.Rate, sparks.StartSpeed, sparks.StartLifetime) = (0, new NumberRange(0), 0.5f);
        var system = rocket.AddComponent<ParticleSystem>();
        (system.Rate, system.Loop, system.Duration, system.StartLifetime, system.StartSpeed) = (0, false, 0.1f, 0.5f, new NumberRange(10));
        system.Shape.angle = system.Shape.radius = 0;
        system.Bursts = [new ParticleBurst { count = new NumberRange(1) }];
        system.SubSystems = [new SubParticles { system = sparks, at = ParticleMoment.Death, count = new NumberRange(20) }];
        rocket.SetActive(true);
        stage.Frame(27);
        Assert.Equal((1, 0), (system.ParticleCount, sparks.ParticleCount));
        stage.Frame(4);
        Assert.Equal((0, 20, true), (system.ParticleCount, sparks.ParticleCount, system.IsPlaying));
        Assert.All(sparks.Particles[ParticleLane.Y].ToArray(), y => Assert.Equal(5, y, 0.25f));
        stage.Frame(32);
        Assert.Equal((0, false, false), (sparks.ParticleCount, system.IsPlaying, system.IsAlive()));
    }

    [Fact]
    public void ParticlesStandBeforeTheCameraInTheirColours()
    {
        using var stage = new Stage(60, 40);
        FlatCamera(40);
        ParticleSystem Still(float x, Color color) => Make(s =>
        {
            (s.Rate, s.StartSpeed, s.Size, s.Color, s.InWorld) = (0, new NumberRange(0), new NumberRange(10), color, false);
            s.Shape.radius = 0;
            s.Bursts = [new ParticleBurst { count = new NumberRange(1) }];
            s.Transform.Position = new Vector3(x, 0, 0);
            s.GetComponent<ParticleRenderer>()!.SharedMaterial = new Material("Effects/Particle");
        });
        var (red, green, mesh) = (Still(-20, Color.Red), Still(0, Color.White), Still(20, Color.Blue));
        green.ColorOverLife = new Gradient([new ColorKey(Color.Green, 0)], []);
        green.SizeOverLife = Curve.Linear(0, 1, 1, 0);
        red.Transform.LocalScale = new Vector3(1, 3, 1);
        red.Transform.EulerAngles = new Vector3(0, 80, 0);
        var solid = mesh.GetComponent<ParticleRenderer>()!;
        (solid.Form, solid.Mesh, solid.SharedMaterial) = (ParticleForm.Mesh, Mesh.Quad, Plain(Color.Blue, "Lit/Colour"));
        RenderSettings.Ambient = Color.White;
        stage.Frame(1, 0.0001f);
        var picture = stage.Picture();
        Assert.Equal((Red, Red, Black, Black), (picture[10, 20], picture[10, 7], picture[10, 3], picture[17, 20]));
        Assert.Equal((Green, Green, Black), (picture[30, 20], picture[34, 20], picture[30, 7]));
        Assert.Equal((Blue, Blue), (picture[50, 20], picture[54, 24]));
        stage.Frame(30);
        picture = stage.Picture();
        Assert.Equal((Green, Black), (picture[31, 20], picture[34, 20]));
        red.Transform.LocalScale = Vector3.Zero;
        stage.Frame();
        Assert.Equal(Black, stage.Picture()[10, 20]);
    }

    [Fact]
    public void ATimelineKeepsParticlesInStep()
    {
        using var stage = new Stage();
        var fire = Make(s => s.Rate = 50);
        var timeline = new Timeline("Show", 4, new ControlTrack { name = "Fire", clips = [new ControlClip { source = "fire", start = 1, duration = 2 }] });
        var director = new GameObject("Director").AddComponent<Director>();
        director.SetReference("fire", fire.GameObject);
        director.Play(timeline);
        void Show(double time)
        {
            director.Time = time;
            director.Evaluate();
        }
        Show(1.5);
        var half = Places(fire);
        Assert.InRange(fire.ParticleCount, 24, 26);
        Show(1.9);
        Assert.InRange(fire.ParticleCount, 44, 46);
        Show(1.5);
        Assert.Equal(half, Places(fire));
        Show(0.5);
        Assert.False(fire.GameObject.ActiveSelf);
    }
}
