using System.Collections.Generic;
using ORN.Core.Components.Session;

namespace Plateform;

/// <summary>Names of the ways to log in.</summary>
public static class AccountUtil
{
    private static readonly Dictionary<ORNLoginType, string> forPlayers = new()
    {
        [ORNLoginType.Facebook] = "Facebook",
        [ORNLoginType.GooglePlus] = "Google",
        [ORNLoginType.Guest] = "设备登录",
        [ORNLoginType.ORNAccount] = "ORN通行证",
        [ORNLoginType.GameCenter] = "GameCenter",
        [ORNLoginType.Apple] = "Apple Id",
    };

    // They are the types' own names; the statistics know no others.
    private static readonly HashSet<ORNLoginType> forStatistics =
    [
        ORNLoginType.Guest, ORNLoginType.GameCenter, ORNLoginType.Facebook, ORNLoginType.ORNAccount, ORNLoginType.Apple, ORNLoginType.Wechat,
        ORNLoginType.Twitter, ORNLoginType.Line, ORNLoginType.VK, ORNLoginType.GooglePlus,
    ];

    public static string GetLoginTypeValue(ORNLoginType? loginType) => loginType is { } type && forPlayers.TryGetValue(type, out var name) ? name : "设备";

    /// <returns>null before the SDK's first start</returns>
    public static ORNLoginType? ReadLastLoginType() => ORNAccountModule.SharedInstance()?.SessionManager.CurrentORNSession.GetLoginType();

    /// <summary>For the statistics.</summary>
    public static string GetLoginType(ORNSession? session) =>
        session?.GetLoginType() is { } type && forStatistics.Contains(type) ? type.Name : ORNLoginType.Guest.Name;
}
