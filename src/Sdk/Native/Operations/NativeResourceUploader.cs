using System;
using System.IO;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Bridge.Service;

namespace Brimhold.Sdk.Native;

/// <summary>Lets the player choose a picture and uploads it; a portrait is cut out first.</summary>
public sealed class NativeResourceUploader(NativeUploadScene scene)
{
    private const string FileFault = "700506", TooLarge = "700507";
    private const int MostBytes = 10 << 20;

    private static readonly ORNBridgeBaseErrorCodeAdaptor errors = new("700501", "700502", "700502", "700503", "700505", "700505", "700504");

    private PhoneVoice? voice;
    private float told;

    public void setResourceUploadListener(JavaProxy listener) => voice = new PhoneVoice(listener);

    /// <summary>Here nobody is asked a second time.</summary>
    public void setShouldUploadOnceSelected(bool isOn)
    {
    }

    public void start() => MainThread.Post(() => PicturePicker.AskPlayer(scene == NativeUploadScene.AvatarUpload, picked =>
    {
        if (picked == null)
            voice?.Tell("onCancel");
        else
            Upload(picked);
    }));

    private void Upload(string path)
    {
        var task = new NativeResourceTask(Guid.NewGuid().ToString("N"), path, 0, NativeResourceStatus.Uploading);
        voice?.Tell("onSelected", new JavaArrayList([task]));
        byte[] file;
        try
        {
            if (new FileInfo(path).Length > MostBytes)
            {
                Fail(task, new(TooLarge, null));
                return;
            }
            file = File.ReadAllBytes(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            ORNBridgeLog.Error("ResourceStorage", "The picture can't be read", e);
            Fail(task, new(FileFault, null));
            return;
        }
        ORNBridge.SendRequestV2(new ORNBridgeRequest
        {
            Method = "POST",
            Path = "/business/resource_storage/upload",
            Body = new() { ["sso_token"] = ServiceWindow.Token(), ["scene"] = scene.ToString() },
            MultiPartByteBody = new() { ["picture"] = new() { [Path.GetFileName(path)] = file } },
        }, response => Finish(task, ORNBridgeLinkResponseProcess.Generator(response, errors)), progress =>
        {
            if (progress < told + 0.1f)
                return;
            told = progress;
            voice?.Tell("onProgress", task with { Progress = progress });
        });
    }

    private void Finish(NativeResourceTask task, ORNBridgeLinkResponseProcess answer)
    {
        var data = ORNJObjectSafe.Parse(answer.GeneralResponse?.Data);
        if (answer.IsBusinessError() && data.GetValue<string>("reason", null) is { } reason)
            voice?.Tell("onLimited", task, NativeStorageException.Of(answer.Error), data.GetValue("enies", 0L), reason);
        else if (!answer.IsSuccess())
            Fail(task, NativeStorageException.Of(answer.Error));
        else if (Enum.TryParse<NativeResourceStatus>(data.GetValue("status", ""), out var status))
            voice?.Tell("onSuccess", task with { Progress = 1, Status = status }, new NativeResource(data.GetValue("resource_id", "")!, data.GetValue("download_key", "")!));
        else
            Fail(task, new(errors.RemoteDataFormatError, null));
    }

    private void Fail(NativeResourceTask task, NativeStorageException fault) => voice?.Tell("onFailure", task, fault);
}
