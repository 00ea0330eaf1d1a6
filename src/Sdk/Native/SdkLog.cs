using System;
using System.IO;
using System.IO.Compression;
using System.Linq;
using System.Text;
using System.Threading;
using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>Switches the SDK's log on: a file "ORNSDK.debug" among the client's files asks for debug lines, too.</summary>
[JavaName("com.orn.wrapper.sdk.LogHelper")]
public static class NativeLogHelper
{
    public static bool init(Activity? activity, string name) => File.Exists(Folders.PersistentData + "/ORNSDK.debug");

    /// <summary>The log has its one place, and is always on.</summary>
    public static void addLogAdapter(Activity? activity, string folder, bool isValid)
    {
    }
}

/// <summary>
/// Writes the SDK's lines to <c>sdk-log/log.0.txt</c> and packs a full file into <c>log.*.zip</c>, where the log upload looks for them.
/// Nothing goes to the console, which the SDK's debugger reads. Open to all threads.
/// </summary>
[JavaName("com.orn.sdk.wexley.utils.JLogUtils")]
public static class JLogUtils
{
    private const long FullSize = 1 << 20;
    private const int KeptArchives = 4;

    private static readonly Lock gate = new();
    private static bool hasFailed;

    public static void setDebugMode(bool isDebug)
    {
    }

    public static void loadDefaultLogAdapters()
    {
    }

    public static void d(string tag, string text) => Write('D', tag, text);
    public static void i(string tag, string text) => Write('I', tag, text);
    public static void w(string tag, string text) => Write('W', tag, text);
    public static void e(string tag, string text) => Write('E', tag, text);

    private static void Write(char level, string tag, string text)
    {
        var line = Encoding.UTF8.GetBytes($"{DateTime.Now:yyyy-MM-dd HH:mm:ss.fff} {level}/{tag}: {text}\n");
        string folder = Folders.PersistentData + "/sdk-log", path = folder + "/log.0.txt";
        lock (gate)
        {
            try
            {
                Directory.CreateDirectory(folder);
                long length;
                using (var file = new FileStream(path, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete, 0))
                {
                    file.Write(line);
                    length = file.Position;
                }
                if (length >= FullSize)
                    Pack(folder, path);
                hasFailed = false;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                if (!hasFailed)
                    EngineLog.Warn($"The SDK's log can't be written to {path}: {e.Message}");
                hasFailed = true;
            }
        }
    }

    private static void Pack(string folder, string path)
    {
        // Names in the order of their making, so that the oldest come first below.
        var archive = $"{folder}/log.{DateTime.UtcNow:yyyyMMddHHmmssfffffff}.zip";
        using (var zip = ZipFile.Open(archive, ZipArchiveMode.Create))
            zip.CreateEntryFromFile(path, Path.GetFileName(path));
        File.Delete(path);
        foreach (var old in Directory.GetFiles(folder, "log.*.zip").Order(StringComparer.Ordinal).SkipLast(KeptArchives))
            File.Delete(old);
    }
}
