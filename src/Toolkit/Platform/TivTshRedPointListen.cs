using Brimhold.Engine;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Shows a red dot while the customer service has an unread answer.</summary>
public class TivTshRedPointListen : Behaviour
{
    public GameObject? RedPointGo;

    public bool IsRedPoint { get; set; }

    public void SetRedPoint(GameObject? redPoint) => RedPointGo = redPoint;

    public void OnUnreadMessage(int count)
    {
        Log.Info("tsh message unread count{0}", count);
        IsRedPoint = count > 0;
        Show();
    }

    /// <summary>Hides the dot, unless an answer came before the first frame.</summary>
    protected override void Start() => Show();

    private void Show()
    {
        if (RedPointGo)
            RedPointGo.SetActive(IsRedPoint);
    }
}

/// <inheritdoc/>
public class TivTshRedPointListenOpen : TivTshRedPointListen;
