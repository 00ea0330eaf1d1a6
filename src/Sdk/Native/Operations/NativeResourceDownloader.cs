using System;
using System.IO;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Formats;
using ORN.Base.Foundation.Helper;
using ORN.Bridge.Common;

namespace Brimhold.Sdk.Native;

/// <summary>
/// Brings players' pictures to this device, and keeps them there: what a resource id stands for never changes. What is no picture, or no
/// longer one, isn't kept.
/// </summary>
public sealed class NativeResourceDownloader
{
    private const string Network = "700201", Missing = "700203", Unusable = "700202";
    private const int MostBytes = 32 << 20, Patience = 20;

    private PhoneVoice? voice;

    public void setResourceDownloadListener(JavaProxy listener) => voice = new PhoneVoice(listener);

    public void start(string resourceId, string resourceKey, NativeImageSize size)
    {
        var path = $"{Folders.TemporaryCache}/pictures/{MD5Helper.GetMd5String($"{resourceId} {resourceKey} {size}")}";
        var task = new NativeResourceTask(Guid.NewGuid().ToString("N"), path, 1, NativeResourceStatus.Success);
        var resource = new NativeResource(resourceId, resourceKey);
        Task.Run(() =>
        {
            var isKept = IsKept(path);
            MainThread.Post(() =>
            {
                if (!isKept)
                {
                    Download(task, resource, size);
                    return;
                }
                voice?.Tell("onDownloadHadCache", task, resource);
                voice?.Tell("onSuccess", task, resource);
            });
        });
    }

    private void Download(NativeResourceTask task, NativeResource resource, NativeImageSize size)
    {
        var host = ORNBridge.ExecuteCommonBridge("ornsdk://appConf/domain_statics", null, null);
        var request = WebRequest.Get($"https://{host}/pictures?id={Uri.EscapeDataString(resource.getResourceId())}&key={Uri.EscapeDataString(resource.getDownloadKey())}&size={(int)size}");
        (request.Timeout, request.LongestAnswer) = (Patience, MostBytes);
        request.completed += _ =>
        {
            if (!request.IsSuccess)
            {
                End(request.IsHttpError ? Missing : Network);
                return;
            }
            var picture = request.Data;
            Task.Run(() =>
            {
                var isPicture = GalleryFolder.IsPicture(picture);
                MainThread.Post(() => End(isPicture && Keep(task.Path, picture) ? null : Unusable));
            });
        };
        request.Send();

        void End(string? fault)
        {
            if (fault == null)
                voice?.Tell("onSuccess", task, resource);
            else
                voice?.Tell("onFailure", task with { Progress = 0, Status = NativeResourceStatus.Denied }, new NativeStorageException(fault, null));
        }
    }

    private static bool IsKept(string path)
    {
        try
        {
            return File.Exists(path) && GalleryFolder.IsPicture(File.ReadAllBytes(path));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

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
