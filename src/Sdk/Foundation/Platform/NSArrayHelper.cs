/*
 * Offers lists of strings as native handles of type long. Both helper classes are empty, so the
 * interface's default methods answer each call with 0, for the handle, the size and the item
 * alike.
 */
using System.Collections.Generic;
using ORN.Base.Foundation.Platform;

namespace ORN.Foundation.Helpers;

public interface INSArrayHelper
{
    long TransformStringList(IReadOnlyList<string> values) => 0;
    /// <summary>
    /// Matches the handle 0 from TransformStringList: a loop up to this size doesn't run, so
    /// GetItem isn't reached from it.
    /// </summary>
    int GetSize(long array) => 0;
    long GetItem(long array, int nIndex) => 0;
}

/// <summary>Lists for the store of another platform. Here every list is none.</summary>
public static class NSArrayHelper
{
    private static readonly INSArrayHelper helper = ORNPlatformActivator.SelectInstance<INSArrayHelper>(
        new NSArrayHelperAndroid(), new NSArrayHelperIOS(), new NSArrayHelperAndroid(), new NSArrayHelperAndroid(), new NSArrayHelperAndroid())!;

    public static long TransformStringList(IReadOnlyList<string> values) => helper.TransformStringList(values);
    public static int GetSize(long array) => helper.GetSize(array);
    public static long GetItem(long array, int nIndex) => helper.GetItem(array, nIndex);
}

public sealed class NSArrayHelperAndroid : INSArrayHelper;

public sealed class NSArrayHelperIOS : INSArrayHelper;
