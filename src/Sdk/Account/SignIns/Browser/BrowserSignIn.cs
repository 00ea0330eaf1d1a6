using System;
using System.Buffers.Text;
using System.Collections.Generic;
using System.Security.Cryptography;
using ORN.Base.Foundation.UI;
using ORN.Core.Error;

namespace Brimhold.Sdk.Account;

/// <summary>One sign-in in a window of its own. However the window goes, whoever waits hears of it exactly once.</summary>
internal sealed class BrowserSignIn
{
    private readonly ORNIWindowsWebViewUI window;
    private readonly Action onCancelled;

    public BrowserSignIn(ORNIWindowsWebViewUI window, Action onCancelled)
    {
        (this.window, this.onCancelled) = (window, onCancelled);
        window.SetOnClickClose(Cancel);
        // A page can close itself, and the game's scene can end below it.
        window.SetOnClose(Cancel);
    }

    public bool IsCompleted { get; private set; }

    /// <summary>Closes the window, before the answer leads to the next one.</summary>
    /// <returns>false when it had ended before: then nothing may be told any more</returns>
    public bool Finish()
    {
        if (IsCompleted)
            return false;
        IsCompleted = true;
        window.Close();
        return true;
    }

    public void Cancel()
    {
        if (Finish())
            onCancelled();
    }
}

/// <summary>Reads what a page hands over in its address.</summary>
internal static class AddressValues
{
    /// <param name="text">A query or a fragment. Of a name that stands there twice the last value counts.</param>
    /// <returns>the values, decoded once; a plus stays one, since tokens hold some</returns>
    public static Dictionary<string, string> Read(string text)
    {
        var values = new Dictionary<string, string>();
        foreach (var pair in text.Split('&'))
        {
            var equals = pair.IndexOf('=');
            if (equals >= 0)
                values[pair[..equals]] = Uri.UnescapeDataString(pair[(equals + 1)..]);
        }
        return values;
    }
}

internal static class BrowserSecrets
{
    /// <summary>32 random bytes, as addresses take them: 43 characters.</summary>
    public static string Make() => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(32));
}

internal static class SignInErrors
{
    /// <summary>With itself as its cause, as players read such errors out to the support.</summary>
    public static ORNError Make(string code) => ORNError.Error(code, ORNError.Error(code));
}
