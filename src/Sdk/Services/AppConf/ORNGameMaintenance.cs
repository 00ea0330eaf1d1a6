/*
 * Turns the Update and Messages parts of a first-version document into a maintenance notice, and
 * carries that document's messages. Read fills a fresh notice step by step and returns early where
 * a part is missing, so whatever would have followed stays null. Nothing here judges whether the
 * game is closed at the moment; state, period and time are only handed on.
 */
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;
using ORN.Framework.VO;

namespace ORN.Modules.AppConf.VO;

/// <summary>The notice of a document of the first version that the game is closed, or will be.</summary>
public class ORNGameMaintenance
{
    private const string TAG = "AppConfInternal";

    /// <summary>"1" when it has been announced.</summary>
    public string? State { get; set; }
    public string? Title { get; set; }
    public string? Message { get; set; }
    public string? BundleURL { get; set; }
    public ORNTimePeriod? TimePeriod { get; set; }
    public ORNEasternStandardTime? ServerTime { get; set; }

    public static ORNGameMaintenance Read(ORNJObjectSafe document, ORNEasternStandardTime? serverTime)
    {
        var maintenance = new ORNGameMaintenance();
        if (document.IsNull("Update"))
        {
            UniformLogger.Warn(TAG, "Json Update struct is null.");
            return maintenance;
        }
        maintenance.Title = Text("Update.title");
        // An empty text under Messages counts as missing, just as null does, so Update.message
        // steps in for both.
        maintenance.Message = Text("Messages.content.maintain") is { Length: > 0 } message ? message : Text("Update.message");
        maintenance.BundleURL = Text("Update.bundleURL");
        // Title, message and link are set by now, so a notice without isMaintain still carries
        // them, while State, TimePeriod and ServerTime stay null.
        if (document.GetFiled<object>("Update.isMaintain", null) == null)
        {
            UniformLogger.Error(TAG, "Json isMaintain struct is null.");
            return maintenance;
        }
        maintenance.State = Text("Update.isMaintain.state");
        maintenance.TimePeriod = ORNTimePeriod.GetPeriodTime(Text("Update.isMaintain.offset"), Text("Update.isMaintain.startAt"), Text("Update.isMaintain.endAt"));
        maintenance.ServerTime = serverTime ?? ORNEasternStandardTime.Now();
        return maintenance;

        string? Text(string path) => document.GetFiled<string>(path, null);
    }
}

/// <summary>The messages of a document of the first version.</summary>
public class ORNGameAnnouncements(ORNJObject message)
{
    public ORNJObject message = message;
}
