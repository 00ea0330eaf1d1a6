using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Services;
using Brimhold.Sdk.Tests.Account;
using ORN.Bridge.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Services.Operations;

public sealed class ResourceStorageTests : IDisposable
{
    private const string Upload = "/business/resource_storage/upload";

    private readonly AccountStage stage = new();
    private readonly Action<bool, Action<string?>> usualPicker = PicturePicker.AskPlayer;
    private readonly string picture;
    private string? chosen;
    private int asked;

    public ResourceStorageTests()
    {
        stage.Kernel.Kungfu.InitializeSubModuleDelegate(ORNOperationsKit.Prepare);
        stage.Start();
        picture = chosen = stage.Kernel.Stage.DataFolder + "/me.png";
        File.WriteAllBytes(picture, new Texture2D(3, 2).EncodePng());
        PicturePicker.AskPlayer = (_, done) =>
        {
            asked++;
            done(chosen);
        };
    }

    public void Dispose()
    {
        PicturePicker.AskPlayer = usualPicker;
        stage.Dispose();
    }

    private sealed class Listener : ORNResourceUploadExListener, ORNResourceDownloadListener
    {
        public readonly List<string> Heard = [];
        public ORNOPSResource Resource;
        public string Path = "";

        public void onSelected(List<ORNOPSResourceTask> tasks) => Heard.Add($"selected {tasks.Count}");
        public void onCancel() => Heard.Add("cancel");
        public void onDownloadHadCache(ORNOPSResourceTask task, ORNOPSResource resource) => Heard.Add("cached");
        public void onFailure(ORNOPSResourceTask task, ORNModuleError error) => Heard.Add("failure " + error.GetReadableUniqueCode());
        public void onLimited(ORNOPSResourceTask task, ORNModuleError error, long enies, string? reason) => Heard.Add($"limited {enies} {reason}");

        public void onProgress(ORNOPSResourceTask task) => Assert.Equal(ORNOPSResourceStatus.OPSResourceStatusInProgress, task.status);

        public void onSuccess(ORNOPSResourceTask task, ORNOPSResource resource)
        {
            (Resource, Path) = (resource, task.localPath!);
            Heard.Add($"success {task.status}");
        }
    }

    private string Run(Listener listener, Action start, int count)
    {
        listener.Heard.Clear();
        start();
        stage.Kernel.Stage.Until(() => listener.Heard.Count >= count);
        return string.Join(", ", listener.Heard);
    }

    [Fact]
    public void APictureIsUploadedAndComesBackAsItWas()
    {
        var listener = new Listener();
        var storage = ORNOperationsKit.Get().GetPreparedResourceStorage();
        var uploader = storage.GetUploader(ORNOPSUploaderScene.ChatImageUpload);
        uploader.SetResourceUploadExListener(listener);
        stage.Services.SetNext(Upload, ServiceAnswer.Refusal(9, "too often", new { enies = 60, reason = "rest a while" }));
        Assert.Equal("selected 1, limited 60 rest a while", Run(listener, uploader.Start, 2));
        Assert.Equal("selected 1, success OPSResourceStatusSuccess", Run(listener, uploader.Start, 2));

        var downloader = storage.GetDownloader();
        downloader.SetResourceDownloadListener(listener);
        void Download(string key) => downloader.Start(listener.Resource.resourceId!, key, ORNOPSImageSizeType.OPSImageSizeOriginal);
        Assert.Equal("failure 700203", Run(listener, () => Download("guessed"), 1));
        Assert.Equal("success OPSResourceStatusSuccess", Run(listener, () => Download(listener.Resource.downloadKey!), 1));
        Assert.Equal(File.ReadAllBytes(picture), File.ReadAllBytes(listener.Path));
        Assert.Equal("cached, success OPSResourceStatusSuccess", Run(listener, () => Download(listener.Resource.downloadKey!), 2));

        foreach ((var path, var end) in new (string?, string)[] { (null, "cancel"), (picture + ".gone", "selected 1, failure 700506") })
        {
            chosen = path;
            Assert.Equal(end, Run(listener, uploader.Start, end.Split(", ").Length));
        }
        chosen = stage.Kernel.Stage.DataFolder + "/notes.png";
        File.WriteAllText(chosen, "no picture");
        Assert.Equal("selected 1, failure 700504-1001", Run(listener, uploader.Start, 2));
    }

    [Fact]
    public void WhatIsNoPictureIsToldAndFetchedAgain()
    {
        var listener = new Listener();
        var storage = ORNOperationsKit.Get().GetPreparedResourceStorage();
        var uploader = storage.GetUploader(ORNOPSUploaderScene.ChatImageUpload);
        uploader.SetResourceUploadExListener(listener);
        Run(listener, uploader.Start, 2);
        var stored = listener.Resource;
        var downloader = storage.GetDownloader();
        downloader.SetResourceDownloadListener(listener);
        void Download() => downloader.Start(stored.resourceId!, stored.downloadKey!, ORNOPSImageSizeType.OPSImageSizeOriginal);

        stage.Services.SetNext("/pictures", ServiceAnswer.Html);
        Assert.Equal("failure 700202", Run(listener, Download, 1));
        Assert.Equal("success OPSResourceStatusSuccess", Run(listener, Download, 1));
        File.WriteAllText(listener.Path, "damaged");
        Assert.Equal("success OPSResourceStatusSuccess", Run(listener, Download, 1));
        Assert.Equal(File.ReadAllBytes(picture), File.ReadAllBytes(listener.Path));
    }

    [Fact]
    public void OfAPlayersPicturesTheLatestStay()
    {
        var listener = new Listener();
        var storage = ORNOperationsKit.Get().GetPreparedResourceStorage();
        var uploader = storage.GetUploader(ORNOPSUploaderScene.ChatImageUpload);
        uploader.SetResourceUploadExListener(listener);
        var stored = new List<ORNOPSResource>();
        for (var i = 0; i < 31; i++)
        {
            Assert.Equal("selected 1, success OPSResourceStatusSuccess", Run(listener, uploader.Start, 2));
            stored.Add(listener.Resource);
        }
        var downloader = storage.GetDownloader();
        downloader.SetResourceDownloadListener(listener);
        string Download(ORNOPSResource one) => Run(listener, () => downloader.Start(one.resourceId!, one.downloadKey!, ORNOPSImageSizeType.OPSImageSizeOriginal), 1);
        Assert.Equal(["failure 700203", "success OPSResourceStatusSuccess"], [Download(stored[0]), Download(stored[1])]);
    }

    [Fact]
    public void WhoeverHasLeftTheWindowIsNotAskedForAPicture()
    {
        AccountStage.Session.SetSSOTokenExpirationTime(0); // the player has to be identified anew
        var storage = ORNOperationsKit.Get().GetPreparedResourceStorage();
        ORNOPSResourceUploader left = storage.GetUploader(ORNOPSUploaderScene.ChatImageUpload), stayed = storage.GetUploader(ORNOPSUploaderScene.ChatImageUpload);
        left.SetResourceUploadExListener(new Listener());
        left.Start();
        stayed.Start();
        left.SetResourceUploadExListener(null);
        stage.Kernel.Stage.Until(() => asked > 0);
        stage.Kernel.Stage.Frame(60);
        Assert.Equal(1, asked);
    }
}
