using System;
using ORN.Core;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Remembers when the session was last stored, so that its key is renewed once a day and no more often.</summary>
public class ORNSessionProfile
{
    private const string LastRefresh = "orn.sdk.account.last.refresh.session.timestamp";
    private const long Day = 86400;

    /// <param name="timestamp">In Unix seconds.</param>
    public void SaveLastRefreshSessionTimestamp(long timestamp) => LocalStorage.WriteLong(LastRefresh, timestamp);

    /// <returns>0 when none was stored, or none can be read</returns>
    public long ReadLastRefreshSessionTimestamp()
    {
        try
        {
            return LocalStorage.ReadLong(LastRefresh);
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            UniformLogger.Warn("ORNSessionProfile", "The time of the last renewal can't be read", e);
            return 0;
        }
    }

    public bool ShouldNeedRenewSession()
    {
        var sinceThen = ORNSDKContext.GetNowTimeStamp() - ReadLastRefreshSessionTimestamp();
        // A clock that ran ahead at one login would otherwise put the renewal off until the key has run out.
        return sinceThen is < 0 or >= Day;
    }
}
