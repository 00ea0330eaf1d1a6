using System.Collections.Generic;
using System.Globalization;
using Brimhold.Sdk.Agreement;

namespace Brimhold.Sdk.Payment;

/// <summary>What a minor may spend.</summary>
public sealed record ORNCheckRestrictionInContext : StageContext
{
    public string? Currency = "", Single = "", Daily = "", Monthly = "";

    /// <param name="restriction">null for everybody who is of age.</param>
    internal static ORNCheckRestrictionInContext Of(ORNPurchaseRestriction? restriction) => new()
    {
        Single = restriction?.Single.ToString(CultureInfo.InvariantCulture) ?? "",
        Daily = restriction?.Daily.ToString(CultureInfo.InvariantCulture) ?? "",
        Monthly = restriction?.Monthly.ToString(CultureInfo.InvariantCulture) ?? "",
        Currency = nameof(ORNCurrency.Currency.RMB),
    };

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["currency"] = Currency,
        ["single"] = Single,
        ["daily"] = Daily,
        ["monthly"] = Monthly,
    };

    public sealed class Builder : StageContextBuilder<ORNCheckRestrictionInContext, Builder>
    {
        public Builder SetCurrency(string? value) => Set(ref context.Currency, value);
        public Builder SetSingle(string? value) => Set(ref context.Single, value);
        public Builder SetDaily(string? value) => Set(ref context.Daily, value);
        public Builder SetMonthly(string? value) => Set(ref context.Monthly, value);
    }
}

/// <summary>The limit that he has met.</summary>
public sealed record ORNCheckRestrictionOutContext : ORNOutBaseContext
{
    public string? PurchaseRestrictionRuleType = "", Quota = "", RemainingQuota = "", UsedQuote = "";

    internal static ORNCheckRestrictionOutContext Of(ORNPurchaseRestrictionRuleImposedOn rule) => new()
    {
        PurchaseRestrictionRuleType = rule.RuleType.ToString(),
        Quota = rule.Quota.ToString(CultureInfo.InvariantCulture),
        RemainingQuota = rule.RemainingQuota.ToString(CultureInfo.InvariantCulture),
        UsedQuote = rule.UsedQuote.ToString(CultureInfo.InvariantCulture),
    };

    protected override void Add(Dictionary<string, string?> values)
    {
        values.Add("purchase_restriction_rule_type", PurchaseRestrictionRuleType);
        values.Add("quota", Quota);
        values.Add("remaining_quota", RemainingQuota);
        values.Add("used_quote", UsedQuote);
    }

    public sealed class Builder : Builder<ORNCheckRestrictionOutContext, Builder>
    {
        public Builder SetPurchaseRestrictionRuleType(string? value) => Set(ref context.PurchaseRestrictionRuleType, value);
        public Builder SetQuota(string? value) => Set(ref context.Quota, value);
        public Builder SetRemainingQuota(string? value) => Set(ref context.RemainingQuota, value);
        public Builder SetUsedQuote(string? value) => Set(ref context.UsedQuote, value);
    }
}

public sealed record ORNCheckAvailableInContext : StageContext
{
    public string? GameSupportMultipleRoles = "", RelatedSubsItemId = "";

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["game_support_multiple_roles"] = GameSupportMultipleRoles,
        ["related_subs_item_id"] = RelatedSubsItemId,
    };

    public sealed class Builder : StageContextBuilder<ORNCheckAvailableInContext, Builder>
    {
        public Builder SetGameSupportMultipleRoles(string? value) => Set(ref context.GameSupportMultipleRoles, value);
        public Builder SetRelatedSubsItemId(string? value) => Set(ref context.RelatedSubsItemId, value);
    }
}

public sealed record ORNCheckAvailableOutContext : ORNOutBaseContext
{
    public string? Available = "", Changeable = "", OfferFormServer = "", OfferTokenFindFormLocal = "", OffersFormLocal = "", LinkProductId = "", IsNormal = "";

    protected override void Add(Dictionary<string, string?> values)
    {
        values.Add("available", Available);
        values.Add("changeable", Changeable);
        values.Add("offer_form_server", OfferFormServer);
        values.Add("offer_token_find_form_local", OfferTokenFindFormLocal);
        values.Add("offers_form_local", OffersFormLocal);
        values.Add("link_product_id", LinkProductId);
        values.Add("is_normal", IsNormal);
    }

    public sealed class Builder : Builder<ORNCheckAvailableOutContext, Builder>
    {
        public Builder SetAvailable(string? value) => Set(ref context.Available, value);
        public Builder SetChangeable(string? value) => Set(ref context.Changeable, value);
        public Builder SetOfferFormServer(string? value) => Set(ref context.OfferFormServer, value);
        public Builder SetOfferTokenFindFormLocal(string? value) => Set(ref context.OfferTokenFindFormLocal, value);
        public Builder SetOffersFormLocal(string? value) => Set(ref context.OffersFormLocal, value);
        public Builder SetLinkProductId(string? value) => Set(ref context.LinkProductId, value);
        public Builder SetIsNormal(string? value) => Set(ref context.IsNormal, value);
    }
}
