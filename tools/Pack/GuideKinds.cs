using System.Collections.Generic;

namespace Brimhold.Pack;

/// <summary>
/// What authors may say of each kind of node, in the order of its ports. After a name may follow how it is written (":" and "c" for a colour,
/// "v" for a scale, "m" for thousandths, or its words in order) and what it is unless said ("="). "a/b" is a port with a text and a number,
/// "?" one that is 1 if the next one is set, "-" one that nobody sets.
/// </summary>
internal sealed record GuideKind(int Type, string Ports, bool IsPolled = false)
{
    private const string Finger = "finger:Click|Slide|Arrow|Effect|None", Hole = "hole:None|Box|Circel|Diamond=Box", Dark = "color:c=#131B338C";

    public static readonly Dictionary<string, GuideKind> Starts = new()
    {
        ["SceneChangeState"] = new(10001, "scene map"),
        ["OpenUI"] = new(10002, "screen scene map"),
        ["CloseUI"] = new(10003, "screen scene map"),
    };

    public static readonly Dictionary<string, GuideKind> Waits = new()
    {
        ["ClickUI"] = new(100, $"widget tag item search {Finger} turn x y top mask=1 {Hole} {Dark} scale:v speed:m=4"),
        ["Slide"] = new(101, "- - fromWorld fromX fromY fromRadius toWorld toX toY toRadius"),
        ["SlideCheckDirection"] = new(102, "fromX fromY toX toY - angle=45"),
        ["SlideCheckDirectionImmediately"] = new(103, "fromX fromY toX toY - angle=45"),
        ["ClickZoom"] = new(104, $"{Finger} turn world x:m y:m z:m radius:m"),
        ["ClickAnywhere"] = new(105, ""),
        ["WaitGameobjectActive"] = new(106, "widget tag/active=1", true),
        ["WaitGameobjectCanClick"] = new(107, "widget tag", true),
        ["WaitCutscenePlayEnd"] = new(20001, "cutscene played", true),
    };

    public static readonly Dictionary<string, GuideKind> Deeds = new()
    {
        ["MaskAble"] = new(1, $"on=1 {Dark} through {Hole} scale:v widget tag speed:m=4"),
        ["Tips"] = new(2, "box:Box|None title text color:c=#3A2A1C world x y z ? framesPerLetter=2 arrow ? picture"),
        ["TipsByGUI"] = new(3, "box:Box|None title text color:c=#3A2A1C widget tag item listener x y ? framesPerLetter=2 hide arrow ? picture"),
        ["SetGuideOger"] = new(4, "order"),
        ["PlayCutscenePlay"] = new(30001, "cutscene played"),
        ["StopCutscenePlay"] = new(30002, "cutscene played"),
        ["PauseCutscenePlay"] = new(30003, "cutscene played"),
        ["ResumeCutscenePlay"] = new(30004, "cutscene played"),
        ["StopAllCutscene"] = new(30005, ""),
        ["GetSceneGameState"] = new(30006, "scene map"),
    };
}
