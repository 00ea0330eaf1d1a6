using System;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Platform;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Framework.VO;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Startup;

/// <summary>What the player is told when he can't play at the moment, or not with this client.</summary>
public sealed class PanelTests : IDisposable
{
    private const long Eleven = 1709636400; // 11:00 UTC on 5 March 2024

    private readonly Stage stage = new();

    public void Dispose()
    {
        GameAnnouncementsHelper.primaryAppConf = null;
        TivGameProperty.Instance.InitAppConfigInfo("{}");
        LuaEventMgr.Instance.RemoveAllListeners();
        stage.Dispose();
    }

    private static void Configure(string json, long time = Eleven)
    {
        GameAnnouncementsHelper.standardTime = ORNEasternStandardTime.Of(time);
        GameAnnouncementsHelper.primaryAppConf = AppConfs.Of(json, time);
        TivGameProperty.Instance.InitAppConfigInfo(json);
    }

    [Fact]
    public void AMaintenanceIsCountedDownAndItsEndClosesThePanel()
    {
        using var lua = new LuaHost();
        var closed = 0;
        lua.Set<Action>("close", () => closed++);
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_CloseMaintinUI, (LuaFunction)lua.Run("return function() close() end", "test")[0]!);
        const string Window = """
            { "Update": { "isMaintain": { "state": "1", "offset": "+00:00", "startAt": "2024-03-05 10:00", "endAt": "2024-03-05 11:02" } },
              "Messages": { "content": { "maintain": "The smith is at work" } } }
            """;
        Configure(Window, Eleven - 5);
        var panel = new GameObject("Panel").AddComponent<MaintinManager>();
        panel.Text_Time = new GameObject("Time").AddComponent<Text>();
        panel.Text_Message = new GameObject("Message").AddComponent<Text>();

        panel.SetView();
        Assert.Equal(("02:05", "The smith is at work", 0), (panel.Text_Time.text, panel.Text_Message.text, closed));
        Configure(Window, Eleven + 300);
        panel.OnUpdateAppconfig();
        Assert.Equal(1, closed);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AMaintenanceIsAlsoCountedDownByTheDevicesClock(bool isZero)
    {
        var now = DateTime.UtcNow;
        Configure($$"""
            { "Update": { "isMaintain": { "state": "1", "offset": "+00:00", "startAt": "{{now.AddHours(-1):yyyy-MM-dd HH:mm}}", "endAt": "{{now.AddMinutes(175):yyyy-MM-dd HH:mm}}" } } }
            """, 0);
        if (!isZero)
            GameAnnouncementsHelper.standardTime = null;
        var panel = new GameObject("Panel").AddComponent<MaintinManager>();
        panel.Text_Time = new GameObject("Time").AddComponent<Text>();
        panel.SetView();
        Assert.StartsWith("02:5", panel.Text_Time.text);
    }

    [Theory]
    [InlineData("forceUpdateVersion", true)]
    [InlineData("updateVersion", false)]
    public void OnlyARequiredClientLeavesNoChoice(string field, bool isRequired)
    {
        GameHelper.GameGenParam = new GameGenParamConfig();
        Configure($$"""{ "LaunchPanel": { "{{field}}": "9.0.0" }, "Messages": { "content": { "update": "Better", "forceUpdate": "Needed" } } }""");
        var panel = new GameObject("Panel").AddComponent<OpenUpdatePanelUI>();
        panel.Text_Message = new GameObject("Message").AddComponent<Text>();
        panel.Button_Cancel = new GameObject("Later").AddComponent<Button>();
        panel.Go_Content = new GameObject("Reasons");
        panel.SetIsUpdate(true);
        bool? goesOn = null;

        panel.Init(null, update => goesOn = update);
        Assert.Equal((true, isRequired, !isRequired), (panel.GameObject.ActiveSelf, panel.Go_Content.ActiveSelf, panel.Button_Cancel.GameObject.ActiveSelf));
        Assert.Equal(isRequired ? "Needed" : "Better", panel.Text_Message.text);
        panel._onClickClose();
        Assert.Equal((isRequired ? null : true, isRequired), (goesOn, stage.Host.ExitCode == 0));
    }
}
