namespace Brimhold.Sdk.Payment;

/// <summary>Who may not buy more for now.</summary>
public enum ORNPaymentPurchaseLimitation
{
    None = 0,
    User = 1,
    Device = 2,
    Both = 3,
    RunOutOfQuota = 4,
}

/// <summary>One of the limits that the publisher sets for purchases, and whether it holds now.</summary>
public class ORNPaymentLimitStateResult
{
    private ORNPaymentPurchaseLimitation limitation;
    private bool limit;
    private string? message;

    public ORNPaymentPurchaseLimitation GetLimitation() => limitation;
    public bool IsLimit() => limit;

    public override string ToString() => $"{limitation}: {limit} {message}";

    internal void SetLimitation(ORNPaymentPurchaseLimitation limitation) => this.limitation = limitation;
    internal void SetLimit(bool limit) => this.limit = limit;

    /// <param name="message">The service's words about it.</param>
    internal void SetMessage(string? message) => this.message = message;
}
