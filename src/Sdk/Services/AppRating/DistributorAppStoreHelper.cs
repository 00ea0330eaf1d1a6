/*
 * Gives callers one face for the stores of different platforms. DistributorAppStoreHelper selects
 * an implementation when it is constructed, sets it up at once with the store's details and passes
 * each later call on to it. On Android a Java object does the work, on iOS the system version
 * decides whether the dialog is offered, and the remaining platforms only write to the log.
 * CanUseInAppRattingDialog is the question to ask before the dialog is opened.
 */
using System;
using System.Globalization;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Services;

/// <summary>What a platform can do with a store. It is set up once, before anything else.</summary>
public interface IDistributorAppStoreHelper
{
    void Init(string? name, string? gameId, string? bundleId, string? appId, string? webURL);
    void OpenStore();
    bool CanUseInAppRattingDialog();
    void OpenInAppRattingDialog();
}

/// <summary>Opens a store, or its dialog for stars, in the way of the running platform.</summary>
public class DistributorAppStoreHelper
{
    /// <summary>
    /// Null when the activator selects nothing; then opening does nothing and the question about
    /// the dialog is answered with false.
    /// </summary>
    private readonly IDistributorAppStoreHelper? distributorAppStoreHelperInstance;

    public DistributorAppStoreHelper(string? name, string? bundleId, string? appId, string? webURL, string? gameId)
    {
        var other = new DistributorAppStoreHelperEditor();
        // The candidates are all constructed, whatever the platform, and only the selected one
        // gets Init. Work that needs the platform, such as creating the Java object, therefore
        // belongs in Init and not in a constructor or field initialiser.
        distributorAppStoreHelperInstance = ORNPlatformActivator.SelectInstance<IDistributorAppStoreHelper>(
            new DistributorAppStoreHelperAndroid(), new DistributorAppStoreHelperIOS(), other, other, other);
        // Init takes the game id second, the constructor takes it last. All five are strings, so
        // the compiler won't notice a mix-up.
        distributorAppStoreHelperInstance?.Init(name, gameId, bundleId, appId, webURL);
    }

    public void OpenStore() => distributorAppStoreHelperInstance?.OpenStore();
    public bool CanUseInAppRattingDialog() => distributorAppStoreHelperInstance?.CanUseInAppRattingDialog() ?? false;
    public void OpenInAppRattingDialog() => distributorAppStoreHelperInstance?.OpenInAppRattingDialog();
}

/// <summary>Asks the phone's own classes, whose methods are misspelled.</summary>
public class DistributorAppStoreHelperAndroid : IDistributorAppStoreHelper
{
    private const string TAG = "DistributorAppStoreHelperAndroid", Wrapper = "com.orn.wrapper.sdk.apprating.DistributorAppStore";

    /// <summary>
    /// Created in Init. Until then the calls below do nothing, and the question about the dialog
    /// gives false.
    /// </summary>
    private JavaObject? distributorAppStoreInstance;

    public void Init(string? name, string? gameId, string? bundleId, string? appId, string? webURL)
    {
        // The setting chooses between two Java classes. Both get the same four arguments, without
        // appId, and both have to offer the method names that are called below.
        var isNew = ComponentManager.DataCenterCmpt().Configuration.GooglePlayCoreV2;
        UniformLogger.Info(TAG, $"newGooglePlayCode : {isNew}");
        UniformLogger.Debug(TAG, "Init with " + (isNew ? "ORNDistributorAppStoreV2" : "DistributorAppStore"));
        distributorAppStoreInstance = new JavaObject(isNew ? "com.orn.sdk.unity.ORNDistributorAppStoreV2" : Wrapper, name, gameId, bundleId, webURL);
    }

    public void OpenStore() => distributorAppStoreInstance?.Call("openStore");
    /// <summary>
    /// The name is looked up in the Java class at run time, so correcting its spelling on this side
    /// alone would break the call.
    /// </summary>
    public bool CanUseInAppRattingDialog() => distributorAppStoreInstance?.Call<bool>("canUseInAppRattingDailog") ?? false;
    public void OpenInAppRattingDialog() => distributorAppStoreInstance?.Call("openInAppRattingDailog");

    /// <summary>For phones that ask before they open the dialog.</summary>
    public sealed class ORNAppRatingConfirmationListener(Action? onOKAction, Action? onCancelAction)
        : JavaProxy(Wrapper + "$ORNAppRatingConfirmationListener")
    {
        /// <summary>
        /// Either action may be null; that choice of the player then has no effect.
        /// </summary>
        public void onOK() => onOKAction?.Invoke();
        public void onCancel() => onCancelAction?.Invoke();
    }
}

/// <summary>Only knows which systems have the dialog.</summary>
public class DistributorAppStoreHelperIOS : IDistributorAppStoreHelper
{
    private const string TAG = "DistributorAppStoreHelperIOS";

    private string? gameId, appId;

    public void Init(string? name, string? gameId, string? bundleId, string? appId, string? webURL) => (this.gameId, this.appId) = (gameId, appId);

    public void OpenStore() => OpenStoreFromIOS(appId, gameId);

    /// <summary>From 10.3 on.</summary>
    public bool CanUseInAppRattingDialog()
    {
        var name = DeviceInfoHelper.GetSimpleOsVersionName();
        UniformLogger.Debug(TAG, "versions:" + name);
        var versions = name.Split('.');
        // The code below reads versions[1], so a name without a dot has to leave here.
        if (versions.Length < 2)
            return false;
        UniformLogger.Debug(TAG, "versions[0]:" + versions[0]);
        UniformLogger.Debug(TAG, "versions[1]:" + versions[1]);
        // "10.3.1" gives major 10 and minor 3 and passes; "10.2" fails. From 11 on the minor part
        // isn't read at all. A major part that isn't a number gives false instead of an exception,
        // as does such a minor part after 10.
        return int.TryParse(versions[0], CultureInfo.InvariantCulture, out var major)
            && (major > 10 || major == 10 && int.TryParse(versions[1], CultureInfo.InvariantCulture, out var minor) && minor > 2);
    }

    public void OpenInAppRattingDialog()
    {
    }

    public void OpenStoreFromIOS(string? appId, string? gameId)
    {
    }
}

/// <summary>For platforms without a store.</summary>
public class DistributorAppStoreHelperEditor : IDistributorAppStoreHelper
{
    private const string TAG = "DistributorAppStoreHelperEditor";

    public void Init(string? name, string? gameId, string? bundleId, string? appId, string? webURL)
    {
    }

    public void OpenStore() => UniformLogger.Debug(TAG, "OpenStore(Editor)");

    public bool CanUseInAppRattingDialog()
    {
        UniformLogger.Warn(TAG, "canUseInAppRattingDialog - Editor");
        // Keeps callers that ask first from trying to open a dialog that doesn't exist here.
        return false;
    }

    public void OpenInAppRattingDialog() => UniformLogger.Warn(TAG, "OpenInAppRattingDialog - Editor");
}
