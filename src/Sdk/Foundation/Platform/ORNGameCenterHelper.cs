using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

/// <summary>Has the platform's game centre tell who the player is. Each request gets one answer, by its key.</summary>
public abstract class ORNGameCenterHelper
{
    public abstract void GetProfile(string target, GameCenterLoginResultHandler resultHandler, GameCenterLoginCancelHandler cancelHandler);
}

public class ORNGameCenterHelperOther : ORNGameCenterHelper
{
    public override void GetProfile(string target, GameCenterLoginResultHandler resultHandler, GameCenterLoginCancelHandler cancelHandler)
    {
        UniformLogger.Warn("ORNGameCenterHelperOther", "GameCenter 登录界面无法打开，此功能无法使用,请在 iOS 真机上测试!");
        resultHandler(target, "", "");
    }
}

/// <summary>This program has no such phone's side.</summary>
public sealed class ORNGameCenterHelperIOS : ORNGameCenterHelperOther;
