using Brimhold.Engine;
using ORN.Foundation.Log;
using ORN.Framework;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>A game puts this on its own error dialog, so that the SDK takes it for all its errors. It goes once it has said so.</summary>
public class ORNCommonErrorDialog : Behaviour
{
    private const string TAG = "ORNCommonErrorDialog";

    public void Init()
    {
        UniformLogger.Debug(TAG, "Init");
        HandOver();
    }

    protected override void Awake()
    {
        UniformLogger.Debug(TAG, "Start");
        if (enabled)
            HandOver();
    }

    private void HandOver()
    {
        enabled = false;
        ORNErrorDialogUtils.SharedInstance().SetErrorDialog(GameObject);
        Destroy(this);
    }
}
