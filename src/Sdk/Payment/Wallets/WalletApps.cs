using System.Threading;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Payment;

// The wallets' own programs, which only a phone has. They take an order that the publisher has signed, so no log may show it.

/// <param name="error">None when the player has paid.</param>
public delegate void PayResultDelegate(ORNError error, ORNPayResult result);

public interface IAlipayHelper
{
    void Pay(string payInfo, PayResultDelegate payResultDelegate);
}

public interface IWechatPayHelper
{
    void Init(string appId);
    void Pay(string payInfo, PayResultDelegate payResultDelegate);
    void Destory();
}

public class AlipayHelper
{
    private readonly IAlipayHelper? alipayHelperInstance = ORNPlatformActivator.CurrentPlatform == ORNPlatform.Android
        ? new AlipayHelperAndroid()
        : new AlipayHelperOther();

    public void Pay(string payInfo, PayResultDelegate payResultDelegate) => alipayHelperInstance?.Pay(payInfo, payResultDelegate);
}

public class WechatPayHelper
{
    private readonly IWechatPayHelper wechatPayHelperInstance = ORNPlatformActivator.CurrentPlatform == ORNPlatform.Android
        ? new WechatPayHelperAndroid()
        : new WechatPayHelperOther();

    /// <param name="appId">The game's id at the wallet.</param>
    public WechatPayHelper(string appId) => wechatPayHelperInstance.Init(appId);

    public void Pay(string payInfo, PayResultDelegate payResultDelegate) => wechatPayHelperInstance.Pay(payInfo, payResultDelegate);

    public void Destory() => wechatPayHelperInstance.Destory();
}

public sealed class AlipayHelperAndroid : IAlipayHelper
{
    private readonly JavaObject wrapperHelperInstance = new("com.orn.wrapper.sdk.general_payment.AliPayHelper");

    public void Pay(string payInfo, PayResultDelegate payResultDelegate) => wrapperHelperInstance.Call("pay", payInfo, new ORNPayResultListener(payResultDelegate));
}

public sealed class AlipayHelperOther : IAlipayHelper
{
    public void Pay(string payInfo, PayResultDelegate payResultDelegate) => NoWallet.Refuse("支付宝功能无法使用，此功能无法使用,请在 Android 上测试!", payResultDelegate);
}

public sealed class WechatPayHelperAndroid : IWechatPayHelper
{
    private JavaObject? wrapperHelperInstance;

    public void Init(string appId) => wrapperHelperInstance = new JavaObject("com.orn.wrapper.sdk.general_payment.WechatPayHelper", appId);

    public void Pay(string payInfo, PayResultDelegate payResultDelegate) => wrapperHelperInstance!.Call("pay", payInfo, new ORNPayResultListener(payResultDelegate));

    public void Destory() => wrapperHelperInstance!.Call("destroy");
}

public sealed class WechatPayHelperOther : IWechatPayHelper
{
    public void Init(string appId)
    {
    }

    public void Pay(string payInfo, PayResultDelegate payResultDelegate) => NoWallet.Refuse("微信支付功能无法使用，此功能无法使用,请在 Android 上测试!", payResultDelegate);

    public void Destory()
    {
    }
}

internal static class NoWallet
{
    private const string NotHere = "-11";

    public static void Refuse(string message, PayResultDelegate payResultDelegate)
    {
        UniformLogger.Warn("GeneralPayment", message);
        payResultDelegate(ORNError.Error(NotHere, message), new ORNPayResult(null, null, null));
    }
}

/// <summary>Brings the wallet's first answer to the main thread. A second one to the same payment is dropped.</summary>
internal sealed class ORNPayResultListener(PayResultDelegate payResultDelegate) : JavaProxy("com.orn.wrapper.sdk.general_payment.ORNPayResultListener")
{
    private const string NoCode = "-4";

    private int answers;

    public void onPayFinish(JavaObject? error, JavaObject? result)
    {
        if (Interlocked.Increment(ref answers) > 1)
            return;
        MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
        {
            using (error)
            using (result)
            {
                payResultDelegate((error == null ? null : ErrorHelper.Map(error)) ?? ORNError.Error(NoCode), new ORNPayResult(
                    result?.Call<string?>("getResultStatus"), result?.Call<string?>("getResult"), result?.Call<string?>("getMemo")));
            }
        }));
    }
}
