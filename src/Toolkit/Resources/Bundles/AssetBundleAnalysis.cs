/*
 * Keeps one record per bundle name with counts of its openings and closings and the times of the
 * first and last. Both Add methods create a missing record through AddInfo; neither reads the
 * switch, so that is up to the caller.
 */
using System;
using System.Collections.Generic;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Resources;

/// <summary>How often a bundle was opened and closed.</summary>
public class AssetBundleAnalysisLoadInfo
{
    public string AssetBundleName = "";
    public int LoadTimes;
    public int UnloadTimes;

    /// <summary>Hour, minute and second.</summary>
    public string FirstLoadTime = "";

    /// <inheritdoc cref="FirstLoadTime"/>
    public string LastUnloadTime = "";
}

/// <summary>Counts by bundle while <see cref="AssetBundleConfig.AssetbundleAnalysisSwitch"/> is on.</summary>
public class AssetBundleAnalysis : TSingleton<AssetBundleAnalysis>
{
    public Dictionary<string, AssetBundleAnalysisLoadInfo> AssetbundleInfoMap { get; } = [];

    private static string Now
    {
        get
        {
            var now = DateTime.Now;
            // Nothing is padded: five minutes and three seconds past nine gives "9:5:3", so these
            // texts don't sort by time.
            return $"{now.Hour}:{now.Minute}:{now.Second}";
        }
    }

    public void StartAssetBundleLoadAnalyse() => AssetbundleInfoMap.Clear();

    public void AddAssetBundleLoadTimes(string name)
    {
        if (AssetbundleInfoMap.TryGetValue(name, out var info))
            info.LoadTimes++;
        else
            AddInfo(name);
    }

    public void AddAssetBundleUnloadTimes(string name)
    {
        // A bundle first met at its closing starts with LoadTimes 1 too, and its FirstLoadTime is
        // then the time of this call.
        if (!AssetbundleInfoMap.TryGetValue(name, out var info))
            info = AddInfo(name);
        info.UnloadTimes++;
        info.LastUnloadTime = Now;
    }

    /// <summary>
    /// LoadTimes starts at 1, which is why AddAssetBundleLoadTimes doesn't increment a new record.
    /// </summary>
    private AssetBundleAnalysisLoadInfo AddInfo(string name) =>
        AssetbundleInfoMap[name] = new AssetBundleAnalysisLoadInfo { AssetBundleName = name, LoadTimes = 1, FirstLoadTime = Now };
}
