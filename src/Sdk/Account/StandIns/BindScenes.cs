/*
 * Answers requests to bind an account with the error "no_login", whatever the kind of account. The
 * kinds differ in type, so callers can already pick a scene for each; the shared Bind does the
 * answering, and only the third-party scene keeps a delegate besides.
 */
using ORN.Core.Configuration;
using ORN.Core.Error;

namespace Brimhold.Sdk.Account;

/// <summary>Gives the player who is logged in one more account to log in with.</summary>
public interface IORNBindingScene
{
    void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate);
}

/// <summary>Nothing can be bound yet, which callers hear at once.</summary>
public abstract class FutureBindingScene(ORNConfiguration configuration) : IORNBindingScene
{
    protected ORNConfiguration Configuration { get; } = configuration;

    /// <summary>
    /// The delegate runs before Bind returns, so a caller must have its own state ready first; a
    /// null delegate is skipped.
    /// </summary>
    public void Bind(ORNThirdPartyAccountBindDelegate? accountBindingDelegate) => accountBindingDelegate?.Invoke(ORNError.Error("no_login"), null);
}

public class ORNAccountBindingScene(ORNConfiguration configuration) : FutureBindingScene(configuration);

public class ORNAppleBindingScene(ORNConfiguration configuration) : FutureBindingScene(configuration);

public class ORNGameCenterBindingScene(ORNConfiguration configuration) : FutureBindingScene(configuration);

public class ORNGooglePGSBindingScene(ORNConfiguration configuration) : FutureBindingScene(configuration);

public class ORNThirdPartyAccountBindingScene(ORNConfiguration configuration) : FutureBindingScene(configuration)
{
    public ORNThirdAccountProfileDelegate? thirdAuthDelegate;

    /// <summary>
    /// Replaces the delegate set before; null clears it.
    /// </summary>
    public void InternalSetAuthDelegate(ORNThirdAccountProfileDelegate? profileDelegate) => thirdAuthDelegate = profileDelegate;
}
