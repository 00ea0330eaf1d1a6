using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Framework.Util;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Modules.Storage.Internal;

/// <summary>Hears of one upload, on the main thread. One of the last two ends it.</summary>
public interface ORNCDNUploaderListener
{
    void OnStart();
    void OnProgress(long bytesTransferred, long totalByteCount);

    /// <param name="downloadURL">Where everybody can get the file.</param>
    void OnSuccess(string downloadURL);
    void OnFailure(ORNError ex);
}

public sealed class UploadStorageTaskParams
{
    /// <summary>Who the player is, for files that stay.</summary>
    public string? Token { get; init; }

    /// <summary>The file's name in the storage.</summary>
    public string? DestFileName { get; init; }
    public string? SourceFileName { get; init; }

    /// <summary>Unix time in seconds.</summary>
    public long Timestamp { get; init; }
    public string GameID { get; init; } = "";

    /// <summary>0 for files that stay.</summary>
    public int DAY { get; init; }

    /// <summary>Empty for the usual signature.</summary>
    public string? Sign { get; init; }
}

public sealed record UploadStorageResult(Dictionary<string, string?> PostParms, Dictionary<string, Dictionary<string, byte[]?>> BinaryDatas, ORNError UploadError);

/// <summary>One of the storage's doors.</summary>
public abstract class StorageServiceBase(BaseErrorCodeAdaptor errorCodeAdaptor)
{
    public abstract string StoragePath { get; }

    public virtual void Upload(Dictionary<string, string?> postParams, Dictionary<string, Dictionary<string, byte[]?>> postBytes, ORNCDNUploaderListener listener) =>
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Storage).SetPath(StoragePath).SetMethod("POST")
            .SetMultiPartFormData(postBytes).SetBody(postParams).Build().Request(response => ProcessResult(response, listener));

    public virtual void ProcessResult(LinkResponse response, ORNCDNUploaderListener listener)
    {
        // An answer without an address ends the upload, too.
        LinkResponseDataFormatListener<string>.OnFormatStringData format = data => data ?? "";
        new LinkResponseDataFormatListener<string>(response, errorCodeAdaptor).Callback(format, listener.OnSuccess, listener.OnFailure, null);
    }
}

/// <summary>Reads a file on another thread, whole, and hands it to the storage.</summary>
public abstract class UploadStorageTaskBase(ITaskManager taskManager, StorageServiceBase service, ORNCDNUploaderListener listener)
    : AsyncTask<UploadStorageTaskParams, UploadStorageResult>(taskManager)
{
    protected override UploadStorageResult DoInBackground(UploadStorageTaskParams parameters)
    {
        var files = new Dictionary<string, Dictionary<string, byte[]?>>();
        return new UploadStorageResult(CreateUploadPostParameters(parameters), files, Read(parameters, files));
    }

    protected override void OnPostExecute(UploadStorageResult result)
    {
        if (result.UploadError.IsNone())
            service.Upload(result.PostParms, result.BinaryDatas, listener);
        else
            listener.OnFailure(result.UploadError);
    }

    protected virtual Dictionary<string, string?> CreateUploadPostParameters(UploadStorageTaskParams parameters) => new()
    {
        ["v"] = "3",
        ["fo"] = "standard",
        ["g_id"] = parameters.GameID,
        ["timestamp"] = parameters.Timestamp.ToString(CultureInfo.InvariantCulture),
        ["sign"] = string.IsNullOrEmpty(parameters.Sign) ? Sign(parameters) : parameters.Sign,
    };

    /// <returns>the code for files that are missing or can't be read</returns>
    protected abstract string GetFileErrorCode();

    private static string Sign(UploadStorageTaskParams parameters) =>
        Convert.ToHexStringLower(MD5.HashData(Encoding.ASCII.GetBytes(parameters.GameID + parameters.DestFileName + ClientSettings.Get("SDK_STORAGE_KEY"))));

    private ORNError Read(UploadStorageTaskParams parameters, Dictionary<string, Dictionary<string, byte[]?>> files)
    {
        if (!File.Exists(parameters.SourceFileName))
            return ORNError.Error(GetFileErrorCode(), "file not exist");
        if (parameters.DestFileName == null)
            return ORNError.Error(GetFileErrorCode(), "no destination file name");
        try
        {
            // From two gigabytes on this throws, too.
            var data = File.ReadAllBytes(parameters.SourceFileName);
            PostProgress(() => listener.OnProgress(data.Length, data.Length));
            UniformLogger.Debug("storage.PostFile", parameters.SourceFileName);
            files["video"] = new() { [Path.GetFileName(parameters.DestFileName)] = data };
            return ORNError.NoneError();
        }
        catch (Exception e)
        {
            return ORNError.Error(GetFileErrorCode(), "read file exception:" + e.Message);
        }
    }
}
