using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Toolkit.Settings;

// Finds a level for a device: by its processor's name, or by how many frames it draws.
public static partial class GraphicQualitySetting
{
    private static DeviceScoreConfig? deviceConfig;
    private static PerformanceCheck? _performanceCheck;
    private static bool checkPerformance;

    /// <summary>Changes the level for good, once the device has been measured.</summary>
    /// <param name="score">Frames per second of the test.</param>
    public static void ChangeGraphicQuality(float score)
    {
        if (deviceConfig == null)
            return;
        var level = score >= deviceConfig.HighScoreLine ? E_QualityLevel.High
            : score >= deviceConfig.MiddleScoreLine ? E_QualityLevel.Middle
            : E_QualityLevel.Low;
        if (level == CurrentQuality)
            return;
        CurrentQuality = level;
        SetGraphicQuality((int)level);
        Init();
    }

    /// <summary>Measures the device if its name has told nothing.</summary>
    public static void PerformanceTest()
    {
        if (!checkPerformance)
            return;
        _loader?.LoadGameObject("PerformanceCheck", test => _performanceCheck = test?.GetComponent<PerformanceCheck>(), ResourceLoadMethod.Sync);
    }

    public static void StopPerformanceTest()
    {
        if (_performanceCheck != null)
            _performanceCheck.StopTest();
    }

    internal static void CheckDevicePerformance()
    {
        _loader?.LoadAsset("DevicesInfo", Use, ResourceLoadMethod.Sync);
        var cpu = GetCPU();
        if (deviceConfig != null && cpu.Length > 0 && FindDevice(deviceConfig, cpu) is { } device)
            CurrentQuality = (E_QualityLevel)device.Level;
        if (CurrentQuality == E_QualityLevel.MaxCount)
        {
            CurrentQuality = E_QualityLevel.Low;
            checkPerformance = true;
        }
        SetGraphicQuality((int)CurrentQuality);
    }

    internal static DeviceScoreConfig.DeviceInfo? FindDevice(DeviceScoreConfig devices, string cpu)
    {
        var name = cpu.ToLowerInvariant();
        return devices.AndroidDevices.Find(d => d.CodeName.Contains(name) || name.Contains(d.ProcessorName.ToLowerInvariant()));
    }

    /// <returns>The processor's name without blanks; empty when the device doesn't tell.</returns>
    internal static string GetCPU()
    {
        try
        {
            using var player = new JavaClass(GameActivity.PlayerClass);
            using var activity = player.GetStatic<JavaObject>("currentActivity");
            using var info = new JavaClass("CpuInfo");
            var text = info.CallStatic<string?>("GetCPU", activity);
            var name = ParseQualcommCpuName(text) ?? ParseMTKCpuName(text) ?? ParseKirinCpuName(text) ?? text ?? "";
            return string.Concat(name.Where(c => !char.IsWhiteSpace(c)));
        }
        catch (Exception e)
        {
            EngineLog.Warn($"The device doesn't tell its processor, so its speed is measured: {e.Message}");
            return "";
        }
    }

    internal static string? ParseQualcommCpuName(string? text) => Parse(text, "MSM", "SDM", "APQ");

    internal static string? ParseMTKCpuName(string? text) => Parse(text, "MT", "HELIO", "天玑");

    internal static string? ParseKirinCpuName(string? text) => Parse(text, "HI", "K3V2", "KIRIN");

    /// <summary>The word that begins with the last of the markers that are there.</summary>
    private static string? Parse(string? text, params string[] markers)
    {
        if (text == null)
            return null;
        var upper = text.ToUpperInvariant();
        if (Array.FindLast(markers, upper.Contains) is not { } marker)
            return null;
        var found = upper[upper.IndexOf(marker, StringComparison.Ordinal)..];
        return found.IndexOf(' ') is >= 0 and var end ? found[..end] : found;
    }

    private static void Use(EngineObject? asset)
    {
        if (asset is DeviceScoreConfig devices)
            deviceConfig = devices;
    }
}
