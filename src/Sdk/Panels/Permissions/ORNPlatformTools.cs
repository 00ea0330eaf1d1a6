namespace Brimhold.Sdk.Panels;

/// <summary>Asks the player whether the game may show him notices outside its window.</summary>
public interface ORNPlatformTools
{
    void SetDelegate(ORNRequestPermissionUIDelegate? uiDelegate);

    /// <summary>Explains first, then lets the system ask. A later request takes over the answer of the dialog that is open.</summary>
    void ShowRequestPostNotificationsPermissionUI(ORNOnRequestPermissionResultListener? listener);

    bool HasPostNotificationsPermission();
}

/// <summary>Hears one answer to each request.</summary>
public interface ORNOnRequestPermissionResultListener
{
    void OnPermissionGranted();
    void OnPermissionDenied();

    /// <summary>The system won't ask again.</summary>
    void OnPermissionDeniedAndNoAsked();

    /// <summary>The player went to the system's settings; what he does there nobody hears.</summary>
    void OnGotoPermissionSettingPage();
}

/// <summary>What the phone's side answers.</summary>
public interface ORNWrapperOnRequestPermissionResultCallback
{
    void OnPermissionGranted();
    void OnPermissionDenied();
    void OnPermissionDeniedAndNoAsked();

    /// <summary>The system no longer asks: only its settings help.</summary>
    void OnGotoPermissionSettingPage();
}

/// <summary>What the two dialogs of a request say.</summary>
public sealed record ORNRequestPermissionLabel(string? Title, string MessageForShowSystemPermissionDialog, string MessageForGoSystemPermissionSettingsDialog);
