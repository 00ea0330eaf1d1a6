using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Plateform;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Settings;

/// <summary>The languages that the game knows, by the numbers that are stored and that the scripts use.</summary>
public enum LangType
{
    None = -1,
    EN = 0,
    /// <summary>Simplified Chinese.</summary>
    CN = 1,
    /// <summary>Traditional Chinese.</summary>
    ZN = 2,
    DE = 3,
    FR = 4,
    RU = 5,
    ES = 6,
    VN = 7,
    TH = 8,
    JP = 9,
    KR = 10,
    ID = 11,
    PT = 12,
    TR = 13,
    IT = 14,
    ARB = 15,
    Max = 16,
}

/// <summary>The player's language, and the id under which the platform knows the game in that language.</summary>
public static class Global
{
    public const string SdkGameIdCacheKey = "last_game_id";
    public const string LanguageSetIdCacheKey = "LanguageSetId";

    public static readonly DateTime EpochTime = DateTime.UnixEpoch;

    public static readonly Dictionary<SystemLanguage, LangType> SystemLangToLangType = new()
    {
        [SystemLanguage.English] = LangType.EN,
        [SystemLanguage.Chinese] = LangType.CN,
        [SystemLanguage.ChineseSimplified] = LangType.CN,
        [SystemLanguage.ChineseTraditional] = LangType.ZN,
        [SystemLanguage.German] = LangType.DE,
        [SystemLanguage.French] = LangType.FR,
        [SystemLanguage.Russian] = LangType.RU,
        [SystemLanguage.Spanish] = LangType.ES,
        [SystemLanguage.Vietnamese] = LangType.VN,
        [SystemLanguage.Thai] = LangType.TH,
        [SystemLanguage.Japanese] = LangType.JP,
        [SystemLanguage.Korean] = LangType.KR,
        [SystemLanguage.Indonesian] = LangType.ID,
        [SystemLanguage.Portuguese] = LangType.PT,
        [SystemLanguage.Turkish] = LangType.TR,
        [SystemLanguage.Italian] = LangType.IT,
        [SystemLanguage.Arabic] = LangType.ARB,
    };

    /// <summary>The resource pack with each language's texts.</summary>
    public static readonly Dictionary<LangType, string> LuaLangCodeDict = new()
    {
        [LangType.EN] = "localize-en",
        [LangType.CN] = "localize-cn",
        [LangType.ZN] = "localize-tc",
        [LangType.DE] = "localize-de",
        [LangType.FR] = "localize-fr",
        [LangType.RU] = "localize-ru",
        [LangType.ES] = "localize-es",
        [LangType.VN] = "localize-vn",
        [LangType.TH] = "localize-th",
        [LangType.JP] = "localize-jp",
        [LangType.KR] = "localize-kr",
        [LangType.ID] = "localize-id",
        [LangType.PT] = "localize-pt",
        [LangType.TR] = "localize-tr",
        [LangType.IT] = "localize-it",
        [LangType.ARB] = "localize-ar",
    };

    public static readonly Dictionary<string, LangType> LuaLangCodeLinkLanType = Invert(LuaLangCodeDict);

    private static LangType m_DeviceLangType = LangType.None;

    // It is stored, and what is stored may be dropped on the way to the next game.
    static Global() => GameSession.Ended += static () => m_DeviceLangType = LangType.None;

    /// <summary>The language that the player has chosen, else the device's.</summary>
    public static LangType DeviceLangType
    {
        get => m_DeviceLangType == LangType.None ? LastLangType = m_DeviceLangType = UpdateCurrentLang() : m_DeviceLangType;
        set
        {
            UserDataManager.SetInt(LanguageSetIdCacheKey, (int)value);
            LastLangType = m_DeviceLangType = value;
        }
    }

    /// <summary>The same as it was when the game last asked, for other threads: what is stored is the main thread's.</summary>
    public static LangType LastLangType { get; private set; }

    public static DateTime DateTimeUtc => EpochTime;

    public static LangType GetSystemLanguage() => SystemLangToLangType.GetValueOrDefault(SystemInfo.Language, LangType.EN);

    public static string GetDeviceLangCode() => SystemInfo.Language switch
    {
        SystemLanguage.Chinese or SystemLanguage.ChineseSimplified => "chs",
        SystemLanguage.ChineseTraditional => "cht",
        SystemLanguage.German => "deu",
        SystemLanguage.French => "fra",
        SystemLanguage.Russian => "rus",
        SystemLanguage.Spanish => "esp",
        SystemLanguage.Vietnamese => "vot",
        SystemLanguage.Thai => "tha",
        SystemLanguage.Japanese => "jpn",
        SystemLanguage.Korean => "kor",
        SystemLanguage.Indonesian => "ind",
        SystemLanguage.Portuguese => "ptb",
        SystemLanguage.Turkish => "trk",
        SystemLanguage.Italian => "ita",
        _ => "eng",
    };

    /// <summary>The stored language. On the first start it is the device's, and is stored.</summary>
    public static LangType UpdateCurrentLang()
    {
        var stored = UserDataManager.HasKey(LanguageSetIdCacheKey);
        var type = stored ? (LangType)UserDataManager.GetInt(LanguageSetIdCacheKey) : GetSystemLanguage();
        if (type is < LangType.EN or >= LangType.Max)
            (type, stored) = (LangType.EN, false);
        if (!stored)
            UserDataManager.SetInt(LanguageSetIdCacheKey, (int)type);
        return type;
    }

    /// <summary>Whether texts over the map may be cut to one line. Languages without blanks need the room.</summary>
    public static bool CheckLangHudTextLineLimit() => DeviceLangType is not (LangType.CN or LangType.ZN or LangType.TH or LangType.JP);

    public static string GetGameId()
    {
        var id = Preferences.GetString(SdkGameIdCacheKey);
        if (id.Length == 0)
        {
            id = FindGameIdByLangType(DeviceLangType);
            Preferences.SetString(SdkGameIdCacheKey, id);
            EngineLog.Write("currentGameId:" + id);
        }
        TivGameProperty.Instance.GameId = id;
        return id;
    }

    public static string FindGameIdByLangType(LangType type) => SDKParamsConfig.GetInstance().GetSdkParams(type switch
    {
        LangType.TR => SDKParamsType.Android_TR,
        LangType.IT => SDKParamsType.Android_IT,
        LangType.ARB => SDKParamsType.Android_ARB,
        > LangType.EN and < LangType.TR => (SDKParamsType)((int)type * 2), // the same order, each language with two editions
        _ => SDKParamsType.Android_EN,
    });

    /// <param name="langCode">A language pack; the English game for an unknown one.</param>
    public static void ResetGameId(string langCode)
    {
        var type = LuaLangCodeLinkLanType.GetValueOrDefault(langCode, LangType.EN);
        Preferences.SetString(SdkGameIdCacheKey, FindGameIdByLangType(type));
        DeviceLangType = type;
        PanelTexts.Translate();
        InitFlowHelper.SharedInstance().TrackAD(GetGameId());
    }

    private static Dictionary<string, LangType> Invert(Dictionary<LangType, string> codes)
    {
        if (codes.Values.GroupBy(c => c).FirstOrDefault(g => g.Count() > 1) is { } twice)
            throw new InvalidOperationException($" With the same key ({twice.Key}) in LuaLangCodeLinkLanType");
        return codes.ToDictionary(c => c.Value, c => c.Key);
    }
}
