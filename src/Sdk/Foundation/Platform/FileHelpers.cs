/*
 * Finds the cache folder and the size of a file through one helper per platform. CacheHelper
 * registers its candidates in a static constructor and asks the activator on each call, while
 * FileHelper selects once and keeps the result. Both turn a missing helper into a neutral answer,
 * an empty path or 0, and the interfaces' default methods give the same for platforms that
 * override nothing.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;

namespace ORN.Foundation.Wrappers.Helpers;

public interface ICacheHelper
{
    string GetCacheDirAbsolutePath() => "";
}

public static class CacheHelper
{
    static CacheHelper() => ORNPlatformActivator.CreateInstance<ICacheHelper>(
        new CacheHelperAndroid(), new CacheHelperIOS(), new CacheHelperWindows(), new CacheHelperWindows(), new CacheHelperOther());

    /// <summary>A folder whose files may go at any time; without a slash at the end.</summary>
    public static string GetCacheDirAbsolutePath() => ORNPlatformActivator.GetInstance<ICacheHelper>(null)?.GetCacheDirAbsolutePath() ?? "";
}

public sealed class CacheHelperAndroid : ICacheHelper
{
    public string GetCacheDirAbsolutePath()
    {
        using var cache = new JavaClass("com.orn.wrapper.unity.CacheHelper");
        return cache.CallStatic<string>("getCacheDirAbsolutePath");
    }
}

public sealed class CacheHelperIOS : ICacheHelper;

public sealed class CacheHelperWindows : ICacheHelper
{
    /// <summary>
    /// The cache shares the folder for lasting data here, so code that empties the returned folder
    /// would also take whatever else is kept in it.
    /// </summary>
    public string GetCacheDirAbsolutePath() => Folders.PersistentData;
}

public sealed class CacheHelperOther : ICacheHelper;

public interface IFileHelper
{
    /// <summary>
    /// A caller can't tell this 0 from that of an empty or missing file.
    /// </summary>
    long GetFileSize(string fileAbsolutePath) => 0;
}

public static class FileHelper
{
    private static readonly IFileHelper? fileHelperInstance = ORNPlatformActivator.SelectInstance<IFileHelper>(
        new FileHelperAndroid(), new FileHelperIOS(), new FileHelperOther(), new FileHelperOther(), new FileHelperOther());

    /// <summary>In bytes; of a folder the sum of its files; 0 for what isn't there.</summary>
    public static long GetFileSize(string fileAbsolutePath) => fileHelperInstance?.GetFileSize(fileAbsolutePath) ?? 0;
}

public sealed class FileHelperAndroid : IFileHelper
{
    public long GetFileSize(string fileAbsolutePath)
    {
        using var files = new JavaClass("com.orn.wrapper.unity.FileHelper");
        return files.CallStatic<long>("getFileSize", fileAbsolutePath);
    }
}

public sealed class FileHelperIOS : IFileHelper;

public sealed class FileHelperOther : IFileHelper;
