using System;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Modules.Storage.Internal;
using ORN.Modules.Storage.VO;

namespace Brimhold.Sdk.Services;

/// <summary>Brings files of this device to where all players can get them.</summary>
public interface ORNStorage
{
    /// <summary>A new one at each call.</summary>
    ORNCDNUploader GetCDNUploader();
}

public interface ORNCDNUploader
{
    /// <summary>Names the file in the storage, for as long as it is wanted.</summary>
    ORNStorageUpload Prepare(ORNStorageFile file);

    /// <summary>The listener's <see cref="ORNCDNUploaderListener.OnStart"/> is the caller's own business.</summary>
    void Perform(ORNStorageUpload upload, ORNCDNUploaderListener? listener);
}

/// <inheritdoc cref="ORNStorage"/>
public class ORNStorageImpl : AbstractModuleBase, ORNStorage
{
    public virtual ORNCDNUploader GetCDNUploader() => new CDNUploaderImpl(Configuration);

    public override void Destroy()
    {
    }
}

public class CDNUploaderImpl(ORNConfiguration configuration) : ORNCDNUploader
{
    private const string TAG = "CDNUploaderImpl";

    public virtual ORNStorageUpload Prepare(ORNStorageFile file) => Prepare(file, ORNStorageShelfTime.UNSPECIFIED);

    public virtual void Perform(ORNStorageUpload upload, ORNCDNUploaderListener? listener)
    {
        var tasks = ComponentManager.EngineCmpt().TaskManager;
        var told = new ORNCDNUploaderListenerProxy(listener);
        if (upload.ShelfTime)
        {
            new UploadStorageTask(tasks, new StorageService(), told).Execute(Describe(upload, null));
            return;
        }
        // Without a token the storage itself refuses the file.
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("ORNSDK_STORAGE", (_, token) =>
            new UploadStorageProtractedTask(tasks, new StorageProtractedService(), told).Execute(Describe(upload, token)));
    }

    public virtual ORNStorageUpload Prepare(ORNStorageFile file, ORNStorageShelfTime validity)
    {
        UniformLogger.Debug(TAG, "prepare:" + file.FilePath);
        if (validity != ORNStorageShelfTime.UNSPECIFIED)
            UniformLogger.Debug(TAG, $"days:{validity.Day()}");
        return new ORNStorageUpload
        {
            Timestamp = ORNSDKContext.GetNowTimeStamp(),
            DestFileName = file.GetFileNameForSign(),
            SourceFilePath = file.FilePath,
            Validity = validity,
            GameId = configuration.GameId,
            Sign = file.Signature,
            Domain = ComponentManager.ServiceCmpt().GetStaticsUrl("statics-global").URL(),
        };
    }

    private static UploadStorageTaskParams Describe(ORNStorageUpload upload, string? token) => new()
    {
        Token = token,
        DestFileName = upload.DestFileName,
        SourceFileName = upload.SourceFilePath,
        Timestamp = upload.Timestamp,
        GameID = upload.GameId,
        DAY = upload.ShelfTime ? upload.Validity.Day() : 0,
        Sign = upload.Sign,
    };

    /// <summary>Keeps failures of the game's listener out of the SDK.</summary>
    private sealed class ORNCDNUploaderListenerProxy(ORNCDNUploaderListener? listener) : ORNCDNUploaderListener
    {
        public void OnStart() => Tell(one => one.OnStart());
        public void OnProgress(long bytesTransferred, long totalByteCount) => Tell(one => one.OnProgress(bytesTransferred, totalByteCount));
        public void OnSuccess(string downloadURL) => Tell(one => one.OnSuccess(downloadURL));

        public void OnFailure(ORNError ex)
        {
            EventComponent.LogError(ex);
            Tell(one => one.OnFailure(ex));
        }

        private void Tell(Action<ORNCDNUploaderListener> call)
        {
            if (listener != null)
                GameCallback.Run(TAG, () => call(listener));
        }
    }
}
