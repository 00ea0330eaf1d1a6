using Brimhold.Engine;

namespace Brimhold.Game.Render;

/// <summary>Stand-in: will keep a canvas and the effects on it at a fixed distance above the canvas that it lies in.</summary>
public class CanvasOrder : Behaviour
{
    public void ReCalc()
    {
    }
}
