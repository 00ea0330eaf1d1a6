using System;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Toolkit.Audio;
using Quarn.Runtime;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Audio;

public sealed class AudioHelperTests : IDisposable
{
    private const string Table = """
        # events
        Short | Knock | 7
        Short|Ring|8|more
        Long|Song|9
        Nowhere|Lost|10
        """;

    private readonly Stage stage = new();
    private readonly ContentFolder content = new();
    private readonly GameObject source = new("Source");

    public AudioHelperTests()
    {
        var samples = new byte[4800 * 2];
        Array.Fill<byte>(samples, 0x10);
        content.Write("Tone.wav", [.. "RIFF"u8, .. BitConverter.GetBytes(36 + samples.Length), .. "WAVEfmt "u8, 16, 0, 0, 0, 1, 0, 1, 0,
            .. BitConverter.GetBytes(48000), .. BitConverter.GetBytes(96000), 2, 0, 16, 0, .. "data"u8, .. BitConverter.GetBytes(samples.Length), .. samples]);
        content.Write("Short.data.json", """
            { "type": "SoundBank", "fields": { "events": [
              { "name": "Knock", "id": 7, "sounds": [{ "clip": { "asset": "Tone" } }] },
              { "name": "Ring", "id": 8, "loop": true, "sounds": [{ "clip": { "asset": "Tone" } }] } ],
              "parameters": [{ "name": "Loudness", "start": 40 }] } }
            """);
        content.Write("Long.data.json", """{ "type": "SoundBank", "fields": { "events": [{ "name": "Song", "id": 9, "sounds": [{ "clip": { "asset": "Tone" } }] }] } }""");
        Engine.Assets.OpenLoose(content.Path);
        AudioHelper.InitXML(new TextAsset(Table));
    }

    public void Dispose()
    {
        GameSession.End();
        stage.Dispose();
        content.Dispose();
    }

    /// <summary>A bank stays while anything from it plays, or for good where the scripts say so.</summary>
    [Fact]
    public void BanksComeAndGoWithTheirEvents()
    {
        var lua = new LuaHost();
        AudioHelper.LuaAudioTableInit((LuaTable)lua.Run("return { Long = 1, Short = 'x' }", "table")[0]!);
        var ended = 0;
        Assert.NotEqual(0u, AudioHelper.PostEvent("Knock", source, () => ended++));
        Assert.NotEqual(0u, AudioHelper.PostEvent("Ring", source));
        Assert.NotEqual(0u, AudioHelper.PostEvent("Song", source, () => ended++));
        stage.Until(() => ended == 2);
        Assert.Equal((true, true), (IsLoaded("Knock"), IsLoaded("Song")));
        // Looking for a bank to stop, hold or move an event doesn't keep the bank.
        AudioHelper.PauseEvent("Ring", source);
        AudioHelper.ResumeEvent("Ring", source);
        AudioHelper.SeekEvent("Ring", 100, source);
        Assert.Equal((int)SoundResult.Done, AudioHelper.StopEvent("Ring", source, -5));
        stage.Until(() => !IsLoaded("Knock"));
        Assert.True(IsLoaded("Song"));
        Assert.NotEqual(0u, AudioHelper.PostEventByName("Knock", source));
        Assert.True(IsLoaded("Knock"));
        lua.Dispose();
    }

    [Fact]
    public void BanksThatWereSilencedComeBackAndNoneOutlivesTheGame()
    {
        AudioHelper.LoadBank("Short");
        AudioHelper.LoadBank("Long");
        for (var time = 0; time < 2; time++)
        {
            AudioHelper.UnloadAllBank();
            Assert.Equal((false, false), (IsLoaded("Knock"), IsLoaded("Song")));
            AudioHelper.ReloadAllBank();
            Assert.Equal((true, true), (IsLoaded("Knock"), IsLoaded("Song")));
        }
        GameSession.End();
        AudioHelper.InitXML(new TextAsset(Table));
        Assert.Equal((false, false), (IsLoaded("Knock"), IsLoaded("Song")));
    }

    [Fact]
    public void WhatIsMissingIsToldOnceAndTheRestIsHeard()
    {
        using var log = new LogLines();
        Assert.Equal((0u, 0u, 0u), (AudioHelper.PostEvent("Lost", source), AudioHelper.PostEvent("Lost", source), AudioHelper.PostEvent("Never", source)));
        Assert.Single(log.Errors, l => l.Contains("Nowhere"));
        Assert.Equal((2, 2, 2, 2), (AudioHelper.StopEvent("Knock"), AudioHelper.StopEventEx("Never"), AudioHelper.SetSwitchByName("", "x", source), AudioHelper.SetSwitchById(1, 2, null)));
        Assert.NotEqual(0u, AudioHelper.PostEventEx("Knock", null));
        Assert.Equal(40, AudioHelper.GetVolume("Loudness"));
        AudioHelper.SetVolume("Loudness", 150);
        Assert.Equal(100, AudioHelper.GetVolume("Loudness"));
        AudioHelper.SetVolume("Loudness", -1);
        Assert.Equal(0, AudioHelper.GetVolume("Loudness"));
    }

    [Theory]
    [InlineData("Short|Knock")]
    [InlineData("Short|Knock|seven")]
    [InlineData("Short|Other|8")]
    [InlineData("Short|Ring|7")]
    public void AFaultyLineEndsTheTableAndNothingElse(string line)
    {
        using var log = new LogLines();
        AudioHelper.InitXML(new TextAsset($"Short|Ring|8\n{line}\nLong|Song|9"));
        Assert.NotEqual(0u, AudioHelper.PostEvent("Ring", source));
        Assert.Equal(0u, AudioHelper.PostEvent("Song", source));
        Assert.Single(log.Errors);
    }

    /// <summary>Its bank is there exactly while the sound plays.</summary>
    [Fact]
    public void ATroopsSoundBeginsAgainWhenItIsShown()
    {
        var troop = source.AddComponent<AudioTroop>();
        troop.Play("Ring");
        Assert.True(IsLoaded("Knock"));
        source.SetActive(false);
        stage.Until(() => !IsLoaded("Knock"));
        source.SetActive(true);
        Assert.True(IsLoaded("Knock"));
        troop.Play("");
        stage.Until(() => !IsLoaded("Knock"));
        source.SetActive(false);
        source.SetActive(true);
        Assert.False(IsLoaded("Knock"));
    }

    private bool IsLoaded(string eventName) => AudioHelper.PostEventByNoneBank(eventName, source) != 0;
}
