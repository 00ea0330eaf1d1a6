/*
 * Reads a file into memory and sends it as the body of one PUT request, telling a listener the
 * progress and the outcome. StartUpload reads on a pool thread and hands the bytes to the engine's
 * task manager, which runs Send; Send builds the request and turns the answer into success or an
 * error. Uploads started on one instance share its cancellation source. Nothing resets that
 * source, so after Cancel the instance sends nothing more and a new one is needed.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Threading;
using System.Threading.Tasks;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Modules.ResourceUpload;

public static class Error
{
    public const string RESOURCE_UPLOAD_ERROR_FOR_UNKNOW = "1";
    public const string RESOURCE_UPLOAD_ERROR_FOR_SYSTEM_NETWORK = "2";
    public const string RESOURCE_UPLOAD_ERROR_FOR_REMOTE_SERVICE = "3";
    public const string RESOURCE_UPLOAD_ERROR_FOR_REMOTE_DATA = "4";
    public const string RESOURCE_UPLOAD_ERROR_FOR_BUSINESS = "5";
    /// <summary>
    /// For failures on the device, such as a file that can't be read. It is not among the codes
    /// given to the adaptor below, which serve the request.
    /// </summary>
    public const string RESOURCE_UPLOAD_ERROR_FOR_EXCEPTION = "6";
}

public interface IResourceUploadServiceListener
{
    /// <param name="progress">From 0 to 1.</param>
    void UploadProgress(float progress);

    /// <param name="responseString">The whole answer.</param>
    void UploadComplete(ORNError error, string responseString);
}

/// <summary>Brings one file to the storage of the publisher's pages.</summary>
public class ResourceUploadService
{
    private const string TAG = "ResourceUploadService";

    /// <summary>
    /// The adaptor takes its codes by position. Seven places share five codes: the network code
    /// stands second and third, the remote data code fifth and sixth.
    /// </summary>
    private static readonly BaseErrorCodeAdaptor codes = new(
        Error.RESOURCE_UPLOAD_ERROR_FOR_UNKNOW, Error.RESOURCE_UPLOAD_ERROR_FOR_SYSTEM_NETWORK, Error.RESOURCE_UPLOAD_ERROR_FOR_SYSTEM_NETWORK,
        Error.RESOURCE_UPLOAD_ERROR_FOR_REMOTE_SERVICE, Error.RESOURCE_UPLOAD_ERROR_FOR_REMOTE_DATA, Error.RESOURCE_UPLOAD_ERROR_FOR_REMOTE_DATA,
        Error.RESOURCE_UPLOAD_ERROR_FOR_BUSINESS);

    private readonly CancellationTokenSource cancellation = new();

    /// <param name="token">By which the page may store something.</param>
    /// <param name="listener">Hears nothing more after <see cref="Cancel"/>.</param>
    public void StartUpload(string filePath, string? token, IResourceUploadServiceListener listener) => StartUpload(filePath, token, null, listener);

    /// <inheritdoc cref="StartUpload(string, string, IResourceUploadServiceListener)"/>
    public void StartUpload(string filePath, string? token, string? payload, IResourceUploadServiceListener listener)
    {
        UniformLogger.Debug(TAG, "Upload file: " + filePath);
        // Fetched before the background work starts, so ComponentManager is asked on the caller's
        // thread.
        var tasks = ComponentManager.EngineCmpt().TaskManager;
        // Videos may take a while to be read.
        Task.Run(() =>
        {
            try
            {
                var data = File.ReadAllBytes(filePath);
                tasks.AddRunnable(() => Send(filePath, data, token, payload, listener));
            }
            catch (Exception e)
            {
                UniformLogger.Error(TAG, "Upload file error: " + e.Message, e);
                tasks.AddRunnable(() =>
                {
                    // Checked when the task runs, not when it is queued, so a Cancel made in
                    // between still keeps the listener silent.
                    if (!cancellation.IsCancellationRequested)
                        listener.UploadComplete(ORNError.Error(Error.RESOURCE_UPLOAD_ERROR_FOR_EXCEPTION, e.Message), "");
                });
            }
        });
    }

    /// <summary>
    /// A read under way is not interrupted; its bytes are dropped once Send sees the flag. A
    /// request already built gets the signal through its token.
    /// </summary>
    public void Cancel()
    {
        UniformLogger.Debug(TAG, "Cancel upload");
        cancellation.Cancel();
    }

    private void Send(string filePath, byte[] data, string? token, string? payload, IResourceUploadServiceListener listener)
    {
        if (cancellation.IsCancellationRequested)
            return;
        // A null token goes out as an empty value, while a null payload is left out altogether.
        // For "videos/clip.mp4" the filename is "clip.mp4".
        var query = new Dictionary<string, string?>
        {
            ["game_id"] = ComponentManager.DataCenterCmpt().Configuration.GameId,
            ["token"] = token ?? "",
            ["filename"] = Path.GetFileName(filePath) is { Length: > 0 } name ? name : RandomHelper.GenerateRandom10BitString(),
        };
        if (payload != null)
            query["payload"] = payload;
        var service = ComponentManager.ServiceCmpt();
        service.CreateServiceBuilder(ServiceModuleType.RiskRating, service.GetGeneralUrl("storage").URL()).SetPath("/api/v1/upload").SetMethod("PUT")
            .SetQuery(query).SetByteBody(data).SetConnectTimeOut(0).SetCancellation(cancellation.Token).Build().Request(response =>
            {
                // The answer may still arrive after a Cancel, so the token given to the request is
                // not relied on alone.
                if (cancellation.IsCancellationRequested)
                    return;
                // Passes the parsed answer on unchanged. It is only logged; the listener gets the
                // raw text of the response.
                LinkResponseDataFormatListener<ORNJObject>.OnFormatData read = answer => answer;
                new LinkResponseDataFormatListener<ORNJObject>(response, codes).Callback(read, answer =>
                {
                    UniformLogger.Debug(TAG, "Upload file success: " + LogMask.Body(answer.ToString()));
                    listener.UploadComplete(ORNError.NoneError(), response.Result ?? "");
                }, error =>
                {
                    UniformLogger.Debug(TAG, $"Upload file failed: {error.GetCode()} - {error.GetMessage()}");
                    // The body goes along with the error too, and is empty rather than null when
                    // there is none.
                    listener.UploadComplete(error, response.Result ?? "");
                }, null);
            }, progress =>
            {
                if (!cancellation.IsCancellationRequested)
                    listener.UploadProgress(progress);
            });
    }
}
