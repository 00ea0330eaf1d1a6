using System;
using System.IO;
using System.Linq;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.Helper;

public static class DirectoryHelper
{
    private const string TAG = "DirectoryHelper";

    /// <summary>Copies the matching files, without those of folders inside. After a failure the files copied before it stay.</summary>
    public static bool CopyFolder(string sourceDir, string destDir, string searchPattern)
    {
        try
        {
            Directory.CreateDirectory(destDir);
            foreach (var source in Directory.GetFiles(sourceDir, searchPattern))
            {
                var copy = Path.Combine(destDir, Path.GetFileName(source));
                UniformLogger.Debug(TAG, "src file:" + source);
                UniformLogger.Debug(TAG, "dest file:" + copy);
                File.Copy(source, copy, true);
            }
            return true;
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "", e);
            return false;
        }
    }

    public static bool ContainFiles(string sourceDir, string searchPattern) =>
        Directory.Exists(sourceDir) && Directory.EnumerateFiles(sourceDir, searchPattern).Any();
}
