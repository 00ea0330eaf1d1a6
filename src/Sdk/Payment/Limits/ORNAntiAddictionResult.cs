/*
 * Reads the publisher's answer about a minor's spending into three independent parts.
 * ParseFromJson hands the same JSON object to the parser of each part, and those go through
 * ReadPart, which finds the named member and wraps it in a Part that yields single values. A part
 * that fails becomes null without stopping the others, so a caller has to check all three before
 * using them, as ORNPurchaseRestrictionProcessor does.
 */
using System;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>What the publisher knows of a minor's spending. A part that didn't come, or can't be read, is null.</summary>
public class ORNAntiAddictionResult
{
    private const string TAG = "ORNAntiAddictionResult";

    public Restriction? RestrictionValue { get; set; }
    public UsedQuota? UsedQuotaValue { get; set; }
    public RemainingQuota? RemainingQuotaValue { get; set; }

    public static ORNAntiAddictionResult ParseFromJson(ORNJObject data)
    {
        var result = new ORNAntiAddictionResult
        {
            RestrictionValue = Restriction.ParseFromJson(data),
            UsedQuotaValue = UsedQuota.ParseFromJson(data),
            RemainingQuotaValue = RemainingQuota.ParseFromJson(data),
        };
        UniformLogger.Debug(TAG, "ORNAntiAddictionResult : " + result);
        return result;
    }

    public override string ToString() => $"ORNAntiAddictionResult{{restriction={RestrictionValue}, usedQuota={UsedQuotaValue}, remainingQuota={RemainingQuotaValue}}}";

    /// <summary>
    /// An absent part is logged as an error and an unreadable one as a warning, but both give null,
    /// so the caller can't tell them apart.
    /// </summary>
    private static T? ReadPart<T>(ORNJObject data, string name, Func<Part, T> read) where T : class
    {
        if (data.IsNull(name))
        {
            UniformLogger.Error(TAG, name + " is null.");
            return null;
        }
        // The cast throws when the member is no JSON object, as in "used_quota": 5, and read
        // throws when a value has the wrong type. Either way only this part is lost.
        try
        {
            return read(new Part(name, (JObject)data.JObject![name]!));
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"parseFromJson {name} is error.", e);
            return null;
        }
    }

    private sealed class Part(string name, JObject members)
    {
        public T? Get<T>(string key)
        {
            // Covers an absent key as well as an explicit JSON null: the value becomes false or 0
            // and the part survives. {"daily": 12.5} gives a UsedQuota with Daily 12.5 and Monthly
            // 0, while "daily": "abc" throws in ToObject and makes the whole part null.
            if (members[key] is { Type: not JTokenType.Null } value)
                return value.ToObject<T>();
            UniformLogger.Warn(TAG, $"{name}.{key} is null.");
            return default;
        }
    }

    /// <summary>Which limits this purchase would pass.</summary>
    public class Restriction
    {
        public bool Daily { get; set; }
        public bool Single { get; set; }
        public bool Monthly { get; set; }

        public static Restriction? ParseFromJson(ORNJObject data) => ReadPart(data, "restriction", part => new Restriction
        {
            Daily = part.Get<bool>("daily"),
            Single = part.Get<bool>("single"),
            Monthly = part.Get<bool>("monthly"),
        });

        public override string ToString() => $"Restriction{{daily={Daily}, Single={Single}, monthly={Monthly}}}";
    }

    /// <summary>What was spent today and in this month.</summary>
    public class UsedQuota
    {
        public double Daily { get; set; }
        public double Monthly { get; set; }

        public static UsedQuota? ParseFromJson(ORNJObject data) => ReadPart(data, "used_quota", part => new UsedQuota
        {
            Daily = part.Get<double>("daily"),
            Monthly = part.Get<double>("monthly"),
        });

        /// <summary>
        /// Invariant, so that 12.5 isn't logged as 12,5 where the comma is the decimal sign.
        /// </summary>
        public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"UsedQuota{{daily={Daily}, monthly={Monthly}}}");
    }

    /// <summary>What may still be spent today and in this month.</summary>
    public class RemainingQuota
    {
        public double Daily { get; set; }
        public double Monthly { get; set; }

        public static RemainingQuota? ParseFromJson(ORNJObject data) => ReadPart(data, "remaining_quota", part => new RemainingQuota
        {
            Daily = part.Get<double>("daily"),
            Monthly = part.Get<double>("monthly"),
        });

        public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"RemainingQuota{{daily={Daily}, monthly={Monthly}}}");
    }
}
