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
    private const int ChildAge = 1, GrownAge = 2, MostDevices = 1000;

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
        ("GET", "/ums/policy/get_guardian_verification_state", (service, request) => ServiceAnswer.Data(service.DescribeAges(request))),
        ("GET", "/ums/policy/disagree", (service, request) => service.With(request, signature => signature.Policies = signature.Choices = "")),
    ];

    internal static readonly (string Method, string Path, Func<AgreementService, ServiceRequest, ServiceAnswer> Answer)[] PageRoutes =
    [
        ("GET", "/pages/guardian", (_, request) => ServicePages.Page(request.Pick("A word with your guardian", "请监护人过目", "ขอพูดกับผู้ปกครองของคุณ"), $"""
            <p>{request.Pick(
                "Somebody young wants to enter the hold. Will you look after him?", "有位年轻人想进入城堡。您愿意照看他吗？", "มีผู้เยาว์อยากเข้าปราสาท คุณจะช่วยดูแลเขาไหม")}</p>
            <p><a href="/pages/guardian/agreed?game_id={request.Edition}&x-orn-udid={Uri.EscapeDataString(request["x-orn-udid"])}">{
                request.Pick("I am his guardian, and I agree", "我是他的监护人，我同意", "ฉันเป็นผู้ปกครองของเขา และฉันยินยอม")}</a></p>
            """)),
        ("GET", "/pages/guardian/agreed", (service, request) =>
        {
            lock (service.signatures)
            {
                if (service.guarded.Count < MostDevices)
                    service.guarded.Add(request["x-orn-udid"]);
            }
            return ServicePages.Page(request.Pick("Thank you", "谢谢您", "ขอบคุณ"),
                $"<p>{request.Pick("Thank you. The gatekeeper knows.", "谢谢您，守门人已经知道了。", "ขอบคุณ คนเฝ้าประตูรับทราบแล้ว")}</p>");
        }),
    ];

    /// <summary>From now on.</summary>
    public RealmRegion Region { get; set; }

    /// <summary>What the player has signed last, as his client has sent it; empty for nothing.</summary>
    public string GetPolicies(string userId) => Find(userId)?.Policies ?? "";

    /// <inheritdoc cref="GetPolicies"/>
    public string GetChoices(string userId) => Find(userId)?.Choices ?? "";

    private static string DeviceOf(ServiceRequest request) => request.Headers["x-orn-udid"].ToString();

    private static object Policy(ServiceRequest request, int id, string name, string page) => new
    {
        id,
        title = name,
        type = id,
        typeLabel = name,
        showInSettingPage = 1,
        version = "1.0",
        innerVersion = 1,
        url = Pages + page + request.Pick("", $"?game_id={request.Edition}"),
        style = new { color = "#33568F", bold = 1 },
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
            return ServiceAnswer.NotLoggedIn;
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
            ["policies"] = new[]
            {
                Policy(request, 1, request.Pick("Terms of the hold", "城堡条款", "ข้อกำหนดของปราสาท"), "terms"),
                Policy(request, 2, request.Pick("Privacy notice", "隐私说明", "คำชี้แจงความเป็นส่วนตัว"), "privacy"),
            },
            ["popUpData"] = DescribePanel(request, true),
            ["popUpTypeForSettingPage"] = Region == RealmRegion.Europe ? 2 : 1,
            ["popUpDataForSettingPage"] = DescribePanel(request, false),
        };
        if (signature is { Choices.Length: > 0 })
            answer["consentedData"] = JsonNode.Parse(signature.Choices)!;
        return answer;
    }

    /// <param name="isAtGate">Whether the player has to sign before he can play, and leaves unless he does.</param>
    private object DescribePanel(ServiceRequest request, bool isAtGate) => new
    {
        policyIds = new[] { 1, 2 },
        displayLabels = new
        {
            title = isAtGate ? request.Pick("Before the gate opens", "开门之前", "ก่อนประตูจะเปิด") : request.Pick("Your choices", "您的选择", "สิ่งที่คุณเลือก"),
            content = Region switch
            {
                RealmRegion.Europe when !isAtGate => request.Pick(
                    "The hold keeps a chronicle of how you play. Say who may read it; you can change your mind at any time.",
                    "城堡会记下您的游戏经历。请决定谁可以查看；您可以随时更改选择。",
                    "ปราสาทจดบันทึกว่าคุณเล่นอย่างไร โปรดเลือกว่าใครอ่านได้ คุณเปลี่ยนใจได้ทุกเมื่อ"),
                RealmRegion.Europe => request.Pick(
                    "The hold keeps a chronicle of how you play. Say who may read it; you can change your mind at any time. With \"Let me choose\" you can leave out what isn't necessary.",
                    "城堡会记下您的游戏经历。请决定谁可以查看；您可以随时更改选择。点“自行选择”可以略去不必要的内容。",
                    "ปราสาทจดบันทึกว่าคุณเล่นอย่างไร โปรดเลือกว่าใครอ่านได้ คุณเปลี่ยนใจได้ทุกเมื่อ แตะ \"ขอเลือกเอง\" เพื่อตัดส่วนที่ไม่จำเป็นออก"),
                RealmRegion.Korea => request.Pick(
                    "Tell the gatekeeper how old you are, and read what holds for everybody here.", "请告诉守门人您的年龄，并阅读这里人人都要遵守的规矩。",
                    "บอกคนเฝ้าประตูว่าคุณอายุเท่าไร แล้วอ่านกฎที่ใช้กับทุกคนที่นี่"),
                _ when isAtGate => request.Pick(
                    "Whoever enters the hold keeps its rules. Read them first. The X closes the game.", "进入城堡的人都要遵守这里的规矩。请先阅读。点“×”会关闭游戏。",
                    "ผู้ที่เข้าปราสาทต้องทำตามกฎ โปรดอ่านก่อน ปุ่ม X จะปิดเกม"),
                _ => request.Pick("Whoever enters the hold keeps its rules.", "进入城堡的人都要遵守这里的规矩。", "ผู้ที่เข้าปราสาทต้องทำตามกฎ"),
            },
            labelForSubmit = isAtGate ? request.Pick("Sign and enter", "签署并进入", "ลงนามและเข้าไป") : request.Pick("Save", "保存", "บันทึก"),
            labelForRejectAll = isAtGate ? request.Pick("Refuse and leave", "拒绝并离开", "ปฏิเสธและออก") : request.Pick("Refuse all", "全部拒绝", "ปฏิเสธทั้งหมด"),
            labelForAcceptAll = request.Pick("Accept all", "全部接受", "ยอมรับทั้งหมด"),
            labelForMoreInfo = request.Pick("Let me choose", "自行选择", "ขอเลือกเอง"),
            labelForCheckAllWithOneClick = request.Pick("I agree to everything", "我同意全部内容", "ฉันยอมรับทุกข้อ"),
            labelForEntryBtn = request.Pick("Agreements", "协议", "ข้อตกลง"),
        },
        checkboxes = Region switch
        {
            RealmRegion.Europe =>
            [
                Box("hold", request.Pick(
                    "I accept the #terms# and have read the #chronicle#.", "我接受#terms#，并已阅读#chronicle#。", "ฉันยอมรับ #terms# และได้อ่าน #chronicle# แล้ว"), true, new { terms = 1, chronicle = 2 }),
                Box("GOOGLE_ANALYTICS_SDK", request.Pick(
                    "The makers may record how I play, to mend what is broken.", "制作者可以记录我的游戏情况，以便改进。", "ผู้สร้างบันทึกวิธีเล่นของฉันได้ เพื่อแก้สิ่งที่เสีย"), false),
                Box("APPSFLYER_SDK", request.Pick(
                    "Advertisers may use my data to tell me of other games.", "广告商可以使用我的数据，向我推荐其他游戏。", "ผู้โฆษณาใช้ข้อมูลของฉันเพื่อแนะนำเกมอื่นได้"), false),
            ],
            RealmRegion.Korea => new[]
            {
                Box("terms", request.Pick("I accept the #terms#.", "我接受#terms#。", "ฉันยอมรับ #terms#"), true, new { terms = 1 }),
                Box("chronicle", request.Pick("I have read the #chronicle#.", "我已阅读#chronicle#。", "ฉันได้อ่าน #chronicle# แล้ว"), true, new { chronicle = 2 }),
            },
            _ => [],
        },
        guardianVerification = Region == RealmRegion.Korea ? DescribeAges(request) : null,
    };

    private object DescribeAges(ServiceRequest request)
    {
        lock (signatures)
        {
            return new
            {
                childhood = new
                {
                    status = guarded.Contains(DeviceOf(request)) ? 1 : 0,
                    label = request.Pick("I am younger than fourteen", "我未满十四岁", "ฉันอายุน้อยกว่าสิบสี่ปี"),
                    value = ChildAge,
                    url = Pages + "guardian",
                },
                aboveAdolescence = new { label = request.Pick("I am fourteen or older", "我已满十四岁", "ฉันอายุสิบสี่ปีขึ้นไป"), value = GrownAge },
            };
        }
    }
}
