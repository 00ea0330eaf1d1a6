using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Sdk.Services;
using Newtonsoft.Json.Linq;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// What players sign, without any panel. A signature is kept on the device and goes to the service after the next login. What never
/// arrives there, or was lost on the way, counts as not signed, and the player is asked again.
/// </summary>
public class ORNAgreementSigningImpl : AbstractModuleBase, ORNAgreementSigningV2, ORNAgreementSigning
{
    private const string TAG = "ORNAgreementSigningImpl", TokenTag = "ORNSDK_AGREEMENT_SIGNING", Europe = "EU";

    private readonly int timeout = 10000;
    private readonly AgreementSigningService service = new();
    private readonly AgreementSigningStorage signingStorage = new();
    private readonly AgreementSigningStateRecord agreementSigningStateRecord = new();
    private readonly AgreementSigningDataCacher cacher = new();
    private ORNAgreementSigningController? agreementSigningController;
    private ORNAgreementTerminationController? agreementTerminationController;

    public ORNAgreementSigningImpl() => InformType = GetInformType();

    public string InformType { get; set; }

    /// <summary>The services that may want the player's data; null when the configuration names none.</summary>
    private List<string>? ConfiguredServices => Configuration.Family?.Module.AgreementSigningProfile.AgreementSigningDPS.DPS;

    public override void Destroy()
    {
    }

    public virtual string? GetAgreementsEntranceInSettingButtonText() => GetStoreAgreementSigningInSetting()?.LocalizedForEntryBtn;

    public virtual void UpdateUserConsent(List<string>? agrees, List<string>? disagrees, ORNSigningDelegate? signingDelegate)
    {
        var owner = GameUser.Current;
        WithToken(signingDelegate, token =>
        {
            var serviceV2 = new AgreementSigningServiceV2();
            var waiting = agreementSigningStateRecord.IsPresigned(owner.UserId) ? agreementSigningStateRecord.GetAgreePoliciesState() : null;
            serviceV2.UpdateCMP(token, waiting, agrees, disagrees, error =>
            {
                if (error.IsNone())
                {
                    StoreConsents(owner, agrees, disagrees);
                    agreementSigningStateRecord.EndPresign(owner.UserId);
                    PostChange(serviceV2, agrees, disagrees);
                }
                signingDelegate?.Invoke(error);
            });
        });
    }

    public virtual void PresignedKRSpecialConditions(ORNAgreementSigningFile? file, int guardianVerificationValue) =>
        Presign(file, ORNAgreementSigningStatus.AGREEMENT_KO_TYPE, "", guardianVerificationValue.ToString(CultureInfo.InvariantCulture),
            () => agreementSigningStateRecord.SetAgreeGuardianVerificationState(guardianVerificationValue));

    public virtual void Presigned(ORNAgreementSigningFile? file) => Presign(file, ORNAgreementSigningStatus.AGREEMENT_NORMAL_TYPE, "", "");

    public virtual void PresignedEUSpecialConditions(ORNAgreementSigningFile? file, List<string>? agrees, List<string>? disagrees) =>
        Presign(file, ORNAgreementSigningStatus.AGREEMENT_EU_TYPE, AgreementSigningTools.ListToJsonObject(agrees, disagrees), "",
            () => AddConsents(agrees ?? [], disagrees ?? []));

    public virtual void RestoreAssignedAgreements(ORNRestoreAssignedAgreementsDelegate? restoreDelegate) =>
        new AgreementSigningServiceV2().RestoreAssignedAgreements((error, setting) =>
        {
            if (setting?.AgreementSigningFile?.GetAgreements() is { } agreements)
                agreementSigningStateRecord.SetAgreePoliciesStateForUser(GameUser.Current.UserId, agreements);
            restoreDelegate?.Invoke(error, setting, agreementSigningStateRecord.GetCMPAgreeItems(), agreementSigningStateRecord.GetCMPDisagreeItems());
        });

    /// <summary>Has the service write anew what is kept for the player, as for one who reads another language now.</summary>
    /// <param name="done">Hears whether it has. What is kept stays otherwise, also when there is something new to sign.</param>
    public void Renew(Action<bool> done)
    {
        const int patience = 3000; // the player waits, and there is something to show him
        var owner = GameUser.Current;
        new AgreementSigningServiceV2().RequestStatus(null, CurrentSession?.GetSSOToken() ?? "", string.Join(',', ConfiguredServices ?? []), patience, (_, status) =>
        {
            var isNew = status?.Value == ORNAgreementSigningStatusValue.Signed;
            if (isNew)
                cacher.CacheAgreementSigningDataFor(owner);
            done(isNew);
        });
    }

    public virtual void RestoreAllAgreements(ORNRestoreAllAgreementsDelegate? restoreDelegate) =>
        new AgreementSigningServiceV2().RestoreAllAgreements(restoreDelegate);

    public virtual void RequestGuardianVerificationStatus(ORNGuardianVerificationStatusRequestDelegate? statusDelegate) =>
        service.RequestGuardianVerificationStatus(CurrentSession?.GetSSOToken() ?? "",
            (error, state) => GameCallback.Tell(TAG, error, () => statusDelegate?.Invoke(error, state)));

    public virtual void CheckAgreementsPendingSigning(Dictionary<string, string>? payload, ORNCheckAgreementsPendingSigningDelegate? checkDelegate)
    {
        var owner = GameUser.Current;
        var record = agreementSigningStateRecord;
        if ((record.HasSyncDevice() && !record.IsSyncDevice()) || (owner.UserId.Length > 0 && record.IsPresigned(owner.UserId) && !record.IsSyncUser(owner.UserId)))
        {
            Postpone(checkDelegate);
            return;
        }
        Signing().CheckAgreementsPendingSigning(payload, timeout, (error, status) =>
        {
            if (status == null || error.IsOccurred())
            {
                ComponentManager.EventCmpt().LogAgreementSigningConsentModeCheckResult(error.GetReadableUniqueCode(), error.GetMessage());
                if (record.HasSyncDevice() || record.HasSyncUser(owner.UserId))
                    Postpone(checkDelegate);
                else
                    checkDelegate?.Invoke(error, null, record.HasAnothersChoices() ? [] : Copy(ConfiguredServices), null);
                return;
            }
            if (status.CacheConsents is { } known)
                StoreConsents(owner, known.agrees, known.disagrees);
            else if (owner.UserId.Length > 0 && status is { Value: ORNAgreementSigningStatusValue.ShouldRenew, UserRegion: Europe })
                StoreConsents(owner, null, null); // he has chosen nothing yet: what the device remembers is another player's
            (var agrees, var disagrees) = ChooseLists(status);
            if (status.Value == ORNAgreementSigningStatusValue.Signed)
                cacher.CacheAgreementSigningDataFor(owner);
            checkDelegate?.Invoke(error, status, agrees, disagrees);
        });
    }

    public virtual ORNAgreementTerminationController Termination() => agreementTerminationController ??= new ORNAgreementTerminationControllerImpl();

    public ORNAgreementSigningController Signing()
    {
        agreementSigningController ??= new ORNAgreementSigningControllerImpl(InformType);
        agreementSigningController.InformType = InformType;
        return agreementSigningController;
    }

    /// <summary>After the login: brings the signature that waits. After a failure it goes on waiting for the next login.</summary>
    public virtual void Sign(ORNSigningDelegate? signingDelegate)
    {
        if (!AgreementSigningServiceV2.IsLoggedIn())
        {
            signingDelegate?.Invoke(ORNError.Error("321001"));
            return;
        }
        var record = agreementSigningStateRecord;
        var owner = GameUser.Current;
        var user = owner.UserId;
        if (!record.HasSyncDevice() && !record.HasSyncUser(user))
        {
            signingDelegate?.Invoke(ORNError.NoneError());
            return;
        }
        if (!record.IsSyncDevice())
        {
            record.SetSyncUserState(user, false);
            record.SetSyncDeviceState(true);
        }
        if (record.IsSyncUser(user))
        {
            signingDelegate?.Invoke(ORNError.NoneError());
            return;
        }
        if (record.IsPresigned(""))
        {
            record.TakePresign(user);
            record.SetPresigned(user, true);
            record.SetPresigned("", false);
            if (record.GetAgreeType() == ORNAgreementSigningStatus.AGREEMENT_EU_TYPE)
                record.TakeChoices(user);
        }
        if (!record.IsPresigned(user))
        {
            // Nothing waits, or another player's signature has taken its place: from now on the service is asked again.
            record.EndPresign(user);
            signingDelegate?.Invoke(ORNError.NoneError());
            return;
        }
        cacher.CacheAgreementSigningDataFor(owner);
        var file = new ORNAgreementSigningFile();
        file.SetAgreements(record.GetAgreePoliciesState());
        switch (record.GetAgreeType())
        {
            case ORNAgreementSigningStatus.AGREEMENT_EU_TYPE:
                SignEUSpecialConditions(file, record.GetCMPAgreeItems(), record.GetCMPDisagreeItems(), End);
                break;
            case ORNAgreementSigningStatus.AGREEMENT_KO_TYPE:
                SignKRSpecialConditions(file, record.GetAgreeGuardianVerificationState(), End);
                break;
            default:
                Sign(file, End);
                break;
        }

        void End(ORNError error)
        {
            if (error.IsNone())
                record.EndPresign(user);
            signingDelegate?.Invoke(error);
        }
    }

    public virtual void Sign(ORNAgreementSigningFile file, ORNSigningDelegate? signingDelegate) => Submit(
        (serviceV2, token, signed) => serviceV2.SignNormal(token, file.GetAgreements(), signed),
        error => GameCallback.Tell(TAG, error, () => signingDelegate?.Invoke(error)));

    public virtual void SignKRSpecialConditions(ORNAgreementSigningFile file, int guardianVerificationValue, ORNSigningDelegate? signingDelegate) => Submit(
        (serviceV2, token, signed) => serviceV2.SignKO(token, file.GetAgreements(), guardianVerificationValue, signed),
        error => GameCallback.Tell(TAG, error, () => signingDelegate?.Invoke(error)));

    public void SignEUSpecialConditions(ORNAgreementSigningFile file, List<string>? agrees, List<string>? disagrees, ORNSigningDelegate? signingDelegate) =>
        Submit((serviceV2, token, signed) => serviceV2.SignEU(token, file.GetAgreements(), agrees, disagrees, signed), signingDelegate);

    public ORNAgreementSigningInSetting? GetStoreAgreementSigningInSetting() => new AgreementSigningServiceV2().GetStoreAgreementSigningInSetting();

    /// <summary>The last step of each signature: from here on it waits for a login.</summary>
    public void PresignedCacheCommonState()
    {
        var user = GameUser.Current.UserId;
        agreementSigningStateRecord.SetPresigned(user, true);
        if (AgreementSigningServiceV2.IsLoggedIn())
            agreementSigningStateRecord.SetSyncUserState(user, false);
        else
            agreementSigningStateRecord.SetSyncDeviceState(false);
    }

    public string GetInformType() => ComponentManager.DataCenterCmpt().Appconf?.GetInformType() ?? "asap";

    private static List<string>? Copy(List<string>? names) => names == null ? null : [.. names];

    private static void WithToken(ORNSigningDelegate? failed, Action<string> proceed) =>
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb(TokenTag, (error, token) =>
        {
            if (error.IsOccurred())
                failed?.Invoke(error.GetError());
            else
                proceed(token ?? "");
        });

    private static void PostChange(AgreementSigningServiceV2 serviceV2, List<string>? agrees, List<string>? disagrees)
    {
        var change = new JObject { ["type"] = "change" };
        if (agrees != null)
            change["agrees"] = new JArray(agrees);
        if (disagrees != null)
            change["disagrees"] = new JArray(disagrees);
        if (serviceV2.GetStoreAgreementSigningInSetting() is { } setting)
        {
            change["user_region"] = setting.UserRegion;
            change["popup_type"] = setting.Type;
        }
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.AgreementChanged, change);
    }

    private void Submit(Action<AgreementSigningServiceV2, string, ORNSigningDelegate> send, ORNSigningDelegate? signingDelegate)
    {
        var owner = GameUser.Current;
        WithToken(signingDelegate, token => send(new AgreementSigningServiceV2(), token, error =>
        {
            if (error.IsNone())
                signingStorage.UpdateLastSigningTimestamp(ORNSDKContext.GetNowTimeStamp(), owner);
            signingDelegate?.Invoke(error);
        }));
    }

    /// <summary>The flags come last, so that a program that is killed meanwhile leaves no half of a signature.</summary>
    private void Presign(ORNAgreementSigningFile? file, int type, string choices, string guardian, Action? storeMore = null)
    {
        if (file == null)
            return;
        agreementSigningStateRecord.TakePresign(GameUser.Current.UserId);
        agreementSigningStateRecord.SetAgreePoliciesState(file.GetAgreements());
        storeMore?.Invoke();
        agreementSigningStateRecord.SetAgreeType(type);
        var policies = AgreementSigningTools.ListToJsonArray(file.GetAgreements());
        ComponentManager.EngineCmpt().TaskManager.AddTimerTask(() => ComponentManager.EventCmpt()
            .LogAgreementSigningPresigned(type.ToString(CultureInfo.InvariantCulture), policies, choices, guardian), 1.5f);
        PresignedCacheCommonState();
    }

    private void AddConsents(List<string> agrees, List<string> disagrees)
    {
        List<string> allAgrees = agreementSigningStateRecord.GetCMPAgreeItems(), allDisagrees = agreementSigningStateRecord.GetCMPDisagreeItems();
        foreach (var name in (IEnumerable<string>)[.. agrees, .. disagrees])
        {
            allAgrees.Remove(name);
            allDisagrees.Remove(name);
        }
        allAgrees.AddRange(agrees);
        allDisagrees.AddRange(disagrees);
        agreementSigningStateRecord.SetCMPAgreeItems(AgreementSigningTools.RemoveNotExistAgreement(allAgrees, ConfiguredServices));
        agreementSigningStateRecord.SetCMPDisagreeItems(AgreementSigningTools.RemoveNotExistAgreement(allDisagrees, ConfiguredServices));
    }

    /// <summary>The device has one place for choices: they must be those of the player who is there now.</summary>
    private void StoreConsents(GameUser owner, List<string>? agrees, List<string>? disagrees)
    {
        if (owner != GameUser.Current)
            return;
        if (agreementSigningStateRecord.GetAgreeType() == ORNAgreementSigningStatus.AGREEMENT_EU_TYPE)
            agreementSigningStateRecord.TakePresign(owner.UserId);
        agreementSigningStateRecord.SetCMPAgreeItems(agrees);
        agreementSigningStateRecord.SetCMPDisagreeItems(disagrees);
    }

    private (List<string>? Agrees, List<string>? Disagrees) ChooseLists(ORNAgreementSigningStatus status)
    {
        if (status.CacheConsents is { } known)
            return ([.. known.agrees], [.. known.disagrees]);
        if (agreementSigningStateRecord.HasCMPAgreeItems() && agreementSigningStateRecord.HasCMPDisagreeItems())
            return (agreementSigningStateRecord.GetCMPAgreeItems(), agreementSigningStateRecord.GetCMPDisagreeItems());
        // Where nobody may be taken to agree, he hasn't until he says so.
        return status.UserRegion == Europe ? ([], []) : (Copy(ConfiguredServices), null);
    }

    /// <summary>What the device knows is answer enough while a signature waits, and better than none without a network.</summary>
    private void Postpone(ORNCheckAgreementsPendingSigningDelegate? checkDelegate)
    {
        var record = agreementSigningStateRecord;
        var hasChosenNothing = record.HasAnothersChoices();
        checkDelegate?.Invoke(
            ORNError.NoneError(),
            ORNAgreementSigningControllerImpl.Postponed(record),
            hasChosenNothing || record.HasCMPAgreeItems() ? record.GetCMPAgreeItems() : Copy(ConfiguredServices),
            hasChosenNothing || record.HasCMPDisagreeItems() ? record.GetCMPDisagreeItems() : null);
    }
}
