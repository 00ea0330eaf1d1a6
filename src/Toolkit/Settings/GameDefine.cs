using Brimhold.Toolkit.Resources;
using Quarn.Modular.Ioc;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Settings;

/// <summary>How this client was built, as the scripts ask for it.</summary>
public static class GameDefine
{
    public const int VERSION = 1;
    private const int Android = 2;

    public static bool DebugMode() => !MacroDefine.IsRelease;
    public static bool TivMode() => MacroDefine.IsTivMode;
    public static bool ToflerMode() => MacroDefine.IsToflerMode;

    /// <summary>The engine's number of the platform.</summary>
    public static int RuntimePlateform() => Android;

    /// <summary>Whether this client is newer than the one that a store reviews.</summary>
    public static bool IsSubmitStateVer() => IoCRepository.Instance.Get<IApplicationService>()?.IsSubmitStateVer() == true;
    public static bool IsTapTestMode() => MacroDefine.IsTapTestMode;
    public static bool IsJustEnLang() => false;
}
