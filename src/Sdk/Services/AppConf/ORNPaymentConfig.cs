using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;

namespace ORN.Modules.AppConf.VO;

public class ORNPaymentConfig
{
    public ORNPaymentFlowLogConfig PaymentFlowLogConfig { get; } = new();

    /// <param name="meta">What it lacks keeps its usual value.</param>
    public static ORNPaymentConfig Read(ORNJObjectSafe meta)
    {
        var config = new ORNPaymentConfig();
        config.PaymentFlowLogConfig.SDK.Read(meta, "payment.flow_log.sdk");
        config.PaymentFlowLogConfig.Game.Read(meta, "payment.flow_log.game");
        return config;
    }
}

/// <summary>Which steps of a purchase are reported, for the SDK's own and for the game's.</summary>
public class ORNPaymentFlowLogConfig
{
    public FlowLogConfig SDK { get; set; } = new("flow_stage=^(?!start$|end$).+$&flow_version=^1.0$");
    public FlowLogConfig Game { get; set; } = new("");

    public class FlowLogConfig(string ignoreFliterRegex)
    {
        public bool Enable { get; set; } = true;

        /// <summary>Names with patterns; what fits all of them isn't reported.</summary>
        public string IgnoreFliterRegex { get; set; } = ignoreFliterRegex;

        /// <summary>Where the reports go.</summary>
        public List<string> Steams { get; set; } = ["EC"];

        internal void Read(ORNJObjectSafe meta, string path)
        {
            Enable = meta.GetFiled(path + ".enable", Enable);
            IgnoreFliterRegex = meta.GetFiled(path + ".ignore_fliter_regex", IgnoreFliterRegex) ?? "";
            if (meta.GetFiled<JObject>(path, null)?.GetArray<string>("steam") is { } streams)
                Steams = [.. streams.OfType<string>()];
        }
    }
}
