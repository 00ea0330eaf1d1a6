using Brimhold.Engine;
using Brimhold.Game.Render;

namespace Brimhold.Game.Samples;

/// <summary>Lets the camera beside it take the place of the client's own scene camera while it is active.</summary>
[Needs(typeof(Camera))]
public sealed class OwnView : Behaviour
{
    private Camera? resting;

    protected override void OnEnable()
    {
        if (CameraMgr.Instance.GetEnableMainCamera() is not { enabled: true } usual)
            return;
        usual.enabled = false;
        resting = usual;
    }

    protected override void OnDisable()
    {
        if (resting)
            resting.enabled = true;
        resting = null;
    }
}
