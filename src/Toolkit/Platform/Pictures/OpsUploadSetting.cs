/*
 * Runs the SDK's picture uploader for the scene chosen in UploadType and reports to the items in a
 * list. Items must be added first, since StartUpload turns back on an empty list; otherwise it
 * gets an uploader, configures it for portraits, attaches a listener built on the list and starts
 * it. Destroying the behaviour empties the list and detaches the listener.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Services;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Lets the player choose pictures and upload them; its items hear how that goes.</summary>
public class OpsUploadSetting : Behaviour
{
    private const int DefaultSize = 256;

    private ORNOPSResourceUploader? uploader;
    /// <summary>
    /// Says which scene the uploader was fetched for; without meaning while that is null.
    /// </summary>
    private ORNOPSUploaderScene uploaderType;

    /// <summary>0 for a portrait, 1 for a picture in the chat.</summary>
    public int UploadType;

    /// <summary>The side of a portrait, in pixels.</summary>
    public int ImageSize = DefaultSize;

    public List<OpsUploadItem> opsUploadItemList = [];
    public bool IOSPortrait;

    public void AddItem(OpsUploadItem? item)
    {
        if (item != null)
            opsUploadItemList.Add(item);
    }

    public void StartUpload()
    {
        if (opsUploadItemList.Count == 0)
        {
            Log.Error("opsUploadItem对象不可为空");
            return;
        }
        // The correction stays in the field: 0 or -5 becomes 256 for later uploads too.
        if (ImageSize < 1)
            ImageSize = DefaultSize;
        var type = (ORNOPSUploaderScene)UploadType;
        // An uploader serves one scene, so going from 0 to 1 detaches the old one's listener
        // before fetching another.
        if (uploader == null || uploaderType != type)
        {
            uploader?.SetResourceUploadExListener(null);
            (uploader, uploaderType) = (ORNOperationsKit.Get().GetPreparedResourceStorage().GetUploader(type), type);
        }
        if (type == ORNOPSUploaderScene.AvatarUpload)
        {
            Log.Info($"iOSPortrait : {IOSPortrait}");
            uploader.SetAvatarUploadConfiguration(new ORNAvatarUploadConfiguration(ImageSize, IOSPortrait));
        }
        uploader.SetResourceUploadExListener(new ExUploadListener(opsUploadItemList));
        uploader.Start();
    }

    public void Test()
    {
        AddItem(new OpsUploadItem());
        StartUpload();
    }

    protected override void OnDestroy()
    {
        opsUploadItemList.Clear();
        uploader?.SetResourceUploadExListener(null);
        uploader = null;
    }
}

/// <inheritdoc/>
public class OpenOpsUploadSetting : OpsUploadSetting;
