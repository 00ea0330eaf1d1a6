using System.Globalization;
using ORN.Base.Foundation.Platform;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <param name="token">null or empty after a failure</param>
public delegate void ORNAccountWebTokenDelegate(ORNError error, string? token, bool isAccountNewlyCreated);

/// <summary>
/// Shows the sign-in of the publisher's own account as a platform does. Each completion is called once; one that still waits is cancelled by
/// the next sign-in.
/// </summary>
public interface IORNAccountLoginManagerHelper
{
    void Init(ORNConfiguration configuration);

    void EnterWeb(ORNConfiguration configuration, ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey,
        string deviceRegisterId, string uiid, string ua, int headerBackground, ORNFamilyProfile? family, ORNAccountWebTokenDelegate? completion,
        string? errorTip, string? errorReloadTip);

    void EnterNativeApp(ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey, ORNFamilyProfile? family,
        ORNAccountWebTokenDelegate? completion);
}

/// <inheritdoc cref="IORNAccountLoginManagerHelper"/>
public class ORNAccountLoginManagerHelper
{
    private readonly IORNAccountLoginManagerHelper helper;

    public ORNAccountLoginManagerHelper(ORNConfiguration configuration)
    {
        var windows = new ORNAccountLoginManagerHelperWindows();
        helper = ORNPlatformActivator.SelectInstance<IORNAccountLoginManagerHelper>(
            new ORNAccountLoginManagerHelperAndroid(), new ORNAccountLoginManagerHelperIOS(), windows, windows, windows)!;
        helper.Init(configuration);
    }

    public void EnterWeb(ORNConfiguration configuration, ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey,
        string deviceRegisterId, string uiid, string ua, int headerBackground, ORNFamilyProfile? family, ORNAccountWebTokenDelegate? completion,
        string? errorTip, string? errorReloadTip)
    {
        UniformLogger.Debug("ORNPassportLoginManagerHelper", "EnterWeb");
        helper.EnterWeb(configuration, scenario, isForAudting, gameId, secretKey, deviceRegisterId, uiid, ua, headerBackground, family, completion,
            errorTip, errorReloadTip);
    }

    public void EnterNativeApp(ORNAccountScenario scenario, bool isForAudting, string gameId, string secretKey, ORNFamilyProfile? family,
        ORNAccountWebTokenDelegate? completion) => helper.EnterNativeApp(scenario, isForAudting, gameId, secretKey, family, completion);
}

/// <summary>How a sign-in to the publisher's own account fails.</summary>
internal static class PassportErrors
{
    public const string Unexpected = "114101", Cancelled = "114103", NoApp = "114106";

    /// <param name="raw">The code that the page or the phone has given.</param>
    public static ORNError FromRaw(string raw)
    {
        if (!int.TryParse(raw, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number))
        {
            UniformLogger.Error("ORNPassportLoginManagerHelper", "The sign-in has ended with an error that has no number");
            return ORNError.Error(Unexpected, ORNError.Error(raw));
        }
        var code = number switch
        {
            1001 => Cancelled,
            1002 => "114104",
            <= 900 => Unexpected,
            < 1000 => "114102",
            _ => "114105",
        };
        return ORNError.Error(code, ORNError.Error(raw));
    }
}
