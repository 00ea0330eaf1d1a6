using System.Text.RegularExpressions;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class DeviceTests
{
    [Theory]
    [InlineData("zh_TW.UTF-8", SystemLanguage.ChineseTraditional, "TW")]
    [InlineData("zh-Hans-HK", SystemLanguage.ChineseSimplified, "HK")]
    [InlineData("zh", SystemLanguage.ChineseSimplified, "")]
    [InlineData("de-AT", SystemLanguage.German, "AT")]
    [InlineData("sr_RS@latin", SystemLanguage.Unknown, "RS")]
    [InlineData("C.UTF-8", SystemLanguage.English, "")]
    [InlineData(null, SystemLanguage.Unknown, "")]
    public void LocalesNameALanguageAndARegion(string? text, SystemLanguage language, string region) =>
        Assert.Equal(new Locale(language, region), Locale.Parse(text));

    [Theory]
    [InlineData("file:///etc/passwd")]
    [InlineData("/bin/sh")]
    [InlineData("javascript:alert(1)")]
    [InlineData("--help")]
    [InlineData("")]
    [InlineData(null)]
    public void OnlyWebAddressesAreOpened(string? address) => Assert.False(Application.OpenAddress(address));

    [Fact]
    public void TheMachineDescribesItself()
    {
        // The client reads the version from the first number and the interface level from a word of its own.
        Assert.Equal("12", Regex.Match(SystemInfo.OperatingSystem, "[0-9]+").Value);
        Assert.Contains("API-31", SystemInfo.OperatingSystem.Split(' '));
        Assert.True(SystemInfo.MemoryMegabytes > 100);
        Assert.NotEmpty(SystemInfo.ProcessorType);
        Assert.Equal(2, SystemInfo.Region.Length);

        using var stage = new Stage(320, 200);
        Assert.NotEmpty(SystemInfo.GraphicsName);
        Assert.True(SystemInfo.GraphicsMegabytes > 0);
        Assert.Equal((320, 200, ScreenOrientation.Landscape), (Screen.Width, Screen.Height, Screen.Orientation));
        stage.Host.Resize(200, 320);
        stage.Frame();
        Assert.Equal((200, 320, ScreenOrientation.Portrait), (Screen.Width, Screen.Height, Screen.Orientation));
        Assert.Equal(new Rect(0, 0, 200, 320), Screen.SafeArea);

        Clipboard.Text = "Größe";
        Assert.Equal("Größe", Clipboard.Text);
    }
}
