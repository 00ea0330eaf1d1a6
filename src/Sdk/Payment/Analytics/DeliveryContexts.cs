/*
 * Holds what the reports say about resuming, pending, acknowledging, committing to the gateway and
 * consuming a purchase. The contexts for the beginning of a step derive from PurchaseStageContext
 * and lead with the order; those for its end derive from ORNOutBaseContext and lead with the
 * error. In both families ToDictionary fills the shared members first and then calls Add, where a
 * subclass appends its own. The nested builders fill one context through chained setters, and
 * Build hands out a copy of it.
 */
using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

/// <summary>The purchase that a step is about, as the store names it.</summary>
public abstract record PurchaseStageContext : StageContext
{
    /// <summary>
    /// These are fields and not properties because the builders pass them to Set by reference. A
    /// setter that is never called leaves the initial text, while a null that is set travels on and
    /// becomes a JSON null in the report.
    /// </summary>
    public string? OrderID = "", OrderState = "";

    public override Dictionary<string, string?> ToDictionary()
    {
        Dictionary<string, string?> values = new() { ["order_id"] = OrderID, ["order_state"] = OrderState };
        // Overrides append with Dictionary.Add, which throws on a key that is there already, so a
        // subclass must not use order_id or order_state again. Such an exception would cost the
        // whole report of that step.
        Add(values);
        return values;
    }

    protected virtual void Add(Dictionary<string, string?> values)
    {
    }

    /// <summary>
    /// TBuilder is the concrete builder itself, so that an inherited setter can be followed by one
    /// of the subclass, as in SetOrderID("7").SetPayload("p").
    /// </summary>
    public abstract class Builder<TContext, TBuilder> : StageContextBuilder<TContext, TBuilder>
        where TContext : PurchaseStageContext, new()
        where TBuilder : Builder<TContext, TBuilder>
    {
        public TBuilder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public TBuilder SetOrderState(string? value) => Set(ref context.OrderState, value);
    }
}

public sealed record ORNResumeInContext : PurchaseStageContext
{
    protected override void Add(Dictionary<string, string?> values)
    {
        // No field or setter feeds these two members: they are constants that keep the names
        // present in the report.
        values.Add("app_id", "");
        values.Add("authorized", "");
    }

    public sealed class Builder : Builder<ORNResumeInContext, Builder>;
}

public sealed record ORNResumeOutContext : ORNOutBaseContext
{
    public sealed class Builder : Builder<ORNResumeOutContext, Builder>;
}

public sealed record ORNPendingInContext : PurchaseStageContext
{
    public sealed class Builder : Builder<ORNPendingInContext, Builder>;
}

public sealed record ORNPendingOutContext : ORNOutBaseContext
{
    public sealed class Builder : Builder<ORNPendingOutContext, Builder>;
}

public sealed record ORNAcknowledgeInContext : PurchaseStageContext
{
    public sealed class Builder : Builder<ORNAcknowledgeInContext, Builder>;
}

public sealed record ORNAcknowledgeOutContext : ORNOutBaseContext
{
    /// <summary>
    /// Declared here again because this context descends from ORNOutBaseContext, not from
    /// PurchaseStageContext. The order therefore follows the three error members instead of
    /// leading.
    /// </summary>
    public string? OrderID = "", OrderState = "";

    protected override void Add(Dictionary<string, string?> values)
    {
        values.Add("order_id", OrderID);
        values.Add("order_state", OrderState);
    }

    public sealed class Builder : Builder<ORNAcknowledgeOutContext, Builder>
    {
        public Builder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public Builder SetOrderState(string? value) => Set(ref context.OrderState, value);
    }
}

/// <summary>To whom and where the goods go.</summary>
public sealed record ORNCommitGatewayInContext : PurchaseStageContext
{
    public string? PostUserID = "", PostGameID = "", PostServerID = "", PostCharID = "", Payload = "", LackPayload = "";

    protected override void Add(Dictionary<string, string?> values)
    {
        // The names are those of the report and differ in style from the fields: post_userid and
        // post_gameid have no second underscore, post_server_id and post_char_id do.
        values.Add("post_userid", PostUserID);
        values.Add("post_gameid", PostGameID);
        values.Add("post_server_id", PostServerID);
        values.Add("post_char_id", PostCharID);
        values.Add("payload", Payload);
        values.Add("lack_payload", LackPayload);
        values.Add("app_id", "");
        values.Add("authorized", "");
    }

    public sealed class Builder : Builder<ORNCommitGatewayInContext, Builder>
    {
        public Builder SetPostUserID(string? value) => Set(ref context.PostUserID, value);
        public Builder SetPostGameID(string? value) => Set(ref context.PostGameID, value);
        public Builder SetPostServerID(string? value) => Set(ref context.PostServerID, value);
        public Builder SetPostCharID(string? value) => Set(ref context.PostCharID, value);
        public Builder SetPayload(string? value) => Set(ref context.Payload, value);
        public Builder SetLackPayload(string? value) => Set(ref context.LackPayload, value);
    }
}

public sealed record ORNCommitGatewayOutContext : ORNOutBaseContext
{
    public sealed class Builder : Builder<ORNCommitGatewayOutContext, Builder>;
}

public sealed record ORNConsumeInContext : PurchaseStageContext
{
    public sealed class Builder : Builder<ORNConsumeInContext, Builder>;
}

public sealed record ORNConsumeOutContext : ORNOutBaseContext
{
    public sealed class Builder : Builder<ORNConsumeOutContext, Builder>;
}
