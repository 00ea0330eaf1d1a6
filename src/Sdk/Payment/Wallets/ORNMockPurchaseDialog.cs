using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>A panel of the game that asks the player in place of a store or wallet. It finds its parts by their names.</summary>
public class ORNMockPurchaseDialog : Behaviour
{
    private const string TAG = "PurchaseDialog";

    private Text? productName, price;
    private Button? cancel, ok;
    private OnCancel? onCancel;
    private OnOK? onOk;

    public delegate void OnOK();

    public delegate void OnCancel();

    /// <summary>Calls back once, also when the panel goes away or asks something else: that is a no.</summary>
    public void Show(string? productNameValue, string? priceValue, OnOK? onOk, OnCancel? onCancel)
    {
        UniformLogger.Debug(TAG, $"Show:{productNameValue} {priceValue}");
        Bind(); // a panel that was never shown has not woken up
        Answer(false);
        (this.onOk, this.onCancel) = (onOk, onCancel);
        if (productName)
            productName.text = productNameValue ?? "";
        if (price)
            price.text = priceValue ?? "";
        GameObject.SetActive(true);
    }

    protected override void Awake()
    {
        if (Bind())
            GameObject.SetActive(false);
    }

    protected override void OnDestroy() => Answer(false);

    private bool Bind()
    {
        if (ok)
            return false;
        productName = Find<Text>("ORN.ProductName");
        price = Find<Text>("ORN.Price");
        cancel = Find<Button>("ORN.Cancel");
        ok = Find<Button>("ORN.PurchaseDialog.OK");
        cancel?.Clicked.Add(() => Close(false));
        ok?.Clicked.Add(() => Close(true));
        return true;

        T? Find<T>(string name) where T : Component => GameObject.FindBelow(name)?.GetComponent<T>();
    }

    private void Close(bool pays)
    {
        GameObject.SetActive(false);
        Answer(pays);
    }

    private void Answer(bool pays)
    {
        var (yes, no) = (onOk, onCancel);
        (onOk, onCancel) = (null, null);
        if (pays)
            yes?.Invoke();
        else
            no?.Invoke();
    }
}
