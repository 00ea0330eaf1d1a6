using ORN.Core;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Holds the player's session, and keeps what is stored in step with it. Main thread only.</summary>
public class ORNSessionManager
{
    private const string TAG = "SessionComponent";

    /// <summary>In seconds: two days.</summary>
    private const long LongAgo = 172800;

    private readonly ORNSessionProfile profile = new();
    private ORNSession? currentSession;

    /// <summary>Logins are numbered as they begin: how many there were, and which one was taken up.</summary>
    private int lastLogin, takenLogin;

    private bool isClosed;

    public ISessionLocalStorage SessionLocalStorage { get; set; } = new SessionLocalStorage();

    /// <summary>Without a stored one it is empty, and not valid.</summary>
    public ORNSession CurrentORNSession
    {
        get
        {
            if (currentSession == null)
                RestoreAsCurrent();
            return currentSession!;
        }
        set => UpdateSession(value);
    }

    public void RestoreAsCurrent()
    {
        UniformLogger.Debug(TAG, "... RestoreAsCurrent");
        currentSession = SessionLocalStorage.Read();
        UniformLogger.Debug(TAG, "RestoreAsCurrent session exist");
        currentSession.DumpToLogCat();
    }

    public void UpdateSession(ORNSession session)
    {
        currentSession = session;
        StoreCurrentSession();
    }

    /// <returns>its number, for <see cref="TakeUp"/></returns>
    internal int BeginLogin() => ++lastLogin;

    /// <summary>Of logins that overlap, the one that began last stays: a late answer to another doesn't bring the player's former choice back.</summary>
    /// <returns>false when a later one has been taken up before</returns>
    internal bool TakeUp(ORNSession session, int login)
    {
        if (login < takenLogin)
            return false;
        takenLogin = login;
        UpdateSession(session);
        return true;
    }

    /// <summary>Puts the next renewal off for a day.</summary>
    public void StoreCurrentSession()
    {
        UniformLogger.Info(TAG, "StoreCurrentSession");
        if (Store())
            profile.SaveLastRefreshSessionTimestamp(ORNSDKContext.GetNowTimeStamp());
    }

    /// <summary>The next renewal stays when it is.</summary>
    public void StoreCurrentSSOToken()
    {
        UniformLogger.Info(TAG, "StoreCurrentSSOToken");
        Store();
    }

    /// <summary>The player must log in again; who he was stays known.</summary>
    public void SetSessionToExpire()
    {
        var session = CurrentORNSession;
        UniformLogger.Debug(TAG, $"session.getTimeToVerify(): {session.GetTimeToVerify()}");
        session.SetTimeToVerify(ORNSDKContext.GetNowTimeStamp() - LongAgo);
        StoreCurrentSession();
    }

    /// <summary>The server has refused the access key.</summary>
    public void InvalidateCurrentSession()
    {
        UniformLogger.Info(TAG, "invalidateCurrentSession");
        SetSessionToExpire();
    }

    /// <param name="tag">Who wants it, for the statistics.</param>
    public void RequestSSOTokenForWeb(string tag, ORNRequestWebSSOTokenCompleteDelegate? completeDelegate) =>
        new AccountProfileController().RequestSSOTokenForWeb(tag, (error, token) =>
        {
            StoreCurrentSSOToken();
            completeDelegate?.Invoke(error, token);
        });

    /// <summary>From now on another manager looks after the stored session, which may be another player's.</summary>
    internal void Close() => isClosed = true;

    private bool Store()
    {
        if (isClosed)
        {
            UniformLogger.Warn(TAG, "A session of before the SDK's end isn't stored");
            return false;
        }
        SessionLocalStorage.Write(CurrentORNSession);
        return true;
    }
}
