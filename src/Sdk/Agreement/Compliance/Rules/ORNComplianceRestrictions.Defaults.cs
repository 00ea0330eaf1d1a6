namespace Brimhold.Sdk.Agreement;

// What counts when the publisher's rules can't be loaded: the law of mainland China, as strictly as it can be read.
public partial class ORNComplianceRestrictions
{
    private const string NoNight = "0:00";

    private const string GuestNotice = "由于您的账号未进行实名认证，根据国家新闻出版署发布的《关于进一步严格管理 切实防止未成年人沉迷网络游戏的通知》，"
        + "我们无法向您提供任何游戏服务，我们建议您尽快完成实名认证。";

    private const string GuestCantEnter = "由于您的账号<color=#E0A935>未进行实名注册</color>，根据国家新闻出版署发布的《关于防止未成年人沉迷网络游戏工作的通知》，"
        + "您的账号已受到防沉迷系统限制，<color=#E0A935>无法登录游戏</color>。我们建议您尽快完成实名注册，避免游戏过程受到影响。";

    private static readonly string minorsNotice = string.Join('\n',
        "由于您未满 18 周岁，根据国家新闻出版署发布的《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》，您的账号已被纳入防沉迷系统。",
        "- 游戏时间与时长限制：仅可在<color=#E0A935>周五、周六、周日和法定节假日</color>每日 <color=#E0A935>20:00 ~21:00</color> 登录游戏体验 <color=#E0A935>1 小时</color>。",
        "",
        "- 充值限制：",
        "1、12 周岁以下用户无法进行任何游戏内充值；",
        "2、12 周岁以上，未满 16 周岁的未成年用户，单次充值金额不得超过 50 元人民币，每月充值金额累计不得超过 200 元人民币；",
        "3、16 周岁以上的未成年人用户，单次充值金额不得超过 100 元人民币，每月充值金额累计不得超过 400 元人民币。",
        "",
        "我们建议您妥善安排游戏时间，享受健康生活。");

    private const string MinorsHours = "由于您未满 18 周岁，根据国家新闻出版署发布的《关于进一步严格管理 切实防止未成年人沉迷网络游戏的通知》，"
        + "您的账号已被纳入防沉迷系统。您的游戏账号仅可在周五、周六、周日和法定节假日每日 20:00 ~ 21:00 登录游戏体验1小时。"
        + "我们建议您妥善安排游戏时间，享受健康生活。";

    /// <summary>An hour in fifteen days, at no time, and no purchases.</summary>
    public static ORNComplianceRestrictions CreateDefaultGuestRestrictions() => new()
    {
        AdvanceNotice = GuestNotice,
        DurationRestriction = new()
        {
            Duration = 1,
            Rotation = 15,
            Tips = new()
            {
                Staged = "您的游戏时间<color=#E0A935>已满 30 分钟</color>，请妥善安排游戏时间。",
                Alert = "您的游戏时间<color=#E0A935>已满 59 分钟</color>，请妥善安排游戏时间。",
                Executed = "由于您的账号<color=#E0A935>未进行实名注册</color>，根据国家新闻出版署发布的《关于防止未成年人沉迷网络游戏工作的通知》，"
                    + "您的账号已受到防沉迷系统限制，<color=#E0A935>每 15 日的游戏时长不得超过 1 小时</color>，"
                    + "目前您的账号已被强制退出游戏，我们建议您尽快完成实名注册，避免游戏过程受到影响。",
                Restricted = "由于您的账号<color=#E0A935>未进行实名注册，根据国家新闻出版署发布的《关于进一步严格管理 切实防止未成年人沉迷网络游戏的通知》，"
                    + "我们无法向您提供任何游戏服务，我们建议您尽快完成实名认证。",
            },
        },
        TimeRestriction = new() { Start = NoNight, End = NoNight, Tips = new() { Alert = GuestCantEnter, Executed = GuestCantEnter, Restricted = GuestNotice } },
        PurchaseRestriction = new()
        {
            Single = ORNPurchaseRestriction.DISABLE,
            Daily = ORNPurchaseRestriction.DISABLE,
            Monthly = ORNPurchaseRestriction.DISABLE,
            Tips = new() { Restricted = "由于您的账号<color=#E0A935>未进行实名注册</color>，根据国家新闻出版署发布的《关于防止未成年人沉迷网络游戏工作的通知》，"
                + "您的账号已受到防沉迷系统限制，无法在游戏内进行消费，我们建议您尽快完成实名注册，避免游戏过程受到影响。" },
        },
    };

    /// <summary>An hour in the evening of holidays, and purchases by age.</summary>
    public static ORNComplianceRestrictions CreateDefaultMinorRestrictions(ORNRealNameVerificationResult result) => new()
    {
        AdvanceNotice = minorsNotice,
        DurationRestriction = new()
        {
            Duration = 1,
            Rotation = 1,
            Tips = new() { Staged = MinorsHours, Alert = MinorsHours, Executed = MinorsHours, Restricted = MinorsHours },
        },
        TimeRestriction = new()
        {
            Start = result.IsLegalHoliday ? "20:00" : NoNight,
            End = result.IsLegalHoliday ? "21:00" : NoNight,
            Tips = new()
            {
                Alert = "由于您未满 18 周岁，根据国家新闻出版署发布的《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》，"
                    + "您的账号已被纳入防沉迷系统。您仅可在周五、周六、周日和法定节假日每日 20:00 ~ 21:00 登录游戏体验1小时，"
                    + "系统会在5分钟后强制您退出游戏，我们建议您妥善安排游戏时间，享受健康生活。",
                Executed = "由于您未满 18 周岁，根据国家新闻出版署发布的《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》，"
                    + "您的账号已被纳入防沉迷系统。您仅可在周五、周六、周日和法定节假日每日 20:00 ~ 21:00 登录游戏体验1小时，"
                    + "系统会在20:59:59强制您退出游戏，我们建议您妥善安排游戏时间，享受健康生活。",
                Restricted = "由于您未满 18 周岁，根据国家新闻出版署发布的《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》，"
                    + "您的账号已被纳入防沉迷系统。您仅可在周五、周六、周日和法定节假日每日 20:00 ~ 21:00 登录游戏体验1小时，"
                    + "我们建议您妥善安排游戏时间，享受健康生活。",
            },
        },
        PurchaseRestriction = result.JuvenilesLevel switch
        {
            ORNJuvenilesLevel.Level3 => MinorsPurchases(100, 400,
                "由于您满16周岁未满18周岁，根据国家新闻出版署发布的《关于防止未成年人沉迷网络游戏工作的通知》，"
                + "您的账号已被纳入防沉迷系统，单次充值金额不得超过 100 元人民币，每月充值金额累计不得超过 400 元人民币。"),
            ORNJuvenilesLevel.Level2 => MinorsPurchases(50, 200,
                "由于您满 <color=#E0A935>12</color> 周岁未满16周岁，根据国家新闻出版署发布的《关于防止未成年人沉迷网络游戏工作的通知》，"
                + "您的账号已被纳入防沉迷系统，单次充值金额不得超过 50 元人民币，每月充值金额累计不得超过 200 元人民币。"),
            _ => MinorsPurchases(ORNPurchaseRestriction.DISABLE, ORNPurchaseRestriction.DISABLE,
                "由于您未满 <color=#E0A935>12</color> 周岁，根据国家新闻出版署发布的《关于防止未成年人沉迷网络游戏工作的通知》，"
                + "您的账号已被纳入防沉迷系统，无法在游戏内进行消费。"),
        },
    };

    private static ORNPurchaseRestriction MinorsPurchases(float single, float monthly, string refusal) =>
        new() { Single = single, Daily = ORNPurchaseRestriction.DISABLE, Monthly = monthly, Tips = new() { Restricted = refusal } };
}
