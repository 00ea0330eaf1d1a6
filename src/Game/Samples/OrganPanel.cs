using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Changes the tune of a barrel organ: its voice, which is a switch of the object, and its pace, which is a parameter.</summary>
public sealed class OrganPanel : Behaviour
{
    [Stored] private GameObject? organ;
    [Stored] private Button? lute;
    [Stored] private Button? pipe;
    [Stored] private Slider? pace;
    /// <summary>Drives the organ round; it follows the pace too.</summary>
    [Stored] private ClipPlayer? drive;

    protected override void Start()
    {
        lute!.Clicked.Add(() => Choose("Lute"));
        pipe!.Clicked.Add(() => Choose("Pipe"));
        pace!.ValueChanged.Add(SetPace);
        SetPace(pace.Value);
        Choose("Lute");
    }

    private void Choose(string voice)
    {
        SoundEngine.SetSwitch("OrganVoice", voice, organ!);
        lute!.GetComponent<CanvasGroup>()!.Alpha = voice == "Lute" ? 1 : 0.55f;
        pipe!.GetComponent<CanvasGroup>()!.Alpha = voice == "Pipe" ? 1 : 0.55f;
    }

    private void SetPace(float value)
    {
        SoundEngine.SetParameter("OrganPace", value);
        if (drive?["Tour"] is { } tour)
            tour.Speed = Maths.Lerp(0.5f, 1.5f, value / 100);
    }
}
