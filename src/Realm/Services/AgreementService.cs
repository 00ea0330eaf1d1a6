using System;
using System.Collections.Generic;
using System.Text.Json.Nodes;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>Whose law counts for the players. Each asks for their signature on a panel of its own.</summary>
public enum RealmRegion
{
    /// <summary>Nobody is asked for anything.</summary>
    None,
    Other,

    /// <summary>Players choose who may use their data.</summary>
    Europe,

    /// <summary>Children need their guardian's word.</summary>
    Korea,
}

/// <summary>Asks players to sign the rules of the hold, and remembers who has. Open to all threads.</summary>
public sealed class AgreementService(Records records)
{
    private const string Kept = "signatures", Pages = "https://pages.brimhold.example/pages/";
    private const int InvalidToken = 910, ChildAge = 1, GrownAge = 2, MostDevices = 1000;

    private readonly List<Signature> signatures = records.Read<Signature>(Kept);

    /// <summary>Devices whose owner's guardian has agreed.</summary>
    private readonly HashSet<string> guarded = [];

    internal static readonly (string Method, string Path, Func<AgreementService, ServiceRequest, ServiceAnswer> Answer)[] Routes =
    [
        ("GET", "/ums/policy/consent_mode/check", (service, request) => ServiceAnswer.Data(service.Describe(request))),
        ("POST", "/ums/policy/consent_mode/submit", (service, request) => service.With(request, signature =>
        {
            if (request["policies"].Length > 0)
                (signature.Region, signature.Policies) = (service.Region.ToString(), request["policies"]);
            if (request["ad_sdk_list"].Length > 0)
                signature.Choices = request["ad_sdk_list"];
        })),
        ("GET", "/ums/policy/get_guardian_verification_state", (service, request) => ServiceAnswer.Data(service.DescribeAges(DeviceOf(request)))),
        ("GET", "/ums/policy/disagree", (service, request) => service.With(request, signature => signature.Policies = signature.Choices = "")),
    ];

    internal static readonly (string Method, string Path, Func<AgreementService, ServiceRequest, ServiceAnswer> Answer)[] PageRoutes =
    [
        ("GET", "/pages/guardian", (_, request) => ServicePages.Page("A word with your guardian", $"""
            <h1>A word with your guardian</h1>
            <p>Somebody young wants to enter the hold. Will you look after him?</p>
            <p><a href="/pages/guardian/agreed?x-orn-udid={Uri.EscapeDataString(request["x-orn-udid"])}">I am his guardian, and I agree</a></p>
            """)),
        ("GET", "/pages/guardian/agreed", (service, request) =>
        {
            lock (service.signatures)
            {
                if (service.guarded.Count < MostDevices)
                    service.guarded.Add(request["x-orn-udid"]);
            }
            return ServicePages.Page("Thank you", "<p>Thank you. The gatekeeper knows.</p>");
        }),
    ];

    /// <summary>From now on.</summary>
    public RealmRegion Region { get; set; }

    /// <summary>What the player has signed last, as his client has sent it; empty for nothing.</summary>
    public string GetPolicies(string userId) => Find(userId)?.Policies ?? "";

    /// <inheritdoc cref="GetPolicies"/>
    public string GetChoices(string userId) => Find(userId)?.Choices ?? "";

    private static string DeviceOf(ServiceRequest request) => request.Headers["x-orn-udid"].ToString();

    private static object Policy(int id, string name, string page) => new
    {
        id,
        title = name,
        type = id,
        typeLabel = name,
        showInSettingPage = 1,
        version = "1.0",
        innerVersion = 1,
        url = Pages + page,
    };

    private static object Box(string item, string label, bool isRequired, object? policies = null) =>
        new { item_id = item, label, desc = "", required = isRequired ? 1 : 0, policyIds = policies ?? new { } };

    private Signature? Find(string? userId)
    {
        lock (signatures)
            return signatures.Find(signature => signature.User == userId);
    }

    private ServiceAnswer With(ServiceRequest request, Action<Signature> change)
    {
        if (request.User is not { } user)
            return ServiceAnswer.Refusal(InvalidToken, "Nobody is logged in with this token");
        lock (signatures)
        {
            var signature = Find(user);
            if (signature == null)
                signatures.Add(signature = new Signature { User = user });
            change(signature);
            records.Write(Kept, signatures);
        }
        return ServiceAnswer.Data(null);
    }

    private Dictionary<string, object> Describe(ServiceRequest request)
    {
        var signature = Find(request.User);
        var hasSigned = signature is { Policies.Length: > 0 } && signature.Region == Region.ToString();
        var answer = new Dictionary<string, object>
        {
            ["popUp"] = Region == RealmRegion.None || hasSigned ? 0 : 1,
            ["popUpType"] = Region switch { RealmRegion.Korea => 2, RealmRegion.Europe => 3, _ => 1 },
            ["userRegion"] = Region switch { RealmRegion.Korea => "KR", RealmRegion.Europe => "EU", _ => "OTHER" },
            ["policies"] = new[] { Policy(1, "Terms of the hold", "terms"), Policy(2, "What the chronicler writes", "privacy") },
            ["popUpData"] = DescribePanel(DeviceOf(request), "Before the gate opens", "Sign and enter", "Refuse and leave"),
            ["popUpTypeForSettingPage"] = Region == RealmRegion.Europe ? 2 : 1,
            ["popUpDataForSettingPage"] = DescribePanel(DeviceOf(request), "Your choices", "Save", "Refuse all"),
        };
        if (signature is { Choices.Length: > 0 })
            answer["consentedData"] = JsonNode.Parse(signature.Choices)!;
        return answer;
    }

    private object DescribePanel(string device, string title, string submit, string reject) => new
    {
        policyIds = new[] { 1, 2 },
        displayLabels = new
        {
            title,
            content = Region switch
            {
                RealmRegion.Europe => "The hold keeps a chronicle. Say who may read in it; you can change your mind at any time. \"Let me choose\" leaves out what isn't necessary.",
                RealmRegion.Korea => "Tell the gatekeeper how old you are, and read what holds for everybody here.",
                _ => "Whoever enters the hold keeps its rules. Read them first.",
            },
            labelForSubmit = submit,
            labelForRejectAll = reject,
            labelForAcceptAll = "Accept all",
            labelForMoreInfo = "Let me choose",
            labelForCheckAllWithOneClick = "I agree to everything",
            labelForEntryBtn = "Agreements",
        },
        checkboxes = Region switch
        {
            RealmRegion.Europe =>
            [
                Box("hold", "I accept the #terms# and have read #chronicle#.", true, new { terms = 1, chronicle = 2 }),
                Box("GOOGLE_ANALYTICS_SDK", "The builders may count my steps, to mend what is broken.", false),
                Box("APPSFLYER_SDK", "The heralds may tell me of other holds.", false),
            ],
            RealmRegion.Korea => new[]
            {
                Box("terms", "I accept the #terms#.", true, new { terms = 1 }),
                Box("chronicle", "I have read #chronicle#.", true, new { chronicle = 2 }),
            },
            _ => [],
        },
        guardianVerification = Region == RealmRegion.Korea ? DescribeAges(device) : null,
    };

    private object DescribeAges(string device)
    {
        lock (signatures)
        {
            return new
            {
                childhood = new { status = guarded.Contains(device) ? 1 : 0, label = "I am younger than fourteen", value = ChildAge, url = Pages + "guardian" },
                aboveAdolescence = new { label = "I am fourteen or older", value = GrownAge },
            };
        }
    }
}
