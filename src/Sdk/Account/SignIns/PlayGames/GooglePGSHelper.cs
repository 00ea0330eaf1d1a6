using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Account;

/// <param name="errorMsg">In the phone's own words; empty without an error.</param>
public delegate void OnIsAuthenticatedDelegate(ORNError error, string errorMsg, bool authenticated);

public delegate void OnSignInDelegate(ORNError error, bool authenticated);

/// <inheritdoc cref="OnIsAuthenticatedDelegate"/>
/// <param name="profileResult">null after a failure</param>
public delegate void OnGetGooglePGSAuthenticationProfileDelegate(ORNError error, string errorMsg, GooglePGSAuthenticationProfileResult? profileResult);

/// <summary>What a platform knows of Play Games.</summary>
public interface IGooglePGSHelper
{
    void Init(string? googlePGSWebClientId);
    bool HasInstalled();
    void IsAuthenticated(OnIsAuthenticatedDelegate completion);
    void GetGooglePGSAuthenticationProfile(OnGetGooglePGSAuthenticationProfileDelegate completion);
    void SignIn(OnSignInDelegate completion);
}

/// <inheritdoc cref="IGooglePGSHelper"/>
public class GooglePGSHelper
{
    private readonly IGooglePGSHelper googlePGSHelper;

    public GooglePGSHelper(string? googlePGSWebClientId)
    {
        var other = new GooglePGSHelperOther();
        googlePGSHelper = ORNPlatformActivator.SelectInstance<IGooglePGSHelper>(new GooglePGSHelperAndroid(), other, other, other, other)!;
        googlePGSHelper.Init(googlePGSWebClientId);
    }

    public bool HasInstalled() => googlePGSHelper.HasInstalled();
    public void IsAuthenticated(OnIsAuthenticatedDelegate completion) => googlePGSHelper.IsAuthenticated(completion);

    public void GetGooglePGSAuthenticationProfile(OnGetGooglePGSAuthenticationProfileDelegate completion) =>
        googlePGSHelper.GetGooglePGSAuthenticationProfile(completion);

    public void SignIn(OnSignInDelegate completion) => googlePGSHelper.SignIn(completion);
}

/// <summary>There is no Play Games, so nobody is signed in.</summary>
public class GooglePGSHelperOther : IGooglePGSHelper
{
    public virtual void Init(string? googlePGSWebClientId) => UniformLogger.Error("GooglePGSHelperOther", "Init failed, unsupported platform.");
    public virtual bool HasInstalled() => false;
    public virtual void IsAuthenticated(OnIsAuthenticatedDelegate completion) => completion(ORNError.NoneError(), "", false);
    public virtual void GetGooglePGSAuthenticationProfile(OnGetGooglePGSAuthenticationProfileDelegate completion) => completion(ORNError.NoneError(), "", null);
    public virtual void SignIn(OnSignInDelegate completion) => completion(ORNError.NoneError(), false);
}

/// <summary>Asks the phone. Where its side can't be made, the answers are those of a phone without Play Games.</summary>
public sealed class GooglePGSHelperAndroid : GooglePGSHelperOther
{
    private const string TAG = "GooglePGSHelperAndroid", Helper = "com.orn.wrapper.sdk.account.googlepgs.ORNGooglePGSHelper";

    private JavaObject? pgsClient;

    private static EventComponent Events => ComponentManager.EventCmpt();

    public override void Init(string? googlePGSWebClientId)
    {
        try
        {
            pgsClient = new JavaObject(Helper, googlePGSWebClientId ?? "");
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "Play Games can't be used: check the settings of its provider", e);
        }
    }

    public override bool HasInstalled() => pgsClient?.Call<bool>("hasInstalled") ?? false;

    public override void IsAuthenticated(OnIsAuthenticatedDelegate completion)
    {
        if (pgsClient == null)
            base.IsAuthenticated(completion);
        else
            pgsClient.Call("isAuthenticated", new OnAuthenticateListener((error, message, authenticated) => completion(error, message, authenticated is true)));
    }

    public override void SignIn(OnSignInDelegate completion)
    {
        if (pgsClient == null)
        {
            base.SignIn(completion);
            return;
        }
        pgsClient.Call("signIn", new GooglePGSOnSignInListener((error, message, authenticated) =>
        {
            UniformLogger.Debug(TAG, $"isAuthenticated：{authenticated}");
            if (error.IsOccurred())
            {
                UniformLogger.Warn(TAG, "signinGooglePGS" + message);
                Events.LogPGSCallSignin(message);
            }
            completion(error, authenticated is true);
        }));
    }

    public override void GetGooglePGSAuthenticationProfile(OnGetGooglePGSAuthenticationProfileDelegate completion)
    {
        if (pgsClient == null)
        {
            base.GetGooglePGSAuthenticationProfile(completion);
            return;
        }
        UniformLogger.Info(TAG, "RequestServerSideAccess");
        pgsClient.Call("requestServerSideAccess", new OnRequestServerSideAccessListener((error, message, code) =>
        {
            if (error.IsNone())
            {
                ReadPlayer(pgsClient, code as string, completion);
                return;
            }
            UniformLogger.Warn(TAG, "requestServerSideAccess" + message);
            Events.LogPGSCallRequestserversideaccess(message);
            completion(error, message, null);
        }));
    }

    private static void ReadPlayer(JavaObject pgsClient, string? authCode, OnGetGooglePGSAuthenticationProfileDelegate completion) =>
        pgsClient.Call("getPlayer", new OnGetPlayerListener((error, message, player) =>
        {
            if (error.IsNone() && player is JavaObject known)
            {
                completion(ORNError.NoneError(), "", new GooglePGSAuthenticationProfileResult
                {
                    AuthCode = authCode,
                    PlayerId = known.Call<string?>("getPlayerId"),
                    Title = known.Call<string?>("getTitle"),
                    DisplayName = known.Call<string?>("getDisplayName"),
                    RetrievedTimestamp = known.Call<long>("getRetrievedTimestamp"),
                });
                return;
            }
            UniformLogger.Warn(TAG, "getPlayer" + message);
            Events.LogPGSCallGetplayer(message);
            completion(error, message, null);
        }));

    /// <summary>The phone answers on a thread of its own. Everything that follows happens on the main thread.</summary>
    private abstract class Listener(string interfaceName, string tag, Action<ORNError, string, object?> completion) : JavaProxy($"{Helper}${interfaceName}")
    {
        protected void Post(JavaObject exception, JavaObject? rawException, object? result) =>
            MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
            {
                UniformLogger.Debug(tag, "onComplete");
                using (exception)
                using (rawException)
                using (result as IDisposable)
                    completion(ErrorHelper.Map(exception) ?? ORNError.Error(AccountErrors.Unexpected), rawException?.Call<string?>("getMessage") ?? "", result);
            }));
    }

    private sealed class OnAuthenticateListener(Action<ORNError, string, object?> completion)
        : Listener(nameof(OnAuthenticateListener), nameof(OnAuthenticateListener), completion)
    {
        public void onComplete(JavaObject exception, JavaObject? rawException, bool result) => Post(exception, rawException, result);
    }

    private sealed class GooglePGSOnSignInListener(Action<ORNError, string, object?> completion)
        : Listener("OnSignInListener", nameof(GooglePGSOnSignInListener), completion)
    {
        public void onComplete(JavaObject exception, JavaObject? rawException, bool result) => Post(exception, rawException, result);
    }

    private sealed class OnRequestServerSideAccessListener(Action<ORNError, string, object?> completion)
        : Listener(nameof(OnRequestServerSideAccessListener), nameof(OnRequestServerSideAccessListener), completion)
    {
        public void onComplete(JavaObject exception, JavaObject? rawException, string? result) => Post(exception, rawException, result);
    }

    private sealed class OnGetPlayerListener(Action<ORNError, string, object?> completion)
        : Listener(nameof(OnGetPlayerListener), nameof(OnGetPlayerListener), completion)
    {
        public void onComplete(JavaObject exception, JavaObject? rawException, JavaObject? result) => Post(exception, rawException, result);
    }
}
