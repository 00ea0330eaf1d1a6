using System;

namespace Brimhold.Engine;

/// <summary>How a texture lies on a trail.</summary>
public enum TrailTexture
{
    /// <summary>Once over the whole length.</summary>
    Stretched = 0,
    /// <summary>Again and again along the way, fixed to the places that were passed.</summary>
    Tiled = 1,
}

/// <summary>A ribbon along the way that the object has come.</summary>
public sealed class TrailRenderer : Renderer, IStepped
{
    [Stored] private float seconds = 0.5f;
    [Stored] private float step = 0.1f;
    [Stored] private float startWidth = 1;
    [Stored] private float endWidth;
    [Stored] private Gradient color = new([], [new AlphaKey(1, 0), new AlphaKey(0, 1)]);
    [Stored] private TrailTexture texture;
    [Stored] private float tileLength = 1;

    // The way from its oldest place on, in a ring; the newest one moves with the object until it is a step away.
    private Place[] way = new Place[16];
    private int first, count;
    private RibbonPoint[] ribbon = [];

    private struct Place
    {
        public Vector3 Position;
        public double Time;
        /// <summary>The length of the way up to here.</summary>
        public float Distance;
    }

    public TrailRenderer() => CastShadows = false;

    int IStepped.StepSlot { get; set; } = -1;

    /// <summary>How long each place of the way is shown.</summary>
    public float Seconds { get => seconds; set => seconds = value; }

    /// <summary>At the object.</summary>
    public float StartWidth { get => startWidth; set => startWidth = value; }

    public float EndWidth { get => endWidth; set => endWidth = value; }

    /// <summary>From the object to the trail's end.</summary>
    public Gradient Color { get => color; set => color = value; }

    public TrailTexture Texture { get => texture; set => texture = value; }

    /// <summary>World units that a tile of the texture covers.</summary>
    public float TileLength { get => tileLength; set => tileLength = value; }

    /// <summary>While it is off the trail only fades.</summary>
    public bool Emitting { get; set; } = true;

    /// <summary>Forgets the way, as after a jump.</summary>
    public void Clear()
    {
        first = count = 0;
        PlacementChanged(Transform);
    }

    protected internal override void OnSwitchedOn()
    {
        if (!SharedMaterial)
            SharedMaterial = ParticleRenderer.DefaultMaterial;
        Clear();
        EffectSystem.Trails.Add(this);
        base.OnSwitchedOn();
    }

    protected internal override void OnSwitchedOff()
    {
        EffectSystem.Trails.Remove(this);
        base.OnSwitchedOff();
    }

    void IStepped.Step()
    {
        var oldest = Time.GameTime - seconds;
        // The last place that is too old stays, so that the end can lie between it and the next.
        while (count > 1 && At(1).Time <= oldest)
            Forget();
        if (count == 1 && At(0).Time <= oldest)
            Forget();
        if (Emitting)
            Follow(Transform.Position);
        if (count > 0)
            PlacementChanged(Transform);
    }

    private protected override Bounds ComputeBounds()
    {
        if (count == 0)
            return new Bounds(Transform.Position, default);
        var box = new Bounds(At(0).Position, default);
        for (var i = 1; i < count; i++)
            box.Encapsulate(At(i).Position);
        var width = Math.Max(startWidth, endWidth);
        return new Bounds(box.Center, box.Size + new Vector3(width, width, width));
    }

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
        if (count < 2 || seconds <= 0)
            return;
        if (ribbon.Length < count)
            ribbon = new RibbonPoint[way.Length];
        var length = At(count - 1).Distance - At(0).Distance;
        for (var i = 0; i < count; i++)
        {
            // From the object backwards.
            var place = At(count - 1 - i);
            var age = (float)((Time.GameTime - place.Time) / seconds);
            if (age > 1 && i > 0)
            {
                ref readonly var newer = ref At(count - i);
                var part = (float)((Time.GameTime - seconds - place.Time) / Math.Max(1e-6, newer.Time - place.Time));
                place.Position = Vector3.Lerp(place.Position, newer.Position, part);
                place.Distance = Maths.Lerp(place.Distance, newer.Distance, part);
                age = 1;
            }
            ribbon[i] = new RibbonPoint
            {
                Position = place.Position,
                Width = Maths.Lerp(startWidth, endWidth, age),
                Color = color.Evaluate(age),
                Along = texture == TrailTexture.Tiled
                    ? place.Distance / Math.Max(1e-3f, tileLength)
                    : (At(count - 1).Distance - place.Distance) / Math.Max(1e-6f, length),
            };
        }
        AddRibbon(camera, list, ribbon.AsSpan(0, count), distance);
    }

    private ref Place At(int index) => ref way[(first + index) % way.Length];

    private void Forget()
    {
        first = (first + 1) % way.Length;
        count--;
    }

    private void Follow(Vector3 position)
    {
        // The newest place is the object itself; it becomes a lasting one where the object has got far enough from the one before.
        if (count < 2 || Vector3.Distance(At(count - 2).Position, At(count - 1).Position) >= step)
        {
            if (count == way.Length)
                Grow();
            count++;
        }
        ref var newest = ref At(count - 1);
        newest.Position = position;
        newest.Time = Time.GameTime;
        newest.Distance = count < 2 ? 0 : At(count - 2).Distance + Vector3.Distance(At(count - 2).Position, position);
    }

    private void Grow()
    {
        var longer = new Place[way.Length * 2];
        for (var i = 0; i < count; i++)
            longer[i] = At(i);
        (way, first) = (longer, 0);
    }
}
