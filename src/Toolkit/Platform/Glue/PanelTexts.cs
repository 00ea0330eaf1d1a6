using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using ORN.Framework;
using ORN.Modules.I18N.Extended;

namespace Plateform;

/// <summary>
/// Gives the platform's panels their words in the player's language. By themselves they speak that of the game's edition, which few languages have
/// and which changes only with the next start.
/// </summary>
[HiddenFromScripts]
public static class PanelTexts
{
    /// <summary>The player's language by the platform's code for it, such as <c>th</c>.</summary>
    public static string Language => Global.DeviceLangType switch
    {
        LangType.CN or LangType.ZN => "zh-Hans",
        LangType.TH => "th",
        LangType.ARB => "ar",
        _ => "en",
    };

    /// <summary>
    /// For all panels that open from now on. Before the platform's start it does nothing. Arabic ones run from right to left, which they do only in an
    /// edition of their own.
    /// </summary>
    public static void Translate()
    {
        if (ModulesManager.ShareInstance().GetModule<ORNI18NImpl>() is not { } panels)
            return;
        foreach (var text in new ORNI18NHelper().GetLocalStringsByLanguageCode(Language == "ar" ? "en" : Language)?.Properties() ?? [])
            panels.SetString(text.Name, text.Value.ToString());
    }
}
