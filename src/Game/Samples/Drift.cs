using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Lets a cloud or a boat move on and come back from the other side.</summary>
public sealed class Drift : Behaviour
{
    [Stored] private Vector3 speed = new(0.6f, 0, 0);
    [Stored] private float width = 120;

    protected override void Update()
    {
        var place = Transform.LocalPosition + speed * Time.DeltaTime;
        if (place.x > width / 2)
            place.x -= width;
        Transform.LocalPosition = place;
    }
}
