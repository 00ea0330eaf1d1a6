using System;

namespace Brimhold.Engine;

/// <summary>
/// Boxes in the order of their adding, with a box around every eight, around every eight of those, and so on.
/// Elements that follow each other mostly lie close together, so a search soon passes over most of them.
/// </summary>
internal sealed class BoxPile
{
    private const int Levels = 4;
    private const int Bits = 3;

    private readonly Box[][] boxes = new Box[Levels][];

    public BoxPile() => Array.Fill(boxes, []);

    public int Count { get; private set; }

    public void Clear() => Count = 0;

    public void Add(in Box box)
    {
        for (var level = 0; level < Levels; level++)
        {
            var index = Count >> level * Bits;
            if (index == boxes[level].Length)
                Array.Resize(ref boxes[level], Math.Max(4, index * 2));
            ref var around = ref boxes[level][index];
            around = index << level * Bits == Count ? box : around.Add(box);
        }
        Count++;
    }

    public bool Overlaps(in Box box) => Search(Levels - 1, 0, CountAt(Levels - 1), box);

    private bool Search(int level, int from, int to, in Box box)
    {
        var row = boxes[level];
        for (var i = from; i < to; i++)
        {
            if (row[i].Overlaps(box)
                && (level == 0 || Search(level - 1, i << Bits, Math.Min((i + 1) << Bits, CountAt(level - 1)), box)))
                return true;
        }
        return false;
    }

    private int CountAt(int level) => (Count + (1 << level * Bits) - 1) >> level * Bits;
}
