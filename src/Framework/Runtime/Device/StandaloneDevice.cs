/*
 * Implements IDevice for a desktop with fixed answers, so that callers need no special case for a
 * platform without mobile services. Only the processor speed and the clipboard write reach the
 * engine; the other methods return constants or do nothing, and no state is kept between calls.
 */
using System;
using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Device;

/// <summary>A desktop computer: plenty of everything, and no services but the clipboard.</summary>
public class StandaloneDevice : IDevice
{
    /// <summary>
    /// Nothing is acquired here, so it cannot fail and Dispose has nothing to release.
    /// </summary>
    public bool Init() => true;

    public void Dispose()
    {
    }

    public DeviceDefine.DeviceType DeviceType() => DeviceDefine.DeviceType.Windows;
    public bool SupportVTF() => true;

    public void Vibrate(int time)
    {
    }

    public int GetCpuCurFreq() => SystemInfo.ProcessorMegahertz;
    /// <summary>
    /// The largest int, so a test that asks for at least some amount passes whatever the amount.
    /// </summary>
    public int GetRAMTotalSize() => int.MaxValue;
    public int GetRAMAvailableSize() => 0;
    public int GetROMTotalSize() => int.MaxValue;
    public int GetROMCurrentSize() => int.MaxValue;
    public int GetSDCardTotalSize() => int.MaxValue;
    public int GetSDCardCurrentSize() => int.MaxValue;
    public string GetPackagePath() => "";

    public void InstallPackage(string package)
    {
    }

    public string GetUniqueName() => "";
    public DeviceDefine.DeviceLocation? GetLocation() => null;
    public int GetLocationStatus() => 0;
    public bool StartLocationService() => false;
    public bool StopLocationService() => false;
    public string GetDeviceUA() => "";

    public bool CopyTextToClipboard(string text)
    {
        try
        {
            Clipboard.Text = text;
            return true;
        }
        catch (Exception e)
        {
            // A failed write is logged and reported as false instead of being thrown, so the
            // caller must look at the result to know whether the text was copied.
            Log.Error("CopyTextError {0}", e);
            return false;
        }
    }

    public string GetTextFromClipboard() => "";
    public string GetUri() => "";

    public void ClearUri()
    {
    }

    public bool RequestReview() => false;
}
