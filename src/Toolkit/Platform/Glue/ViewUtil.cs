using System;
using Brimhold.Engine;
using ORN.Core.Error;

namespace Plateform;

public delegate void ShowToastListener(string message);

public delegate void ConfirmDialogListener(string message, string confirm);

/// <summary>The platform's own signs on the screen: that one has to wait, and short messages.</summary>
public static class ViewUtil
{
    /// <summary>Of a device that the server refuses, which is told elsewhere.</summary>
    private const string RefusedDevice = "916";

    private static GameObject? loadingDialog;
    private static ShowToastListener? showToastListener;
    private static ConfirmDialogListener? confirmDialogListener;

    /// <summary>Whether the platform asks the player to wait.</summary>
    public static bool IsLoading => loadingDialog && loadingDialog.ActiveSelf;

    private static GameObject? LoadingDialog => loadingDialog ? loadingDialog : loadingDialog = TivUICreater.Instance.LoadingDialog;

    public static void ShowLoading()
    {
        if (LoadingDialog is not { } dialog)
            return;
        dialog.Transform.SetAsLastSibling();
        dialog.SetActive(true);
    }

    public static void HideLoading()
    {
        EngineLog.Write("------HideLoading");
        LoadingDialog?.SetActive(false);
    }

    public static void ShowToast(string message)
    {
        if (showToastListener != null)
            showToastListener(message);
        else
            EngineLog.Write(message);
    }

    /// <summary>Only a toast: nothing is asked.</summary>
    public static void ShowConfirmDialog(string message, string confirm) => ShowToast(message);

    public static void SetShowToast(ShowToastListener? listener) => showToastListener = listener;

    public static void SetConfirmDialog(ConfirmDialogListener? listener) => confirmDialogListener = listener;

    public static void ShowORNException(ORNError? error)
    {
        if (error?.GetCode() != RefusedDevice)
            ShowORNException(Localization.GetText("COMMON_ERROR"), error);
    }

    public static void ShowORNException(string message, ORNError? error) => ShowToast(message + error?.GetReadableUniqueCode());

    /// <summary>Shows nothing yet, like <see cref="HideDialog"/>.</summary>
    public static void ShowDialog(DialogConfig config, string dialogPath)
    {
    }

    public static void HideDialog(string dialogPath)
    {
    }

    /// <summary>What a dialog says and offers. The buttons get the dialog.</summary>
    public class DialogConfig
    {
        public string titleText = "Info";
        public string? contentText;
        public bool showCancelBtn = true;
        public bool showConfirmBtn = true;
        public string cancelBtnText = "取消";
        public string ConfirmBtnText = "确定";
        public Action<DialogBehaviour>? cancelClick;
        public Action<DialogBehaviour>? confirmClick;
    }
}
