using System;
using Newtonsoft.Json;
using ORN.Base.Foundation;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Modules.AppConf.Internal
{
    /// <param name="appConfig">null after an error.</param>
    /// <param name="consumeTime">In milliseconds.</param>
    public delegate void AppConfLoadedDelegate(ORNError error, AppConfInternal? appConfig, long consumeTime);
}

namespace ORN.Modules.AppConf.Internal.Service
{
    /// <summary>Asks one address for a configuration.</summary>
    public sealed class AppConfService
    {
        private const string TAG = "AppConfService";
        private const string NoAnswer = "100104", OtherFailure = "100103", NoConfiguration = "100107";
        private const int Patience = 5000;

        /// <param name="appConfLoadedDelegate">Comes once; inside this call when there is no address to ask.</param>
        public IHTTPCall Load(string url, AppConfLoadedDelegate appConfLoadedDelegate)
        {
            var service = ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.AppConf, url)
                .SetMethod("GET").SetQuery(null).SetConnectTimeOut(Patience).AddInterceptor(new AppConfRequestCacheInterceptor()).Build();
            var start = SystemClockHelper.CurrentTimeMillis();
            return service.RequestUnpopular(response =>
            {
                var consumeTime = SystemClockHelper.CurrentTimeMillis() - start;
                var record = response.IsSuccess() ? Read(response, url) : null;
                appConfLoadedDelegate(record == null ? Judge(response) : ORNError.NoneError(), record, consumeTime);
            });
        }

        /// <summary>Other answers that a server, or somebody on the way, may give with a good status are reported.</summary>
        public bool IsResponseCorrect(HTTPIgnoreCaseHeader header, string responseString, string url)
        {
            var meta = header.GetValue(AppConfInternal.MetaHeader);
            if (IsConfiguration(meta, responseString))
                return true;
            UniformLogger.Error(TAG, $"The answer is no configuration: {responseString.Length} characters, x-orn-meta : {meta}");
            if (header.ContainsKey(AppConfInternal.MetaHeader) || responseString.Length == 0 || !IsJson(responseString))
                ComponentManager.EventCmpt().LogAppConfigDataIncorrect(responseString, meta, url);
            return false;
        }

        internal static bool IsConfiguration(string meta, string text) => meta.Length > 0 && IsJson(text);

        private static bool IsJson(string text)
        {
            try
            {
                JsonText.ParseObject(text);
                return true;
            }
            catch (JsonException)
            {
                return false;
            }
        }

        private AppConfInternal? Read(LinkResponse response, string url)
        {
            var headers = response.Headers ?? new();
            var text = response.Result ?? "";
            // A refusal may look like a configuration, too. It must not take the place of the kept one.
            if (response.ResponseCode == 401 || !IsResponseCorrect(headers, text, url))
                return null;
            try
            {
                return AppConfInternal.Create(headers, text, isBackUp: false);
            }
            catch (Exception e) when (e is FormatException or OverflowException)
            {
                UniformLogger.Error(TAG, "The configuration's header can't be read: " + headers.GetValue(AppConfInternal.MetaHeader), e);
                return null;
            }
        }

        private static ORNError Judge(LinkResponse response)
        {
            if (response.IsSuccess())
                return ORNError.Error(NoConfiguration);
            var error = response.HttpError is { } http
                ? ORNError.Error(NoAnswer, http.Message, ORNError.Error($"{http.BaseErrorCode}"))
                : ORNError.Error(OtherFailure, ORNError.Error("1001"));
            UniformLogger.Error(TAG, $"http is failed, {error.GetReadableUniqueCode()}, {error.GetMessage()}");
            return error;
        }
    }
}
