using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>A desktop has no wallet to pay from.</summary>
[JavaName("com.orn.wrapper.sdk.general_payment.AliPayHelper")]
public sealed class NativeAliPay
{
    public void pay(string order, JavaProxy listener) => listener.InvokeLater("onPayFinish", new StoreException(StoreException.NoStore), null);
}

/// <inheritdoc cref="NativeAliPay"/>
[JavaName("com.orn.wrapper.sdk.general_payment.WechatPayHelper")]
public sealed class NativeWechatPay(string appId)
{
    public void pay(string order, JavaProxy listener) => listener.InvokeLater("onPayFinish", new StoreException(StoreException.NoStore), null);

    public void destroy()
    {
    }

    public override string ToString() => $"The wallet of {appId}";
}
