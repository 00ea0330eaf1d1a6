using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// What the device remembers of signatures. "Synced" is false while one waits for its way to the service: for the device when it was
/// given before a login, else for the player. There is room for one signature only, so that it also says whose it is.
/// </summary>
public class AgreementSigningStateRecord
{
    public const string TAG = "AgreementSigningStateRecord";

    private const string Prefix = "orn.sdk.agreementsigning.";
    private const string Region = Prefix + "agree.user.region", DeviceSynced = Prefix + "operation.sync.device.state";
    private const string UserSynced = Prefix + "operation.sync.user.state_", Presigned = Prefix + "is.presigned_", PresignUser = Prefix + "presign.user";
    private const string Agreed = Prefix + "cmp.agree.items", Refused = Prefix + "cmp.disagree.items", Chooser = Prefix + "cmp.user";
    private const string AgreeType = Prefix + "agree.type", Policies = Prefix + "agree.policies.state", PoliciesOfUser = Policies + "_";
    private const string Guardian = Prefix + "agree.guardian.verification.state";

    public bool HasSyncDevice() => LocalStorage.HasKey(DeviceSynced);
    public bool IsSyncDevice() => LocalStorage.ReadBoolean(DeviceSynced);
    public void SetSyncDeviceState(bool isSyncDevice) => LocalStorage.WriteBoolean(DeviceSynced, isSyncDevice);
    public bool HasSyncUser(string userId) => LocalStorage.HasKey(UserSynced + userId);
    public bool IsSyncUser(string userId) => LocalStorage.ReadBoolean(UserSynced + userId);

    public void SetSyncUserState(string userId, bool isSyncUser)
    {
        UniformLogger.Debug(TAG, $"userId:{userId} - isSyncUser:{isSyncUser}");
        LocalStorage.WriteBoolean(UserSynced + userId, isSyncUser);
    }

    /// <summary>Whether a signature of this player waits, and is still there.</summary>
    /// <param name="userID">Empty for one that was given before a login.</param>
    public bool IsPresigned(string userID) => LocalStorage.ReadBoolean(Presigned + userID) && IsPresignOf(userID);

    public void SetPresigned(string userID, bool isPresigned) => LocalStorage.WriteBoolean(Presigned + userID, isPresigned);

    /// <summary>
    /// From now on there is room for this player's signature only. Another's that still waits is lost, and he is asked again; if this player has lost
    /// one before, it doesn't come back.
    /// </summary>
    public void TakePresign(string userID)
    {
        if (!IsPresignOf(userID))
            SetPresigned(userID, false);
        LocalStorage.WriteString(PresignUser, userID);
    }

    /// <summary>The player's signature has arrived, or counts no more.</summary>
    public void EndPresign(string userID)
    {
        SetSyncUserState(userID, true);
        if (IsPresigned(userID))
            SetAgreePoliciesState(null);
        SetPresigned(userID, false);
    }

    /// <summary>The value of the age that the player has chosen.</summary>
    public int GetAgreeGuardianVerificationState() => LocalStorage.ReadInt(Guardian);
    public void SetAgreeGuardianVerificationState(int value) => LocalStorage.WriteInt(Guardian, value);

    /// <summary>Which panel was signed; 0 for none so far.</summary>
    public int GetAgreeType() => LocalStorage.ReadInt(AgreeType);
    public void SetAgreeType(int type) => LocalStorage.WriteInt(AgreeType, type);

    public string GetUserRegion()
    {
        var region = LocalStorage.ReadString(Region);
        UniformLogger.Info(TAG, "GetUserRegion: " + region);
        return region;
    }

    public void SetUserRegion(string region)
    {
        UniformLogger.Info(TAG, "SetUserRegion: " + region);
        LocalStorage.WriteString(Region, region);
    }

    public List<ORNAgreement> GetAgreePoliciesState() => GetAgreePoliciesStateInternal(Policies);
    public void SetAgreePoliciesState(List<ORNAgreement>? policies) => SetAgreePoliciesStateInternal(Policies, policies);
    public void SetAgreePoliciesStateForUser(string userID, List<ORNAgreement>? policies) => SetAgreePoliciesStateInternal(PoliciesOfUser + userID, policies);

    /// <returns>those before the first that can't be read</returns>
    public List<ORNAgreement> GetAgreePoliciesStateInternal(string key)
    {
        List<ORNAgreement> policies = [];
        if (LocalStorage.ReadString(key) is not { Length: > 0 } text)
            return policies;
        try
        {
            foreach (var policy in JsonText.ParseArray(text))
                policies.Add(new ORNAgreement { ID = (int)policy["id"]!, Version = (string?)policy["version"], InnerVersion = (int)policy["innerVersion"]! });
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "GetAgreePoliciesState", e);
        }
        return policies;
    }

    public void SetAgreePoliciesStateInternal(string key, List<ORNAgreement>? policies) =>
        LocalStorage.WriteString(key, AgreementSigningTools.ListToJsonArray(policies));

    // Choices are read and written for the player who is there now. Older versions didn't say whose they are.

    /// <summary>Whether the device remembers what another player has chosen, and so nothing of this one.</summary>
    public bool HasAnothersChoices()
    {
        if (!LocalStorage.HasKey(Chooser))
            return false;
        var chooser = LocalStorage.ReadString(Chooser);
        // Who signs before a login is whoever logs in next.
        return chooser != GameUser.Current.UserId && !(chooser.Length == 0 && IsPresigned(""));
    }

    public void TakeChoices(string userID) => LocalStorage.WriteString(Chooser, userID);

    /// <summary>Whether the player has ever been asked; then the list may still be empty.</summary>
    public bool HasCMPAgreeItems() => LocalStorage.HasKey(Agreed) && !HasAnothersChoices();
    public List<string> GetCMPAgreeItems() => ReadNames(Agreed);
    public void SetCMPAgreeItems(List<string>? items) => WriteNames(Agreed, items);

    /// <inheritdoc cref="HasCMPAgreeItems"/>
    public bool HasCMPDisagreeItems() => LocalStorage.HasKey(Refused) && !HasAnothersChoices();
    public List<string> GetCMPDisagreeItems() => ReadNames(Refused);
    public void SetCMPDisagreeItems(List<string>? items) => WriteNames(Refused, items);

    /// <summary>The player takes back what he has agreed to. One who was never asked still hasn't been.</summary>
    public void RefuseAll()
    {
        if (!HasCMPAgreeItems())
            return;
        SetCMPDisagreeItems([.. GetCMPDisagreeItems(), .. GetCMPAgreeItems()]);
        SetCMPAgreeItems(null);
    }

    private List<string> ReadNames(string key) =>
        HasAnothersChoices() ? [] : [.. LocalStorage.ReadString(key).Split(',', StringSplitOptions.RemoveEmptyEntries)];

    private void WriteNames(string key, List<string>? names)
    {
        LocalStorage.WriteString(key, string.Join(',', names ?? []));
        Preferences.Delete(LocalStorage.ConversionKey(key)); // an empty list would uncover what an old version has kept
        TakeChoices(GameUser.Current.UserId);
    }

    /// <summary>Older versions didn't say whose it is.</summary>
    private static bool IsPresignOf(string userID) => !LocalStorage.HasKey(PresignUser) || LocalStorage.ReadString(PresignUser) == userID;
}
