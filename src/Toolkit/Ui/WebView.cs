using System;
using Brimhold.Engine;

namespace Brimhold.Game.Ui;

/// <summary>Stand-in: will show a page inside the game. For now it opens the page in the system's browser.</summary>
public class WebView : Behaviour
{
    /// <summary>Asked for every address; false keeps the view where it is.</summary>
    public Func<string, bool>? MayLoad;

    /// <summary>Status and address.</summary>
    public event Action<int, string>? PageFinished;

    public event Action? LoadingFailed;

    public void Load(string address)
    {
        if (MayLoad?.Invoke(address) == false)
            return;
        if (Application.OpenAddress(address))
            PageFinished?.Invoke(200, address);
        else
            LoadingFailed?.Invoke();
    }
}
