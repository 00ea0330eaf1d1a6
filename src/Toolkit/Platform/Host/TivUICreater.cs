using Brimhold.Engine;
using Quarn.Modular.UI;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Makes the game's own copy of each panel of the SDK, one of a kind, hidden at first. A panel without a template is null.</summary>
public class TivUICreater : TSingleton<TivUICreater>
{
    private const string Folder = "ORNSDK/";

    private static readonly string[] templates =
    [
        "Tools/LoadingDialog",
        "Tools/ErrorTipDialog",
        "Account/AccountManager.Bind.Item.",
        "Account/AccountManager.Bind.Item.Devices.",
        "Account/AccountUIProfileManagementPanel",
        "Account/AccountUIAccountSwitchingPanel",
        "Account/AccountUIAccountLoginPanel",
        "Account/AccountUIAccountLoginPanel",
        "AgreementSigning/AgreementSigningDialog",
        "AgreementSigning/AgreementSignListDialog",
        "AgreementSigning/AgreementSignedDialog",
        "AgreementSigning/AgreementSignedConfirmDialog",
        "AgreementSigning/SignedAgreementsEntrance",
        "AgreementSigning/AgreementSigningKoreaDialog",
        "AgreementSigning/AgreementSigningEuropeDialog",
        "AppRating/AppRatingMinimizedDialog",
        "AppRating/AppRatingStandardDialog",
        "AppRating/AppRatingStandardPraiseDialog",
        "AppRating/AppRatingStandardNegativeDialog",
        "AppRating/AppRatingStandardNegativeSubmitDialog",
        "AppRating/AppRatingStandardNegativeSubmitSuccessDialog",
        "AndroidPermission/RationaleForShowSystemPermissionDialog",
        "AndroidPermission/RationaleForGoSystemPermissionSettingsDialog",
    ];

    private readonly GameObject?[] slots = new GameObject?[templates.Length];

    public GameObject? LoadingDialog => Take(0);
    public GameObject? ErrorTipDialog => Take(1);
    public GameObject? AccountManagerBindItem => Take(2);
    public GameObject? AccountManagerLoginedDeviceItem => Take(3);
    public GameObject? AccountUiProfileManagementPanel => Take(4);
    public GameObject? AccountUiAccountSwitchingPanel => Take(5);
    public GameObject? AccountUiAccountReloginPanel => Take(6);
    public GameObject? AccountUIAccountLoginPanel => Take(7);
    public GameObject? AgreementSigningDialog => Take(8);
    public GameObject? AgreementSignListDialog => Take(9);
    public GameObject? AgreementSignedDialog => Take(10);
    public GameObject? AgreementSignedConfirmDialog => Take(11);
    public GameObject? SignedAgreementsEntrance => Take(12);
    public GameObject? AgreementSigningKorea => Take(13);
    public GameObject? AgreementSigningEurope => Take(14);
    public GameObject? AppRatingMinimizedDialog => Take(15);
    public GameObject? AppRatingStandardDialog => Take(16);
    public GameObject? AppRatingStandardPraiseDialog => Take(17);
    public GameObject? AppRatingStandardNegativeDialog => Take(18);
    public GameObject? AppRatingStandardNegativeSubmitDialog => Take(19);
    public GameObject? AppRatingStandardNegativeSubmitSuccessDialog => Take(20);
    public GameObject? RationaleForShowSystemPermissionDialog => Take(21);
    public GameObject? RationaleForGoSystemPermissionSettingsDialog => Take(22);

    public string getUIPrefabName(string relativePath) => Folder + relativePath + TivConfig.uiTheme;

    /// <param name="isVisible">Also for all later copies of the template.</param>
    public GameObject? InstantiatePrefab(string path, bool isVisible)
    {
        if (BuiltIn.Load<GameObject>(path) is not { } template)
        {
            Log.Error("ORN UI Prefab is null, please check:" + path);
            return null;
        }
        if (template.ActiveSelf != isVisible)
            template.SetActive(isVisible);
        return EngineObject.Copy(template);
    }

    public void DestroyAndSetNullGoInstance(ref GameObject? slot)
    {
        if (slot)
            EngineObject.Destroy(slot);
        slot = null;
    }

    /// <summary>Moves a panel to where the SDK's panels are drawn.</summary>
    /// <param name="index0">Below all others; else as far up as the panel has children, less three.</param>
    public static void TrySetTivUIAsParent(GameObject? panel, bool index0)
    {
        if (!panel || !UIRoot.HasInstance())
            return;
        var children = panel.Transform.ChildCount;
        panel.Transform.SetParentEX(UIRoot.Instance.GetTivUI());
        panel.Transform.SiblingIndex = index0 ? 0 : int.Max(children - 3, 0);
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        for (var i = 0; i < slots.Length; i++)
            DestroyAndSetNullGoInstance(ref slots[i]);
    }

    private GameObject? Take(int slot)
    {
        if (!slots[slot])
            slots[slot] = InstantiatePrefab(getUIPrefabName("Prefabs/" + templates[slot]), false);
        return slots[slot];
    }
}
