/*
 * Finds the bank of a sound event and counts how many playings need each loaded bank. InitXML has
 * to fill the tables first; a post then goes from the event's name to its id, from the id to its
 * bank, and through LoadBank to an AudioBankHandle that holds the count. ReleaseBankOf gives the
 * bank back when the event ends or could not be posted. The tables are static and shared with the
 * rest of the class, and are emptied when the game session ends.
 */
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Brimhold.Toolkit.Audio;

// Which bank has an event, and which banks are loaded.
public static partial class AudioHelper
{
    private static readonly Dictionary<uint, string> m_BankEventIdInfoDict = [];
    private static readonly Dictionary<string, uint> m_BankEventName2IdDict = [];
    /// <summary>
    /// Holds plain numbers as the script gave them. Only the value of Temporary lets a bank go; any
    /// other number keeps it like a resident one.
    /// </summary>
    private static readonly Dictionary<string, int> m_BankTypeDict = [];
    private static readonly List<string> m_TovraPckList = [];
    private static readonly List<string> m_LoadBankList = [];
    /// <summary>
    /// Has the same banks as m_LoadBankList: both are changed together, so a bank is in both or in
    /// neither.
    /// </summary>
    private static readonly Dictionary<string, AudioBankHandle> m_LoadBankDict = [];

    static AudioHelper() => GameSession.Ended += Forget;

    /// <summary>Tells how long banks stay.</summary>
    /// <param name="dict">Names of banks, each with an <see cref="AudioDefine.EBankType"/>. Those that are left out are temporary.</param>
    public static void LuaAudioTableInit(LuaTable dict)
    {
        m_BankTypeDict.Clear();
        foreach (var (bank, type) in dict.Entries())
        {
            // "2" is taken, but null or "2.0" is skipped, and the bank then counts as temporary.
            if (int.TryParse(type?.ToString(), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number))
                m_BankTypeDict.Add(bank.ToString()!, number);
        }
    }

    /// <summary>Reads the table of events. A faulty line ends it; the events before it are known.</summary>
    public static void InitXML(TextAsset? content)
    {
        // Emptied before the content is checked, so without a table no event is known, instead of
        // the old ones staying.
        m_BankEventIdInfoDict.Clear();
        m_BankEventName2IdDict.Clear();
        if (!content)
        {
            EngineLog.Error("加载 TovraSoundbanksInfoCfg 失败,没有找到所属的SoundBank");
            return;
        }
        foreach (var row in TableUtil.ReadContent<SoundbanksInfoCfg>(content.Text, SoundbanksInfoCfg.ParserLine))
        {
            // Only digits pass, up to 4294967295. A line with too few cells has an empty id, so it
            // fails here and ends the table as well.
            if (uint.TryParse(row.eventId, NumberStyles.None, CultureInfo.InvariantCulture, out var id)
                && m_BankEventIdInfoDict.TryAdd(id, row.bankName) && m_BankEventName2IdDict.TryAdd(row.eventName, id))
                continue;
            EngineLog.Error($"The table {content.Name} ends before the event \"{row.eventName}\" of the bank \"{row.bankName}\": its id \"{row.eventId}\" is no number, or it is there twice");
            return;
        }
    }

    /// <summary>Reads the table of the bundles that hold banks.</summary>
    public static void InitTovraPckConfig(TextAsset? content)
    {
        m_TovraPckList.Clear();
        if (!content)
        {
            EngineLog.Error("加载 TovraPckCfg 失败");
            return;
        }
        foreach (var row in TableUtil.ReadContent<AudioPckInfoCfg>(content.Text, AudioPckInfoCfg.ParserLine))
            m_TovraPckList.Add(row.pckName);
        // Hands over a copy, so clearing m_TovraPckList later doesn't change what SoundBanks
        // holds.
        SoundBanks.Packages = [.. m_TovraPckList];
    }

    /// <summary>Loads the event's bank, or counts one more who needs it.</summary>
    public static bool CheckAndLoadBankByEventId(uint eventId)
    {
        if (!TryGetBank(eventId, out var bank))
            return false;
        // A load that fails still gives true here; Post finds out by looking into m_LoadBankList.
        LoadBank(bank);
        return true;
    }

    public static void LoadBank(string? bankName)
    {
        if (string.IsNullOrEmpty(bankName))
            return;
        if (m_LoadBankList.Contains(bankName))
        {
            m_LoadBankDict.GetValueOrDefault(bankName)?.IncRef(null);
            return;
        }
        var handle = new AudioBankHandle { bankName = bankName };
        // The callback runs only when the bank was really loaded. After a failure the handle is
        // dropped unlisted, so the next call tries to load again.
        handle.IncRef(() =>
        {
            m_LoadBankList.Add(bankName);
            m_LoadBankDict.Add(bankName, handle);
        });
    }

    public static void UnloadBank(string? bankName)
    {
        if (string.IsNullOrEmpty(bankName) || !m_LoadBankList.Contains(bankName) || !m_LoadBankDict.TryGetValue(bankName, out var handle))
            return;
        // Two playings from one bank bring the count to 2. The first end leaves 1 and the bank
        // stays; the second leaves 0, which unloads it and runs this callback. As the entry goes
        // at 0, a further call stops at the check above and the count can't become negative.
        handle.DecRef(() =>
        {
            m_LoadBankList.Remove(bankName);
            m_LoadBankDict.Remove(bankName);
        });
    }

    /// <summary>Silences everything until <see cref="ReloadAllBank"/>; what the banks are needed for is still counted.</summary>
    public static void UnloadAllBank() => SoundBanks.SilenceAll();

    /// <summary>Takes the banks as they are in the present content. They are counted anew.</summary>
    public static void ReloadAllBank()
    {
        SoundBanks.ReloadAll();
        // The old handles are dropped with their counts, so the next LoadBank starts a new one
        // from zero.
        m_LoadBankList.Clear();
        m_LoadBankDict.Clear();
    }

    private static bool TryGetEvent(string? eventName, out uint id)
    {
        // A dictionary throws on a null key, so a missing name is looked up as an empty one.
        if (m_BankEventName2IdDict.TryGetValue(eventName ?? "", out id))
            return true;
        _log?.InfoFormat("转换 eventName【{0}】失败,没有找到对应的 eventId", eventName);
        // While the table is empty, any name would be missing, so nothing is reported then.
        if (m_BankEventName2IdDict.Count > 0)
            MissingNames.Tell("sound event", eventName);
        return false;
    }

    private static bool TryGetBank(uint eventId, [NotNullWhen(true)] out string? bank)
    {
        if (m_BankEventIdInfoDict.TryGetValue(eventId, out bank))
            return true;
        _log?.InfoFormat("加载event（{0}）失败,没有找到所属的SoundBank", eventId);
        return false;
    }

    /// <summary>
    /// Resident banks are passed over here, so their count only grows with each post.
    /// </summary>
    private static void ReleaseBankOf(uint eventId)
    {
        if (TryGetBank(eventId, out var bank) && m_BankTypeDict.GetValueOrDefault(bank, (int)AudioDefine.EBankType.Temporary) == (int)AudioDefine.EBankType.Temporary)
            UnloadBank(bank);
    }

    /// <summary>The next game begins in silence.</summary>
    private static void Forget()
    {
        // Unloads directly instead of through the handles, because banks that are still counted
        // have to go too.
        SoundBanks.UnloadAll();
        SoundBanks.Packages = [];
        m_LoadBankList.Clear();
        m_LoadBankDict.Clear();
        m_BankEventIdInfoDict.Clear();
        m_BankEventName2IdDict.Clear();
        m_BankTypeDict.Clear();
        m_TovraPckList.Clear();
        (mGlobalObject, mMusicEmitter, mSoundEmitter, mListener) = (null, null, null, null);
        // Logging stops until Init is called again, and the tables need to be read anew before
        // events can be found.
        _log = null;
    }
}
