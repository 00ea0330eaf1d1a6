using System;
using System.IO;
using Brimhold.Engine.Tests.Assets;

namespace Brimhold.Engine.Tests.Audio;

/// <summary>
/// An engine whose sound is mixed by hand, and a bank made of sounds that hold one value for a second each,
/// so that what is heard tells which of them play and how loud.
/// </summary>
public sealed class SoundStage : IDisposable
{
    private readonly Stage stage = new();
    private readonly ContentFolder content = new();
    private readonly Mixer mixer = SoundEngine.MixByHand();
    private readonly Bundle bundle;

    /// <param name="fields">The bank's fields in JSON.</param>
    /// <param name="template">The components of an object "Thing" in JSON.</param>
    public SoundStage(string fields, string template = "")
    {
        content.Write("Quiet.wav", Wav(0.1f));
        content.Write("Loud.wav", Wav(0.2f));
        content.Write("Other.wav", Wav(0.4f));
        content.Write("Sounds.data.json", $$"""{ "type": "SoundBank", "fields": {{fields}} }""");
        content.Write("Broken.wav", "no sound at all");
        content.Write("Thing.template.json", $$"""{ "objects": [{ "name": "Thing", "components": [{ "type": "Transform" }{{template}}] }] }""");
        bundle = Engine.Assets.OpenLoose(content.Path);
    }

    public GameObject MakeThing() => EngineObject.Copy(bundle.Load<GameObject>("Thing")!);

    public static byte[] Wav(float value, int channels = 1, int rate = 48000, float seconds = 1)
    {
        var file = new MemoryStream();
        var writer = new BinaryWriter(file);
        var count = (int)(rate * seconds) * channels;
        writer.Write("RIFF"u8);
        writer.Write(36 + count * 2);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)channels);
        writer.Write(rate);
        writer.Write(rate * channels * 2);
        writer.Write((short)(channels * 2));
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(count * 2);
        for (var i = 0; i < count; i++)
            writer.Write((short)(value * short.MaxValue));
        return file.ToArray();
    }

    /// <summary>Runs a frame and so many seconds of sound.</summary>
    /// <returns>what is heard last, left and right</returns>
    public (float Left, float Right) Hear(float seconds = 0.02f)
    {
        stage.Frame();
        var buffer = new float[960];
        for (var passed = 0f; passed < seconds - 1e-4f; passed += 0.01f)
            mixer.Mix(buffer);
        stage.Frame();
        return (MathF.Round(buffer[^2], 3), MathF.Round(buffer[^1], 3));
    }

    public void Dispose()
    {
        stage.Dispose();
        content.Dispose();
    }
}
