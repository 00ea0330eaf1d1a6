using System;
using Brimhold.Engine;
using ORN.Core;
using ORN.Foundation.Log;

namespace ORN.Foundation.Helpers;

/// <summary>Lets a button act once when it is tapped several times: a tap counts again when the clock's second has advanced by two.</summary>
public sealed class AgainstShakeClickListener(Action? action)
{
    private const string TAG = "AgainstShakeClickListener";

    private long lastClickTimestamp;

    public static void AddListener(Button button, Action? action) => button.Clicked.Add(new AgainstShakeClickListener(action).OnClick);

    public bool CanDo()
    {
        var passed = ORNSDKContext.GetNowTimeStamp() - lastClickTimestamp;
        // A clock that was set back would otherwise leave the button dead until it has caught up.
        var can = passed is > 1 or < 0;
        UniformLogger.Debug(TAG, $"CanDo:{can}");
        return can;
    }

    public void OnClick()
    {
        if (!CanDo())
            return;
        action?.Invoke();
        UniformLogger.Debug(TAG, "action invoked");
        lastClickTimestamp = ORNSDKContext.GetNowTimeStamp();
    }
}
