using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Audio;

/// <summary>Counts who needs a sound bank.</summary>
public class AudioBankHandle
{
    public string bankName = "";

    public int RefCount { get; private set; }

    /// <param name="cb">Called when the bank has been loaded. One that can't be loaded is not counted.</param>
    public void IncRef(Action? cb)
    {
        if (RefCount == 0)
        {
            if (!SoundBanks.Load(bankName))
                return;
            cb?.Invoke();
        }
        RefCount++;
    }

    /// <param name="cb">Called when the last one has given it back.</param>
    public void DecRef(Action? cb)
    {
        if (--RefCount > 0)
            return;
        SoundBanks.Unload(bankName);
        cb?.Invoke();
    }
}
