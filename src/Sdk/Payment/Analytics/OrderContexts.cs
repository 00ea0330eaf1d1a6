/*
 * Holds what the reports say about fetching an order id, creating the order and paying. The
 * contexts for the beginning of a step build their whole dictionary themselves, while those for
 * its end inherit the error members from ORNOutBaseContext and append their own through Add.
 * Callers fill a context through its builder or directly with an object initializer, and the
 * analytics later call ToDictionary to merge it into the report.
 */
using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

public sealed record ORNFetchOrderIdInContext : StageContext
{
    /// <summary>
    /// A public field, since the builder's Set needs a reference to it, which a property can't
    /// give.
    /// </summary>
    public string? Payload = "";

    public override Dictionary<string, string?> ToDictionary() => new() { ["payload"] = Payload };

    public sealed class Builder : StageContextBuilder<ORNFetchOrderIdInContext, Builder>
    {
        public Builder SetPayload(string? value) => Set(ref context.Payload, value);
    }
}

public sealed record ORNFetchOrderIdOutContext : ORNOutBaseContext
{
    public string? OrderNumber = "";

    /// <summary>
    /// Comes after sdk_error_code, underlying_error_code and message, which the base has already
    /// put in; using one of those names here would throw.
    /// </summary>
    protected override void Add(Dictionary<string, string?> values) => values.Add("order_number", OrderNumber);

    public sealed class Builder : Builder<ORNFetchOrderIdOutContext, Builder>
    {
        public Builder SetOrderNumber(string? value) => Set(ref context.OrderNumber, value);
    }
}

public sealed record ORNCreateOrderInContext : StageContext
{
    /// <summary>
    /// Amounts are kept as text and enter the report just as the caller wrote them, with no parsing
    /// or formatting on the way.
    /// </summary>
    public string? Subject = "", Price = "", Quantity = "";

    /// <summary>
    /// The last three members have no field behind them, so a caller can't supply them; they hold
    /// their names in the report.
    /// </summary>
    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["subject"] = Subject,
        ["price"] = Price,
        ["quantity"] = Quantity,
        ["currency"] = "",
        ["steam_id"] = "",
        ["current_game_language"] = "",
    };

    public sealed class Builder : StageContextBuilder<ORNCreateOrderInContext, Builder>
    {
        public Builder SetSubject(string? value) => Set(ref context.Subject, value);
        public Builder SetPrice(string? value) => Set(ref context.Price, value);
        public Builder SetQuantity(string? value) => Set(ref context.Quantity, value);
    }
}

/// <summary>The signed order is nobody's business but the wallet's: its member stays empty.</summary>
public sealed record ORNCreateOrderOutContext : ORNOutBaseContext
{
    protected override void Add(Dictionary<string, string?> values) => values.Add("pay_info", "");

    public sealed class Builder : Builder<ORNCreateOrderOutContext, Builder>;
}

/// <inheritdoc cref="ORNCreateOrderOutContext"/>
public sealed record ORNPayInContext : StageContext
{
    /// <summary>
    /// A quantity is text here too: the subscription purchase sets "1". OrderNumber goes out under
    /// the same name as in ORNFetchOrderIdOutContext, so the two steps can be matched when callers
    /// fill both.
    /// </summary>
    public string? Quantity = "", AccountId = "", GameId = "", DevelopPayload = "", OrderNumber = "";

    /// <summary>
    /// The member names don't follow one pattern: it is gameid but account_id. Ignore rules look
    /// members up by these names, and a rule whose member is missing counts as fitting, so renaming
    /// one can silence reports.
    /// </summary>
    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["quantity"] = Quantity,
        ["account_id"] = AccountId,
        ["gameid"] = GameId,
        ["develop_payload"] = DevelopPayload,
        ["order_number"] = OrderNumber,
        ["order_info"] = "",
    };

    public sealed class Builder : StageContextBuilder<ORNPayInContext, Builder>
    {
        public Builder SetQuantity(string? value) => Set(ref context.Quantity, value);
        public Builder SetAccountId(string? value) => Set(ref context.AccountId, value);
        public Builder SetGameId(string? value) => Set(ref context.GameId, value);
        public Builder SetDevelopPayload(string? value) => Set(ref context.DevelopPayload, value);
        public Builder SetOrderNumber(string? value) => Set(ref context.OrderNumber, value);
    }
}

/// <summary>
/// Unlike ORNPayInContext, which carries an order number, this one carries the order's id and
/// state, after the inherited error members.
/// </summary>
public sealed record ORNPayOutContext : ORNOutBaseContext
{
    public string? OrderID = "", OrderState = "";

    protected override void Add(Dictionary<string, string?> values)
    {
        values.Add("order_id", OrderID);
        values.Add("order_state", OrderState);
        values.Add("app_id", "");
        values.Add("authorized", "");
    }

    public sealed class Builder : Builder<ORNPayOutContext, Builder>
    {
        public Builder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public Builder SetOrderState(string? value) => Set(ref context.OrderState, value);
    }
}
