using System.Collections.Generic;
using Brimhold.Framework.Util;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.Scheduler;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Core.Components.Service.Refactor.Option;
using ORN.Core.Components.Service.Request.API.Client;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Modules.Storage.Internal;
using ORN.Modules.Storage.VO;

namespace ORN.Debugger;

/// <summary>How this client looks from outside.</summary>
/// <param name="Timestamp">Unix time in seconds.</param>
/// <param name="IPType">1 behind a VPN.</param>
public sealed record ClientBaseInfo(string? Ipv4, string? Ipv6, long Timestamp, int IPType);

public delegate void OnGetBaseInfoSuccess(ClientBaseInfo info);

public delegate void OnGetBaseInfoFailure(string message);

public delegate void OnSendMessageSuccess();

public delegate void OnSendMessageFailure(string message);

public delegate void OnUploadSuccess(string url);

public delegate void OnUploadFailure(ORNError error);

/// <summary>The makers' debug platform: it takes log files and messages. It knows this program by an id and a key of its own, not by the game's.</summary>
/// <exception cref="System.Security.Cryptography.CryptographicException">The settings with its addresses can't be deciphered.</exception>
public sealed class DebugModelService(ITaskManager taskManager)
{
    private const string TAG = "DebugModelService", FileError = "360106", UsualRoom = "10129022";

    private readonly string appId = ClientSettings.Get("SDK_DEBUGGER_APP_ID");
    private readonly string confHost = Open("SDK_DEBUGGER_CONF_HOST"), host = Open("SDK_DEBUGGER_HOST"), key = Open("SDK_DEBUGGER_KEY");

    public void GetBaseInfo(OnGetBaseInfoSuccess? onSuccess, OnGetBaseInfoFailure? onFailure) =>
        CreateLinkServiceBuilder(confHost + "/api/baseinfo").SetMethod("GET").Build().Request(response =>
        {
            if (!response.IsSuccess())
            {
                UniformLogger.Debug(TAG, "GetBaseInfo failed");
                onFailure?.Invoke(response.HttpError is { } http ? $"HTTP error:{http.IndexErrorCode}" : $"error:{response.BusinessError!.BaseErrorCode}");
                return;
            }
            UniformLogger.Debug(TAG, "GetBaseInfo success:" + LogMask.Body(response.Result));
            var data = ORNJObjectSafe.Parse(ORNGeneralResponse.Generator(response.Result ?? "").Data);
            onSuccess?.Invoke(new ClientBaseInfo(data.GetValue<string>("ipv4", null), data.GetValue<string>("ipv6", null), data.GetValue("timestamp", 0L), data.GetValue("ip_type", 0)));
        });

    /// <param name="at">Who is to be called; empty for nobody.</param>
    /// <param name="room">Empty for the usual one.</param>
    public void SendMessage(string content, string? at, string? room, OnSendMessageSuccess? onSuccess, OnSendMessageFailure? onFailure)
    {
        UniformLogger.Debug(TAG, "SendMessage:" + LogMask.Body(content));
        var message = new JObject
        {
            ["code"] = "0002",
            ["id"] = IDsHelper.GetUUID(),
            ["appID"] = appId,
            ["timestamp"] = DateTimeHelper.GetNowTimeStamp(),
            ["title"] = "",
            ["body"] = content,
            ["room"] = string.IsNullOrEmpty(room) ? UsualRoom : room,
            ["type"] = 1,
        };
        if (!string.IsNullOrEmpty(at))
            message["at"] = at;
        CreateLinkServiceBuilder(host + "/ea/message/v1/sendMessage").SetMethod("POST").SetQuery(new() { ["app_id"] = appId })
            .SetJsonStringBody(message.ToSimpleString()).AddInterceptor(new APIGatewayDefaultHeadersInterceptor(appId, key)).Build().Request(response =>
            {
                if (response.IsSuccess())
                {
                    UniformLogger.Debug(TAG, "SendMessage success");
                    onSuccess?.Invoke();
                    return;
                }
                UniformLogger.Debug(TAG, $"SendMessage failed:{response.ResponseCode},{LogMask.Body(response.Result)}");
                onFailure?.Invoke($"{response.ResponseCode},{LogMask.Body(response.Result)}");
            });
    }

    /// <summary>The file stays there for thirty days.</summary>
    public void UploadFile(string path, OnUploadSuccess? onSuccess, OnUploadFailure? onFailure)
    {
        UniformLogger.Debug(TAG, "UploadFile:" + path);
        var file = new ORNStorageFile(path);
        // The log of a login that has failed is to arrive, too.
        var name = file.GetFileNameForSign() is { Length: > 0 } known ? known : file.MakeName("");
        Upload(new ORNStorageFile(name, null, path), name, ORNStorageShelfTime.THIRTY_DAYS, new CDNUploaderListener(onSuccess, onFailure));
    }

    internal ILinkServiceBuilder CreateLinkServiceBuilder(string url) =>
        new LinkService.LinkServiceBuilder(new HTTPClient(taskManager)).SetLinkOption(new SingleLinkOption(url, taskManager));

    private static string Open(string setting) => AESHelper.AESDecrypt(ClientSettings.Get(setting), ClientSettings.Get("SDK_DEBUGGER_CIPHER"));

    private void Upload(ORNStorageFile file, string? name, ORNStorageShelfTime validity, ORNCDNUploaderListener listener)
    {
        if (string.IsNullOrEmpty(name))
        {
            listener.OnFailure(ORNError.Error(FileError, "no destination file name"));
            return;
        }
        listener.OnStart();
        new UploadStorageTask(taskManager, new StorageServiceDebug(this), listener).Execute(new UploadStorageTaskParams
        {
            SourceFileName = file.FilePath,
            DAY = (int)validity,
            DestFileName = name,
            Timestamp = ORNSDKContext.GetNowTimeStamp(),
            GameID = ComponentManager.SharedInstance.IsInited() ? ComponentManager.DataCenterCmpt().Configuration.GameId : ClientSettings.Get("SDK_DEMO_GAME_ID"),
            Sign = file.Signature,
        });
    }

    private sealed class StorageServiceDebug(DebugModelService owner) : StorageService
    {
        public override void Upload(Dictionary<string, string?> postParams, Dictionary<string, Dictionary<string, byte[]?>> postBytes, ORNCDNUploaderListener listener)
        {
            UniformLogger.Debug("StorageServiceDebug", "Upload");
            owner.CreateLinkServiceBuilder(owner.host + StoragePath).AddInterceptor(new APIVersionInterceptor("3"))
                .AddInterceptor(new APIGatewayDefaultHeadersInterceptor(owner.appId, owner.key)).SetMethod("POST")
                .SetMultiPartFormData(postBytes).SetBody(postParams).Build().Request(response => ProcessResult(response, listener));
        }
    }

    private sealed class CDNUploaderListener(OnUploadSuccess? onSuccess, OnUploadFailure? onFailure) : ORNCDNUploaderListener
    {
        public void OnStart() => UniformLogger.Debug(TAG, "start upload");

        public void OnProgress(long bytesTransferred, long totalByteCount)
        {
        }

        public void OnSuccess(string downloadURL)
        {
            UniformLogger.Debug(TAG, "upload OnSuccess :" + LogMask.Address(downloadURL));
            onSuccess?.Invoke(downloadURL);
        }

        public void OnFailure(ORNError ex)
        {
            UniformLogger.Debug(TAG, $"upload OnFailure :{ex.GetReadableUniqueCode()},{ex.GetMessage()}");
            onFailure?.Invoke(ex);
        }
    }
}
