using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

public abstract class ORNGameCenterHelper
{
    public abstract void GetProfile(string target, GameCenterLoginResultHandler resultHandler, GameCenterLoginCancelHandler cancelHandler);
}

public sealed class ORNGameCenterHelperIOS : ORNGameCenterHelper
{
    public override void GetProfile(string target, GameCenterLoginResultHandler resultHandler, GameCenterLoginCancelHandler cancelHandler)
    {
    }
}

public sealed class ORNGameCenterHelperOther : ORNGameCenterHelper
{
    public override void GetProfile(string target, GameCenterLoginResultHandler resultHandler, GameCenterLoginCancelHandler cancelHandler) =>
        UniformLogger.Warn("ORNGameCenterHelperOther", "There is no login of the Game Center on this platform");
}
