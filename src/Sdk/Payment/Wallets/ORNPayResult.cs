namespace Brimhold.Sdk.Payment;

/// <summary>How a payment has ended, in the wallet's own words.</summary>
public record ORNPayResult(string? ResultStatus, string? Result, string? Memo);
