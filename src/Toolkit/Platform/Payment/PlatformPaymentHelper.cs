using System;

namespace Script.Game.Helpers;

/// <summary>Stand-in for the shop.</summary>
public static class PlatformPaymentHelper
{
    /// <summary>On which purchases count while a client is being reviewed.</summary>
    public static int CheckServerIdForPay = 99999;

    public static Action? sGameItemsUpdateListener;
}
