namespace Brimhold.Realm.Services;

/// <summary>The game that the publisher's services know from the start. Its key is also packaged with the client (tools/Seal/family.json).</summary>
public static class SampleGame
{
    /// <summary>The fifth and sixth digits are the language: English.</summary>
    public const string Id = "2041019902";

    public const string Key = "8c1f4ab27e90d35b61fa7d0c92e84b53";

    /// <summary>Enciphers what the application configuration tells the SDK alone; the client's settings hold it, too.</summary>
    public const string MetaKey = "Vd8Xc3BkTr6Wm1Zq";
}
