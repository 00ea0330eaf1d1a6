using System;
using Quarn.Runtime;
using Quarn.Runtime.Observer;

namespace Brimhold.Toolkit.Settings;

public class GameMessageDefine
{
    public enum MessageType
    {
        OnLSConnected = 0,
        OnLSTIMEOUT = 1,
        OnGSConnected = 2,

        /// <summary>The platform has started, its configuration is there and the player is signed in. No argument.</summary>
        OnTivAppConfigLoaded = 3,
    }
}

/// <summary>Carries messages between parts of the client that don't know each other. Main thread only.</summary>
public class GameMessage : TSingleton<GameMessage>
{
    private EventListenerUnityAction listeners = null!;

    /// <summary>A listener that is added twice is called twice.</summary>
    public void AddListener(GameMessageDefine.MessageType id, Action<object?> listener) => listeners.AddListener((int)id, listener);

    public void RemoveListener(GameMessageDefine.MessageType id, Action<object?> listener) => listeners.RemoveListener((int)id, listener);

    public void Raise(GameMessageDefine.MessageType id, object? param) => listeners.Raise((int)id, param);

    protected override void OnInit() => listeners = new EventListenerUnityAction();
}
