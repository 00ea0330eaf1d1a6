using System;
using System.Collections.Generic;

namespace Plateform;

/// <summary>How a sign-in at Facebook has ended.</summary>
internal sealed record FacebookLoginResult(bool IsLoggedIn, bool IsCancelled, string RawText = "", string? AccessToken = null);

/// <summary>What the game uses of Facebook's client. A desktop has none, so this one never gets ready.</summary>
internal class FacebookClient
{
    public virtual bool IsInitialized => false;

    /// <param name="onHideGame">Hears whether the game is shown, while the client covers it.</param>
    public virtual void Initialize(Action onInitialized, Action<bool> onHideGame) => onInitialized();

    public virtual void ActivateApp()
    {
    }

    public virtual void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<FacebookLoginResult> onResult) =>
        onResult(new FacebookLoginResult(false, false));

    public virtual void LogOut()
    {
    }
}
