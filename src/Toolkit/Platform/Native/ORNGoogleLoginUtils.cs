using System;
using System.Globalization;
using Brimhold.Engine;
using ORN.Modules.ClientPerformanceDiagnosis;
using ORN.Modules.ClientPerformanceDiagnosis.Client;

namespace Plateform;

/// <param name="activityResultCode">0 when the player has changed his mind.</param>
/// <param name="token">Empty without an account.</param>
public delegate void GoogleTokenListener(int activityResultCode, string? token);

/// <summary>Asks the phone for the player's account at its store.</summary>
[HiddenFromScripts]
public sealed class ORNGoogleLoginUtils
{
    private static ORNGoogleLoginUtils? instance;

    private readonly JavaClass utils = new("com.orn.sdk.unity.ORNGooglePlayLoginUtils");

    private ORNGoogleLoginUtils() => EngineLog.Write("ORNGoogleLoginUtils init");

    public static ORNGoogleLoginUtils ShareInstance() => instance ??= new ORNGoogleLoginUtils();

    /// <param name="listener">Called on the main thread.</param>
    public void FetchGooglePlayToken(GoogleTokenListener listener) => utils.CallStatic("fetchGoogleToken", new AndroidGoogleTokenListener(listener));

    /// <inheritdoc cref="FetchGooglePlayToken"/>
    public void FetchGooglePlayTokenLegacy(GoogleTokenListener listener) => utils.CallStatic("fetchGoogleTokenLegacy", new AndroidGoogleTokenListener(listener));
}

/// <summary>Brings the phone's answer to the main thread, and reports an attempt that led to nothing.</summary>
[HiddenFromScripts]
public sealed class AndroidGoogleTokenListener(GoogleTokenListener? listener)
    : JavaProxy("com.orn.sdk.unity.ORNGooglePlayLoginUtils$GoogleAccountTokenListener")
{
    private readonly CPDThirdPartyMetric metric = new(CPDThirdPartyScene.Google);

    public void onComplete(int activityResultCode, string? token)
    {
        EngineLog.Write($"onComplete code : {activityResultCode}");
        if (listener == null)
        {
            EngineLog.Error("onComplete m_metric is null");
            return;
        }
        try
        {
            metric.Message = activityResultCode.ToString(CultureInfo.InvariantCulture);
            metric.Category = activityResultCode == 0 ? CPDGeneralCategory.GeneralCancel
                : string.IsNullOrEmpty(token) ? CPDGeneralCategory.GeneralFailed : CPDGeneralCategory.GeneralSuccess;
            if (metric.Category != CPDGeneralCategory.GeneralSuccess)
                ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis()?.GameSceneDiagnosis()?.Send(metric);
        }
        catch (Exception e)
        {
            EngineLog.Error("AndroidGoogleTokenListener onComplete exception : " + e.Message);
        }
        KungfuInstance.Get().RunInMainThread(() => listener(activityResultCode, token));
    }
}
