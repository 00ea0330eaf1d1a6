using System.Collections.Generic;
using Brimhold.Sdk.Account;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Session;

/// <summary>Owns what belongs to the player's account: the ways to log in, the session and what is bound to it.</summary>
public class ORNAccountModule : CompatProxyModuleBase
{
    private static ORNAccountModule? instance;

    public ORNAccountModule(ORNConfiguration configuration) : base(configuration)
    {
        Guideline = new ORNAccountManagementGuidelineImpl(configuration);
        instance = this;
    }

    public ORNAccountManagementGuidelineImpl Guideline { get; set; }
    public ORNSessionManager SessionManager { get; } = new();
    public AccountDataCenter DataCenter { get; } = new();

    /// <summary>The one made last; null before the SDK's first start.</summary>
    public static ORNAccountModule? SharedInstance() => instance;

    public override void OnInit()
    {
    }

    public override void OnInitialized()
    {
    }

    /// <summary>The SDK has ended, or has started anew with another module: late answers are nobody's any more.</summary>
    internal bool IsDestroyed { get; private set; }

    public override void Destroy()
    {
        IsDestroyed = true;
        SessionManager.Close();
        Guideline.Destroy();
    }

    /// <param name="types">Kept as it is, not copied.</param>
    public void SetSupportedLoginTypes(List<ORNLoginType> types) => DataCenter.clientSupportLoginTypes = types;

    public ISessionCompatProxy CreateSessionCompatProxy() => new SessionCompatProxy(SessionManager);

    public sealed class SessionCompatProxy(ORNSessionManager sessionManager) : ISessionCompatProxy
    {
        public void Init(ORNConfiguration configuration) => sessionManager.RestoreAsCurrent();

        /// <summary>The player stays logged in.</summary>
        public void Reset() => UniformLogger.Debug("ORNAccountModule", "reset session");

        public ISession GetSession() => sessionManager.CurrentORNSession;

        public void RequestSSOTokenForWeb(string tag, RequestWebSSOTokenCompleteDelegate? handler) =>
            sessionManager.RequestSSOTokenForWeb(tag, (error, token) => handler?.Invoke(new RequestWebSSOTokenError(error), token));
    }
}
