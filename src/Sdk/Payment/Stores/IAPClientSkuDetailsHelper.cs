using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;

namespace Brimhold.Sdk.Payment;

/// <summary>Reads a store's own products. What belongs to another platform gives null; products that can't be read are left out.</summary>
public interface IIAPClientSkuDetailsHelper
{
    List<IAPClientSkuDetails>? MapToList(JavaObject? skuDetails) => null;
    List<IAPClientSkuDetails>? MapToList(long skuDetails) => null;
}

/// <inheritdoc cref="IIAPClientSkuDetailsHelper"/>
public static class IAPClientSkuDetailsHelper
{
    private static readonly IIAPClientSkuDetailsHelper? helper = ORNPlatformActivator.SelectInstance<IIAPClientSkuDetailsHelper>(
        new IAPClientSkuDetailsHelperAndroid(), new IAPClientSkuDetailsHelperIOS(),
        new IAPClientSkuDetailsHelperOther(), new IAPClientSkuDetailsHelperOther(), new IAPClientSkuDetailsHelperOther());

    public static List<IAPClientSkuDetails>? MapToList(JavaObject? skuDetails) => helper?.MapToList(skuDetails);
    public static List<IAPClientSkuDetails>? MapToList(long skuDetails) => helper?.MapToList(skuDetails);
}

public sealed class IAPClientSkuDetailsHelperOther : IIAPClientSkuDetailsHelper;
