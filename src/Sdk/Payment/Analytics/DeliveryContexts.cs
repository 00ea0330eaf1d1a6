using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

public sealed record ORNResumeInContext : StageContext
{
    public string? OrderID = "", OrderState = "";

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["order_id"] = OrderID,
        ["order_state"] = OrderState,
        ["app_id"] = "",
        ["authorized"] = "",
    };

    public sealed class Builder : StageContextBuilder<ORNResumeInContext, Builder>
    {
        public Builder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public Builder SetOrderState(string? value) => Set(ref context.OrderState, value);
    }
}

public sealed record ORNResumeOutContext : ORNOutBaseContext
{
    public sealed class Builder : Builder<ORNResumeOutContext, Builder>;
}

public sealed record ORNPendingInContext : StageContext
{
    public string? OrderID = "", OrderState = "";

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["order_id"] = OrderID,
        ["order_state"] = OrderState,
    };

    public sealed class Builder : StageContextBuilder<ORNPendingInContext, Builder>
    {
        public Builder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public Builder SetOrderState(string? value) => Set(ref context.OrderState, value);
    }
}

public sealed record ORNPendingOutContext : ORNOutBaseContext
{
    public sealed class Builder : Builder<ORNPendingOutContext, Builder>;
}

public sealed record ORNAcknowledgeInContext : StageContext
{
    public string? OrderID = "", OrderState = "";

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["order_id"] = OrderID,
        ["order_state"] = OrderState,
    };

    public sealed class Builder : StageContextBuilder<ORNAcknowledgeInContext, Builder>
    {
        public Builder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public Builder SetOrderState(string? value) => Set(ref context.OrderState, value);
    }
}

public sealed record ORNAcknowledgeOutContext : ORNOutBaseContext
{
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

public sealed record ORNCommitGatewayInContext : StageContext
{
    public string? OrderID = "", OrderState = "", PostUserID = "", PostGameID = "", PostServerID = "", PostCharID = "", Payload = "", LackPayload = "";

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["order_id"] = OrderID,
        ["order_state"] = OrderState,
        ["post_userid"] = PostUserID,
        ["post_gameid"] = PostGameID,
        ["post_server_id"] = PostServerID,
        ["post_char_id"] = PostCharID,
        ["payload"] = Payload,
        ["lack_payload"] = LackPayload,
        ["app_id"] = "",
        ["authorized"] = "",
    };

    public sealed class Builder : StageContextBuilder<ORNCommitGatewayInContext, Builder>
    {
        public Builder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public Builder SetOrderState(string? value) => Set(ref context.OrderState, value);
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

public sealed record ORNConsumeInContext : StageContext
{
    public string? OrderID = "", OrderState = "";

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["order_id"] = OrderID,
        ["order_state"] = OrderState,
    };

    public sealed class Builder : StageContextBuilder<ORNConsumeInContext, Builder>
    {
        public Builder SetOrderID(string? value) => Set(ref context.OrderID, value);
        public Builder SetOrderState(string? value) => Set(ref context.OrderState, value);
    }
}

public sealed record ORNConsumeOutContext : ORNOutBaseContext
{
    public sealed class Builder : Builder<ORNConsumeOutContext, Builder>;
}
