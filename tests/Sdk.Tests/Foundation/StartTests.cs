using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Sdk.Native;
using ORN.Core;
using ORN.Foundation.Helpers;
using ORN.Foundation.Wrappers.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation;

public class StartTests
{
    private sealed record Ids(string Device, string Guest, string Installation)
    {
        public static Ids Take() => new(new UDIDManager().Init(false, true, false), new GuestIDManager().Init(false, false, true, false), new UIIDFactory().GetUIID());
    }

    private static T Run<T>(string folder, Func<T> work)
    {
        using var host = new EngineHost(new HostOptions { Graphics = false, Offscreen = true, DataFolder = folder });
        return work();
    }

    [Fact]
    public void TheSecondStartHasTheSameIdsUntilTheyAreReset()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-test-").FullName;
        var first = Run(folder, Ids.Take);
        Assert.Matches("^[0-9a-f]{40}[0-9A-F]{1,8}$", first.Device);
        Assert.NotEqual(first.Device, first.Guest);
        Assert.Equal(first, Run(folder, Ids.Take));

        var reset = Run(folder, () => new UDIDManager().ResetUDID());
        Assert.NotEqual(first.Device, reset);
        Assert.Equal(first with { Device = reset }, Run(folder, Ids.Take));
        // The stored values are gone, but the files still know.
        var known = Run(folder, () =>
        {
            Preferences.DeleteAll();
            return Ids.Take();
        });
        Assert.Equal((reset, first.Guest), (known.Device, known.Guest));
        // Each loss is made good, so that the next one costs nothing either.
        foreach (var file in Directory.GetFiles(folder, "*id_cache", SearchOption.AllDirectories))
            File.Delete(file);
        Assert.Equal(known, Run(folder, Ids.Take));
        Assert.Equal(2, Directory.GetFiles(folder, "*id_cache", SearchOption.AllDirectories).Length);
        Directory.Delete(folder, true);
    }

    [Fact]
    public void AnIdThatCantBeKeptIsStillAnswered()
    {
        using var stage = new Stage();
        // A folder where the file should be can be neither read nor replaced.
        Directory.CreateDirectory(ORNSDKContext.DataPath + "/udid_cache");
        Assert.NotEmpty(new UDIDManager().Init(false, false, false));
    }

    [Fact]
    public void DeviceFactsAreThoseOfThePhoneThatTheClientIs()
    {
        using var stage = new Stage();
        Assert.Equal("android,12", DeviceInfoHelper.GetOsVersionName());
        Assert.Equal("31", DeviceInfoHelper.GetOsVersion());
        Assert.Equal("wifi", DeviceInfoHelper.GetCurrentNetworkType());
        Assert.StartsWith("(", DeviceInfoHelper.GetHTTPUserAgent());
        Assert.Equal("Yoga 7 (14)", NativeDeviceInfo.ToPlainText("联想 Yoga™ 7® (14)\n"));
        Assert.Equal($"{Application.Version}/{AppInfoHelper.GetAppVersionCode()}", AppInfoHelper.GetAppVersionNameAndCode());
        Assert.Equal("1,234.5", NumberFormatHelper.Format(1234.5));
        File.WriteAllText(CacheHelper.GetCacheDirAbsolutePath() + "/ten", "0123456789");
        Assert.Equal(10, FileHelper.GetFileSize(CacheHelper.GetCacheDirAbsolutePath()));
        Assert.StartsWith("{", SDKDeviceInfoHelper.GetDetail(""));
        // More than the runtime's count only by the time that the machine has slept.
        var count = Environment.TickCount64;
        Assert.InRange(SystemClockHelper.ElapsedRealtime(), count - 100, long.MaxValue);
    }

    [Theory]
    [InlineData("v5.12.3+1234", "5.12.3+1234", "5.12.3.1234")]
    [InlineData("5.12.3-su.2+1234", "5.12.3-su.2+1234", "5.12.3.su2.1234")]
    [InlineData("V5.12.3-su2+1234", "5.12.3-su.2+1234", "5.12.3.su2.1234")]
    [InlineData("5.12.3.7.1234", "5.12.3+1234", "5.12.3.1234")]
    [InlineData("5.12.3", "5.12.3+", "5.12.3.")]
    [InlineData("6.0.0-beta.1+88", "6.0.0-beta.1+88", "6.0.0-beta.1+88")]
    [InlineData("6.0.0-Alpha", "6.0.0-Alpha+", "6.0.0-Alpha+")]
    public void VersionsHaveTheirForms(string version, string codebase, string product)
    {
        using var stage = new Stage();
        var made = new ORNVersion();
        // Nothing was shipped with this test.
        Assert.Equal("", made.GenerateProduct());
        made.Init(version);
        Assert.Equal((codebase, codebase, product), (made.GenerateCodebase(), made.GenerateUA(), made.GenerateProduct()));
    }
}
