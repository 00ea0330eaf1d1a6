using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>This program has no such phone's side, which callers hear at once.</summary>
public sealed class ORNAccountLoginManagerHelperIOS : IORNAccountLoginManagerHelper
{
    public void Init(ORNConfiguration configuration)
    {
    }

    public void EnterWeb(ORNConfiguration configuration, ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey,
        string deviceRegisterId, string uiid, string ua, int headerBackground, ORNFamilyProfile? family, ORNAccountWebTokenDelegate? completion,
        string? errorTip, string? errorReloadTip) => Refuse(completion);

    public void EnterNativeApp(ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey, ORNFamilyProfile? family,
        ORNAccountWebTokenDelegate? completion) => Refuse(completion);

    private static void Refuse(ORNAccountWebTokenDelegate? completion)
    {
        UniformLogger.Warn("ORNAccountLoginManagerHelperIOS", "The phone's sign-in is missing");
        completion?.Invoke(SignInErrors.Make(PassportErrors.Unexpected), null, false);
    }
}
