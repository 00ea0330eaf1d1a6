using System;
using System.IO;
using Brimhold.Sdk.Services;
using ORN.Core.Error;
using ORN.Modules.Storage.Internal;
using ORN.Modules.Storage.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

public class StorageTests
{
    private sealed class Listener(Action<string> told) : ORNCDNUploaderListener
    {
        public void OnStart()
        {
        }

        public void OnProgress(long bytesTransferred, long totalByteCount)
        {
        }

        public void OnSuccess(string downloadURL) => told(Path.GetFileName(downloadURL));
        public void OnFailure(ORNError ex) => told($"{ex.GetCode()} {ex.GetMessage()}");
    }

    [Theory]
    [InlineData(ORNStorageShelfTime.UNSPECIFIED, "360206")]
    [InlineData(ORNStorageShelfTime.THREE_DAYS, "360106")]
    public void FilesGoToTheStorageWhole(ORNStorageShelfTime validity, string code)
    {
        using var stage = new PlayingStage();
        var path = stage.Folder + "/portrait.PNG";
        File.WriteAllText(path, "a face");
        var uploader = (CDNUploaderImpl)stage.Kungfu.GetPreparedStorage().GetCDNUploader();
        var upload = uploader.Prepare(path, validity);
        Assert.Matches("^[0-9a-z]{34}\\.png$", upload.DestFileName);
        Assert.Equal(upload.DestFileName, stage.Ask(told => uploader.Perform(upload, new Listener(told))));
        Assert.Equal("a face"u8.ToArray(), stage.Services.Storage.Files[upload.DestFileName!]);

        // Its length reads as nothing in 32 bits.
        using (var file = File.OpenWrite(path))
            file.SetLength(1L << 32);
        Assert.StartsWith(code + " read file exception", stage.Ask(told => uploader.Perform(upload, new Listener(told))));
        File.Delete(path);
        Assert.Equal(code + " file not exist", stage.Ask(told => uploader.Perform(upload, new Listener(told))));
    }

    [Fact]
    public void TheAddressOfAFileIsKnownBefore()
    {
        var upload = new ORNStorageUpload { DestFileName = "a.png", GameId = "20410199020", Domain = "https://files", Timestamp = 1767326400 };
        Assert.Equal("https://files/storage/protracted/2041/20410199020/2026/0101/23/a.png", upload.GetUploadUrl());
        upload = new ORNStorageUpload { DestFileName = "a.png", GameId = "20410199020", Domain = "https://files", Timestamp = 1767326400, Validity = ORNStorageShelfTime.EIGHT_DAYS };
        Assert.Equal("https://files/storage/data_8days/20260101/23/20410199020.a.png", upload.GetUploadUrl());
    }
}
