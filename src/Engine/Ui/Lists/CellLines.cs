using System;

namespace Brimhold.Engine;

/// <summary>Where each line of cells begins along the way that a list scrolls. Found without a walk over all lines.</summary>
internal sealed class CellLines
{
    /// <summary>Without a size, an endless number of cells would be in view.</summary>
    private const float LeastSize = 1;

    private float[] starts = [];
    private bool areEqual;
    private float lead, size, gap;

    public int Count { get; private set; }

    /// <summary>With the room before the first and after the last line.</summary>
    public float Length { get; private set; }

    public void SetEqual(int count, float size, float gap, float lead, float trail)
    {
        (Count, this.size, this.gap, this.lead, areEqual) = (count, MathF.Max(size, LeastSize), MathF.Max(gap, 0), lead, true);
        Length = lead + trail + (count == 0 ? 0 : count * (this.size + this.gap) - this.gap);
    }

    public void Set(int count, Func<int, float> sizeOf, float gap, float lead, float trail)
    {
        (Count, this.gap, this.lead, areEqual) = (count, MathF.Max(gap, 0), lead, false);
        if (starts.Length < count + 1)
            starts = new float[count + 1];
        double at = lead;
        for (var i = 0; i < count; i++)
        {
            starts[i] = (float)at;
            // Also for what is not a number.
            at += (sizeOf(i) is var own && own > LeastSize ? own : LeastSize) + this.gap;
        }
        starts[count] = (float)at;
        Length = (float)(at - (count == 0 ? 0 : this.gap) + trail);
    }

    public float StartOf(int line) => areEqual ? lead + line * (size + gap) : starts[line];

    public float SizeOf(int line) => areEqual ? size : starts[line + 1] - starts[line] - gap;

    /// <returns>The last line that begins at or before this place, as far as there are lines.</returns>
    public int At(float place)
    {
        if (Count == 0)
            return 0;
        if (areEqual)
            return (int)Math.Clamp((place - lead) / (size + gap), 0, Count - 1);
        var found = Array.BinarySearch(starts, 0, Count, place);
        return Math.Max(0, found >= 0 ? found : ~found - 1);
    }
}
