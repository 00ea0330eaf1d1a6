namespace Brimhold.Toolkit.Audio;

/// <summary>A line of the table of events: <c>bank|event|id</c>.</summary>
public class SoundbanksInfoCfg
{
    public string bankName = "";
    public string eventName = "";
    public string eventId = "";

    public SoundbanksInfoCfg()
    {
    }

    public SoundbanksInfoCfg(string bankName, string eventName, string eventId) =>
        (this.bankName, this.eventName, this.eventId) = (bankName, eventName, eventId);

    /// <summary>A line with too few cells leaves the row empty.</summary>
    public static void ParserLine(SoundbanksInfoCfg info, string line)
    {
        if (line.Split('|') is [var bank, var name, var id, ..])
            (info.bankName, info.eventName, info.eventId) = (bank.Trim(), name.Trim(), id.Trim());
    }
}

/// <summary>A line of the table of packages: the name of a bundle that holds banks.</summary>
public class AudioPckInfoCfg
{
    public string pckName = "";

    public AudioPckInfoCfg()
    {
    }

    public AudioPckInfoCfg(string pckName) => this.pckName = pckName;

    public static void ParserLine(AudioPckInfoCfg info, string line) => info.pckName = line.Trim();
}
