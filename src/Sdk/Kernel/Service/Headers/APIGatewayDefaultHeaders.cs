using System;
using System.Collections.Generic;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using ORN.Base.Foundation.Helper;
using ORN.Core.Components.Service.Refactor.Module;
using ORN.Core.Configuration;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Core.Components.Service.Refactor.Module
{
    /// <summary>Signs a request for the gateway, over its headers, its address and the digest of its form.</summary>
    /// <param name="token">Names the key.</param>
    /// <param name="secretKey">Signs, and is never sent.</param>
    public class APIGatewayDefaultHeadersBuilder(string? gameId, string token, string secretKey, string? udid, string? uiid, ORNFamilyProfile? family)
    {
        private const string TAG = "APIGatewayDefaultHeadersBuilder";
        private const int MostHeaders = 10;

        public string? GetGameId() => gameId;

        /// <param name="date">By this device's clock; the server's time counts when it is known.</param>
        public virtual Dictionary<string, string> Build(IHTTPRequest request, DateTime date)
        {
            var headers = new Dictionary<string, string>(MostHeaders) { ["date"] = Now(date).ToString("R", CultureInfo.InvariantCulture) };
            if (request.GetMethod() != "GET" && Digest(request.GetBody()) is { } digest)
                headers["Digest"] = digest;
            if (udid != null)
                headers["x-orn-udid"] = udid;
            if (uiid != null)
                headers["x-orn-uiid"] = uiid;
            if (gameId != null)
                headers["x-orn-game-id"] = gameId;
            headers["x-orn-nonce"] = RandomHelper.RandomUint().ToString(CultureInfo.InvariantCulture);
            headers["x-orn-evo"] = "1;orn=s2";
            headers["Authorization"] = GenerateAuthorization(headers, request);
            headers["x-orn-trace-id"] = RandomHelper.GenerateRandom128bitNumber();
            if (family?.Entity?.Alias is { } alias)
                headers["x-orn-family"] = alias;
            return headers;
        }

        /// <param name="headers">All of them are signed, in their order.</param>
        public string GenerateAuthorization(Dictionary<string, string> headers, IHTTPRequest request)
        {
            if (request.GetURL() is not { } url)
            {
                UniformLogger.Error(TAG, "Generate authorization error,url is null.");
                return "";
            }
            StringBuilder names = new(128), text = new(512);
            foreach ((var name, var value) in headers)
            {
                var lower = name.ToLowerInvariant();
                names.Append(lower).Append(' ');
                text.Append(lower).Append(": ").Append(value).Append('\n');
            }
            // As it will be sent: on the way out the digits of escaped characters become upper-case letters.
            var parts = new Uri(url).PathAndQuery.Split('?');
            text.Append(request.GetMethod()).Append(' ').Append(parts[0]);
            if (parts.Length > 1)
                text.Append('?').Append(parts[1]);
            return $"hmac username=\"{token}\", algorithm=\"hmac-sha256\", headers=\"{names}request-line\", signature=\"{GetHmacAlgorithmResult(text.ToString(), secretKey)}\"";
        }

        /// <returns>empty text without a key, which the gateway refuses</returns>
        public static string GetHmacAlgorithmResult(string text, string key) =>
            key.Length == 0 ? "" : Convert.ToBase64String(HMACSHA256.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(text)));

        private static DateTime Now(DateTime date)
        {
            if (ComponentManager.SharedInstance.IsInited() && ComponentManager.ServerTimeCmpt() is var time && time.IsSynchronizedServerTime())
                return DateTimeHelper.GetUtcDateTimeFromMillisecondsTimestamp(time.GetSeverTimestamp());
            UniformLogger.Debug(TAG, "device date");
            return date;
        }

        /// <returns>null for bodies that aren't signed: only forms and empty ones are</returns>
        private static string? Digest(HTTPRequestBody? body)
        {
            byte[]? bytes = [];
            if (body is HTTPFormDataRequestBody and not HTTPMultipartFormDataRequestBody)
                bytes = ((HTTPFormDataRequestBody)body).GetDataEncodeContent() ?? [];
            else if (body != null)
                return null;
            return "SHA-256=" + Convert.ToBase64String(SHA256.HashData(bytes));
        }
    }
}

namespace ORN.Core.Components.Service.Refactor.Interceptor
{
    /// <summary>Signs requests last of all, each time that they are sent.</summary>
    public sealed class APIGatewayDefaultHeadersInterceptor : HTTPInterceptor
    {
        private readonly APIGatewayDefaultHeadersBuilder builder;

        /// <summary>With the game's own key.</summary>
        public APIGatewayDefaultHeadersInterceptor()
        {
            var data = ComponentManager.DataCenterCmpt();
            var game = data.Configuration;
            builder = new(game.GameId, game.GameId, game.SecretKey, data.GetUDID(), data.GetUIID(), game.Family);
        }

        /// <summary>With another key, for services that don't belong to the game.</summary>
        public APIGatewayDefaultHeadersInterceptor(string token, string key)
        {
            var data = ComponentManager.SharedInstance.IsInited() ? ComponentManager.DataCenterCmpt() : null;
            builder = new(data?.Configuration.GameId, token, key, data?.GetUDID(), data?.GetUIID(), data?.Configuration.Family);
        }

        public int Priority() => -100;

        public void InterceptRequest(IHTTPRequest request) => request.GetHeaders().AddHeaders(builder.Build(request, ORNSDKContext.GetNow()));
    }
}
