using System;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>A button of the game that leads to the player's agreements.</summary>
public interface ISignedAgreementsEntranceView
{
    void UpdateView(SignedAgreementsEntrancePresenter presenter);
}

public class SignedAgreementsEntranceModel(Action? entranceClickedAction)
{
    public Action? EntranceClickedAction { get; } = entranceClickedAction;
}

public class SignedAgreementsEntrancePresenter(SignedAgreementsEntranceModel model)
{
    public void OnShowAssignedAgreements() => model.EntranceClickedAction?.Invoke();
}

/// <summary>The button in the game's settings. It bears the service's text, and is there only when there is something to show.</summary>
public interface IAgreementsEntranceInSettingView
{
    void UpdateView(AgreementsEntranceInSettingPresenter presenter);
    void SetText(string txt);
    void SetActive(bool active);
}

public class AgreementsEntranceInSettingModel
{
    public ORNAgreementSigningInSetting? Setting;
    public Action? EntranceClickedAction;
}

public class AgreementsEntranceInSettingPresenter(IAgreementsEntranceInSettingView view, AgreementsEntranceInSettingModel model)
{
    private const string TAG = "AgreementsEntranceInSettingPresenter";

    /// <summary>The button wants its content.</summary>
    public void OnBindData()
    {
        if (model.Setting == null)
            UniformLogger.Info(TAG, "agreementSigningInSetting is null");
        view.SetActive(model.Setting != null);
        UniformLogger.Debug(TAG, "component LocalizedForEntryBtn:" + model.Setting?.LocalizedForEntryBtn);
        view.SetText(model.Setting?.LocalizedForEntryBtn ?? "");
    }

    public void OnShowAgreements() => model.EntranceClickedAction?.Invoke();
}
