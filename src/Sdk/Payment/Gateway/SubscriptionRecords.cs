using ORN.Base.Foundation.ORNObject;
using ORN.Core.Error;

namespace Brimhold.Sdk.Payment;

/// <summary>The proof of a subscription that was bought in the store.</summary>
public class SubscriptionSubmitParam
{
    public string? userId, username, gameId;

    /// <summary>What the store has signed, or its receipt.</summary>
    public string? purchaseData;
    public string? purchaseDataSignature;
    public string? orderId;
    public string? payload;

    /// <summary>The purchase came without what the game had given it on its way.</summary>
    public bool lackPayload;
}

public class SubscriptionAvailableParam
{
    public string? userId, gameId, productId;
}

public enum NotifySubscriptionResultState
{
    Success = 0,
    Fail = 1,
}

public class NotifySubscriptionResult
{
    public NotifySubscriptionResultState State { get; set; }

    /// <summary>Who has the subscription now; null when the gateway doesn't say.</summary>
    public string? UserId { get; set; }

    public bool IsSuccess() => State == NotifySubscriptionResultState.Success;
}

/// <summary>A subscription that a receipt proves. Of a refused one only its end and its payload are known.</summary>
public class CheckSubscriptionResult
{
    /// <summary>The player may change to the product that was asked for.</summary>
    public bool changeable;
    public string? promotionID, promotionToken, linkedProductID;

    /// <summary>In Unix seconds.</summary>
    public long expiresAt;
    public ORNPaymentPayload? paymentPayload;

    public override string ToString() => $"changeable:{changeable} —— promotionID:{promotionID} —— promotionToken:{promotionToken} —— " +
        $"linkedProductID:{linkedProductID} —— expiresAt:{expiresAt} —— paymentPayload:{paymentPayload}";
}

/// <summary>Whether and when the gateway wants to hear of the same purchase again.</summary>
public class RequestRetryProfile
{
    public bool IsRetryable { get; private init; }

    public int RetryInterval { get; private init; }

    /// <param name="response">The whole answer. What can't be read in it counts as a no.</param>
    public static RequestRetryProfile InstanceFormJobject(string? response)
    {
        var answer = ORNJObjectSafe.Parse(response);
        return new() { IsRetryable = answer.GetFiled("error.retryable", false), RetryInterval = answer.GetFiled("error.retry_interval", 0) };
    }
}

public interface SubscriptionNotifiedListener
{
    /// <param name="requestRetryProfile">Only there when the gateway has refused.</param>
    void OnResult(ORNError error, NotifySubscriptionResult result, RequestRetryProfile? requestRetryProfile);
}

public interface SubscriptionAvailableListener
{
    /// <param name="requestRetryProfile">Only there after a failure.</param>
    void OnResult(ORNError error, bool isSubscribed, RequestRetryProfile? requestRetryProfile);
}

/// <param name="result">May be there with an error, too.</param>
public delegate void CheckSubscriptionResultDelegate(ORNError error, CheckSubscriptionResult? result);
