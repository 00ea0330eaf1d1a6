/*
 * Hands both calls to the static ORNCommonLoadingDialog, and keeps no state itself.
 */
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

public class ORNLoadingDialogUtils : ILoadingDialogUtils
{
    public void ShowDialog() => ORNCommonLoadingDialog.ShowDialog();

    public void HideDialog() => ORNCommonLoadingDialog.HideDialog();
}
