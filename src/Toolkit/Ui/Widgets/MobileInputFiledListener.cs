using Brimhold.Engine;
using Brimhold.Toolkit.Script;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Tells the scripts how much of the screen a soft keyboard covers, in units of the interface, so that the field being written in can make
/// room: once when it has settled, and 0 when it goes.
/// </summary>
public class MobileInputFiledListener : Behaviour
{
    private bool _isShowKeyboard;
    private float _lastKeyboardHeight;
    private bool _isHeightUpdate = true;

    protected virtual bool IsKeyboardVisible => Input.SoftKeyboardVisible;

    /// <summary>A desktop's keyboard covers nothing.</summary>
    protected virtual float _GetKeyboardHeight() => 0;

    protected override void Start() => _isShowKeyboard = IsKeyboardVisible;

    protected override void Update()
    {
        var isVisible = IsKeyboardVisible;
        if (!_isShowKeyboard && !isVisible)
            return;
        _isShowKeyboard = isVisible;
        if (!isVisible)
        {
            (_lastKeyboardHeight, _isHeightUpdate) = (0, true);
            Tell();
            return;
        }
        // It slides in, so a height counts only when it is the same in two frames.
        var height = _GetKeyboardHeight();
        if (!Maths.Approximately(height, _lastKeyboardHeight))
        {
            (_lastKeyboardHeight, _isHeightUpdate) = (height, true);
        }
        else if (_isHeightUpdate)
        {
            _isHeightUpdate = false;
            Tell();
        }
    }

    private void Tell() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_KeyBoardHeight, _lastKeyboardHeight);
}
