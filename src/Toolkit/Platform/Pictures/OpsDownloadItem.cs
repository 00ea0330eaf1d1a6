using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Script;
using ORN.Bridge.Error;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Shows a stored picture in the image of its object. The scripts hear each end as event 39.</summary>
public class OpsDownloadItem : Behaviour
{
    private string _resourceId = "", _downloadKey = "";
    private ORNOPSImageSizeType _sizeType;
    private ORNOPSResourceTask _task;
    private ORNModuleError _error = ORNModuleError.NoneError();

    /// <summary>The download whose picture is wanted.</summary>
    private Download? current;

    /// <summary>The height that the last picture gave the object, and the one before it.</summary>
    private float givenHeight = float.NaN, fullHeight;

    /// <param name="sizeType">0 as uploaded, 1 small, 2 medium, 3 large.</param>
    public void Init(string resourceId, string downloadKey, int sizeType)
    {
        (_resourceId, _downloadKey, _sizeType) = (resourceId, downloadKey, (ORNOPSImageSizeType)sizeType);
        RetryDownLoad();
    }

    public void RetryDownLoad()
    {
        _error = ORNModuleError.NoneError();
        _task = default;
        current = new Download(this, _resourceId);
        // One for each: their answers would otherwise pass for each other's.
        var downloader = ORNOperationsKit.Get().GetPreparedResourceStorage().GetDownloader();
        downloader.SetResourceDownloadListener(current);
        downloader.Start(_resourceId, _downloadKey, _sizeType);
    }

    /// <summary>Tries again, if the last try has failed.</summary>
    public void StartDownLoad()
    {
        if (!_error.IsSuccess())
            RetryDownLoad();
    }

    /// <inheritdoc cref="OpsUploadItem.GetStauts"/>
    public int GetStauts() => (int)_task.status;

    protected override void OnDestroy() => current = null;

    private void Show(string? path)
    {
        // Looked up here, because an object that waits for its picture may be hidden.
        if (GetComponent<Image>() is not { } image || string.IsNullOrEmpty(path))
            return;
        var texture = new Texture2D(2, 2);
        try
        {
            if (!texture.LoadImage(File.ReadAllBytes(path)))
                return;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error("A downloaded picture can't be read: " + e.Message);
            return;
        }
        var rect = image.RectTransform;
        var height = Math.Abs(rect.Rect.height - givenHeight) < 0.01f ? fullHeight : rect.Rect.height;
        (fullHeight, givenHeight) = (height, height / Math.Max(1, (float)texture.Width / texture.Height));
        rect.SetSize(RectAxis.Vertical, givenHeight);
        image.PreserveAspect = true;
        image.Sprite = Sprite.Create(texture, new Rect(0, 0, texture.Width, texture.Height), new Vector2(0.5f, 0.5f));
    }

    /// <summary>When another picture is wanted by now, this one is neither shown nor remembered, but the scripts hear of it.</summary>
    private sealed class Download(OpsDownloadItem owner, string resourceId) : ORNResourceDownloadListener
    {
        private bool IsWanted => owner.current == this;

        public void onProgress(ORNOPSResourceTask task) => Store(task);

        public void onSuccess(ORNOPSResourceTask task, ORNOPSResource resource)
        {
            Log.Info("onSuccess " + task.localPath);
            Store(task);
            if (IsWanted)
                owner.Show(task.localPath);
            LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_OpsStorageDown, resourceId, false, task.localPath ?? "", (int)task.status);
        }

        public void onDownloadHadCache(ORNOPSResourceTask task, ORNOPSResource resource)
        {
            Log.Info("onDownloadHadCache " + task.localPath);
            Store(task);
        }

        public void onFailure(ORNOPSResourceTask task, ORNModuleError error)
        {
            Log.Info($"onFailure {error.Code} {error.Message}");
            Store(task);
            if (IsWanted)
                owner._error = error;
            LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_OpsStorageDown, resourceId, true, (int)task.status);
        }

        private void Store(ORNOPSResourceTask task)
        {
            if (IsWanted)
                owner._task = task;
        }
    }
}
