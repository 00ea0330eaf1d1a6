namespace ORN.Core.Configuration;

public class ORNDebuggerConfigManager
{
    private static readonly ORNDebuggerConfigManager shareInstance = new();

    public bool DebugModeEnable => false;

    public static ORNDebuggerConfigManager ShareInstance() => shareInstance;

    /// <summary>Shows it to testers.</summary>
    public void SetTomlConfig(string config)
    {
    }
}
