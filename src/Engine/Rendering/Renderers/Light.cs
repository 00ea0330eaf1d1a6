namespace Brimhold.Engine;

/// <summary>The sun: it shines along its forward axis from infinitely far away.</summary>
public sealed class Light : Behaviour
{
    [Stored] private Color color = Color.White;
    [Stored] private float intensity = 1;
    [Stored] private bool castShadows = true;

    public Color Color
    {
        get => color;
        set => color = value;
    }

    public float Intensity
    {
        get => intensity;
        set => intensity = value;
    }

    public bool CastShadows
    {
        get => castShadows;
        set => castShadows = value;
    }
}
