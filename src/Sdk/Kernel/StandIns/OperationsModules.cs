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

    /// <summary>There is nothing to prepare yet.</summary>
    public static void Prepare()
    {
    }

    public static ORNOperationsModule Get() => module;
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
