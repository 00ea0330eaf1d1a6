using ORN.Base.Foundation.Platform;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>What a sign-in with Apple has yielded. All of it is secret.</summary>
public class ORNAppleTokenResult
{
    public bool isCancel;
    public string? idToken, authCode, username, email, clientId;
}

/// <param name="result">null after a failure</param>
public delegate void ORNAppleLoginManagerRequestTokenDelegate(ORNError error, ORNAppleTokenResult? result);

public class ORNAppleLoginManager(ORNConfiguration configuration)
{
    private readonly ORNAppleLoginManagerHelper helper = new(configuration);

    public virtual void Login(ORNAppleLoginManagerRequestTokenDelegate? completion) =>
        helper.Enter(configuration.GameId, configuration.Family?.Entity?.Domain.General, completion);
}

internal static class AppleErrors
{
    public const string NoToken = "114201", Cancelled = "114203", Failed = "114205";
}

/// <summary>Shows a platform's own sign-in with Apple, where it has one.</summary>
public interface IORNAppleLoginManagerHelper
{
    void Init(ORNConfiguration configuration);
    void Enter(string gameId, ORNAppleLoginManagerRequestTokenDelegate? completion);
}

/// <inheritdoc cref="IORNAppleLoginManagerHelper"/>
public class ORNAppleLoginManagerHelper
{
    private readonly IORNAppleLoginManagerHelper helper;

    public ORNAppleLoginManagerHelper(ORNConfiguration configuration)
    {
        var other = new ORNAppleLoginManagerHelperOther();
        helper = ORNPlatformActivator.SelectInstance<IORNAppleLoginManagerHelper>(other, new ORNAppleLoginManagerHelperIOS(), other, other, other)!;
        helper.Init(configuration);
    }

    /// <param name="family">Not used.</param>
    public void Enter(string gameId, string? family, ORNAppleLoginManagerRequestTokenDelegate? completion) => helper.Enter(gameId, completion);
}

public sealed class ORNAppleLoginManagerHelperOther : IORNAppleLoginManagerHelper
{
    private const string TAG = "ORNAppleLoginManagerHelperOther";

    public void Init(ORNConfiguration configuration)
    {
    }

    public void Enter(string gameId, ORNAppleLoginManagerRequestTokenDelegate? completion)
    {
        UniformLogger.Debug(TAG, "gameId : " + gameId);
        UniformLogger.Warn(TAG, "Apple 登录界面无法打开，此功能无法使用,请在 iOS 真机上测试!");
        completion?.Invoke(ORNError.Error(AppleErrors.NoToken), null);
    }
}
