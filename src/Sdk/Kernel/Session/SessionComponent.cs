using ORN.Core.Components.VO;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Session;

/// <summary>The kernel's door to the player's login. The login itself is the account module's.</summary>
public class SessionComponent : IComponent
{
    private const string TAG = "SessionComponent", LastLogin = "orn.sdk.last_login.userid";

    private ISessionCompatProxy? sessionCompatProxy;

    /// <summary>null while the SDK isn't running.</summary>
    public ISession? CurrentSession => sessionCompatProxy?.GetSession();

    /// <summary>Known from one run to the next.</summary>
    public string GetLastLoginUserId() => LocalStorage.ReadString(LastLogin);

    /// <summary>While the SDK isn't running nobody answers.</summary>
    public void RequestSSOTokenForWeb(string tag, RequestWebSSOTokenCompleteDelegate? handler) => sessionCompatProxy?.RequestSSOTokenForWeb(tag, handler);

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        sessionCompatProxy = parameters.SessionCompatProxy;
        if (sessionCompatProxy == null)
        {
            UniformLogger.Error(TAG, "sessionCompatProxy is null");
            return;
        }
        sessionCompatProxy.Init(parameters.Configuration);
        if (CurrentSession?.GetUserId() is { Length: > 0 } user && GetLastLoginUserId().Length == 0)
            LocalStorage.WriteString(LastLogin, user);
    }

    public void OnInitialized() => UniformLogger.Debug(TAG, "Last login user id：" + GetLastLoginUserId());

    public void Reset()
    {
        sessionCompatProxy?.Reset();
        sessionCompatProxy = null;
    }

    public void OnUserIdChanged(string oldOne, string newOne) => LocalStorage.WriteString(LastLogin, newOne);
}
