using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>The two ages between which a player chooses where children need their guardian's word.</summary>
public class ORNAgreementSigningGuardianVerification
{
    private const string TAG = "ORNAgreementSigningGuardianVerification";

    public ORNGuardianVerificationChildhood GuardianVerificationChildhood { get; set; } = new();
    public ORNGuardianVerificationAboveAdolescence GuardianVerificationAboveAdolescence { get; set; } = new();

    /// <param name="data">The answer to the question whether the guardian has agreed.</param>
    public static ORNAgreementSigningGuardianVerification CreateAgreementSigningGuardianVerification(ORNJObject data)
    {
        var pair = new ORNAgreementSigningGuardianVerification
        {
            GuardianVerificationChildhood = ORNGuardianVerificationChildhood.Read(data, ""),
            GuardianVerificationAboveAdolescence = ORNGuardianVerificationAboveAdolescence.Read(data, ""),
        };
        UniformLogger.Debug(TAG, $"guardianVerificationChildhood:{pair.GuardianVerificationChildhood}");
        UniformLogger.Debug(TAG, $"guardianVerificationAboveAdolescence:{pair.GuardianVerificationAboveAdolescence}");
        return pair;
    }

    /// <summary>Takes over what this answer lacks, but never the guardian's word.</summary>
    internal void FillFrom(ORNAgreementSigningGuardianVerification earlier)
    {
        (var child, var known) = (GuardianVerificationChildhood, earlier.GuardianVerificationChildhood);
        if (child.lable == null)
            (child.lable, child.value, child.url) = (known.lable, known.value, known.url);
        if (GuardianVerificationAboveAdolescence.lable == null)
            GuardianVerificationAboveAdolescence = earlier.GuardianVerificationAboveAdolescence;
    }
}

/// <summary>The choice of a child, whose guardian agrees on a web page.</summary>
public class ORNGuardianVerificationChildhood
{
    public const int ORN_GUARDIAN_VERIFICATION_STATUS_UNVERIFIED = 0, ORN_GUARDIAN_VERIFICATION_STATUS_VERIFIED = 1;

    private const string TAG = "ORNGuardianVerificationChildhood";

    public string? lable { get; set; }

    /// <summary>What is sent when this choice is signed.</summary>
    public int value { get; set; }
    public int status { get; set; }

    /// <summary>Without parameters.</summary>
    public string? url { get; set; }

    /// <summary>Says who asks: before the login the page knows the player by his device only.</summary>
    public string UrlForShowGuardianVerificationPanel
    {
        get
        {
            var center = ComponentManager.DataCenterCmpt();
            return BuildUrl($"{url}?game_id={center.Configuration.GameId}", new()
            {
                ["x-orn-udid"] = center.GetUDID(),
                ["x-orn-uiid"] = center.GetUIID(),
                ["x-orn-guest-id"] = center.GetGuestID(),
            });
        }
    }

    /// <param name="data">What there is to sign.</param>
    public static ORNGuardianVerificationChildhood CreateGuardianVerificationChildhood2(ORNJObject data)
    {
        var childhood = Read(data, "popUpData.guardianVerification.");
        UniformLogger.Debug(TAG, $"guardianVerificationChildhood:{childhood}");
        return childhood;
    }

    /// <summary>Adds the parameters behind those that the address has.</summary>
    public static string BuildUrl(string baseUrl, Dictionary<string, string> parameters)
    {
        var added = string.Join('&', GetQueryString(parameters));
        if (!Uri.TryCreate(baseUrl, UriKind.Absolute, out var parsed))
            return added.Length == 0 ? baseUrl : $"{baseUrl}{(baseUrl.Contains('?') ? '&' : '?')}{added}";
        var builder = new UriBuilder(parsed);
        if (added.Length > 0)
            builder.Query = builder.Query.Length > 1 ? $"{builder.Query[1..]}&{added}" : added;
        return builder.Uri.AbsoluteUri;
    }

    public static IEnumerable<string> GetQueryString(Dictionary<string, string> parameters) =>
        parameters.Select(parameter => $"{Uri.EscapeDataString(parameter.Key)}={Uri.EscapeDataString(parameter.Value)}");

    public override string ToString() => $"lable:{lable},value:{value},status:{status},url:{url}";

    /// <param name="path">To where the choices are, with a "." at its end unless it is empty.</param>
    internal static ORNGuardianVerificationChildhood Read(ORNJObject data, string path) => new()
    {
        status = data.GetFiled(path + "childhood.status", 0),
        lable = data.GetFiled<string>(path + "childhood.label", null),
        value = data.GetFiled(path + "childhood.value", 0),
        url = data.GetFiled<string>(path + "childhood.url", null),
    };
}

/// <summary>The choice of a player who signs for himself.</summary>
public class ORNGuardianVerificationAboveAdolescence
{
    private const string TAG = "ORNGuardianVerificationAboveAdolescence";

    public string? lable { get; set; }

    /// <inheritdoc cref="ORNGuardianVerificationChildhood.value"/>
    public int value { get; set; }

    /// <inheritdoc cref="ORNGuardianVerificationChildhood.CreateGuardianVerificationChildhood2"/>
    public static ORNGuardianVerificationAboveAdolescence CreateGuardianVerificationAboveAdolescence2(ORNJObject data)
    {
        var above = Read(data, "popUpData.guardianVerification.");
        UniformLogger.Debug(TAG, $"guardianVerificationAboveAdolescence:{above}");
        return above;
    }

    public override string ToString() => $"lable:{lable},value:{value}";

    /// <inheritdoc cref="ORNGuardianVerificationChildhood.Read"/>
    internal static ORNGuardianVerificationAboveAdolescence Read(ORNJObject data, string path) => new()
    {
        lable = data.GetFiled<string>(path + "aboveAdolescence.label", null),
        value = data.GetFiled(path + "aboveAdolescence.value", 0),
    };
}
