using ORN.Core.Configuration;
using ORN.Core.Error;

namespace ORN.Core.Components.Session;

/// <summary>The player's login as the rest of the SDK sees it.</summary>
public interface ISession
{
    bool IsValid();
    string GetAccesskey();
    ORNLoginType? GetLoginType();
    string GetUserId();
    string GetSSOToken();
    bool IsAccountNewlyCreated();
}

/// <param name="token">For web pages; empty after a failure.</param>
public delegate void RequestWebSSOTokenCompleteDelegate(RequestWebSSOTokenError error, string? token);

/// <summary>Through which the kernel reaches the account module's session.</summary>
public interface ISessionCompatProxy
{
    /// <summary>Restores the stored session.</summary>
    void Init(ORNConfiguration configuration);
    void Reset();
    ISession? GetSession();

    /// <param name="tag">Who wants it, for the statistics.</param>
    void RequestSSOTokenForWeb(string tag, RequestWebSSOTokenCompleteDelegate? handler);
}

public interface ISessionLocalStorage
{
    void Write(ORNSession session);

    /// <summary>Never null: what isn't stored is empty.</summary>
    ORNSession Read();
}

public sealed class RequestWebSSOTokenError(ORNError? error)
{
    private readonly ORNError error = error ?? ORNError.NoneError();

    public ORNError GetError() => error;
    public string GetReadableUniqueCode() => error.GetReadableUniqueCode();
    public bool IsNone() => error.IsNone();
    public bool IsOccurred() => error.IsOccurred();
}
