using Brimhold.Game.Script;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Asks players how they like the game. There are no stars to give yet.</summary>
public class AppRatingHelper : TSingleton<AppRatingHelper>
{
    public string FeedbackWebPageURL => "";

    public void AppRating() => Log.Info("The game can't be rated yet");
}

/// <summary>Web requests of the scripts. None goes out yet, which they hear at once.</summary>
public class EasyHttpRequetMgr : TSingleton<EasyHttpRequetMgr>
{
    public enum LogicType
    {
        Normal = 0,
        Translator = 1,
        Hero = 2,
        CDKey = 3,
    }

    public void CreateHttpRequest(short seqId, string url, LogicType type) =>
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_HttpDownLoad, seqId, "", true);

    /// <summary>In every frame.</summary>
    public void Update()
    {
    }
}
