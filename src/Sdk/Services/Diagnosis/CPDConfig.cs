/*
 * Turns the server's JSON for the measurements into typed settings. Parse reads the blocks sdk,
 * game and daily_strategy in this order and writes into the three setting objects, which are
 * created once and changed in place, so whoever holds one sees the new values. The readers for
 * single values fall back to a default, whereas a block or list of the wrong kind throws, and
 * Parse catches that.
 */
using System;
using System.Globalization;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;

namespace ORN.Modules.ClientPerformanceDiagnosis;

/// <summary>What the server wants measured. Without its word only the SDK's failed requests are told.</summary>
public sealed class CPDConfig
{
    private const string TAG = "CPD.Conf";

    public CPDSdkConfig Sdk { get; } = new();
    public CPDGameConfig Game { get; } = new();
    public CPDDailyStrategyConfig DailyStrategy { get; } = new();

    /// <summary>A block that is missing stays as it was; after one that can't be read the rest does, too.</summary>
    /// <param name="text">A JSON object.</param>
    public void Parse(string? text)
    {
        try
        {
            var cpd = JsonText.ParseObject(text ?? "");
            if (Block(cpd, "sdk") is { } sdk)
                ReadSdk(sdk);
            if (Block(cpd, "game") is { } game)
                ReadGame(game);
            if (Block(cpd, "daily_strategy") is { } daily)
                ReadDaily(daily);
        }
        catch (Exception e)
        {
            ORNBridgeLog.Error(TAG, e.Message);
        }
        // Runs after a failure, too. Without hosts there is nothing to measure, whatever the off
        // flag said.
        if (Sdk.Lines.Length == 0)
            Sdk.LineDiagnosisEnabled = false;
    }

    /// <summary>
    /// Numbers count as true unless they are 0, and texts unless they are "0" or "false" in any
    /// case: "FALSE" gives false, "no" gives true. A missing token, a JSON null or a fraction such
    /// as 1.5 gives the default.
    /// </summary>
    public static bool ReadBool(JToken? token, bool @default) => token switch
    {
        JValue { Value: bool value } => value,
        JValue { Type: JTokenType.Integer } number => number.ToString(CultureInfo.InvariantCulture) != "0",
        JValue { Value: string text } => text.ToLowerInvariant() is not ("0" or "false"),
        _ => @default,
    };

    /// <summary>
    /// Takes whole numbers and texts of digits with an optional sign: "300" gives 300, while " 300"
    /// with its blank and the fraction 300.5 give the default.
    /// </summary>
    public static long ReadLong(JToken? token, long @default) => token switch
    {
        JValue { Value: long value } => value,
        JValue { Value: string text } when long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var value) => value,
        _ => @default,
    };

    private void ReadSdk(JObject sdk)
    {
        var lines = Block(sdk, "public");
        Sdk.LineDiagnosisEnabled = !ReadBool(lines?["off"], false);
        // Lazy, so that the bridge is asked only if a line contains the placeholder, and then once
        // for all lines.
        var domain = new Lazy<string>(() => ORNBridge.ExecuteCommonBridge<string>("ornsdk://appConf/domain_general", null, null) ?? "");
        Sdk.Lines = [.. Texts(lines?["lines"]).Select(line => line.Contains("${domain}") ? line.Replace("${domain}", domain.Value) : line)];
        Sdk.SceneEnabled = !ReadBool(sdk["scene_off"], false);
    }

    private void ReadGame(JObject game)
    {
        var servers = Block(game, "public");
        // The flags are stored as "off" on the server and turned round here. In this block a
        // missing flag counts as off, in the sdk block as on, so an empty game block disables all
        // three.
        Game.LineDiagnosisEnabled = !ReadBool(servers?["off"], true);
        Game.Servers = Texts(servers?["servers"]);
        Game.Interval = (int)ReadLong(servers?["interval"], CPDGameConfig.UsualInterval);
        Game.SceneEnabled = !ReadBool(game["scene_off"], true);
        Game.ThirdPartySceneEnabled = !ReadBool(game["third_party_scene_off"], true);
    }

    private void ReadDaily(JObject daily)
    {
        // Anything but the exact text "interval" means the natural day. The hours are then left as
        // they were, since only the other mode looks at them.
        DailyStrategy.Mode = (string?)daily["mode"] == CPDDailyStrategyConfig.ByInterval ? CPDDailyStrategyConfig.ByInterval : CPDDailyStrategyConfig.Natural;
        if (DailyStrategy.Mode == CPDDailyStrategyConfig.ByInterval)
            DailyStrategy.Interval = (int)ReadLong(daily["interval"], 24);
    }

    /// <summary>
    /// A JSON null counts as missing. Any other value that isn't an object fails in the cast and
    /// ends the reading in Parse.
    /// </summary>
    private static JObject? Block(JObject holder, string name) => holder[name] is { Type: not JTokenType.Null } block ? (JObject)block : null;

    private static string[] Texts(JToken? list) =>
        list is null ? [] : [.. ((JArray)list).Select(item => (string?)item).OfType<string>().Where(text => text.Length > 0)];
}

public sealed class CPDSdkConfig
{
    public bool LineDiagnosisEnabled { get; set; }

    /// <summary>Hosts to which the connection is measured.</summary>
    public string[] Lines { get; set; } = [];

    /// <summary>Whether each failed request of the SDK is told on its own.</summary>
    public bool SceneEnabled { get; set; } = true;
}

public sealed class CPDGameConfig
{
    internal const int UsualInterval = 300;

    public bool LineDiagnosisEnabled { get; set; } = true;

    /// <summary>Regular expressions.</summary>
    public string[] Servers { get; set; } = [];

    /// <summary>In seconds.</summary>
    public int Interval { get; set; } = UsualInterval;
    public bool SceneEnabled { get; set; }
    public bool ThirdPartySceneEnabled { get; set; }
}

/// <summary>When the reports of the scenes are sent.</summary>
public sealed class CPDDailyStrategyConfig
{
    public const string Natural = "natural", ByInterval = "interval";

    /// <summary>With each new day, or after some hours.</summary>
    public string Mode { get; set; } = Natural;

    /// <summary>In hours.</summary>
    public int Interval { get; set; }
}
