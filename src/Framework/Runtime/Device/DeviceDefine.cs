/*
 * Defines the contract between the game and the platform it runs on. IDevice lists what a platform
 * answers or does, and DeviceDefine holds the types and names that go with it: the kind of device,
 * a location, and the texts that identify device and network events. An implementation such as
 * StandaloneDevice returns these types, with plain values where it has nothing to offer.
 */
using System;

namespace Quarn.Runtime.Driving.Device;

public static class DeviceDefine
{
    public enum DeviceType
    {
        /// <summary>
        /// As the first member this is 0, so a DeviceType that was never assigned reads as UnKnow.
        /// </summary>
        UnKnow,
        Android,
        IOS,
        Windows,
    }

    public class DeviceLocation
    {
        /// <summary>
        /// Both coordinates start at 0, which is also a real position; a missing location is
        /// therefore expressed by a null DeviceLocation, not by zeros.
        /// </summary>
        public double Latitude;
        public double Longitude;
    }

    /// <summary>Events of the device and its network, by name.</summary>
    public static class DeviceEventType
    {
        /// <summary>
        /// Each text equals its constant's name. Being const, it is compiled into the assemblies
        /// that use it, so these need a rebuild when a text changes.
        /// </summary>
        public const string ScreenOn = "ScreenOn";
        public const string ScreenOff = "ScreenOff";
        public const string HeadsetPlugged = "HeadsetPlugged";
        public const string HeadsetUnPlugged = "HeadsetUnPlugged";
        public const string InstallPackageFail = "InstallPackageFail";
        public const string GetVersionCodeFail = "GetVersionCodeFail";
        public const string GetPackagePathFail = "GetPackagePathFail";
        public const string SplashScreenOk = "SplashScreenOk";
        public const string NetworkState = "NetworkState";
        public const string NetStateNo = "NetStateNo";
        public const string NetState2G = "NetState2G";
        public const string NetState3G = "NetState3G";
        public const string NetState4G = "NetState4G";
        public const string NetStateWIFI = "NetStateWIFI";
        public const string NetStateUNKNOWN = "NetStateUNKNOWN";
        public const string LowMemory = "LowMemory";
        public const string ReceiveRunAppUri = "ReceiveRunAppUri";
    }
}

/// <summary>What a platform does for <see cref="Device"/>.</summary>
public interface IDevice : IDisposable
{
    bool Init();
    DeviceDefine.DeviceType DeviceType();
    bool SupportVTF();
    void Vibrate(int time);
    int GetCpuCurFreq();
    int GetRAMTotalSize();
    int GetRAMAvailableSize();
    int GetROMTotalSize();
    int GetROMCurrentSize();
    int GetSDCardTotalSize();
    int GetSDCardCurrentSize();
    /// <summary>
    /// Null is allowed, while StandaloneDevice returns an empty text, so callers have to cope with
    /// both.
    /// </summary>
    string? GetPackagePath();
    void InstallPackage(string package);
    string? GetUniqueName();
    DeviceDefine.DeviceLocation? GetLocation();
    int GetLocationStatus();
    bool StartLocationService();
    bool StopLocationService();
    string? GetDeviceUA();
    bool CopyTextToClipboard(string text);
    string? GetTextFromClipboard();
    string? GetUri();
    void ClearUri();
    bool RequestReview();
}
