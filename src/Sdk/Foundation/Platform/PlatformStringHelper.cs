/*
 * Copies lists of strings between .NET and Java one item at a time, and treats a null list as an
 * empty one in both directions.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace ORN.Foundation.Wrappers.Helpers;

/// <summary>Carries lists of texts to and from the phone's side.</summary>
public static class PlatformStringHelper
{
    public static JavaObject ToAndroidList(IEnumerable<string>? datas)
    {
        var list = new JavaObject("java.util.ArrayList");
        foreach (var item in datas ?? [])
            list.Call<bool>("add", item);
        return list;
    }

    public static List<string> ToUnityList(JavaObject? datas)
    {
        var list = new List<string>();
        // A null list gives size 0, so the loop never touches it.
        var size = datas?.Call<int>("size") ?? 0;
        for (var i = 0; i < size; i++)
            list.Add(datas!.Call<string>("get", i));
        return list;
    }
}
