/*
 * Defines what a step can add to a report and how such a context is built. StageContext is the
 * common base, ORNOutBaseContext adds the error members for a step that has ended, and
 * StageContextBuilder supplies the chained setters and the copy on Build. ToDictionary runs when
 * the report is made, not when the context is built, so it reads the fields as they are then.
 */
using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

/// <summary>What a report says about one step of a purchase, beside what all reports say.</summary>
public interface ORNPaymentStageContext
{
    /// <summary>In the order in which the report holds them.</summary>
    Dictionary<string, string?> ToDictionary();
}

public abstract record StageContext : ORNPaymentStageContext
{
    public abstract Dictionary<string, string?> ToDictionary();
}

/// <summary>Makes one context. What it has made doesn't change when it is used again.</summary>
public abstract class StageContextBuilder<TContext, TBuilder>
    where TContext : StageContext, new()
    where TBuilder : StageContextBuilder<TContext, TBuilder>
{
    /// <summary>
    /// Created once per builder and changed by the setters; it must not be handed out itself, which
    /// is why Build copies it.
    /// </summary>
    protected readonly TContext context = new();

    /// <summary>
    /// The record copy is shallow, which is enough as long as the fields are strings. A context
    /// with a list or another mutable object would share it with the builder.
    /// </summary>
    public TContext Build() => context with { };

    /// <summary>
    /// Writes straight into the context's field through the reference. The cast holds because a
    /// concrete builder names itself as TBuilder; one that named another class would compile in
    /// some cases and fail here.
    /// </summary>
    protected TBuilder Set(ref string? field, string? value)
    {
        field = value;
        return (TBuilder)this;
    }
}

/// <summary>How a step has ended.</summary>
public abstract record ORNOutBaseContext : StageContext
{
    public string? SDKErrorCode = "", UnderlyingErrorCode = "", Message = "";

    public override Dictionary<string, string?> ToDictionary()
    {
        Dictionary<string, string?> values = new()
        {
            ["sdk_error_code"] = SDKErrorCode,
            ["underlying_error_code"] = UnderlyingErrorCode,
            ["message"] = Message,
        };
        // Called after the shared members are in, so they come first in the report and an override
        // can't reuse their names with Dictionary.Add.
        Add(values);
        return values;
    }

    /// <summary>
    /// Empty and not abstract, so that a step with nothing to add needs no override.
    /// </summary>
    protected virtual void Add(Dictionary<string, string?> values)
    {
    }

    public abstract class Builder<TContext, TBuilder> : StageContextBuilder<TContext, TBuilder>
        where TContext : ORNOutBaseContext, new()
        where TBuilder : Builder<TContext, TBuilder>
    {
        public TBuilder SetSDKErrorCode(string? value) => Set(ref context.SDKErrorCode, value);
        public TBuilder SetUnderlyingErrorCode(string? value) => Set(ref context.UnderlyingErrorCode, value);
        public TBuilder SetMessage(string? value) => Set(ref context.Message, value);
    }
}

public sealed record ORNStartContext : StageContext
{
    /// <summary>
    /// No members of its own. ORNPaymentFlowStagesImpl.OnStart passes null in place of the context
    /// anyway.
    /// </summary>
    public override Dictionary<string, string?> ToDictionary() => [];

    public sealed class Builder : StageContextBuilder<ORNStartContext, Builder>;
}

/// <summary>How the whole purchase has ended.</summary>
public sealed record ORNEndContext : StageContext
{
    /// <summary>
    /// The end of a purchase tells the two messages apart, whereas a step that ends has a single
    /// one under the name message. That is why this record doesn't derive from ORNOutBaseContext.
    /// </summary>
    public string? SDKErrorCode = "", UnderlyingErrorCode = "", SDKErrorMessage = "", UnderlyingErrorMessage = "";

    public override Dictionary<string, string?> ToDictionary() => new()
    {
        ["sdk_error_code"] = SDKErrorCode,
        ["underlying_error_code"] = UnderlyingErrorCode,
        ["sdk_error_message"] = SDKErrorMessage,
        ["underlying_error_message"] = UnderlyingErrorMessage,
    };

    public sealed class Builder : StageContextBuilder<ORNEndContext, Builder>
    {
        public Builder SetSDKErrorCode(string? value) => Set(ref context.SDKErrorCode, value);
        public Builder SetUnderlyingErrorCode(string? value) => Set(ref context.UnderlyingErrorCode, value);
        public Builder SetSDKErrorMessage(string? value) => Set(ref context.SDKErrorMessage, value);
        public Builder SetUnderlyingErrorMessage(string? value) => Set(ref context.UnderlyingErrorMessage, value);
    }
}
