using System;
using Brimhold.Engine;
using ORN.Core.Components;
using ORN.Core.Components.Service.Request.API.Client;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>Has the phone show the page. It asks for the player's token when it needs it.</summary>
public class RealNameVerificationPanelAndroid : IRealNameVerificationPanel
{
    private readonly JavaClass realNameVerificationPanelHelper = new("com.orn.wrapper.sdk.realname.ORNRealNameVerificationPanelHelper");

    public void Init(ORNConfiguration configuration)
    {
    }

    public void Show(string accessKey, string mID, string gID, string family, VerificationPanelDelegate? verificationPanelDelegate) =>
        realNameVerificationPanelHelper.CallStatic("showPanel", accessKey, mID, gID, family, WebviewTexts.Make(), UserAgentGenerator.Generate(),
            new ORNRealNameVerificationDelegateAndroid(), new ORNVerificationPanelListenerAndroid(verificationPanelDelegate));

    public void Close() => realNameVerificationPanelHelper.CallStatic("closePanel");
}

/// <summary>Gives the phone's page the player's token. The phone asks on a thread of its own.</summary>
public abstract class PageTokenProxy(string interfaceName, string tag) : JavaProxy(interfaceName)
{
    public void getSSOToken(JavaObject listener) => MainThread.Post(() =>
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb(tag, (_, token) => listener.Call("onGotten", token ?? "")));
}

/// <summary>Hears from the phone that its page is closed, on a thread of its own.</summary>
public abstract class PageCloseProxy(string interfaceName, Action<ORNError>? closed) : JavaProxy(interfaceName)
{
    public void onClose()
    {
        if (closed != null)
            MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => closed(ORNError.NoneError())));
    }
}

public sealed class ORNRealNameVerificationDelegateAndroid()
    : PageTokenProxy("com.orn.wrapper.sdk.realname.ORNRealNameVerificationDelegate", ORNRealNameVerification.TokenTag);

public sealed class ORNVerificationPanelListenerAndroid(VerificationPanelDelegate? verificationPanelDelegate)
    : PageCloseProxy("com.orn.wrapper.sdk.realname.listener.ORNVerificationPanelListener", error => verificationPanelDelegate?.Invoke(error));
