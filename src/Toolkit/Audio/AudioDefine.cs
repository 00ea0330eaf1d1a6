namespace Brimhold.Toolkit.Audio;

/// <summary>Names and numbers that the sound tables and the scripts share.</summary>
public static class AudioDefine
{
    /// <summary>The template of the object that all emitters hang below.</summary>
    public const string TovraPrefabName = "TovraPrefab";
    /// <summary>The table of events with their banks.</summary>
    public const string TovraBankConfigFileName = "TovraSoundbanksInfoCfg";
    /// <summary>The table of bundles that hold banks.</summary>
    public const string TovraPckConfigFileName = "TovraPckCfg";
    public const string TovraBankExpendPath = "Assets/Res/TovraCfg/TovraSoundbanksInfoCfg.txt";
    public const string TovraPckExpendPath = "Assets/Res/TovraCfg/TovraPckCfg.txt";

    /// <summary>Whose emitter plays an event.</summary>
    public enum EAudioType
    {
        Music = 1,
        Sound = 2,
    }

    public enum EBankType
    {
        /// <summary>Stays once it has been loaded.</summary>
        Resident = 1,
        /// <summary>Goes when the last of its events has ended.</summary>
        Temporary = 2,
    }
}
