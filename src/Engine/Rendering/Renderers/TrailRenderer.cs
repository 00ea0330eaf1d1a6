namespace Brimhold.Engine;

/// <summary>A ribbon along the way that the object has come.</summary>
public sealed class TrailRenderer : Renderer
{
    [Stored] private float seconds = 0.5f;

    /// <summary>How long each place of the way is shown.</summary>
    public float Seconds { get => seconds; set => seconds = value; }

    /// <summary>Forgets the way, as after a jump.</summary>
    public void Clear()
    {
    }

    private protected override Bounds ComputeBounds() => new(Transform.Position, default);

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
    }
}
