using Brimhold.Engine;
using Quarn.Runtime.Observer;

namespace Quarn.Runtime.Driving.Device;

/// <summary>
/// Facts about the handset, and services of its platform. The latter need a back-end; without one they do nothing and answer false, 0 or null.
/// </summary>
public class Device : TSingleton<Device>
{
    private IDevice? mDevice;

    /// <summary>Whether the screen is on.</summary>
    public readonly StructNotifier<bool> ScreenState = new(true);

    /// <summary>Whether a headset is plugged in.</summary>
    public readonly StructNotifier<bool> HeadsetPlugState = new(false);

    public string GetDeviceName() => SystemInfo.DeviceModel;
    public string GetOperatingSystem() => SystemInfo.OperatingSystem;
    public string GetDeviceUniqueIdentifier() => SystemInfo.DeviceId;
    public string GetGpuName() => SystemInfo.GraphicsName;

    /// <summary>In megabytes.</summary>
    public int GetGpuTotalMemSize() => SystemInfo.GraphicsMegabytes;

    public int GetNumCpuCores() => SystemInfo.ProcessorCount;
    public int GetDeviceScore() => 10000;
    public bool SupportHD() => true;
    public bool HighEndGPU() => true;

    public void SetHighEndGPU(bool value)
    {
    }

    public DeviceDefine.DeviceType DeviceType() => mDevice?.DeviceType() ?? DeviceDefine.DeviceType.UnKnow;

    /// <param name="time">Milliseconds.</param>
    public void Vibrate(int time)
    {
        if (time > 0)
            mDevice?.Vibrate(time);
    }

    public bool SupportVTF() => mDevice?.SupportVTF() ?? false;
    public int GetCpuCurFreq() => mDevice?.GetCpuCurFreq() ?? 0;
    public int GetRomTotalMemSize() => mDevice?.GetRAMTotalSize() ?? 0;
    public int GetRomAvailMemSize() => mDevice?.GetRAMAvailableSize() ?? 0;
    public int GetROMTotalSize() => mDevice?.GetROMTotalSize() ?? 0;
    public int GetROMCurrentSize() => mDevice?.GetROMCurrentSize() ?? 0;
    public int GetSDCardTotalSize() => mDevice?.GetSDCardTotalSize() ?? 0;
    public int GetSDCardCurrentSize() => mDevice?.GetSDCardCurrentSize() ?? 0;
    public string? GetPackagePath() => mDevice?.GetPackagePath();
    public void InstallPackage(string package) => mDevice?.InstallPackage(package);
    public string? GetUniqueName() => mDevice?.GetUniqueName();
    public DeviceDefine.DeviceLocation? GetLocation() => mDevice?.GetLocation();
    public int GetLocationStatus() => mDevice?.GetLocationStatus() ?? 0;
    public bool StartLocationService() => mDevice?.StartLocationService() ?? false;
    public bool StopLocationService() => mDevice?.StopLocationService() ?? false;
    public string? GetDeviceUA() => mDevice?.GetDeviceUA();
    public bool CopyTextToClipboard(string text) => mDevice?.CopyTextToClipboard(text) ?? false;
    public string? GetTextFromClipboard() => mDevice?.GetTextFromClipboard();
    public string? GetUri() => mDevice?.GetUri();
    public void ClearUri() => mDevice?.ClearUri();
    public bool RequestReview() => mDevice?.RequestReview() ?? false;

    protected override void OnInit() => mDevice = _CreateDevice();

    protected override void OnDispose()
    {
        mDevice?.Dispose();
        mDevice = null;
    }

    /// <summary>No platform has a back-end at present.</summary>
    private static IDevice? _CreateDevice() => null;
}
