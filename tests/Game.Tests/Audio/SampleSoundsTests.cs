using System;
using System.IO;
using System.Linq;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Brimhold.Engine;
using Xunit;

namespace Brimhold.Game.Tests.Audio;

public sealed class SampleSoundsTests
{
    /// <summary>None is cut off at full loudness, and none begins or ends with a leap, which is heard as a click.</summary>
    [Fact]
    public void TheSampleSoundsClean()
    {
        using var stage = new Stage();
        var banks = Engine.Assets.OpenLoose($"{Checkout.Content}/audio").LoadAll<SoundBank>();
        var events = banks.SelectMany(b => b.events).ToList();
        foreach (var clip in events.SelectMany(e => e.sounds).Select(s => s.clip!).Where(c => c.Samples.Length > 0))
        {
            Assert.InRange(clip.Samples.Max(Math.Abs), 0.2f, 0.9f);
            Assert.True(Math.Abs(clip.Samples[0]) < 0.03f && Math.Abs(clip.Samples[^1]) < 0.01f, $"{clip.Name} clicks");
        }
        // What scripts ask for by name is there.
        var played = Directory.EnumerateFiles(Checkout.Content, "*.lua", SearchOption.AllDirectories)
            .SelectMany(f => Regex.Matches(File.ReadAllText(f), """sounds\.play\(? ?"(\w+)" """.TrimEnd())).Select(m => m.Groups[1].Value).ToHashSet();
        Assert.NotEmpty(played);
        Assert.Empty(played.Except(events.Select(e => e.name)));
    }
    /// <summary>Each event goes by one of the player's two sliders.</summary>
    [Fact]
    public void AMutedGameIsSilent()
    {
        var banks = Directory.EnumerateFiles(Checkout.Content, "*Sounds.data.json", SearchOption.AllDirectories).Append($"{Checkout.Content}/audio/Music.data.json")
            .Select(f => JsonNode.Parse(File.ReadAllText(f))!["fields"]!).ToList();
        Assert.NotEmpty(banks);
        var heard = banks.SelectMany(b => b["events"]!.AsArray(), (b, e) => (Bank: Names(b["parameters"], "name"), Event: e!["name"]!, By: Names(e["drives"], "parameter")));
        Assert.All(heard, e => Assert.Single(e.By.Intersect(e.Bank), n => n is "SoundVolume" or "MusicVolume"));

        static string[] Names(JsonNode? list, string member) => [.. (list?.AsArray() ?? []).Select(n => (string)n![member]!)];
    }
}
