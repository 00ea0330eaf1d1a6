using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text.RegularExpressions;
using Brimhold.Engine;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Configuration;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

public interface ORNAccountOptionalListener
{
    void OnUserBindingProfileAdded(ORNUserBindingProfile profile);
}

/// <summary>What is known of the player who is logged in, and how players of this game can log in. Main thread only.</summary>
public partial class AccountDataCenter
{
    public List<ORNLoginType> clientSupportLoginTypes = [];

    /// <summary>Those that can be used on this device now, in the game's order.</summary>
    public List<ORNLoginType> ClientSupportLoginTypes
    {
        get
        {
            var withoutApple = IsBelowIos13();
            var withoutGuest = !SupportGuestLogin();
            return clientSupportLoginTypes.FindAll(type => !(withoutApple && type == ORNLoginType.Apple) && !(withoutGuest && type == ORNLoginType.Guest));
        }
    }

    /// <summary>Forgotten at each login.</summary>
    public ORNAccountOptionalListener? AccountOptionalListener { get; set; }

    public List<ORNUserBindingProfile> BindingProfiles { get; } = [];

    /// <summary>Those for which <see cref="BindingProfiles"/> has all there is.</summary>
    public List<ORNLoginType> HasLoadedLoginTypes { get; } = [];

    /// <summary>Until then a way to log in may be bound, though <see cref="BindingProfiles"/> lacks it.</summary>
    internal bool HasLoadedAll
    {
        get
        {
            var supported = ClientSupportLoginTypes;
            return supported.Count == HasLoadedLoginTypes.Count && supported.All(HasLoadedLoginTypes.Contains);
        }
    }

    /// <summary>Whether Play Games may show its dialog at the start.</summary>
    public bool CanPopupGooglePGSLoginWhenAutoLogin { get; set; } = true;

    /// <summary>A store looks at the game.</summary>
    public bool IsGameAuditing => ComponentManager.DataCenterCmpt().Configuration.InComplianceReview();

    public void AddUserBindingProfile(ORNUserBindingProfile profile)
    {
        BindingProfiles.Add(profile);
        if (profile.GetTypeValue() is { } type && !HasLoadedLoginTypes.Contains(type))
            HasLoadedLoginTypes.Add(type);
        AccountOptionalListener?.OnUserBindingProfileAdded(profile);
    }

    /// <summary>Another player has logged in, or the same one anew.</summary>
    public void ClearAccountInfo()
    {
        BindingProfiles.Clear();
        HasLoadedLoginTypes.Clear();
        AccountOptionalListener = null;
    }

    public bool SupportGuestLogin() => ComponentManager.DataCenterCmpt().Configuration.GuestLoginModel switch
    {
        ORNGuestLoginModel.DEVICE_LOGIN_MODEL => true,
        ORNGuestLoginModel.SELECT_LOGIN_MODEL => false,
        _ => new AccountStorage().GetCachedDeviceUserIdState() == ORNDeviceUserIDState.HAS,
    };

    /// <summary>Also true on everything that is no iPhone.</summary>
    public static bool IsBelowIos13() => !ORNSDKContext.IsIOSPlatform
        || (Version().Match(SystemInfo.OperatingSystem) is { Success: true } version && int.Parse(version.Groups[1].ValueSpan, CultureInfo.InvariantCulture) < 13);

    [GeneratedRegex(@"(\d+)\.(\d+)")]
    private static partial Regex Version();
}

/// <summary>Whether this device belongs to a user.</summary>
public enum ORNDeviceUserIDState
{
    HAS = 0,
    NOT_HAS = 1,

    /// <summary>Nobody has asked yet.</summary>
    NOT_EXSIT = 2,
}

/// <summary>Remembers what the member service last said about this device.</summary>
public class AccountStorage
{
    private const string TAG = "AccountStorage", State = "orn.sdk.device.bind.userid.state";

    public ORNDeviceUserIDState GetCachedDeviceUserIdState()
    {
        if (!Enum.TryParse(LocalStorage.ReadString(State), out ORNDeviceUserIDState state) || state is not (ORNDeviceUserIDState.HAS or ORNDeviceUserIDState.NOT_HAS))
            return ORNDeviceUserIDState.NOT_EXSIT;
        UniformLogger.Info(TAG, $"Local {state}.");
        return state;
    }

    public void UpdateDeviceUserIdStateCache(ORNDeviceUserIDState state) => LocalStorage.WriteString(State, state.ToString());
}

/// <summary>What players call the ways to log in.</summary>
public static class AccountHelper
{
    private const string Unknown = "UNKNOW";

    // Those with a text key are translated.
    private static readonly Dictionary<ORNLoginType, string> names = new()
    {
        [ORNLoginType.None] = "Account_Device",
        [ORNLoginType.Guest] = "Account_Device",
        [ORNLoginType.GooglePlus] = "Account_Google",
        [ORNLoginType.GameCenter] = "Account_GameCenter",
        [ORNLoginType.Facebook] = "Account_Facebook",
        [ORNLoginType.Wechat] = "微信",
        [ORNLoginType.Amazon] = "Amazon",
        [ORNLoginType.VK] = "VK",
        [ORNLoginType.Twitter] = "Twitter",
        [ORNLoginType.Line] = "Line",
        [ORNLoginType.Instagram] = "Instagram",
        [ORNLoginType.Huawei] = "HUAWEI",
        [ORNLoginType.Steam] = "Steam",
        [ORNLoginType.ORNAccount] = "Account_Account",
        [ORNLoginType.Apple] = "Account_Login_Type_AppId",
        [ORNLoginType.GooglePGS] = "Account_Login_Type_Google_PGS",
        [ORNLoginType.Virtual] = "Virtual",
    };

    public static string LoginTypeName(ORNLoginType? loginType)
    {
        if (loginType is null || !names.TryGetValue(loginType, out var name))
            return Unknown;
        return name.StartsWith("Account_", StringComparison.Ordinal) ? ComponentManager.I18NCmpt().GetString(name) ?? "" : name;
    }

    public static string SignTypeName(ORNLoginType? loginType) => LoginTypeName(loginType);
    public static string LoginLabel(ORNLoginType? loginType) => LoginTypeName(loginType);
    public static string BindLabel(ORNLoginType? loginType) => loginType is null ? "" : LoginTypeName(loginType);
    public static string BindLabel(string? name) => name ?? "";
}
