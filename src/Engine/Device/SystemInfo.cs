using System;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;
using System.Threading;
using Brimhold.Formats;
using SDL;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>Facts about the machine. Readable from any thread: log lines ask for them.</summary>
public static class SystemInfo
{
    /// <summary>
    /// The client is the phone's, so the text has a phone's form: the first number is the version that features ask for,
    /// <c>API-31</c> is a word of its own.
    /// </summary>
    public const string OperatingSystem = "Android OS 12 / API-31";

    /// <summary>OpenGL core, among the kinds of graphics interfaces that the client knows.</summary>
    public const int GraphicsType = 17;

    private static readonly Lazy<Locale> locale = new(FindLocale);
    private static readonly Lazy<string> model = new(FindModel);
    private static readonly Lazy<(string Kind, int Megahertz)> processor = new(FindProcessor);
    private static readonly Lock idGate = new();
    private static string? deviceId;

    public static SystemLanguage Language => locale.Value.Language;

    /// <summary>Two capital letters, such as <c>DE</c>; <c>US</c> when the system names none.</summary>
    public static string Region => locale.Value.Region is { Length: > 0 } region ? region : "US";

    public static string DeviceModel => model.Value;
    public static string DeviceName => Environment.MachineName;

    /// <summary>32 hexadecimal digits that stay the same for this data folder.</summary>
    public static string DeviceId
    {
        get
        {
            lock (idGate)
                return deviceId ??= FindDeviceId();
        }
    }

    public static int MemoryMegabytes { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public static string ProcessorType => processor.Value.Kind;
    public static int ProcessorCount => Environment.ProcessorCount;
    public static int ProcessorMegahertz => processor.Value.Megahertz;

    /// <summary>Empty without graphics.</summary>
    public static string GraphicsName { get; private set; } = "";
    public static string GraphicsVersion { get; private set; } = "";
    public static int GraphicsMegabytes { get; private set; }

    /// <summary>Asks the drawing context, on the thread that owns it.</summary>
    internal static void ReadGraphics(GL gl)
    {
        GraphicsName = gl.GetStringS(StringName.Renderer) ?? "";
        GraphicsVersion = gl.GetStringS(StringName.Version) ?? "";
        const GLEnum dedicatedMemoryInKilobytes = (GLEnum)0x9047;
        // A graphics processor that can't tell, usually one in the main processor, shares the system's memory.
        var kilobytes = gl.IsExtensionPresent("GL_NVX_gpu_memory_info") ? gl.GetInteger(dedicatedMemoryInKilobytes) : 0;
        GraphicsMegabytes = kilobytes > 0 ? kilobytes >> 10 : MemoryMegabytes / 4;
    }

    /// <summary>The data folder has changed, and with it the identity.</summary>
    internal static void ForgetDevice()
    {
        lock (idGate)
            deviceId = null;
    }

    private static string FindDeviceId()
    {
        var path = Folders.Data + "/device";
        try
        {
            if (File.Exists(path) && Guid.TryParseExact(File.ReadAllText(path).Trim(), "N", out var known))
                return known.ToString("N");
            Directory.CreateDirectory(Folders.Data);
            var made = Guid.NewGuid().ToString("N");
            WholeFile.Write(path, file => file.Write(Encoding.ASCII.GetBytes(made)));
            return made;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error($"The device's id can't be kept in {path}, so the next start has another one: {e.Message}");
            return Guid.NewGuid().ToString("N");
        }
    }

    private static unsafe Locale FindLocale()
    {
        var count = 0;
        var preferred = SDL3.SDL_GetPreferredLocales(&count);
        if (preferred == null)
            return Locale.Parse(Environment.GetEnvironmentVariable("LANG"));
        try
        {
            if (count == 0)
                return Locale.Parse("en");
            var language = Marshal.PtrToStringUTF8((nint)preferred[0]->language) ?? "en";
            var country = Marshal.PtrToStringUTF8((nint)preferred[0]->country);
            return Locale.Parse(country == null ? language : $"{language}-{country}");
        }
        finally
        {
            SDL3.SDL_free((nint)preferred);
        }
    }

    private static string FindModel()
    {
        var name = FirstLine("/sys/devices/virtual/dmi/id/product_name");
        return name.Length > 0 ? name : $"{RuntimeInformation.OSArchitecture} desktop";
    }

    private static (string, int) FindProcessor()
    {
        string kind = "", megahertz = "";
        try
        {
            if (File.Exists("/proc/cpuinfo"))
            {
                foreach (var line in File.ReadLines("/proc/cpuinfo"))
                {
                    var colon = line.IndexOf(':');
                    if (colon < 0)
                        continue;
                    if (kind.Length == 0 && line.StartsWith("model name", StringComparison.Ordinal))
                        kind = line[(colon + 1)..].Trim();
                    if (megahertz.Length == 0 && line.StartsWith("cpu MHz", StringComparison.Ordinal))
                        megahertz = line[(colon + 1)..].Trim();
                    if (kind.Length > 0 && megahertz.Length > 0)
                        break;
                }
            }
        }
        catch (IOException)
        {
            // The environment's answer below will do.
        }
        if (kind.Length == 0)
            kind = Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER") ?? $"{RuntimeInformation.OSArchitecture}";
        var most = FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
        if (int.TryParse(most, out var kilohertz))
            return (kind, kilohertz / 1000);
        return (kind, float.TryParse(megahertz, out var now) ? (int)now : 0);
    }

    private static string FirstLine(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllText(path).Split('\n')[0].Trim() : "";
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }
}
