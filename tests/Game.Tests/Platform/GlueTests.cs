using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Toolkit.Script;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>Who plays where, what is collected, and sign-ins on other platforms.</summary>
public sealed class GlueTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        GameUserInfoHelper.ShareInstance().Reset();
        LuaEventMgr.Instance.RemoveAllListeners();
        FacebookUtil.Client = new FacebookClient();
        stage.Dispose();
    }

    [Fact]
    public void TheServerIsTheOneWhereThePlayerIsNow()
    {
        using var lua = new LuaHost();
        var player = GameUserInfoHelper.ShareInstance();
        Assert.False(player.TryCheckVaild());
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_GetUserIdAndServerId,
            (LuaFunction)lua.Run("server = 3; return function() return character, server, 'Elira' end", "test")[0]!);
        Assert.False(player.TryCheckVaild()); // not until he has a character
        lua.Run("character = 77", "test");
        Assert.Equal(3, player.Serverid);
        Assert.Equal(("77", "Elira"), (player.GameCharacter.GetCharId(), player.GameCharacter.GetCharName()));
        lua.Run("server = 8", "test");
        Assert.Equal(8, player.Serverid);
        Assert.True(player.TryCheckVaild());
        lua.Run("character, server = nil", "test"); // on his way to another server
        Assert.Equal(("77", 8), (player.GameCharacter.GetCharId(), player.Serverid));
    }

    [Theory]
    [InlineData("""{"EventCollection":{"events":[{"name":"a","importance":"basic"},5,{"name":"b","importance":"crucial"}]}}""", "a1 b7")]
    [InlineData("""{"EventCollection":{"events":[{"name":"a","importance":"important"},{"name":"b","importance":"high"},{"name":"c","importance":"basic"}]}}""", "a4")]
    [InlineData("""{"EventCollection":{}}""", "")]
    [InlineData("no json", "")]
    public void EventsAreReadUntilOneHasNoImportance(string text, string expected) =>
        Assert.Equal(expected, string.Join(' ', EventCollectionHelper.ReadPredefinedEvents(text).Select(e => $"{e.Name}{(int)e.EventImportance}")));

    private sealed class Facebook(FacebookLoginResult result) : FacebookClient
    {
        public override bool IsInitialized => true;
        public override void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<FacebookLoginResult> onResult) => onResult(result);
    }

    private static string Answer(Action<ORNThirdAccountProfileResultDelegate> ask)
    {
        List<string> answers = [];
        ask((result, profile) => answers.Add($"{result} {profile?.GetToken() ?? "nobody"}"));
        return Assert.Single(answers);
    }

    [Fact]
    public void EverySignInIsAnswered()
    {
        var helper = new ThirdPlatformAccountProfileHelper();
        Assert.Equal("Error nobody", Answer(helper.GetVKProfile));
        Assert.Equal("Error nobody", Answer(helper.GetVKProfileVirtual));
        Assert.Equal("Error nobody", Answer(helper.GetFacebookProfile));
        FacebookUtil.Client = new Facebook(new FacebookLoginResult(false, true));
        Assert.Equal("Canceled nobody", Answer(helper.GetFacebookProfile));
        FacebookUtil.Client = new Facebook(new FacebookLoginResult(true, false, AccessToken: "t0"));
        Assert.Equal("Success t0", Answer(helper.GetFacebookProfile));
    }
}
