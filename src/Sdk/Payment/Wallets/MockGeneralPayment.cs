using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <param name="resultCode">1: paid, 2: the player doesn't want to, -1: it has failed</param>
public delegate void ORNGeneralPayResultDelegate(int resultCode);

/// <summary>The cashier's desk that takes the place of stores and wallets while the game is being reviewed. It isn't open yet.</summary>
public class MockGeneralPayment(ORNConfiguration configuration)
{
    private const int Failed = -1;

    public void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog)
    {
    }

    public void ShowPanel(string? userId, ORNGameItem currentItem, string payloadValue, ORNGeneralPayResultDelegate? handler)
    {
        UniformLogger.Warn("MockGeneralPayment", $"{configuration.GameId} has no cashier's desk");
        handler?.Invoke(Failed);
    }
}
