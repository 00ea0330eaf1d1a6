using System;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm.Services;
using Brimhold.Toolkit.Script;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>Pictures and files that the scripts keep at the publisher's.</summary>
public sealed class StoredPictureTests : IClassFixture<PackedSample>, IDisposable
{
    private readonly StartStage stage;
    private readonly LuaHost lua = new();

    public StoredPictureTests(PackedSample sample)
    {
        stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        stage.WaitFor(() => PlateformMangaer.Instance.IsGetUserId, "the player");
    }

    public void Dispose()
    {
        LuaEventMgr.Instance.UnRegisterFunc((int)LuaEventDefine.LUA_StorageUpload);
        LuaEventMgr.Instance.UnRegisterFunc((int)LuaEventDefine.LUA_OpsStorageUpload);
        lua.Dispose();
        stage.Dispose();
    }

    private byte[] Keep(string id, int width, int height)
    {
        var folder = stage.Server.Options.DataFolder + "/pictures";
        Directory.CreateDirectory(folder);
        var picture = new Texture2D(width, height).EncodePng();
        File.WriteAllBytes($"{folder}/{id}", picture);
        return picture;
    }

    [Fact]
    public void AListThatScrollsShowsEachPlayersOwnPortrait()
    {
        var wide = Keep("wide", 40, 20);
        Keep("other", 60, 30);
        Keep("upright", 10, 20);
        var image = new GameObject("Portrait", typeof(RectTransform)).AddComponent<Image>();
        image.RectTransform.SizeDelta = new Vector2(300, 200);
        var item = image.GameObject.AddComponent<OpsDownloadItem>();

        void Show(string id) => item.Init(id, PictureStore.KeyOf(id), 0);
        void See(int width, float height)
        {
            stage.WaitFor(() => image.Sprite?.Texture.Width == width, $"the picture of {width} pixels");
            Assert.Equal((300, height), (image.RectTransform.Rect.width, image.RectTransform.Rect.height));
        }

        var late = new TaskCompletionSource();
        stage.Server.Services.SetNext("/pictures", new ServiceAnswer(200, "", "image/png") { Bytes = wide, After = late.Task });
        Show("wide");
        stage.WaitFor(() => !stage.Server.Services.HasNext("/pictures"), "the first picture's request");
        Show("other");
        See(60, 100);
        late.SetResult();
        stage.Frame(60);
        See(60, 100);
        // Neither the next one nor the one after it gets smaller.
        Show("wide");
        See(40, 100);
        Show("upright");
        See(10, 200);
    }

    [Fact]
    public void TheSpeakersPortraitStandsBesideEachOfHisWords()
    {
        stage.Enter();
        Keep("70001-face", 40, 40);
        ScriptLuaModule.LuaModule!.Env!.Run($$"""
            local server = require "server"
            server.send("Say", { text = "No face yet" })
            server.send("Wear", { portrait = { id = "70001-face", key = "{{PictureStore.KeyOf("70001-face")}}" } })
            server.send("Say", { text = "Hello" })
            server.send("Say", { text = "Good morning" })
            """, "test");
        StartStage.Click("Chat");
        var rows = StartStage.Find("Messages/Rows")!.Transform;
        stage.WaitFor(() => Faces() == "False True True", "the faces");

        string Faces() => string.Join(' ', Enumerable.Range(1, rows.ChildCount - 1).Select(i =>
            rows.GetChild(i).Find("Sign/Round") is { GameObject.ActiveInHierarchy: true } round && round.Find("Picture")!.GetComponent<Image>()!.Sprite?.Texture.Width == 40));
    }

    [Fact]
    public void APicturesLateEndIsNotThatOfTheNextOne()
    {
        LuaEventMgr.Instance.UnRegisterFunc((int)LuaEventDefine.LUA_OpsStorageUpload); // the sample's own
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_OpsStorageUpload, (LuaFunction)lua.Run(
            "heard = '' return function(number) heard = heard .. number end", "test")[0]!);
        var item = OpsStorageHelper.GetUploadItem();
        item.SetSeqID(1);
        OpsStorageHelper.Instance.AddTaskId("first", item);
        OpsStorageHelper.ReleaseUploadItem(item); // the player has left
        Assert.Same(item, OpsStorageHelper.GetUploadItem());
        item.SetSeqID(2);
        OpsStorageHelper.Instance.AddTaskId("second", item);
        OpsStorageHelper.Instance.onSuccess(new() { id = "first" }, default);
        OpsStorageHelper.Instance.onSuccess(new() { id = "second" }, default);
        Assert.Equal("2", lua.Run("return heard", "test")[0]);
    }

    [Fact]
    public void OnlyTheGamesOwnFilesAreUploaded()
    {
        var diary = $"{stage.Content}/diary.gz"; // beside the data folder
        File.WriteAllText(diary, "private");
        File.CreateSymbolicLink($"{Folders.PersistentData}/link.gz", diary);
        Directory.CreateSymbolicLink($"{Folders.PersistentData}/links", stage.Content);
        foreach (var path in (string[])["", "\0.gz", diary, $"{Folders.Data}/../content/diary.gz", $"{Folders.PersistentData}/link.gz", $"{Folders.PersistentData}/links/diary.gz"])
            Assert.Equal((path, ""), (path, StorageUploadItem.SpecialUploadFile(1, path, true)));
    }

    [Fact]
    public void AFileThatTakesAnothersPlaceIsTheOnlyOneToTellItsEnd()
    {
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_StorageUpload, (LuaFunction)lua.Run(
            "heard = '' return function(number, hasFailed) heard = heard .. number .. tostring(hasFailed) .. ' ' end", "test")[0]!);
        string Heard() => (string)lua.Run("return heard", "test")[0]!;
        var path = $"{Folders.PersistentData}/replay.gz";
        File.WriteAllText(path, "what has happened");
        Assert.Equal("", StorageUploadItem.SpecialUploadFile(1, path + ".zip", false));
        Assert.NotEqual("", StorageUploadItem.SpecialUploadFile(2, path + ".gone.gz", true));
        Assert.EndsWith("/replay.gz", StorageUploadItem.SpecialUploadFile(2, path, true), StringComparison.Ordinal);
        stage.WaitFor(() => Heard().Contains('2'), "the end of the upload");
        stage.Frame(60);
        Assert.Equal("1true 2false ", Heard());
    }
}
