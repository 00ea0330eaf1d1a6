using System.Collections.Generic;
using Brimhold.Sdk.Services;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Core.UI;

namespace Brimhold.Sdk.Account;

public delegate void ORNShowLoginFailureAlertAction();

public interface ORNStartQuickLoginUIListener
{
    void OnLoggedIn(ORNSession session);
    void OnError(ORNError error, ORNShowLoginFailureAlertAction? alertAction);
}

/// <summary>Where a ban was met.</summary>
public enum ScenarioOnBanned
{
    Switching = 0,
    General = 1,
    None = 2,
}

public interface ORNGlobalSessionErrorListener
{
    void OnSessionInvalidated(ORNError error, ORNSession previousSession);
    void OnBanned(ORNSession previousSession, ScenarioOnBanned scenario, string bannedUserId);
}

/// <summary>Also gets an action that shows the SDK's own notice.</summary>
public interface ORNGlobalSessionErrorUIListener
{
    void OnSessionInvalidated(ORNError error, ORNSession previousSession, ORNUIGeneralAction showNotice);
    void OnBanned(ORNSession previousSession, ORNUIGeneralAction showNotice, ScenarioOnBanned scenario, string bannedUserId);
}

public interface ORNAccountManagerGuidelineCompatProxy
{
    List<ORNLoginType> GetSupportedLoginTypes();
}

public interface ORNThirdAccountProfileDelegate;

public interface ORNAccountManagementGuideline;

/// <summary>Nobody can log in yet, which callers hear at once.</summary>
public class ORNAccountManagementGuidelineImpl(ORNConfiguration configuration) : ORNAccountManagementGuideline
{
    public ORNGlobalSessionErrorListener? globalSessionErrorListener;
    public ORNGlobalSessionErrorUIListener? globalSessionErrorUIListener;

    public ORNConfiguration Configuration { get; } = configuration;

    public void StartQuickLogin(ORNStartQuickLoginUIListener? listener) => listener?.OnError(ORNError.Error("no_login"), null);

    public void Destroy()
    {
    }
}

/// <summary>A sign-in on another platform.</summary>
public abstract class ORNThirdPartyAuthorizationProfile;

/// <summary>The characters that an account of the publisher manages.</summary>
public class ORNSelfManagedCharacterResult
{
    public List<string> UserIds = [];

    /// <summary>How many it may have.</summary>
    public int Limit;

    /// <summary>With which to log in to one of them.</summary>
    public ORNThirdPartyAuthorizationProfile? Profile;
}

public class AccountDataCenter
{
    public List<ORNLoginType> clientSupportLoginTypes = [];
}

/// <summary>Knows the stored session and makes no other.</summary>
public class ORNSessionManager
{
    private ORNSession? currentSession;

    public ISessionLocalStorage SessionLocalStorage { get; set; } = new SessionLocalStorage();

    public ORNSession CurrentORNSession
    {
        get => currentSession ??= SessionLocalStorage.Read();
        set
        {
            currentSession = value;
            SessionLocalStorage.Write(value);
        }
    }

    public void RestoreAsCurrent() => currentSession = SessionLocalStorage.Read();

    public void RequestSSOTokenForWeb(string tag, ORNRequestWebSSOTokenCompleteDelegate? completeDelegate) =>
        completeDelegate?.Invoke(ORNError.Error("no_login"), "");
}

public interface ORNAccountUI;

public class ORNAccountUIImpl : FutureModule, ORNAccountUI
{
    public void SetGuidelineCompatProxy(ORNAccountManagerGuidelineCompatProxy proxy)
    {
    }

    public void SetThirdAccountProfileDelegates(Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate> delegates)
    {
    }
}
