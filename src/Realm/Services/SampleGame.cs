using System;

namespace Brimhold.Realm.Services;

/// <summary>The game that the publisher's services know from the start. Its key is also packaged with the client (tools/Seal/family.json).</summary>
public static class SampleGame
{
    /// <summary>The fifth and sixth digits are the language: English.</summary>
    public const string Id = "20410199020";

    /// <summary>The edition of China.</summary>
    public const string ChineseId = "20411999020";

    /// <summary>All editions: English, Chinese in China and in Taiwan, each for two kinds of phones. The client's settings name them, too.</summary>
    public static readonly string[] Editions = [Id, "20410199021", ChineseId, "20411999021", "20410299020", "20410299021"];

    /// <summary>null is none.</summary>
    public static bool IsChinese(string? edition) => Array.IndexOf(Editions, edition) >= 2;

    public const string Key = "8c1f4ab27e90d35b61fa7d0c92e84b53";

    /// <summary>Enciphers what the application configuration tells the SDK alone; the client's settings hold it, too.</summary>
    public const string MetaKey = "Vd8Xc3BkTr6Wm1Zq";

    /// <summary>Proves to the storage that a file comes from the client; in its settings, too, as are the next ones.</summary>
    public const string StorageKey = "q7Rw-k2Z";

    /// <summary>Signs reports of problems.</summary>
    public const string IncidentKey = "vx3-Lamp9/Ridge2_Otter7-Quill4.Fern";

    /// <summary>Signs the use of gift codes.</summary>
    public const string RedeemSecret = "Hx4-Ribbon7_Parcel2.Wax-Seal-Oak";

    /// <summary>Signs what the sample's store has sold.</summary>
    public const string StoreKey = "tQ4-Purse81_Anvil.Copper-Hinge6";

    /// <summary>By which the makers' debug platform knows the client's debugger.</summary>
    public const string DebuggerId = "e27d50c8b1934fa6827e6d0b4c95f31a";

    public const string DebuggerKey = "5b0e94a1c7d2386fe41b7c09da52f863";

    /// <summary>By which the sign-in page of another platform knows the game.</summary>
    public const string GoogleId = "brimhold-desktop";

    public const string GoogleSecret = "m4Ld-Rw81xQz";
}
