using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Brimhold.Sdk.Services;
using ORN.Base.Foundation.Helper;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Matcher;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.URLBundle.Delegate;

namespace ORN.Modules.URLBundle
{
    /// <summary>Knows the pages on which players talk to each other and to the publisher.</summary>
    public interface ORNURLBundle
    {
        void ForumURL(ORNURLBundleResultDelegate? resultDelegate);

        /// <summary>Where a player asks about what he has paid.</summary>
        void PaymentLivechatURL(ORNURLBundleResultDelegate? resultDelegate);
    }

    public static class Error
    {
        public const string ERROR_FOR_GET_SSOTOKEN = "370101";
    }
}

namespace ORN.Modules.URLBundle.Delegate
{
    /// <param name="error">If there is one, the page won't know the player.</param>
    /// <param name="url">Always an address.</param>
    public delegate void ORNURLBundleResultDelegate(ORNError error, string url);
}

namespace ORN.Modules.URLBundle.Extended
{
    /// <inheritdoc/>
    public class ORNURLBundleImpl : AbstractModuleBase, ORNURLBundle
    {
        private const string TAG = "ORNURLBundle";

        private readonly IURLMatcher urlMatcher = ComponentManager.ServiceCmpt().GetWebUrl("goto");

        private delegate string SuccessDelegate(string? ssotoken);

        public override void Destroy()
        {
        }

        public virtual void ForumURL(ORNURLBundleResultDelegate? resultDelegate) =>
            Request(resultDelegate, token => FormatURL("/game/forum/" + Configuration.GameId, ("sso_token", Escape(token)), ("reset_access_mode", "1")));

        public virtual void PaymentLivechatURL(ORNURLBundleResultDelegate? resultDelegate) =>
            Request(resultDelegate, token => FormatURL($"/game/livechat/{Configuration.GameId}/payment",
                ("sso_token", Escape(token)), ("game_info", GetGameInfo()), ("reset_access_mode", "1")));

        private void Request(ORNURLBundleResultDelegate? resultDelegate, SuccessDelegate format)
        {
            if (CurrentSession == null)
            {
                Tell(ORNError.Error(Error.ERROR_FOR_GET_SSOTOKEN), format(""));
                return;
            }
            ComponentManager.SessionCmpt().RequestSSOTokenForWeb("ORNSDK_URL_BUNDLE", (refusal, token) =>
                Tell(refusal.IsNone() ? ORNError.NoneError() : ORNError.Error(Error.ERROR_FOR_GET_SSOTOKEN, refusal.GetError()), format(token)));

            void Tell(ORNError error, string url) => GameCallback.Tell(TAG, error, () => resultDelegate?.Invoke(error, url));
        }

        /// <param name="query">Values stand there as they are sent.</param>
        private string FormatURL(string resource, params IEnumerable<(string Name, string Value)> query) =>
            $"{urlMatcher.URL()}{resource}?{string.Join('&', query.Select(one => $"{one.Name}={one.Value}"))}";

        private static string Escape(string? value) => Uri.EscapeDataString(value ?? "");

        /// <summary>Spares the player questions about his device.</summary>
        private static string GetGameInfo()
        {
            try
            {
                var info = $"version:{AppInfoHelper.GetAppVersionName()}#{AppInfoHelper.GetAppVersionCode()};"
                    + $"device:{DeviceInfoHelper.GetManufacturer()},{DeviceInfoHelper.GetModel()},{DeviceInfoHelper.GetDeviceDisplay()};"
                    + $"os:{DeviceInfoHelper.GetOsVersionName()};network:{DeviceInfoHelper.GetNetworkState()}";
                return URLEncodeHelper.EscapeURL(info, false, Encoding.UTF8);
            }
            catch (Exception e)
            {
                UniformLogger.Warn(TAG, e.Message, e);
                return "";
            }
        }
    }
}
