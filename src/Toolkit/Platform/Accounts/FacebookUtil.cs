using System.Security.Cryptography;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Modules.ClientPerformanceDiagnosis;
using ORN.Modules.ClientPerformanceDiagnosis.Client;

namespace Plateform;

/// <param name="idToken">A second token, which only some phones give.</param>
public delegate void FacebookLoginResultDelegate(ORNThirdPartyAccountProfileResult result, string token, string idToken);

/// <summary>Signs the player in with his Facebook account. One sign-in is under way at a time; its tokens never reach a log.</summary>
[HiddenFromScripts]
public static class FacebookUtil
{
    private const string Alphabet = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ1234567890-_.";

    private static FacebookLoginResultDelegate? loginResultDelegate;

    internal static FacebookClient Client { private get; set; } = new();

    public static void Init()
    {
        if (Client.IsInitialized)
        {
            Client.ActivateApp();
            return;
        }
        EngineLog.Write("facebook Init");
        Client.Initialize(OnInitialized, OnHideGame);
    }

    public static void Login(FacebookLoginResultDelegate resultDelegate)
    {
        loginResultDelegate = resultDelegate;
        if (!Client.IsInitialized)
        {
            EngineLog.Error("Facebook sdk is not Initialized!");
            resultDelegate(ORNThirdPartyAccountProfileResult.Error, "", "");
            return;
        }
        EngineLog.Write("facebook Login");
        Client.LogInWithReadPermissions(["public_profile", "email"], OnResult);
    }

    public static string GenerateRandomString(int length)
    {
        var text = new char[length];
        var random = RandomNumberGenerator.GetBytes(length);
        for (var i = 0; i < length; i++)
            text[i] = Alphabet[random[i] % Alphabet.Length];
        return new string(text);
    }

    private static void OnInitialized()
    {
        if (!Client.IsInitialized)
        {
            EngineLog.Write("There is no Facebook client on this device");
            return;
        }
        Client.ActivateApp();
        EngineLog.Write("facebook ActivateApp");
    }

    private static void OnHideGame(bool isGameShown)
    {
        EngineLog.Write("facebook OnHideUnity");
        Time.Scale = isGameShown ? 1 : 0;
    }

    private static void OnResult(FacebookLoginResult result)
    {
        if (result.IsLoggedIn)
        {
            loginResultDelegate?.Invoke(ORNThirdPartyAccountProfileResult.Success, result.AccessToken ?? "", "");
            Client.LogOut();
            return;
        }
        ORNClientPerformanceDiagnosisKit.GetPreparedClientPerformanceDiagnosis()?.GameSceneDiagnosis()?.Send(new CPDThirdPartyMetric(CPDThirdPartyScene.Facebook)
        {
            Category = result.IsCancelled ? CPDGeneralCategory.GeneralCancel : CPDGeneralCategory.GeneralFailed,
            Message = result.RawText,
        });
        EngineLog.Write("User cancelled login");
        loginResultDelegate?.Invoke(result.IsCancelled ? ORNThirdPartyAccountProfileResult.Canceled : ORNThirdPartyAccountProfileResult.Error, "", "");
    }
}
