using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Core.Language;
using ORN.Foundation.Log;

namespace ORN.Modules.I18N.Extended;

public interface ORNI18N
{
    /// <summary>Takes the place of the SDK's own text, in every language.</summary>
    void SetString(string key, string value);
}

/// <summary>The SDK's texts in the language of the game that is installed.</summary>
public class ORNI18NImpl : CompatProxyModuleBase, II18NCompatProxy, ORNI18N
{
    private const string TAG = "ORNI18N";

    /// <summary>What the game has set outlives the SDK's end.</summary>
    private static readonly ORNI18NHelper i18NHelper = new();

    public ORNI18NImpl(ORNConfiguration configuration) : base(configuration)
    {
        if (!string.IsNullOrEmpty(configuration.I18nResourcesPath))
            i18NHelper.SetResourcesPath(configuration.I18nResourcesPath);
    }

    public virtual string? GetString(string key)
    {
        var value = i18NHelper.GetString(Configuration.GameId, key);
        UniformLogger.Debug(TAG, $"GetI18nString : {key} - {value}");
        return value;
    }

    public virtual string CurrentLanguage() => i18NHelper.GetLanguageCode(Configuration.GameId);

    public string CurrentLanguageRegionCode() => ORNLanguageAdapter.GetLanguageRegionCode(CurrentLanguage());

    public virtual void SetString(string key, string value) => i18NHelper.SetString(key, value);

    public override void OnInit()
    {
    }

    public override void OnInitialized()
    {
    }

    public override void Destroy() => i18NHelper.ClearCache();
}
