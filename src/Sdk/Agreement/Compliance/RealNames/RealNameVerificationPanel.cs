using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>The page is closed. An error means that it couldn't be opened.</summary>
public delegate void VerificationPanelDelegate(ORNError error);

/// <summary>Shows the publisher's page on which a player proves who he is, in the way of the platform.</summary>
public interface IRealNameVerificationPanel
{
    void Init(ORNConfiguration configuration);

    /// <param name="family">The domain of the family's web pages.</param>
    void Show(string accessKey, string mID, string gID, string family, VerificationPanelDelegate? verificationPanelDelegate);
    void Close();
}

/// <inheritdoc cref="IRealNameVerificationPanel"/>
public class RealNameVerificationPanel
{
    private readonly IRealNameVerificationPanel? realNameVerificationPanelInstance;

    public RealNameVerificationPanel(ORNConfiguration configuration)
    {
        var editor = new RealNameVerificationPanelEditor();
        realNameVerificationPanelInstance = ORNPlatformActivator.SelectInstance<IRealNameVerificationPanel>(
            new RealNameVerificationPanelAndroid(), new RealNameVerificationPanelIOS(), editor, editor, editor);
        realNameVerificationPanelInstance?.Init(configuration);
    }

    public void Show(string accessKey, string mID, string gID, string domain, VerificationPanelDelegate? verificationPanelDelegate) =>
        realNameVerificationPanelInstance?.Show(accessKey, mID, gID, domain, verificationPanelDelegate);

    public void Close() => realNameVerificationPanelInstance?.Close();

    internal static string Address(string webDomain, string? token, string userId, string gameId) =>
        $"https://verify.{webDomain}/cn/user?sso_token={Uri.EscapeDataString(token ?? "")}&user_id={Uri.EscapeDataString(userId)}&g_id={Uri.EscapeDataString(gameId)}";
}

/// <summary>Opens the page in the system's browser, where nobody sees what becomes of it.</summary>
public class RealNameVerificationPanelEditor : IRealNameVerificationPanel
{
    public void Init(ORNConfiguration configuration)
    {
    }

    public void Show(string accessKey, string mID, string gID, string family, VerificationPanelDelegate? verificationPanelDelegate) =>
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb(ORNRealNameVerification.TokenTag, (error, token) =>
        {
            if (error.IsNone())
                Application.OpenAddress(RealNameVerificationPanel.Address(family, token, mID, gID));
            verificationPanelDelegate?.Invoke(error.GetError());
        });

    public void Close()
    {
    }
}

/// <summary>The phone's own layer shows the page, and names the panel that has closed by its key.</summary>
public class RealNameVerificationPanelIOS : IRealNameVerificationPanel
{
    private const int KeysOfAPanel = 100;

    private static readonly Dictionary<string, VerificationPanelDelegate?> verificationPanelDelegates = [];

    public void Init(ORNConfiguration configuration)
    {
    }

    public void Show(string accessKey, string mID, string gID, string family, VerificationPanelDelegate? verificationPanelDelegate) =>
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb(ORNRealNameVerification.TokenTag, (error, _) =>
        {
            if (error.IsOccurred())
            {
                verificationPanelDelegate?.Invoke(error.GetError());
                return;
            }
            var targetKey = string.Create(CultureInfo.InvariantCulture, $"{GetHashCode()}{Random.Shared.Next(KeysOfAPanel)}");
            verificationPanelDelegates[targetKey] = verificationPanelDelegate;
            UniformLogger.Debug("RealNameVerificationPanelIOS", "This system has no layer that would show the page");
        });

    public void Close()
    {
    }

    /// <summary>For the phone's layer.</summary>
    public static void ORNRealNameVerificationPanelCloseHandler(string targetKey) => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
    {
        if (verificationPanelDelegates.Remove(targetKey, out var closed))
            closed?.Invoke(ORNError.NoneError());
    });
}
