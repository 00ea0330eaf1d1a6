using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>Gives an element of the developers' panel its place.</summary>
public class CustomCode : Behaviour
{
    public RectTransform? rectTr;

    protected override void Start()
    {
        rectTr = (RectTransform)Transform;
        rectTr.SizeDelta = new Vector2(0.35f, 1.5f);
    }
}
