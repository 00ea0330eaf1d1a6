using System;
using System.Collections.Generic;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>The player who is logged in, as the game and the account panels show him.</summary>
public class ORNUserProfile
{
    private string? userId;
    private ORNLoginType? loginType;
    private ORNRealNameVerificationState realNameVerificationState = ORNRealNameVerificationState.Unauthorized;
    private List<ORNUserBindingProfile>? bindingProfiles;

    public string? GetUserId() => userId;
    public void SetUserId(string? userId) => this.userId = userId;
    public ORNLoginType? GetLoginType() => loginType;
    public void SetLoginType(ORNLoginType? loginType) => this.loginType = loginType;
    public ORNRealNameVerificationState GetRealNameVerificationState() => realNameVerificationState;
    public void SetRealNameVerificationState(ORNRealNameVerificationState state) => realNameVerificationState = state;

    /// <summary>The list that the account module keeps, and changes at later requests.</summary>
    public List<ORNUserBindingProfile>? GetBindingProfiles() => bindingProfiles;
    public void SetBindingProfilesRefactor(List<ORNUserBindingProfile>? profiles) => bindingProfiles = profiles;
}

/// <summary>An account on another platform with which the player can log in, too.</summary>
public class ORNUserBindingProfile
{
    public const string TAG = "ORNUserBindingProfile";

    private ORNLoginType? type;
    private bool hasBound;
    private string? displayName, key;

    public ORNLoginType? GetTypeValue() => type;
    public void SetTypeValue(ORNLoginType? type) => this.type = type;
    public bool HasBound() => hasBound;
    public void SetHasBound(bool hasBound) => this.hasBound = hasBound;
    public string? GetDisplayName() => displayName;
    public void SetDisplayName(string? displayName) => this.displayName = displayName;

    /// <summary>The account's id on that platform.</summary>
    public string? GetKey() => key;
    public void SetKey(string? key) => this.key = key;

    /// <returns>what could be read</returns>
    public static ORNUserBindingProfile CreateFromData(ORNJObject data)
    {
        var profile = new ORNUserBindingProfile();
        try
        {
            profile.type = ORNLoginType.GetLoginType(Read("type"));
            profile.hasBound = true;
            profile.key = Read("key");
            if (Read("label") is { Length: > 0 } label)
                profile.displayName = label;
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "", e);
        }
        return profile;

        string? Read(string name) => data.JObject?[name] is { } value ? (string?)value : throw new FormatException($"There is no \"{name}\"");
    }
}
