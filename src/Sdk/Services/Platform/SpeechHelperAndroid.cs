using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Services;

/// <summary>What the phone's speech recognition tells.</summary>
public static class SpeechHelperAndroid
{
    public sealed class SpeechStateListenerImpl(Action<string>? onSpeechRecognizedListener, Action? onSpeechStartListener)
        : JavaProxy("com.orn.wrapper.sdk.speechtotext.SpeechStateListener")
    {
        public void onSpeechRecognized(string text) => onSpeechRecognizedListener?.Invoke(text);
        public void onSpeechRecognizeStart() => onSpeechStartListener?.Invoke();
    }
}
