/*
 * Passes the two results of a payment item load to delegates; the list given to onLoaded may be
 * null, the cached one not.
 */
using System;
using System.Collections.Generic;
using Brimhold.Sdk.Payment;
using ORN.Core.Error;

namespace ORN.Framework.Internal;

internal sealed class OnLoadPaymentItemsListener(Action<ORNError, List<ORNGameItem>?> onLoaded, Action<List<ORNGameItem>> onCached) : ORNPaymentItemsListener
{
    public void OnPaymentItemsLoadFinished(ORNError error, List<ORNGameItem>? gameItems) => onLoaded(error, gameItems);

    public void OnLoadCachePaymentItemsFinished(List<ORNGameItem> gameItems) => onCached(gameItems);
}
