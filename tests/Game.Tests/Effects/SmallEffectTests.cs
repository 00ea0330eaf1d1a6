using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using OpenScripts.GameApp.Line;
using Xunit;

namespace Brimhold.Game.Tests.Effects;

public sealed class SmallEffectTests
{
    private const string Gamma = "_UI_GAMMA_SPACE_ON";

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AMaterialIsAsBeforeOnceTheLastWeaponThatWearsItHasGone(bool wasOn)
    {
        using var stage = new Stage();
        var steel = new Material("Lit/Colour");
        if (wasOn)
            steel.EnableKeyword(Gamma);
        GameObject Weapon()
        {
            var made = new GameObject("weapon");
            made.SetActive(false);
            made.AddComponent<WeaponMatGammaChange>().m_matList = [steel, null, steel];
            made.SetActive(true);
            return made;
        }
        var (first, second) = (Weapon(), Weapon());
        EngineObject.DestroyNow(first);
        Assert.False(steel.IsKeywordEnabled(Gamma));
        second.SetActive(false);
        Assert.Equal((wasOn, wasOn ? 1 : 0), (steel.IsKeywordEnabled(Gamma), steel.GetFloat("_UIGammaSpaceOn")));
    }

    [Fact]
    public void AnEffectIsHeldBackEachTimeThatItIsShown()
    {
        using var stage = new Stage();
        var spark = new GameObject("spark", typeof(ParticleSystem)).GetComponent<ParticleSystem>()!;
        var trail = new GameObject("trail").AddComponent<TrailRenderer>();
        trail.Transform.SetParent(spark.Transform);
        spark.GameObject.AddComponent<DelayPlay>().delayTime = 0.5f;
        for (var time = 0; time < 2; time++)
        {
            stage.Frame(3, 0.1f);
            Assert.Equal((false, false), (spark.IsPlaying, trail.enabled));
            stage.Frame(5, 0.1f);
            Assert.Equal((true, true), (spark.IsPlaying, trail.enabled));
            spark.GameObject.SetActive(false);
            spark.GameObject.SetActive(true);
            // It goes back to the pool before its time, and is taken out again.
            stage.Frame(2, 0.1f);
            spark.GameObject.SetActive(false);
            spark.GameObject.SetActive(true);
        }
    }

    /// <summary>Scripts show it in the middle of a frame, whose particles are still to come.</summary>
    [Fact]
    public void NothingOfADelayedEffectIsSeenBeforeItsTime()
    {
        using var stage = new Stage();
        var parent = new GameObject("effect");
        parent.SetActive(false);
        parent.AddComponent<DelayPlay>().delayTime = 0.5f;
        var sparks = new[] { parent, new GameObject("part") }.Select(o => o.AddComponent<ParticleSystem>()).ToArray();
        sparks[1].Transform.SetParent(parent.Transform);
        Array.ForEach(sparks, s => s.Rate = 100);
        new GameObject("script").AddComponent<Show>().Shown = parent;
        stage.Frame(3, 0.1f);
        Assert.All(sparks, s => Assert.Equal(0, s.ParticleCount));
        stage.Frame(5, 0.1f);
        Assert.All(sparks, s => Assert.NotEqual(0, s.ParticleCount));
    }

    private sealed class Show : Behaviour
    {
        public GameObject? Shown;

        protected override void Update() => Shown!.SetActive(true);
    }

    /// <summary>While its first play isn't over, the clock of a burst would only go on.</summary>
    [Fact]
    public void ABurstIsSeenEachTimeThatItIsPlayed()
    {
        using var stage = new Stage();
        var system = new GameObject("burst").AddComponent<ParticleSystem>();
        var control = system.GameObject.AddComponent<EffectController>();
        var fade = system.GameObject.AddComponent<EffectFade>();
        system.Rate = 0;
        system.Bursts = [new ParticleBurst { count = new NumberRange(10) }];
        foreach (var play in new Action[] { () => { }, control.PlayAll, fade.RestartEffect, control.PlaySelf })
        {
            play();
            stage.Frame(2, 0.1f);
            Assert.Equal(10, system.ParticleCount);
            stage.Frame(5, 0.1f);
        }
    }

    [Fact]
    public void AShakeGrowsWeakerAndEndsByItself()
    {
        using var stage = new Stage();
        var shake = new GameObject("camera").AddComponent<CameraShake>();
        stage.Frame();
        shake.Shake(1, new Vector3(2, 0, 0), new Vector3(1, 0, 0));
        shake.ForceUpdate(0.25f);
        Assert.Equal(0.75f * 2 * System.MathF.Sin(0.75f), shake.GetShakeOffset().x, 5);
        Assert.Equal(shake.GetShakeOffset(), shake.Transform.Position);
        stage.Frame(12, 0.1f);
        Assert.Equal((false, false, Vector3.Zero), (shake.IsShaking(), shake.enabled, shake.m_vInitPosition));
    }

    [Theory]
    [InlineData(true, 0f, -4f)]
    [InlineData(true, 1f, 0f)]
    [InlineData(true, 9f, 0f)]
    [InlineData(false, 0f, 6f)]
    [InlineData(false, 1f, 10f)]
    public void ACurveLeadsFromTheParentToTheObject(bool inWorld, float t, float expected)
    {
        using var stage = new Stage();
        var parent = new GameObject("parent").Transform;
        parent.Position = new Vector3(6, 0, 0);
        var end = new GameObject("end");
        end.Transform.SetParent(parent, false);
        end.Transform.LocalPosition = new Vector3(4, 0, 0);
        end.AddComponent<LineRenderer>().InWorld = inWorld;
        var curve = end.AddComponent<BezierCurveParentStart>();
        stage.Frame();
        Assert.Equal(end.Transform.Position, curve.GetCubicBezierPoint(t));
        curve.ControlPointArr = [new Vector3(-3, 2, 0), new Vector3(-1, 2, 0)];
        Assert.Equal(new Vector3(expected, 0, 0), curve.GetCubicBezierPoint(t));
        Assert.Equal(50, curve.lineRenderer!.PointCount);
    }

    [Fact]
    public void OnlyTheFirstObjectTellsTheMaterialWhereItIs()
    {
        using var stage = new Stage();
        var water = new Material("Lit/Colour");
        var first = new GameObject("first");
        first.AddComponent<ObjectPositionUpdater>().material = water;
        var second = new GameObject("second");
        second.SetActive(false);
        second.AddComponent<ObjectPositionUpdater>().material = water;
        second.SetActive(true);
        stage.Frame();
        Assert.Equal((true, false), ((bool)first, (bool)second));
        first.Transform.Position = new Vector3(1, 2, 3);
        stage.Frame();
        Assert.Equal(new Vector4(1, 2, 3, 0), water.GetVector("_ObjectPos"));
        EngineObject.DestroyNow(first);
        Assert.Null(ObjectPositionUpdater.Instance);
    }

    [Fact]
    public void ATreeFallsInItsDirectionAndSinks()
    {
        using var stage = new Stage();
        var tree = new GameObject("tree");
        tree.Transform.Position = new Vector3(5, 1, 0);
        tree.AddComponent<TreeAnimation>().StartAnimation(new Vector3(3, 0, 0));
        var pivot = tree.Transform.Parent!;
        Assert.True(tree.Transform.Position == new Vector3(5, 1, 0) && pivot.Forward == Vector3.Right);
        stage.Frame(25, 0.1f);
        Assert.True(pivot.Position == new Vector3(5, -9, 0));
    }
}
