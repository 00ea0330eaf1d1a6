using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Texts;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.VO;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

/// <summary>The SDK's texts in the player's language; null before the SDK's start.</summary>
public sealed class I18NComponent : IComponent
{
    private II18NCompatProxy? i18NCompatProxy;

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters) => i18NCompatProxy = parameters.II18NCompatProxy;

    public string? GetString(string key) => i18NCompatProxy?.GetString(key);

    /// <returns>a code such as <c>en</c> or <c>ar</c></returns>
    public string? CurrentLanguage() => i18NCompatProxy?.CurrentLanguage();
}

/// <summary>Prepares the panels' framework.</summary>
public sealed class FoundationComponent : IComponent
{
    public FoundationComponent()
    {
        UniformLogger.Info("FoundationComponent", "FoundationComponent ctor");
        UIFrameworkHelper.InitPre();
    }

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters) => UIFrameworkHelper.InitComponent(parameters);
}

/// <summary>Turns the texts of panels round.</summary>
public sealed class NativeTextHelper : IORNNativeTextConverter
{
    public void ConvertChildrenToRtL(GameObject root) => NativeRTLHelper.ConvertChildrenToRtl(root);

    public void ConvertChildrenToLtR(GameObject root) => NativeRTLHelper.ConvertChildrenToLtr(root);
}

public sealed class AppLifecycleComponent : IComponent
{
    /// <summary>The account that has just logged in was made by that login.</summary>
    public bool IsNewUserId;
}

/// <summary>A configuration as the kernel's callers see it.</summary>
public interface IAppConf
{
    string GetRawString();

    /// <summary>Whether it is the copy kept of an earlier load.</summary>
    bool IsBackup();

    /// <summary>When that copy was loaded, in Unix seconds.</summary>
    long BackupTimestamp();
}

public static class AppConfCompatProxyDelegate
{
    /// <param name="appConfig">null when neither the server nor the kept copy gave one.</param>
    /// <param name="timestamp">Unix time in seconds.</param>
    public delegate void LoadAppConfDelegate(IAppConf? appConfig, long timestamp);
}

/// <summary>Loads an application configuration by its name.</summary>
public interface IAppConfCompatProxy
{
    void Load(string gameId, string name, AppConfCompatProxyDelegate.LoadAppConfDelegate? loadAppConfDelegate);
}

public sealed class AppConfComponent : IComponent
{
    public IAppConfCompatProxy? AppConfCompatProxy { get; private set; }

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters) => AppConfCompatProxy = parameters.AppConfCompatProxy;
}
