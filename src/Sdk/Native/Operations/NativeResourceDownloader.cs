using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using ORN.Base.Foundation.Helper;
using ORN.Bridge.Common;

namespace Brimhold.Sdk.Native;

/// <summary>Brings players' pictures to this device, and keeps them there: what a resource id stands for never changes.</summary>
public sealed class NativeResourceDownloader
{
    private const string Network = "700201", Missing = "700203", Unwritten = "700202";
    private const int MostBytes = 32 << 20, Patience = 20;

    private PhoneVoice? voice;

    public void setResourceDownloadListener(JavaProxy listener) => voice = new PhoneVoice(listener);

    public void start(string resourceId, string resourceKey, NativeImageSize size) => MainThread.Post(() =>
    {
        var path = $"{Folders.TemporaryCache}/pictures/{MD5Helper.GetMd5String($"{resourceId} {resourceKey} {size}")}";
        var task = new NativeResourceTask(Guid.NewGuid().ToString("N"), path, 1, NativeResourceStatus.Success);
        var resource = new NativeResource(resourceId, resourceKey);
        if (File.Exists(path))
        {
            voice?.Tell("onDownloadHadCache", task, resource);
            voice?.Tell("onSuccess", task, resource);
            return;
        }
        var host = ORNBridge.ExecuteCommonBridge("ornsdk://appConf/domain_statics", null, null);
        var request = WebRequest.Get($"https://{host}/pictures?id={Uri.EscapeDataString(resourceId)}&key={Uri.EscapeDataString(resourceKey)}&size={(int)size}");
        (request.Timeout, request.LongestAnswer) = (Patience, MostBytes);
        request.completed += _ =>
        {
            var fault = !request.IsSuccess ? request.IsHttpError ? Missing : Network : Keep(path, request.Data) ? null : Unwritten;
            if (fault == null)
                voice?.Tell("onSuccess", task, resource);
            else
                voice?.Tell("onFailure", task with { Progress = 0, Status = NativeResourceStatus.Denied }, new NativeStorageException(fault, null));
            request.Dispose();
        };
        request.Send();
    });

    private static bool Keep(string path, byte[] picture)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            WholeFile.Write(path, picture, picture.Length);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            ORNBridgeLog.Error("ResourceStorage", "A picture can't be kept", e);
            return false;
        }
    }
}
