using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

public sealed class InputAndPictureTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData("abcdefghijk", CheckInputLength.SplitType.Unicode, "abcdefghij", 10)]
    [InlineData("领主的城堡", CheckInputLength.SplitType.Unicode, null, 10)]
    [InlineData("领主的城堡a", CheckInputLength.SplitType.Unicode, "领主的城堡", 10)]
    [InlineData("éééééééééé", CheckInputLength.SplitType.Unicode, null, 10)]
    [InlineData("éééééé", CheckInputLength.SplitType.UTF8, "ééééé", 12)]
    [InlineData("who? me?", CheckInputLength.SplitType.ASCII, null, 10)]
    [InlineData("who? me?!", CheckInputLength.SplitType.ASCII, "who? me?", 11)]
    // A character of two units is never cut in half.
    [InlineData("12345678a😀", CheckInputLength.SplitType.Unicode, "12345678a", 9)]
    [InlineData("1234567a😀", CheckInputLength.SplitType.Unicode, "1234567a", 10)]
    public void WideCharactersCountTwice(string text, CheckInputLength.SplitType type, string? cut, int count)
    {
        Assert.Equal(cut is null, CheckInputLength.CheckInput(text, 10, out var kept, type));
        Assert.Equal((cut ?? text, count), (kept, CheckInputLength.CharacterCount));
    }

    [Fact]
    public void AFieldIsCutWithoutAnEvent()
    {
        var field = UiStage.Add<InputField>(stage.Canvas, "field", 0, 0, 100, 30);
        var check = field.GameObject.AddComponent<CheckInputLength>();
        check.CharacterLimit = 3;
        field.text = "abcd";
        field.ValueChanged.Add(_ => Assert.Fail("changed by the check"));
        Assert.False(check.AutoCheckInput());
        Assert.Equal("abc", field.text);
        Assert.True(check.AutoCheckInput());
    }

    [Fact]
    public void PicturesComeFromAddressesAndStay()
    {
        var dot = Convert.FromBase64String("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==");
        using var server = new TinyServer(async (request, answer) =>
        {
            if (request.Head.Contains(".png"))
            {
                await TinyServer.Write(answer, $"HTTP/1.1 200 OK\r\nContent-Length: {dot.Length}\r\n\r\n");
                await answer.WriteAsync(dot);
            }
            else
            {
                await TinyServer.Write(answer, $"HTTP/1.1 {(request.Head.Contains("page") ? 200 : 404)} Well\r\nContent-Length: 6\r\n\r\n<html>");
            }
        });
        var image = UiStage.Add<RawImage>(stage.Canvas, "image", 0, 0, 50, 50);
        image.GameObject.SetActive(false);
        var loader = stage.Canvas.GameObject.AddComponent<DownLoadImageFromUrl>();
        loader.imageMono = image;
        using var log = new LogLines();

        loader.ShowImage(server.Address + "a.png");
        stage.Stage.Until(() => image.GameObject.ActiveSelf);
        var first = image.Texture;
        loader.ShowImage(server.Address + "b.png");
        stage.Stage.Until(() => image.Texture != first);
        loader.ShowImage(server.Address + "a.png");
        Assert.Same(first, image.Texture);
        Assert.Equal(2, server.Requests.Count);

        // What is no picture, isn't there or is no address of the web leaves the last one. It can be asked for again.
        foreach (var (bad, lines) in new[] { (server.Address + "page", 1), (server.Address + "nothing", 2), (server.Address + "nothing", 3), ("file:///etc/hostname", 4) })
        {
            loader.ShowImage(bad);
            stage.Stage.Until(() => log.Lines.Count == lines);
        }
        Assert.Same(first, image.Texture);

        // Of many in a row only the last one matters.
        for (var i = 0; i < 20; i++)
            loader.ShowImage($"{server.Address}{i}.png");
        stage.Stage.Until(() => image.Texture != first);
        Assert.InRange(server.Requests.Count, 6, 9);
        loader.ShowImage(server.Address + "late.png");
        EngineObject.DestroyNow(loader);
        stage.Frame(5);
        Assert.Equal(4, log.Lines.Count);
    }

    [Fact]
    public void ServersThatNeverAnswerKeepNoPictureAway()
    {
        var dot = Convert.FromBase64String("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==");
        var free = new System.Threading.Tasks.TaskCompletionSource();
        using var server = new TinyServer(async (request, answer) =>
        {
            if (!request.Head.Contains(".png"))
                await free.Task;
            await TinyServer.Write(answer, $"HTTP/1.1 200 OK\r\nContent-Length: {dot.Length}\r\n\r\n");
            await answer.WriteAsync(dot);
        });
        var image = UiStage.Add<RawImage>(stage.Canvas, "image", 0, 0, 50, 50);
        image.GameObject.SetActive(false);
        var loader = image.GameObject.AddComponent<DownLoadImageFromUrl>();
        loader.imageMono = image;
        using var log = new LogLines();
        for (var i = 0; i < 3; i++)
            loader.ShowImage($"{server.Address}{i}");
        loader.ShowImage(server.Address + "a.png");
        stage.Frame(4, 1);
        Assert.False(image.GameObject.ActiveSelf);
        stage.Frame(3, 1);
        stage.Stage.Until(() => image.GameObject.ActiveSelf);
        var first = image.Texture;

        // What is wanted now has all the time it needs.
        loader.ShowImage($"{server.Address}slow");
        stage.Frame(20, 1);
        free.SetResult();
        stage.Stage.Until(() => image.Texture != first);
        Assert.Empty(log.Lines);
    }

    [Fact]
    public void APortraitIsRound()
    {
        var image = UiStage.Add<UIDynamicCircleRawImage>(stage.Canvas, "portrait", 0, 0, 100, 100);
        image.RectTransform.Pivot = new Vector2(0.5f, 0.5f);
        var probe = image.GameObject.AddComponent<MeshProbe>();
        stage.Frame();
        Assert.Equal(0, probe.Triangles);
        image.Texture = Texture2D.White;
        image.UvRect = new Rect(0.5f, 0, 0.5f, 1);
        stage.Frame();
        Assert.Equal((30, 50f, 0.5f, 1f), (probe.Triangles, probe.Radius, probe.MinU, probe.MaxU));
    }

    private sealed class MeshProbe : Behaviour, IMeshModifier
    {
        public int Triangles;
        public float Radius, MinU, MaxU;

        public void ModifyMesh(System.Collections.Generic.List<UiVertex> triangles)
        {
            Triangles = triangles.Count / 3;
            if (Triangles == 0)
                return;
            Radius = MathF.Round(triangles.Max(v => v.Position.Length), 3);
            (MinU, MaxU) = (MathF.Round(triangles.Min(v => v.Uv0.x), 3), MathF.Round(triangles.Max(v => v.Uv0.x), 3));
        }
    }
}
