using System;
using System.Globalization;

namespace Brimhold.Sdk.Agreement;

/// <summary>What a player may spend, in the currency of the rules.</summary>
public class ORNPurchaseRestriction
{
    /// <summary>As much as he likes.</summary>
    public const float UNLIMITED = 0;

    /// <summary>Nothing.</summary>
    public const float DISABLE = -1;

    public float Single { get; set; }
    public float Daily { get; set; }
    public float Monthly { get; set; }
    public Text? Tips { get; set; }

    public static ORNPurchaseRestriction? Create(Cap? cap) => cap == null ? null : new() { Single = cap.Single, Daily = cap.Daily, Monthly = cap.Monthly };

    public class Text
    {
        /// <summary>May name what was spent already as <c>{usedQuota}</c>.</summary>
        public string? Restricted { get; set; }

        public string RestrictedOf(double usedQuote) =>
            (Restricted ?? "").Replace("{usedQuota}", usedQuote.ToString(CultureInfo.CurrentCulture), StringComparison.Ordinal);
    }
}
