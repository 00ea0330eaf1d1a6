using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class SpriteManagerTests : IDisposable
{
    private readonly PictureStage stage = new();
    private readonly List<string> answers = [];

    public void Dispose() => stage.Dispose();

    private Action<string, Sprite?> Listener(string who) => (name, sprite) => answers.Add($"{who} {name} {sprite?.Name ?? "-"}");

    [Fact]
    public void OneLoadServesAllInTheirOrder()
    {
        var (a, b) = (Listener("a"), Listener("b"));
        stage.Cache.LoadSprite("A", true, a);
        stage.Cache.LoadSprite("A", true, b);
        stage.Cache.LoadSprite("A", true, a); // asks again: heard once, held twice
        Assert.Empty(answers);
        stage.Until(() => answers.Count > 0);
        Assert.Equal(["b A A", "a A A"], answers);
        Assert.Equal("sprite: A, 3", stage.Held());

        stage.Cache.LoadSprite("A", true, Listener("late"));
        Assert.Equal("late A A", answers[^1]);
    }

    [Fact]
    public void WhoLeavesDuringTheLoadHearsNothing()
    {
        var a = Listener("a");
        stage.Cache.LoadSprite("A", true, a);
        stage.Cache.ReleaseSprite("A", a);
        stage.Cache.ReleaseSprite("A", a); // once too often
        Assert.Equal("sprite: A, 0", stage.Held());
        stage.Until(() => stage.Held() == "");
        Assert.Empty(answers);
        stage.Cache.ReleaseSprite("A", a);
        stage.Cache.LoadSprite("A", false, a);
        Assert.Equal("sprite: A, 1", stage.Held());
    }

    [Fact]
    public void BundlesCloseAWhileAfterTheirLastPicture()
    {
        var a = Listener("a");
        stage.Cache.LoadSprite("A", false, a);
        stage.Cache.LoadSprite("B", false, a);
        stage.Cache.LoadTexture("A", false, (_, texture) => Assert.Equal(20, texture!.Width));
        stage.Cache.ReleaseSprite("A", a);
        stage.Cache.ReleaseSprite("B", a);
        stage.Frame(5, 1);
        Assert.True(stage.IsOpen(PictureStage.Signs)); // the texture is still held
        stage.Cache.ReleaseTexture("A", null!);
        stage.Frame(1);
        Assert.True(stage.IsOpen(PictureStage.Signs));
        stage.Frame(4, 1);
        Assert.False(stage.IsOpen(PictureStage.Signs));
    }

    [Theory]
    [InlineData("Nothing")]
    [InlineData("Words")] // a text
    [InlineData("")]
    public void WhatIsNoPictureAnswersNothingAndIsNotKept(string name)
    {
        stage.Cache.LoadSprite(name, false, Listener("a"));
        stage.Cache.LoadSprite(name, true, Listener("b"));
        stage.Until(() => answers.Count == 2);
        Assert.Equal([$"a {name} -", $"b {name} -"], answers);
        Assert.Equal("", stage.Held());
    }

    [Fact]
    public void AFailingListenerKeepsNobodyWaiting()
    {
        using var log = new LogLines();
        stage.Cache.LoadSprite("A", true, (_, _) => throw new InvalidOperationException("broken"));
        stage.Cache.LoadSprite("A", true, Listener("a"));
        stage.Until(() => answers.Count == 1);
        Assert.Single(log.Lines, l => l.Contains("broken"));
        Assert.Equal("sprite: A, 2", stage.Held());
    }

    [Fact]
    public void WhoWaitsAtTheEndHearsThatNothingComes()
    {
        stage.Cache.LoadSprite("A", true, Listener("a"));
        stage.Cache.LoadSprite("A", true, (_, _) => stage.Cache.LoadSprite("B", false, Listener("b")));
        stage.Cache.End();
        stage.Frame(5);
        Assert.Equal(["a  -", "b B -"], answers);
        Assert.Null(stage.Cache.DefaultSprite);
        Assert.Equal("", stage.Held());
    }
}
