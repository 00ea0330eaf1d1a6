namespace Brimhold.Engine;

/// <summary>Many small things that are born, move and fade. All calls reach the systems below the object too unless told otherwise.</summary>
public sealed partial class ParticleSystem : Behaviour
{
    public bool IsPlaying => false;

    public bool IsPaused => false;

    /// <summary>Seconds since it began to play.</summary>
    public float Time { get; set; }

    public void Play(bool withChildren = true)
    {
    }

    /// <summary>Nothing new is born; what lives goes on to its end.</summary>
    public void Stop(bool withChildren = true)
    {
    }

    /// <summary>Removes all that lives.</summary>
    public void Clear(bool withChildren = true)
    {
    }

    public void Pause(bool withChildren = true)
    {
    }

    /// <summary>Whether something lives or may still be born.</summary>
    public bool IsAlive(bool withChildren = true) => false;

    /// <summary>Shows how it looks so many seconds after its beginning, or after now, and stays paused there.</summary>
    public void Simulate(float seconds, bool withChildren = true, bool restart = true)
    {
    }
}
