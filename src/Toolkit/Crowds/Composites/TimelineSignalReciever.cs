using System;

namespace Brimhold.Toolkit.Crowds;

/// <summary>Tells scripts of a timeline's signals.</summary>
public class TimelineSignalReciever : TimelineListener
{
    private Action? _signalCB;
    private Action<int>? _signalCBInt;
    private Action<string>? _signalCBStr;

    public void SetSignalCallback(Action? cb) => _signalCB = cb;

    public void SetSignalCallbackInt(Action<int>? cb) => _signalCBInt = cb;

    public void SetSignalCallbackString(Action<string>? cb) => _signalCBStr = cb;

    public void OnReceiveSignal() => _signalCB?.Invoke();

    public void OnReceiveSignalInt(int param) => _signalCBInt?.Invoke(param);

    public void OnReceiveSignalString(string param) => _signalCBStr?.Invoke(param);

    protected override void Awake() => Listen();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        (_signalCB, _signalCBInt, _signalCBStr) = (null, null, null);
    }
}

/// <inheritdoc/>
public class OpenTimelineSignalReciever : TimelineSignalReciever;
