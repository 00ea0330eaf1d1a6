using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Lets the player pause the scene's timeline, go on, skip it, and draw its time to and fro.</summary>
public sealed class DirectorPanel : Behaviour
{
    [Stored] private Button? play;
    [Stored] private Button? skip;
    [Stored] private Slider? time;
    [Stored] private Image? sign;
    [Stored] private Sprite? playSign;
    [Stored] private Sprite? pauseSign;

    private Director? director;

    protected override void Start()
    {
        director = GameObject.FindFirst<Director>();
        if (director == null || play == null || skip == null || time == null)
            return;
        play.Clicked.Add(Toggle);
        skip.Clicked.Add(Skip);
        time.ValueChanged.Add(Show);
    }

    protected override void LateUpdate()
    {
        if (director == null || time == null || sign == null)
            return;
        sign.Sprite = director.State == DirectorState.Playing ? pauseSign : playSign;
        if (director.State != DirectorState.Stopped)
            time.SetSilently((float)(director.Time / director.Duration));
    }

    private void Toggle()
    {
        if (director!.State == DirectorState.Playing)
            director.Pause();
        else
            director.Play();
    }

    /// <summary>Its last moment stays, as it would after the whole story.</summary>
    private void Skip()
    {
        if (director!.State == DirectorState.Stopped)
            return;
        director.Time = director.Duration;
        director.Evaluate();
        time!.SetSilently(1);
    }

    private void Show(float share)
    {
        if (director!.State == DirectorState.Stopped)
            director.Play();
        director.Pause();
        // Short of the end, where it would stop.
        director.Time = director.Duration * System.Math.Min(share, 0.999f);
        director.Evaluate();
    }
}
