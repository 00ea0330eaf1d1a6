using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Text;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.UI;
using ORN.Modules.ResourceUpload;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

/// <summary>Pages whose scripts ask the player for a file. Ours run none, so the page is played.</summary>
public sealed class PageUploadTests : IDisposable, IResourceSelectorWrapper
{
    private readonly PlayingStage stage = new();
    private readonly ResourceUploadManager manager;
    private readonly ORNIWindowsWebViewUI window = DispatchProxy.Create<ORNIWindowsWebViewUI, Page>();
    private string chosen = "";

    public PageUploadTests() => manager = new ResourceUploadManager { Selector = this };

    private List<string> Heard => ((Page)window).Heard;

    public void Dispose() => stage.Dispose();

    void IResourceSelectorWrapper.StartSelect(List<string> supports, IResourceSelectorHelperListener helperListener) => helperListener.OnComplete(chosen);

    private void Choose(string name, long size, string support = "", string token = "t+1")
    {
        chosen = Path.Combine(stage.Folder, name);
        using (var file = File.Create(chosen))
            file.SetLength(size);
        manager.StartSelector(window, new JObject { ["callback"] = "heard", ["token"] = token, ["task_id"] = "7", ["support"] = support }.ToString());
    }

    [Theory]
    [InlineData("sheep & I.png", 1000, "", "selector_start , upload_start sheep%20&%20I.png, upload_finish sheep%20&%20I.png")]
    [InlineData("a.png", 25 << 20, "", "selector_start , selector_too_large a.png")]
    [InlineData("a.png", 1000, """{"image.max_size":"2048"}""", "selector_start , upload_start a.png, upload_finish a.png")]
    public void APageHearsOfEachStep(string name, long size, string support, string expected)
    {
        Choose(name, size, support);
        stage.Until(() => Heard[^1].Contains("finish") || Heard[^1].Contains("large"));
        // How often it hears of the way depends on the network.
        Assert.Equal(expected, string.Join(", ", Heard.Where(h => !h.StartsWith("upload_ing"))));
        Assert.Equal(expected.Contains("finish"), stage.Services.Storage.Files.TryGetValue(name, out var stored) && stored.Length == size);
    }

    [Fact]
    public void APageThatIsGoneHearsNothingMore()
    {
        Choose("a.png", 1000);
        manager.Clean();
        Assert.Equal(["selector_start ", "upload_start a.png"], Heard);
        Heard.Clear();
        Choose("b.png", 1000, token: "");
        Assert.Equal(["selector_error "], Heard);
        stage.Until(() => true, 60);
        Assert.Single(Heard);
    }

    public class Page : DispatchProxy
    {
        public List<string> Heard { get; } = [];

        protected override object? Invoke(MethodInfo? method, object?[]? arguments)
        {
            if (method?.Name != nameof(ORNIWindowsWebViewUI.CallFunction))
                return null;
            var notice = JObject.Parse(Encoding.UTF8.GetString(Convert.FromBase64String(((List<string>)arguments![1]!)[0])))["data"]!;
            Heard.Add($"{notice["status"]} {notice["file_name"]}");
            return null;
        }
    }
}
