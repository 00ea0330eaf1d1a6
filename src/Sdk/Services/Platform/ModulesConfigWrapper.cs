/*
 * Answers questions whose answer depends on the platform: version names, keys into the packaged
 * configuration, ratings, account closing and the default store. Callers use the static
 * ModulesConfigWrapper, which passes each question to the IModulesConfigWrapper instance that
 * ORNPlatformActivator holds. Its static constructor supplies one candidate for each platform
 * before the first question. Android and iOS implement the interface on their own, while Windows
 * and the editor start from ModulesConfigWrapperForOther, so a change there reaches them too.
 */
using Brimhold.Sdk.Payment;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Modules.Internal.Wrapper;

/// <summary>What a build for a platform takes from the SDK's configuration, or does without it.</summary>
public interface IModulesConfigWrapper
{
    /// <summary>Whether players can close their account in the game, unless the configuration says otherwise.</summary>
    bool IsShowClosingAccount();

    /// <summary>The name under which events tell the system's version.</summary>
    string GetECVersionNameKey();
    string GetECVersionNameValue();

    /// <summary>The packaged secret key that is this platform's.</summary>
    string GetConfTomlSecretKey();

    /// <summary>The packaged model of guest logins that is this platform's.</summary>
    string GetConfTomlLoginModelKey();

    /// <param name="inAppRatingEnableValue">What the application configuration says.</param>
    bool GetInAppRatingEnable(int inAppRatingEnableValue);

    /// <summary>The store of players whose game names none.</summary>
    ORNPaymentType GetDefaultPaymentType();
}

/// <summary>
/// A new question needs a member in the interface, a forwarder here and an answer in the Android,
/// iOS and Other classes.
/// </summary>
public static class ModulesConfigWrapper
{
    /// <summary>
    /// Runs once, before the first use of a static member, so that Wrapper finds an instance. All
    /// candidates are created at this point, so their constructors must work on every platform. An
    /// exception here would make each later use of the class fail.
    /// </summary>
    static ModulesConfigWrapper() => ORNPlatformActivator.CreateInstance<IModulesConfigWrapper>(new ModulesConfigWrapperForAndroid(),
        new ModulesConfigWrapperForIOS(), new ModulesConfigWrapperForWindows(), new ModulesConfigWrapperForEditor(), new ModulesConfigWrapperForOther());

    /// <summary>
    /// Looked up anew for each question, not stored. The exclamation mark checks nothing at run
    /// time: without an instance, the first member called on it would throw.
    /// </summary>
    private static IModulesConfigWrapper Wrapper => ORNPlatformActivator.GetInstance<IModulesConfigWrapper>(null)!;

    public static bool IsShowClosingAccount() => Wrapper.IsShowClosingAccount();
    public static string GetECVersionNameKey() => Wrapper.GetECVersionNameKey();
    public static string GetECVersionNameValue() => Wrapper.GetECVersionNameValue();
    public static string GetConfTomlSecretKey() => Wrapper.GetConfTomlSecretKey();
    public static string GetConfTomlLoginModelKey() => Wrapper.GetConfTomlLoginModelKey();
    public static bool GetInAppRatingEnable(int inAppRatingEnableValue) => Wrapper.GetInAppRatingEnable(inAppRatingEnableValue);
    public static ORNPaymentType GetDefaultPaymentType() => Wrapper.GetDefaultPaymentType();
}

/// <summary>
/// Holds the answers for platforms without a class of their own, and the defaults for the two
/// classes derived from it. The payment type is not virtual, so those two can't override it and
/// also answer GooglePlay.
/// </summary>
public class ModulesConfigWrapperForOther : IModulesConfigWrapper
{
    public virtual bool IsShowClosingAccount() => true;
    public virtual string GetECVersionNameKey() => "windows_version_name";
    public virtual string GetECVersionNameValue() => DeviceInfoHelper.GetOsVersion();
    /// <summary>
    /// The secret key and the login model differ here: the editor uses "editor" for the one and
    /// "windows" for the other.
    /// </summary>
    public virtual string GetConfTomlSecretKey() => "editor";
    public virtual string GetConfTomlLoginModelKey() => "windows";
    public virtual bool GetInAppRatingEnable(int inAppRatingEnableValue) => false;
    public ORNPaymentType GetDefaultPaymentType() => ORNPaymentType.GooglePlay;
}

/// <summary>
/// Overrides nothing, so the editor behaves just like an unknown platform.
/// </summary>
public sealed class ModulesConfigWrapperForEditor : ModulesConfigWrapperForOther;

/// <summary>
/// Replaces three answers and inherits the rest: the version is still told under
/// "windows_version_name", the login model is "windows", and ratings stay off whatever the
/// configuration says.
/// </summary>
public sealed class ModulesConfigWrapperForWindows : ModulesConfigWrapperForOther
{
    /// <summary>
    /// The only platform here on which closing an account is not offered by default.
    /// </summary>
    public override bool IsShowClosingAccount() => false;
    public override string GetECVersionNameValue() => DeviceInfoHelper.GetOsVersionName();
    public override string GetConfTomlSecretKey() => "windows";
}

public sealed class ModulesConfigWrapperForAndroid : IModulesConfigWrapper
{
    public bool IsShowClosingAccount() => true;
    public string GetECVersionNameKey() => "android_version_name";
    public string GetECVersionNameValue() => DeviceInfoHelper.GetSimpleOsVersionName();
    public string GetConfTomlSecretKey() => "android";
    public string GetConfTomlLoginModelKey() => "android";
    /// <summary>
    /// Only 1 turns ratings on; 0, 2 or a negative number leaves them off.
    /// </summary>
    public bool GetInAppRatingEnable(int inAppRatingEnableValue) => inAppRatingEnableValue == 1;
    public ORNPaymentType GetDefaultPaymentType() => ORNPaymentType.GooglePlay;
}

public sealed class ModulesConfigWrapperForIOS : IModulesConfigWrapper
{
    public bool IsShowClosingAccount() => true;
    public string GetECVersionNameKey() => "ios_version_name";
    public string GetECVersionNameValue() => DeviceInfoHelper.GetOsVersionName();
    public string GetConfTomlSecretKey() => "ios";
    public string GetConfTomlLoginModelKey() => "ios";
    /// <summary>
    /// The configured value is ignored, so even 0 gives true, where Android would give false.
    /// </summary>
    public bool GetInAppRatingEnable(int inAppRatingEnableValue) => true;
    public ORNPaymentType GetDefaultPaymentType() => ORNPaymentType.IOS;
}
