using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using Brimhold.Toolkit.Script;
using ORN.Base.Foundation.Helper;
using ORN.Core.Error;
using ORN.Modules.Storage.Internal;
using ORN.Modules.Storage.VO;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Uploads packed files of the game to where all players can get them. The scripts know each by a number, and hear its end as event 37.</summary>
public sealed class StorageUploadItem
{
    private static readonly Dictionary<int, StorageUploadItem> mapData = new(3);

    private bool isDestory;

    private StorageUploadItem()
    {
    }

    /// <param name="isOverWrite">The file may stand there already, under its own name.</param>
    /// <returns>where the file will be; empty for one that isn't packed, or isn't the game's own</returns>
    public static string SpecialUploadFile(int seqId, string filePath, bool isOverWrite)
    {
        if (Path.GetExtension(filePath) is not (".bz" or ".gz") || !Folders.Holds(Folders.Data, filePath))
        {
            Log.Error("保存文件名称不符合格式 " + filePath);
            Tell(seqId, true);
            return "";
        }
        filePath = Path.GetFullPath(filePath); // as it was checked: a ".." behind a link would lead elsewhere
        // The former one's end must not pass for the new one's.
        RemoveUploadFile(seqId);
        var item = mapData[seqId] = new StorageUploadItem();
        var uploader = KungfuInstance.Get().GetPreparedStorage().GetCDNUploader();
        var upload = uploader.Prepare(isOverWrite ? Sign(filePath) : new ORNStorageFile(filePath));
        uploader.Perform(upload, new Listener(item, seqId));
        return upload.GetUploadUrl();
    }

    /// <summary>Nobody hears of it any more, though it may go on.</summary>
    public static void RemoveUploadFile(int seqId)
    {
        if (mapData.Remove(seqId, out var item))
            item.isDestory = true;
    }

    public static void RemoveAll()
    {
        foreach (var item in mapData.Values)
            item.isDestory = true;
        mapData.Clear();
    }

    private static ORNStorageFile Sign(string filePath)
    {
        var name = Path.GetFileName(filePath);
        return new ORNStorageFile(name, MD5Helper.Md5AsHexString(KungfuInstance.Get().Configuration.GameId + name + ClientSettings.Get("SDK_STORAGE_KEY"), false), filePath);
    }

    private static void Tell(int seqId, bool hasFailed) => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_StorageUpload, seqId, hasFailed);

    private sealed class Listener(StorageUploadItem item, int seqId) : ORNCDNUploaderListener
    {
        public void OnStart()
        {
        }

        public void OnProgress(long bytesTransferred, long totalByteCount)
        {
            if (!item.isDestory)
                Log.Info($"Storage.OnProgress  {bytesTransferred}/{totalByteCount}={(double)bytesTransferred / totalByteCount}");
        }

        public void OnSuccess(string downloadURL) => End(false, "ORNSDK上传成功" + downloadURL);

        public void OnFailure(ORNError ex) => End(true, "上传失败" + ex.GetMessage());

        private void End(bool hasFailed, string line)
        {
            if (item.isDestory)
                return;
            Log.Info(line);
            Tell(seqId, hasFailed);
            // The scripts may have begun another one under the number.
            if (!item.isDestory)
                RemoveUploadFile(seqId);
        }
    }
}
