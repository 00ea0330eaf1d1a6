using System.Collections.Generic;
using System.Linq;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>The player's account as the panels show it.</summary>
/// <param name="supportedLoginTypes">In the order of their buttons.</param>
/// <param name="userProfile">null when nobody is logged in.</param>
/// <param name="guestId">That of this device.</param>
public class AccountInfo(List<ORNLoginType>? supportedLoginTypes, ORNUserProfile? userProfile, string? guestId)
{
    private List<ORNUserBindingProfile> Bindings => userProfile?.GetBindingProfiles() ?? [];

    public List<ORNLoginType>? GetSupportedLoginTypes() => supportedLoginTypes;

    public bool isBind(ORNLoginType loginType) => Bindings.Exists(binding => binding.GetTypeValue() == loginType);

    /// <returns>empty when it isn't bound, or has no name</returns>
    public string GetBindNickName(ORNLoginType loginType) => Bindings.Find(binding => binding.GetTypeValue() == loginType)?.GetDisplayName() ?? "";

    public bool IsGuestBindCurrentDevice()
    {
        var isBound = guestId != null && Bindings.Exists(binding => binding.GetTypeValue() == ORNLoginType.Guest && binding.GetKey() == guestId);
        UniformLogger.Debug("AccountInfo", isBound ? "isGuestBindCurrentDevice true" : "isGuestBindCurrentDevice false");
        return isBound;
    }

    public string GetUserId() => userProfile?.GetUserId() ?? "";

    public ORNLoginType GetCurrentLoginType() => userProfile?.GetLoginType() ?? ORNLoginType.None;

    /// <summary>Whether the player can get back in without this device.</summary>
    public bool IsSafe() => supportedLoginTypes != null && Bindings.Any(binding =>
        binding.GetTypeValue() is { } type && type != ORNLoginType.Guest && supportedLoginTypes.Contains(type));
}
