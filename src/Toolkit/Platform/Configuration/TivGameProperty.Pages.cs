/*
 * Builds the addresses of the game's web pages from one configured root, GAME_PAGES. The fields
 * are filled once, when the class's static fields are initialised, so a later change of the
 * setting doesn't reach them. Url_facebooApp looks at Global.DeviceLangType at each read instead
 * and returns one of the community fields: LangType.ZN gets the tw page, a language without a case
 * the en page. The hk page is in no case of that choice.
 */
using Brimhold.Framework.Util;
using Brimhold.Toolkit.Settings;

namespace Plateform;

// The game's pages in the web.
public partial class TivGameProperty
{
    /// <summary>
    /// Must stay above the address fields: static initialisers run from top to bottom within a
    /// file, and an address built before this one is set would lack its root.
    /// </summary>
    private static readonly string pages = ClientSettings.Get("GAME_PAGES");

    public static string URL_AppleShopUrl = pages + "/store/apple";
    public static string URL_GoogleShopUrl = pages + "/store/google";
    public static string Url_TermsofService = pages + "/terms";
    public static string Url_PrivacyPolicy = pages + "/privacy";
    public static string EN_SOCIAL_URL = Community("en");
    public static string TW_SOCIAL_URL = Community("tw");
    public static string HK_SOCIAL_URL = Community("hk");
    public static string DE_SOCIAL_URL = Community("de");
    public static string FR_SOCIAL_URL = Community("fr");
    public static string RU_SOCIAL_URL = Community("ru");
    public static string ES_SOCIAL_URL = Community("es");
    public static string ID_SOCIAL_URL = Community("id");
    public static string VN_SOCIAL_URL = Community("vn");
    public static string KR_SOCIAL_URL = Community("kr");
    public static string TH_SOCIAL_URL = Community("th");
    public static string PT_SOCIAL_URL = Community("pt");
    public static string IT_SOCIAL_URL = Community("it");
    public static string JP_SOCIAL_URL = Community("jp");
    public static string TR_SOCIAL_URL = Community("tr");
    public static string Share_URL = pages + "/share";

    /// <summary>Where players meet who speak this one's language.</summary>
    public static string Url_facebooApp => Global.DeviceLangType switch
    {
        LangType.ZN => TW_SOCIAL_URL,
        LangType.DE => DE_SOCIAL_URL,
        LangType.FR => FR_SOCIAL_URL,
        LangType.RU => RU_SOCIAL_URL,
        LangType.ES => ES_SOCIAL_URL,
        LangType.VN => VN_SOCIAL_URL,
        LangType.TH => TH_SOCIAL_URL,
        LangType.JP => JP_SOCIAL_URL,
        LangType.KR => KR_SOCIAL_URL,
        LangType.ID => ID_SOCIAL_URL,
        LangType.PT => PT_SOCIAL_URL,
        LangType.TR => TR_SOCIAL_URL,
        LangType.IT => IT_SOCIAL_URL,
        _ => EN_SOCIAL_URL,
    };

    /// <summary>
    /// Joins the root, /community/ and the code, so "de" gives a path that ends in /community/de.
    /// </summary>
    private static string Community(string language) => $"{pages}/community/{language}";
}
