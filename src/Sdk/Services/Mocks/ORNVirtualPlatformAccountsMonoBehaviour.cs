using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Core.Components.Session;

namespace Brimhold.Sdk.Services;

/// <summary>Lists the test accounts of a platform.</summary>
public class ORNVirtualPlatformAccountsMonoBehaviour : ModuleMockMonoBehaviour
{
    private static readonly Dictionary<string, string> titles = new()
    {
        [ORNLoginType.GooglePlus.Name] = "Google 登录",
        [ORNLoginType.GooglePGS.Name] = "Google PGS 登录",
        [ORNLoginType.GameCenter.Name] = "GameCenter 登录",
        [ORNLoginType.Facebook.Name] = "Facebook 登录",
    };

    private OnSelectedDelegate? currentOnSelectedDelegate;

    /// <param name="uid">The player's id on that platform; null when none was chosen.</param>
    public delegate void OnSelectedDelegate(string? uid);

    /// <summary>Calls back once, also when the panel goes away or lists other accounts: then none was chosen.</summary>
    public void Show(string mockType, List<string> accountValues, OnSelectedDelegate? onSelected)
    {
        Answer(null);
        currentOnSelectedDelegate = onSelected;
        SetVisible(true);
        HideParentChildrenExceptSelf();
        var accounts = Find<Dropdown>("VirtualPlatformAccounts");
        if (accounts)
        {
            accounts.ClearOptions();
            accounts.AddOptions(accountValues);
        }
        if (titles.TryGetValue(mockType, out var title) && Find<Text>("Type") is { } type)
            type.text = title;
        Bind("OK", () => Close(accounts ? accountValues[accounts.Value] : null));
        Bind("Close", () => Close(null));
    }

    protected override void OnDestroy() => Answer(null);

    private void Close(string? uid)
    {
        SetVisible(false);
        Answer(uid);
    }

    private void Answer(string? uid)
    {
        var waiting = currentOnSelectedDelegate;
        currentOnSelectedDelegate = null;
        waiting?.Invoke(uid);
    }
}
