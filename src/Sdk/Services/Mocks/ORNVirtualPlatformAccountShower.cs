using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Core.Configuration;
using ORN.Core.Error;

namespace Brimhold.Sdk.Services;

/// <summary>Lets a developer pick one of the publisher's test accounts of another platform. Each request gets one answer.</summary>
public class ORNVirtualPlatformAccountShower
{
    private const string Accounts = "VirtualPlatformAccounts";

    private readonly ORNGameAccountService gameAccountService;
    private readonly GameObject? moduleMockPanel, loadingPanel;

    public ORNVirtualPlatformAccountShower(ORNConfiguration configuration, GameObject? moduleMockPanel)
    {
        gameAccountService = new ORNGameAccountService(configuration);
        this.moduleMockPanel = moduleMockPanel;
        if (!moduleMockPanel)
            return;
        loadingPanel = moduleMockPanel.Transform.Find("Loading")?.GameObject;
        ModuleMockMonoBehaviour.HideChildren(loadingPanel?.Transform.Parent);
        moduleMockPanel.SetActive(false);
    }

    /// <inheritdoc cref="SelectVirtualPlatformAccount"/>
    public void GetVirtualPlatformToken(string mockType, AccountSimulatorService.GetVirtualPlatformTokenResultDelegate? resultDelegate) =>
        SelectVirtualPlatformAccount(mockType, resultDelegate);

    /// <param name="mockType">The name of a way to log in.</param>
    /// <param name="resultDelegate">Gets no token when no account was picked, which is no error.</param>
    public void SelectVirtualPlatformAccount(string mockType, AccountSimulatorService.GetVirtualPlatformTokenResultDelegate? resultDelegate)
    {
        if (!moduleMockPanel)
        {
            resultDelegate?.Invoke(ORNError.NoneError(), null);
            return;
        }
        ShowLoading();
        gameAccountService.GetVirtualPlatformAccounts(mockType, (error, accounts) =>
        {
            HideLoding();
            var place = moduleMockPanel ? moduleMockPanel.Transform.Find(Accounts)?.GameObject : null;
            if (error.IsOccurred() || accounts is not { Count: > 0 } || !place)
            {
                resultDelegate?.Invoke(error, null);
                return;
            }
            var list = place.GetComponent<ORNVirtualPlatformAccountsMonoBehaviour>() ?? place.AddComponent<ORNVirtualPlatformAccountsMonoBehaviour>();
            list.Show(mockType, accounts, uid => RequestToken(mockType, uid, resultDelegate));
        });
    }

    public void ShowLoading() => SetLoading(true);
    public void HideLoding() => SetLoading(false);

    private void RequestToken(string mockType, string? uid, AccountSimulatorService.GetVirtualPlatformTokenResultDelegate? resultDelegate)
    {
        if (uid == null)
        {
            resultDelegate?.Invoke(ORNError.NoneError(), null);
            return;
        }
        ShowLoading();
        gameAccountService.GetVirtualPlatformToken(mockType, uid, (error, token) =>
        {
            HideLoding();
            resultDelegate?.Invoke(error, token);
        });
    }

    private void SetLoading(bool isLoading)
    {
        if (moduleMockPanel)
            moduleMockPanel.SetActive(isLoading);
        if (loadingPanel)
            loadingPanel.SetActive(isLoading);
    }
}
