using Brimhold.Engine;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;

namespace ORN.Core.Configuration;

/// <summary>Whether the SDK's debugger is on, which a packaged file decides, and what it may show of the SDK's settings.</summary>
public class ORNDebuggerConfigManager
{
    private static readonly string[] secrets =
    [
        "system.apis.secret_key.android", "system.apis.secret_key.ios", "system.apis.secret_key.editor", "system.apis.secret_key.windows",
        "module.event_collection.access_key_id", "module.event_collection.secret_key",
    ];

    private static ORNDebuggerConfigManager? shareInstance;

    private readonly PriorityValue<bool> debugModeValue = new();
    private string tomlConf = "";

    public ORNDebuggerConfigManager()
    {
        debugModeValue.SetCodeDefaultValue(false);
        if (BuiltIn.Load<TextAsset>("ORNSDK/ORN.Base/ornsdk_debugger_mode")?.Text is not { Length: > 0 } text)
            return;
        var file = ORNJObjectSafe.Parse(text);
        if (!file.IsNull("debugMode"))
            debugModeValue.SetLocalDefaultValue(file.GetValue("debugMode", false));
    }

    public bool DebugModeEnable => debugModeValue.GetValue();

    public static ORNDebuggerConfigManager ShareInstance() => shareInstance ??= new ORNDebuggerConfigManager();

    public void SetTomlConfig(string tomlString) => tomlConf = tomlString;

    /// <summary>For testers, without its keys. At each start it would cost more than reading the settings.</summary>
    public string GetTomlConfig()
    {
        if (tomlConf.Length == 0)
            return "";
        var settings = ORNJObjectSafe.Parse(tomlConf);
        foreach (var secret in secrets)
            settings.SetFiled(secret, "******", false);
        return settings.ToString();
    }
}
