using Brimhold.Engine;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Hears of the back key by itself, in every frame.</summary>
public abstract class ORNCommonMonoBehaviour : Behaviour
{
    private const string TAG = "ORNCommonMonoBehaviour";

    /// <summary>Asked in place of the keyboard, too.</summary>
    public static ORNCustomKeyboardEventDelegate? CustomKeyboardEventDelegate { get; set; }

    protected abstract void OnClickEscapeKey();

    protected override void Update()
    {
        if (CustomKeyboardEventDelegate?.Invoke() == ORNKeyboardEvent.Escape)
        {
            UniformLogger.Debug(TAG, "===== update : ORNKeyboardEvent.Escape");
            OnClickEscapeKey();
        }
        else if (Input.KeyPressed(KeyCode.Escape))
        {
            UniformLogger.Debug(TAG, "===== update : KeyCode.Escape");
            OnClickEscapeKey();
        }
    }
}
