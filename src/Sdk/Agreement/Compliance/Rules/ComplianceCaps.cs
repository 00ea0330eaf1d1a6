using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;

namespace Brimhold.Sdk.Agreement;

/// <summary>What a guest may spend.</summary>
public class PaymentCap
{
    public ORNPurchaseRestriction.Text? Tip { get; set; }
    public Cap? Cap { get; set; }

    public static PaymentCap? Create(ORNJObject parent) => ComplianceBlock.Read("ORNPaymentCap", parent, "paymentCap",
        block => new PaymentCap { Tip = ReadTip(block), Cap = Cap.Create(block) });

    internal static ORNPurchaseRestriction.Text? ReadTip(ORNJObject block) =>
        ComplianceBlock.Child(block, "text") is { } texts ? new() { Restricted = texts.GetValue("restricted", "") } : null;
}

/// <summary>What minors may spend: the older, the more.</summary>
public class StagedPaymentCap
{
    /// <summary>By the number of the <see cref="ORNJuvenilesLevel"/>.</summary>
    public Dictionary<int, Stage?> Stages { get; } = [];

    /// <summary>Reads as many stages as there are members, counted from 1.</summary>
    public static StagedPaymentCap? Create(ORNJObject parent) => ComplianceBlock.Read("ORNStagedPaymentCap", parent, "stagedPaymentCap", block =>
    {
        var caps = new StagedPaymentCap();
        for (var number = 1; number <= block.Properties().Count(); number++)
        {
            if (ComplianceBlock.Child(block, $"stage{number}") is { } stage)
                caps.Stages[number] = Stage.Create(stage);
        }
        return caps;
    });

    public class Stage
    {
        public ORNPurchaseRestriction.Text? Tip { get; set; }
        public Cap? Cap { get; set; }

        public static Stage? Create(ORNJObject stage) => ComplianceBlock.Try("ORNStage", () => new Stage { Tip = PaymentCap.ReadTip(stage), Cap = Cap.Create(stage) });
    }
}

/// <summary>Amounts in the currency of the rules: 0 for no limit, -1 for nothing at all.</summary>
public class Cap
{
    public float Single { get; set; }
    public float Daily { get; set; }
    public float Weekly { get; set; }
    public float Monthly { get; set; }

    /// <summary>An amount that can't be read drops all of them.</summary>
    public static Cap? Create(ORNJObject parent) => ComplianceBlock.Read("ORNCap", parent, "cap", block => new Cap
    {
        Single = Value(block.JObject!["single"], 0),
        Daily = Value(block.JObject["daily"], 0),
        Weekly = Value(block.JObject["weekly"], 0),
        Monthly = Value(block.JObject["monthly"], 0),
    });

    /// <summary>Amounts are written as texts. Anything else is none.</summary>
    /// <exception cref="FormatException">The text is no amount.</exception>
    public static float Value(JToken? token, float defaultValue)
    {
        if (token is not JValue { Value: string text } || string.IsNullOrWhiteSpace(text))
            return defaultValue;
        var amount = float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);
        return float.IsFinite(amount) ? amount : throw new FormatException($"{text} is no amount");
    }
}
