using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Plays an effect on a test object, in real time or at any moment of its course.</summary>
public class PlayEffectInEditor : Behaviour
{
    private const float UsualSeconds = 2;

    private ParticleSystem[] systems = [];
    private double lastTime;
    private float playTime;
    private float delay;
    private bool isPlaying;
    private bool isSimulating;

    /// <summary>Seconds; -1 is without end.</summary>
    private float _durationTime = -1;

    /// <param name="DurationTime">In seconds; 0 is two.</param>
    public void Init(float DurationTime, float DelayTime)
    {
        _durationTime = DurationTime == 0 ? UsualSeconds : DurationTime;
        delay = DelayTime;
    }

    public void Play()
    {
        playTime = 0;
        lastTime = Time.RealTime;
        (isPlaying, isSimulating) = (true, false);
        GameObject.SetActive(true);
    }

    /// <summary>Shows the effect as it is that many seconds after its start.</summary>
    public void Simulate(float time)
    {
        isSimulating = true;
        if (time >= delay)
            GameObject.SetActive(Show(time - delay));
    }

    public void Stop()
    {
        foreach (var system in systems)
            system.Stop();
        GameObject.SetActive(false);
    }

    protected override void Awake()
    {
        lastTime = Time.RealTime;
        systems = GetComponentsInChildren<ParticleSystem>(true);
        // Else each moment would show another effect.
        foreach (var system in systems)
            system.AutoSeed = false;
    }

    protected override void Update()
    {
        if (!isPlaying || isSimulating)
            return;
        playTime += (float)(Time.RealTime - lastTime);
        lastTime = Time.RealTime;
        if (playTime >= delay && !Show(playTime - delay))
            GameObject.SetActive(false);
    }

    /// <returns>Whether the effect goes on.</returns>
    private bool Show(float time)
    {
        foreach (var system in systems)
            system.Simulate(time);
        return _durationTime < 0 || time < _durationTime;
    }
}
