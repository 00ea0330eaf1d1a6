namespace ORN.Core.Configuration;

public class ORNDebuggerConfigManager
{
    private static readonly ORNDebuggerConfigManager shareInstance = new();

    public bool DebugModeEnable => false;

    public static ORNDebuggerConfigManager ShareInstance() => shareInstance;
}
