using System;

namespace Brimhold.Framework.Collections;

/// <summary>
/// Stable sorting by exchanging neighbours: quick where a list is nearly in order from the frame before. Both report whether anything moved.
/// </summary>
internal static class ExchangeSort
{
    /// <summary>Asks with the later element first. Each pass ends where the one before made its last exchange.</summary>
    public static bool Sort<T>(Span<T> items, Comparison<T> comparison)
    {
        var changed = false;
        for (int count = items.Length - 1, last; count > 0; count = last)
        {
            last = 0;
            for (var k = 0; k < count; k++)
            {
                if (comparison(items[k + 1], items[k]) >= 0)
                    continue;
                (items[k], items[k + 1]) = (items[k + 1], items[k]);
                changed = true;
                last = k;
            }
        }
        return changed;
    }

    /// <summary>Asks with the earlier element first, until a whole pass exchanges nothing.</summary>
    public static bool SortInFullPasses<T>(Span<T> items, Comparison<T> comparison)
    {
        var changed = false;
        for (var moved = true; moved; changed |= moved)
        {
            moved = false;
            for (var k = 1; k < items.Length; k++)
            {
                if (comparison(items[k - 1], items[k]) <= 0)
                    continue;
                (items[k - 1], items[k]) = (items[k], items[k - 1]);
                moved = true;
            }
        }
        return changed;
    }
}
