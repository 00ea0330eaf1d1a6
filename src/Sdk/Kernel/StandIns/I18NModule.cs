using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;

namespace ORN.Modules.I18N.Extended;

public interface ORNI18N
{
    void SetString(string key, string value);
}

/// <summary>English for everybody, as it comes with the program.</summary>
public class ORNI18NImpl(ORNConfiguration configuration) : CompatProxyModuleBase(configuration), II18NCompatProxy, ORNI18N
{
    private ORNJObjectSafe? texts;

    private ORNJObjectSafe Texts => texts ??= ORNJObjectSafe.Parse(BuiltIn.Load<TextAsset>("ORNSDK/i18n_YellowG/en/strings")?.Text);

    public string? GetString(string key) => Texts.GetValue<string>(key, null);

    public string CurrentLanguage() => "en";

    public void SetString(string key, string value) => Texts.Add(key, value);

    public override void OnInit()
    {
    }

    public override void OnInitialized()
    {
    }

    public override void Destroy() => texts = null;
}
