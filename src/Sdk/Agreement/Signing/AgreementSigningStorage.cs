using Brimhold.Engine;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Remembers when a player has signed last, in Unix seconds. 0 is never.</summary>
public class AgreementSigningStorage
{
    private const string TAG = "AgreementSigningStorage";

    public void UpdateLastSigningTimestamp(long time) => UpdateLastSigningTimestamp(time, GameUser.Current);

    public void UpdateLastSigningTimestamp(long time, GameUser owner)
    {
        LocalStorage.WriteLong(LastSigningTimestampKey(owner), time);
        Preferences.Save();
    }

    public long GetLastSigningTimestamp() => LocalStorage.ReadLong(LastSigningTimestampKey());

    public string LastSigningTimestampKey() => LastSigningTimestampKey(GameUser.Current);

    private static string LastSigningTimestampKey(GameUser owner)
    {
        var key = $"orn.sdk.agreement.last.signing.timestamp.v2._{owner.GameId}_{owner.UserId}";
        UniformLogger.Debug(TAG, "LastSigningTimestampKey : " + key);
        return key;
    }
}
