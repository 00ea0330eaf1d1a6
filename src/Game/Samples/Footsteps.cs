using Brimhold.Engine;
using Brimhold.Toolkit.Audio;

namespace Brimhold.Game.Samples;

/// <summary>Lets a figure that walks be heard.</summary>
public sealed class Footsteps : Behaviour
{
    [Stored] private float stride = 0.85f;
    /// <summary>A value of the sounds' switch "Ground".</summary>
    [Stored] private string ground = "Stone";

    private Vector3 last;
    private float way;

    public string Ground
    {
        get => ground;
        set => AudioHelper.SetSwitchByName("Ground", ground = value, GameObject);
    }

    protected override void OnEnable()
    {
        last = Transform.Position;
        Ground = ground;
    }

    protected override void Update()
    {
        var here = Transform.Position;
        way += Vector3.Distance(last, here);
        last = here;
        if (way < stride)
            return;
        way = 0;
        AudioHelper.PostEventByName("Step", GameObject);
    }
}
