using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

public enum ORNKeyboardEvent
{
    None = 0,
    Escape = 1,
}

public delegate ORNKeyboardEvent ORNCustomKeyboardEventDelegate();

public interface IORNLoadingView
{
    void UpdateLoadingState(bool isLoading);
}

public interface IORNErrorView
{
    void ShowErrorMessage(string? title, string? content, string? errorCode, bool showClose);
    void ShowErrorMessage(ORNSimpleErrorDialogProvider provider);
}

public interface IORNToastView
{
    void ShowToast(string message);
}

/// <summary>The base of the SDK's behaviours: each knows the language and can show that it works, fails or has something to say.</summary>
public class ORNBaseBehaviour : Behaviour, IORNLoadingView, IORNErrorView, IORNToastView
{
    private ORNIWindowsWebViewUI? windowsWebViewUI;

    /// <summary>Asked in every frame, in place of the keyboard, whether the player wants to go back.</summary>
    public static ORNCustomKeyboardEventDelegate? CustomKeyboardEventDelegate { get; set; }

    public ORNCommonVirtualView VirtualView { get; set; } = new();

    public static string? GetI18NString(string key) => ORNUIFramework.Instance.GetI18NString(key);

    public static string? GetCurrentLanguage() => ORNUIFramework.Instance.GetCurrentLanguage();

    /// <summary>Those of inactive objects, too.</summary>
    public static Text[] GetAllText(Transform transform) => transform.GetComponentsInChildren<Text>(true);

    /// <summary>Always the same one, once there is one.</summary>
    public ORNIWindowsWebViewUI? GetWindowsWebViewUI() => windowsWebViewUI ??= ORNUIFramework.Instance.GetWindowsWebViewUI();

    public virtual void UpdateLoadingState(bool isLoading) => VirtualView.UpdateLoadingState(isLoading);

    public virtual void ShowErrorMessage(string? title, string? content, string? errorCode, bool showClose) =>
        VirtualView.ShowErrorMessage(title, content, errorCode, showClose);

    public virtual void ShowErrorMessage(ORNSimpleErrorDialogProvider provider) => VirtualView.ShowErrorMessage(provider);

    public virtual void RemoveAllErrorMessages() => VirtualView.RemoveAllErrorMessages();

    public virtual void ShowToast(string message) => VirtualView.ShowToast(message);
}

/// <summary>Shows loading, errors and toasts by way of the framework's services.</summary>
public class ORNCommonVirtualView : IORNLoadingView, IORNErrorView, IORNToastView
{
    public virtual void UpdateLoadingState(bool isLoading)
    {
        if (isLoading)
            ORNUIFramework.Instance.LoadingDialogUtils?.ShowDialog();
        else
            ORNUIFramework.Instance.LoadingDialogUtils?.HideDialog();
    }

    public virtual void ShowErrorMessage(string? title, string? content, string? errorCode, bool showClose) =>
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(title, content, errorCode, hideCloseButton: !showClose);

    public virtual void ShowErrorMessage(ORNSimpleErrorDialogProvider provider) =>
        ORNUIFramework.Instance.ErrorDialogUtils?.ShowErrorDialog(provider);

    public virtual void ShowToast(string message) => ORNUIFramework.Instance.ShowToast(message);

    public virtual void RemoveAllErrorMessages() => ORNUIFramework.Instance.ErrorDialogUtils?.RemoveAllErrorDialog();
}
