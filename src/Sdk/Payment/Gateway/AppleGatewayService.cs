using ORN.Base.Foundation.ORNObject;

namespace Brimhold.Sdk.Payment;

/// <summary>What the gateway says when it has taken a purchase from Apple's store.</summary>
public sealed record AppleGatewayService(string? Id, string? App_sn, string? Sn, string? Msg)
{
    /// <exception cref="System.Exception">One of them is no text.</exception>
    public static AppleGatewayService Read(ORNJObject data) => new(
        data.GetFiled<string>("id", null), data.GetFiled<string>("data.app_sn", null), data.GetFiled<string>("data.sn", null), data.GetFiled<string>("data.msg", null));
}
