using System;
using System.Collections.Generic;
using System.IO;
using System.Text;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using Xunit;

namespace Brimhold.Game.Tests.Crowds;

public sealed class EffectTests : IDisposable
{
    private readonly CrowdStage stage = new(write: files =>
    {
        files.WriteTemplate("effects", "Puff");
        files.WriteTemplate("effects", "Blaze_Level_1");
        files.Content.Write("effects/Light.data.json", """{ "type": "Material", "fields": { "shader": "Lit/Colour" } }""");
    });

    private readonly List<GameObject?> told = [];

    public void Dispose()
    {
        EffectHelper.Clear();
        stage.Dispose();
    }

    private int Play(string name = "Puff", float time = 0, bool later = false, Action? done = null) =>
        EffectHelper.PlayStaticPosEffect(name, later, time, Vector3.One, told.Add, done);

    [Fact]
    public void AnEffectPlaysForItsTimeAndGoesBackToThePool()
    {
        var done = 0;
        Assert.Equal((1, 1), (Play(time: 0.5f, done: () => done++), EffectHelper.effectCount));
        var puff = told[0]!;
        Assert.Equal((true, Vector3.One), (puff.ActiveInHierarchy, puff.Transform.Position));
        stage.Frame(6, 0.1f);
        Assert.Equal((1, 0, false), (done, EffectHelper.effectCount, puff.ActiveSelf));
        Play();
        Assert.Same(puff, told[1]);
        // Only the variant for a weak device is there.
        Play("Blaze");
        Assert.StartsWith("Blaze_Level_1", told[2]!.Name);
        Assert.Equal(0, Play(""));
        Play("Nothing");
        Assert.Equal((null, null, 2), (told[3], told[4], EffectHelper.effectCount));
    }

    [Fact]
    public void WhatIsNoEffectGoesBackToThePool()
    {
        Play("Light");
        Assert.Null(told[0]);
        using var memory = new MemoryStream();
        using var writer = new StreamWriter(memory);
        stage.Pool.ShowDetailMemory(writer);
        writer.Flush();
        Assert.Contains("object Name:Light , total:1 , Active:0, free:1", Encoding.UTF8.GetString(memory.ToArray()), StringComparison.Ordinal);
    }

    [Fact]
    public void WhatComesTooLateGoesBackAndNobodyHearsOfIt()
    {
        var first = Play(later: true);
        EffectHelper.ClearById(first);
        var second = Play(later: true);
        EffectHelper.Clear();
        // It has the same number as the one before, and must not get its object.
        Assert.Equal((2, 1), (second, Play(later: true)));
        stage.Files.Until(() => told.Count > 0);
        stage.Frame(5);
        Assert.Equal((1, 1), (told.Count, EffectHelper.effectCount));
    }

    [Fact]
    public void EffectsThatEndWithWhomTheyFollowMakeRoomForOthers()
    {
        var done = 0;
        var hero = new GameObject("Hero");
        for (var i = 0; i < 98; i++)
            EffectHelper.CollectParticle();
        for (var i = 0; i < 2; i++)
            Assert.NotEqual(0, EffectHelper.PlayFollowEffect("Puff", false, 1, hero, told.Add, () => done++));
        Assert.Equal((0, 3), (Play(), told.Count));
        Assert.Null(told[2]);
        EngineObject.DestroyNow(hero);
        Assert.NotEqual(0, Play());
        stage.Frame(12, 0.1f);
        Assert.Equal((2, 99), (done, EffectHelper.effectCount));
        Assert.NotEqual(0, EffectHelper.PlayFollowEffect("Puff", false, 1, hero, told.Add));
        Assert.Null(told[4]);
    }

    [Fact]
    public void AFlyingEffectThatIsClearedLetsGoOfItsObject()
    {
        var arrived = 0;
        EffectHelper.PlayMoveEffect("Puff", false, Vector3.Zero, new Vector3(0, 0, 10), 1, 1, () => arrived++);
        stage.Frame(30);
        EffectHelper.Clear();
        Play();
        var next = told[0]!;
        stage.Frame(60);
        Assert.Equal((0, Vector3.One, true), (arrived, next.Transform.Position, next.ActiveSelf));
        EffectHelper.PlayMoveEffect("Puff", false, Vector3.Zero, new Vector3(0, 0, 10), 1, 1, () => arrived++);
        stage.Frame(65);
        Assert.Equal((1, 1), (arrived, EffectHelper.effectCount));
    }

    [Theory]
    [InlineData(false, 10, 4)]
    [InlineData(false, 0, 2)]
    [InlineData(true, 10, 0)]
    public void AnEffectLastsUntilItsLastParticleIsGone(bool loops, float rate, float seconds)
    {
        var effect = new GameObject("Effect", typeof(ParticleRenderer)).AddComponent<ParticleSystem>();
        (effect.Loop, effect.Rate, effect.Duration, effect.StartDelay, effect.StartLifetime) = (loops, rate, 2, 0.5f, 1.5f);
        Assert.Equal(seconds, EffectHelper.CalcEffectEndTime(effect.GameObject));
    }

    [Fact]
    public void FloatingThingsKeepTheirPlacesApart()
    {
        var things = new Transform[5];
        for (var i = 0; i < things.Length; i++)
            Assert.Equal(i, FloatingManager.Instance.AddTransform(things[i] = new GameObject("Buoy").Transform, i, 2, 1, 3));
        things[0].Position = new Vector3(7, 0, 0);
        stage.Files.Until(() => things[4].Position.y != 0);
        Assert.Equal(7, things[0].Position.x);
        Assert.All(things, t => Assert.InRange(t.Position.y, 1, 3));
        FloatingManager.Instance.SetTransformDisable(1);
        var height = things[1].Position.y;
        foreach (var place in new[] { 3, 3, 2, -1, 9 })
            FloatingManager.Instance.RemoveTransform(place);
        Assert.Equal([3, 2, 5], Array.ConvertAll(things[2..], t => FloatingManager.Instance.AddTransform(t, 0, 0, 0, 0)));
        stage.Frame(40);
        Assert.Equal(height, things[1].Position.y);
    }
}
