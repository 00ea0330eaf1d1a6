/*
 * Fits a PageView to the browser interface that the page panels use. Calls such as SetUrl and
 * GoBack go to the view, and Awake ties the view's events to the listeners and functions stored
 * here. A load ends in Finish, with empty text for success or a message for failure. Pages on the
 * family's own domain, reached over https, are loaded with the shared Headers; others get none.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.UI;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Foundation.Web;

/// <summary>The browser of the page panels: pages as texts.</summary>
[Needs(typeof(PageView))]
public class ORNBrowserView : ORNWindowsWebViewUIComponent
{
    private const string TAG = "ORNBrowserView";

    private readonly Dictionary<string, ORNCommonBrowerJSCallback> functions = [];
    private Action? whenLoaded, navStateChange;
    private Action<string>? load, fetchError;

    /// <summary>For the first page of each panel, if it is one of the family's. They say who looks at it, which is enough to log in as a guest.</summary>
    internal static Dictionary<string, string> Headers { get; } = [];

    /// <summary>
    /// Looked up at first use and then kept, so the members don't depend on Awake having run. The
    /// Needs attribute names the component it relies on.
    /// </summary>
    private PageView View => field ??= GetComponent<PageView>()!;

    public override string GetName() => "Brimhold page view";

    public override void WhenLoaded(Action listener) => whenLoaded = listener;
    public override void OnLoad(Action<string> listener) => load += listener;
    public override void OnNavStateChange(Action listener) => navStateChange += listener;
    public override void OnFetchError(Action<string> listener) => fetchError += listener;

    /// <summary>
    /// An https address on a host that the family's domain covers gets Headers. The same host over
    /// http gets null, as does a foreign one.
    /// </summary>
    public override void SetUrl(string url) => View.Load(url, MayKnowThePlayer(url) ? Headers : null);
    public override string GetUrl() => View.Address;
    public override string GetTitle() => View.Title;
    public override void GoBack() => View.GoBack();
    public override bool CanGoBack() => View.CanGoBack;
    /// <summary>
    /// A product named Game in version 1.2 gives "Game/1.2".
    /// </summary>
    public override string GetDefaultUserAgent() => $"{Application.ProductName}/{Application.Version}";
    public override void SetUserAgent(string userAgent) => View.UserAgent = userAgent;
    public override void UnloadNative() => View.Stop();

    public override bool RegisterFunction(string name, ORNCommonBrowerJSCallback callback)
    {
        // A second registration under the same name replaces the first, and the result is true
        // either way.
        functions[name] = callback;
        return true;
    }

    /// <summary>No script runs here, so there is nobody to call.</summary>
    public override void CallFunction(string functionName, List<string> arguments) => UniformLogger.Debug(TAG, $"No page can take the call of {functionName}");

    protected override void Awake()
    {
        // The lambdas read the listener fields when an event comes, so listeners added after Awake
        // are heard too.
        View.Navigated += () => navStateChange?.Invoke();
        View.PageFinished += (_, _) => Finish("");
        View.LoadingFailed += (address, text) =>
        {
            // Fetch listeners hear of a failure before the load listeners do. The code is the same
            // for each failure; the view's own text is in message.
            fetchError?.Invoke(new JObject { ["error"] = "ERR_UNKNOWN", ["url"] = address, ["message"] = text }.ToString(Formatting.None));
            Finish(text);
        };
        // Looks the name up at each call, so functions may be registered while a page is open. An
        // unknown name is only logged.
        View.FunctionCalled = (name, arguments) =>
        {
            if (functions.TryGetValue(name, out var function))
                function(arguments);
            else
                UniformLogger.Debug(TAG, $"A page calls {name}, which nobody has registered");
        };
    }

    /// <summary>
    /// Text that is no absolute address gives false. So does a configuration without a family or
    /// entity, because the null from the chain is not equal to true.
    /// </summary>
    private static bool MayKnowThePlayer(string url) => Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme == Uri.UriSchemeHttps
        && ComponentManager.DataCenterCmpt().Configuration.Family?.Entity?.Domain.Has(address.Host) == true;

    private void Finish(string error)
    {
        // Load listeners get the result first, then whenLoaded runs, after a failure as well.
        load?.Invoke(error);
        whenLoaded?.Invoke();
    }
}
