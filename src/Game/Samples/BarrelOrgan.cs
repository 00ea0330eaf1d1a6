using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>A barrel organ with two voices, which are a switch of its object. Its pace, a parameter of the sound, drives it round, too.</summary>
public sealed class BarrelOrgan : Behaviour
{
    [Stored] private string voice = "Lute";
    /// <summary>0 to 100.</summary>
    [Stored] private float pace = 50;
    [Stored] private ClipPlayer? drive;

    /// <summary><c>Lute</c> or <c>Pipe</c>.</summary>
    public string Voice
    {
        get => voice;
        set => SoundEngine.SetSwitch("OrganVoice", voice = value, GameObject);
    }

    public float Pace
    {
        get => pace;
        set
        {
            SoundEngine.SetParameter("OrganPace", pace = value);
            if (drive?["Tour"] is { } tour)
                tour.Speed = Maths.Lerp(0.5f, 1.5f, value / 100);
        }
    }

    protected override void Start() => (Voice, Pace) = (voice, pace);
}
