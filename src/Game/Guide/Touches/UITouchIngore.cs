using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Pointers pass through its object and all below it.</summary>
public class UITouchIngore : Behaviour, IRaycastFilter
{
    public bool Accepts(Vector2 screenPoint, Camera? camera) => false;
}
