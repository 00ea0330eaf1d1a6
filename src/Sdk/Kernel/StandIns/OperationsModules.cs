using System;
using ORN.Bridge.Common;
using ORN.Bridge.Error;

namespace Brimhold.Sdk.Services;

/// <summary>Brings notices of the game to the phone.</summary>
public static class ORNPushNotificationKit
{
    /// <summary>Nobody sends any yet.</summary>
    public static void Prepare()
    {
    }
}

/// <summary>The people behind the game, as its players reach them.</summary>
public static class ORNOperationsKit
{
    private static readonly ORNOperationsModule module = new();

    public static void Prepare() => ORNBridge.RegisterModuleBridgeImp(new OperationsCommands());

    public static ORNOperationsModule Get() => module;

    /// <summary>Nobody can be reached yet, which callers hear at once: they keep the player waiting for the answer.</summary>
    private sealed class OperationsCommands : IORNSubModule
    {
        public string Name => "com.orn.sub.operations";
        public string[] Schemas => ["ornoperations"];

        public object? ExecuteBridgeCommand(string uri, object? param, ORNBridgeCallback? callback)
        {
            if (uri.EndsWith("/contact_customer_service", StringComparison.Ordinal))
                callback?.Invoke(false);
            else if (uri.EndsWith("/show_ticket_service_panel", StringComparison.Ordinal))
                callback?.Invoke(ORNModuleError.NoneError());
            return null;
        }

        public bool Destroy() => true;
    }
}

public delegate void ORNOnImageCropperPreparedCallback(ORNModuleError error);

public class ORNDidSetupImageCropperUIListener;

public class ORNOperationsModule
{
    private readonly ORNOperationsImpl operations = new();

    public ORNOperations GetPreparedOperations() => operations;

    /// <summary>Pictures can't be cut out yet.</summary>
    public void PrepareMarloImageCropper(ORNOnImageCropperPreparedCallback? onPrepared, ORNDidSetupImageCropperUIListener? uiListener) =>
        onPrepared?.Invoke(ORNModuleError.NoneError());
}

public interface ORNOperations
{
    ORNTSHybrid TicketService();
    ORNLiveChat LiveChat();
    ORNPrimeMembership PrimeMembership();

    /// <param name="set">Panels open over the game, not in a window of their own.</param>
    void SetIntentModel(bool set);
}

public delegate void ORNTSHShowResultDelegate(ORNModuleError error);

public interface ORNTSHybrid
{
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

/// <summary>None of its panels is there yet.</summary>
public class ORNOperationsImpl : ORNOperations, ORNTSHybrid, ORNLiveChat, ORNPrimeMembership
{
    public ORNTSHybrid TicketService() => this;
    public ORNLiveChat LiveChat() => this;
    public ORNPrimeMembership PrimeMembership() => this;

    public void SetIntentModel(bool set)
    {
    }

    public void ShowPanel(ORNTSHShowResultDelegate? showResultDelegate) => showResultDelegate?.Invoke(ORNModuleError.Error("no_service"));

    public void ShowPanel()
    {
    }

    public void ShowClosingAccount()
    {
    }
}
