using System;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Cutscene;
using Brimhold.Toolkit.Audio;
using Quarn.Runtime;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class SoundClipTests : IDisposable
{
    private readonly Stage engine = new();
    private readonly ContentFolder content = new();
    private readonly GameObject nobody = new("Nobody");
    private readonly CutsceneStage stage;

    public SoundClipTests()
    {
        stage = new CutsceneStage(engine);
        var samples = new byte[4800 * 2];
        content.Write("Tone.wav", [.. "RIFF"u8, .. BitConverter.GetBytes(36 + samples.Length), .. "WAVEfmt "u8, 16, 0, 0, 0, 1, 0, 1, 0,
            .. BitConverter.GetBytes(48000), .. BitConverter.GetBytes(96000), 2, 0, 16, 0, .. "data"u8, .. BitConverter.GetBytes(samples.Length), .. samples]);
        content.Write("Bells.data.json", """
            { "type": "SoundBank", "fields": { "events": [
              { "name": "Knock", "id": 7, "sounds": [{ "clip": { "asset": "Tone" } }] },
              { "name": "Ring", "id": 8, "loop": true, "sounds": [{ "clip": { "asset": "Tone" } }] } ] } }
            """);
        Engine.Assets.OpenLoose(content.Path);
        AudioHelper.InitXML(new TextAsset("Bells|Knock|7\nBells|Ring|8"));
    }

    /// <summary>The bank is there as long as anything from it plays.</summary>
    private bool IsHeard => SoundEngine.Seek(7, nobody, 0) == SoundResult.Done;

    public void Dispose()
    {
        GameSession.End();
        stage.Dispose();
        content.Dispose();
    }

    [Fact]
    public void ASoundEndsWithItsClipAndIsRepeatedAlsoAfterAPause()
    {
        stage.Write("dusk", [Clip("Ring", 0.5f, 0)], [Clip("Knock", 3, 1)]);
        var playing = stage.Play("dusk");
        stage.Frame();
        engine.Until(() => IsHeard);
        playing.Pause();
        stage.Frame(8);
        playing.Resume();
        stage.Frame(2);
        // The bell would ring for ever.
        engine.Until(() => !IsHeard);
        stage.Frame(2);
        Assert.True(IsHeard);
        engine.Until(() => !IsHeard);
        stage.Frame(4);
        Assert.True(IsHeard);
        playing.Stop();
        stage.Frame();
        engine.Until(() => !IsHeard);
    }

    private static CutsceneWwiseEventClip Clip(string name, float duration, float gap) =>
        new() { baseProp = new BaseClipProp { duration = duration }, akEventName = name, playGap = gap };
}
