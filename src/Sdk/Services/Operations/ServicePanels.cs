using System;
using Brimhold.Engine;
using ORN.Bridge.Common;
using ORN.Bridge.Error;

namespace Brimhold.Sdk.Services;

public delegate void ORNTSHShowResultDelegate(ORNModuleError error);

/// <summary>The customer service, with the page on which a player gives up his account.</summary>
public interface ORNTSHybrid
{
    /// <param name="showResultDelegate">Hears of a success before the panel is there.</param>
    void ShowPanel(ORNTSHShowResultDelegate? showResultDelegate);
    void ShowClosingAccount();
}

public interface ORNLiveChat
{
    void ShowPanel();
}

public interface ORNPrimeMembership
{
    void ShowPanel();
}

public interface ORNGameCommunity
{
    /// <param name="url">Empty for its first page.</param>
    void ShowPanel(string url);
}

/// <summary>The panels of the publisher's people. The phone's side shows them, as soon as it knows who is asking.</summary>
internal sealed class ServicePanels : ORNTSHybrid, ORNLiveChat, ORNPrimeMembership, ORNGameCommunity
{
    private const string Package = "com.orn.wrapper.sdk.module.operations.";

    public void ShowPanel(ORNTSHShowResultDelegate? showResultDelegate) => PlayerIdentity.Refresh(() =>
    {
        showResultDelegate?.Invoke(ORNModuleError.NoneError());
        Call("TSHHelper", "showPanel");
    });

    public void ShowClosingAccount() => Show("TSHHelper", "showClosingAccount");

    public void ShowPanel(string url) => Show("GameCommunityHelper", "showPanel", url);

    void ORNLiveChat.ShowPanel() => Show("LiveChatHelper", "showPanel");

    void ORNPrimeMembership.ShowPanel() => Show("PrimeMembershipHelper", "showPanel");

    internal static void Call(string helper, string method, params object?[] arguments)
    {
        try
        {
            using var target = new JavaClass(Package + helper);
            target.CallStatic(method, arguments);
        }
        catch (Exception e)
        {
            ORNBridgeLog.Error(helper, $"{method} failed: {e.Message}", e);
        }
    }

    private static void Show(string helper, string method, params object?[] arguments) => PlayerIdentity.Refresh(() => Call(helper, method, arguments));
}
