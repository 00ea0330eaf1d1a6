using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Toolkit.Script;
using Framework.Guide;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What a player types goes where he looks, without a click before.</summary>
public sealed class KeyboardTests(PackedSample sample) : IClassFixture<PackedSample>
{
    /// <summary>What lies around them while the steward waits for a touch.</summary>
    private const string Words = "GuidePanel(Clone)/Tip/Box/On";

    [Fact]
    public void APlayerLogsInAndTalksWithTheKeysAlone()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        stage.Type("Elira");
        stage.Touch(StartStage.Find("Wordmark")!.Transform); // which takes the cursor away
        Assert.Null(Input.TextArea);
        stage.Press(KeyCode.Return);
        stage.ChooseLand();

        stage.Touch("Chat");
        for (var times = 0; times < 2; times++)
        {
            stage.Type($"Hello {times}");
            stage.Press(KeyCode.Return);
            stage.WaitFor(() => StartStage.Find("ChatPanel")!.GetComponentsInChildren<Text>().Any(t => t.text == $"Hello {times}"), "the line");
        }
        stage.Press(KeyCode.Escape);
        stage.Frame(2);
        Assert.Null(StartStage.Find("Panel/Words"));
        // What has opened it lies bare again, but was clicked long ago.
        stage.Press(KeyCode.Return);
        stage.Frame(2);
        Assert.Null(StartStage.Find("Panel/Words"));

        // Asked whether he leaves, he stays at first. Then he does, and comes back into the same land.
        Answer("AskPanel", KeyCode.Escape, KeyCode.Left, KeyCode.Return);
        Assert.Null(StartStage.Find("AskPanel"));
        Answer("AskPanel", KeyCode.Escape, KeyCode.Return);
        stage.WaitFor(() => !StartStage.Find("CityScreen"), "the way to the gates");
        stage.WaitForLoginScreen();
        Answer("Panel/Servers", KeyCode.Return, KeyCode.Return);
        stage.ComeHome();

        void Answer(string question, KeyCode before, params ReadOnlySpan<KeyCode> keys)
        {
            stage.Press(before);
            stage.WaitFor(() => StartStage.Find(question), question);
            stage.Frame(2);
            stage.WaitFor(() => !StartStage.Find("TouchRest"), "what has just appeared to take keys");
            foreach (var key in keys)
                stage.Press(key);
            stage.Frame(2);
        }
    }

    [Fact]
    public void ANewPlayerBuildsHisFirstHouseWithArrowsAndEnter()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        Press("Log in", KeyCode.Down);
        Press("Ashford", KeyCode.Down);
        Press("Skip", KeyCode.Down);
        stage.WaitForCity();
        stage.WaitFor(() => StartStage.Find("Tap"), "the steward's hand");
        Press("Build", KeyCode.Down);
        Press("Cottage", KeyCode.Down);
        Press("Here", KeyCode.Down, KeyCode.Right);
        stage.WaitFor(() => GameObject.FindAll<Text>().Any(t => t.text == "The builders are coming"), "the builders");

        // By its label or its name.
        void Press(string button, params ReadOnlySpan<KeyCode> way)
        {
            stage.WaitFor(() => EventSystem.Current!.IsWithinReach(Find()), button);
            foreach (var key in way)
                stage.Press(key);
            Assert.Same(Find(), EventSystem.Current!.Selected);
            Assert.NotNull(Find()!.Transform.Find("Focus ring"));
            stage.Press(KeyCode.Return);

            GameObject? Find() => StartStage.Label(button)?.GetComponentInParent<Button>()?.GameObject ?? StartStage.Find(button);
        }
    }

    [Fact]
    public void TheStewardsWordsAreAButtonForKeysAndNothingToAPointer()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        stage.Touch("Log in");
        stage.Touch("Ashford");
        stage.WaitFor(() => StartStage.Find("CusSceneSkipPanel"), "the game");
        StartStage.Click("Skip");
        // Whoever has done all that the steward asks for only gets his gift.
        ScriptLuaModule.LuaModule!.Env!.Run("""
            local player = require "player"
            local get = player.get
            function player.get()
                local shown = get()
                shown.has_built, shown.taken, shown.explored = true, { 1 }, { 1 }
                return shown
            end
            """, "test");
        stage.WaitForCity();
        stage.WaitFor(() => StartStage.Find(Words), "the steward's words");
        var (view, lesson) = (Camera.Main!.Transform, GuideSystem.getInstance());
        var (place, step) = (view.Position, lesson.DoingSeqNode);
        var from = RectTools.WorldToScreen(StartStage.Find(Words)!.GetComponentInParent<Canvas>()!.EventCamera, StartStage.Find(Words)!.Transform.Position);

        InputQueue.ButtonDown(0, from.x, from.y);
        for (var way = 0; way <= 100; way += 10)
        {
            InputQueue.PointerMoved(from.x + way, from.y);
            stage.Frame();
        }
        InputQueue.ButtonUp(0, from.x + 100, from.y);
        stage.Frame(2);
        Assert.NotEqual(place, view.Position);
        Assert.Same(step, lesson.DoingSeqNode);

        stage.Press(KeyCode.Down);
        Assert.Same(StartStage.Find(Words), EventSystem.Current!.Selected);
        stage.Press(KeyCode.Return); // ends his writing
        Assert.Same(step, lesson.DoingSeqNode);
        stage.Press(KeyCode.Return);
        Assert.NotSame(step, lesson.DoingSeqNode);
    }

    [Fact]
    public void AKeyPressesNoButtonBehindAPanel()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("Hours of light");
        Assert.Equal("Night", Press(KeyCode.D3));
        StartStage.Click("Portrait");
        Assert.Equal("Night", Press(KeyCode.D1));
        stage.Press(KeyCode.Escape);
        Assert.Equal("Day", Press(KeyCode.D1));

        string Press(KeyCode key)
        {
            stage.Frame(2);
            stage.WaitFor(() => !StartStage.Find("TouchRest"), "what has just appeared to take touches");
            stage.Press(key);
            return StartStage.Find("Panel/Hours")!.GetComponentsInChildren<Toggle>().Single(t => t.IsOn).Name;
        }
    }

    /// <summary>Only what the player writes himself stays when the platform tells who he is.</summary>
    [Fact]
    public void TheNameOfAnotherAccountComesIntoTheFieldWithTheCursor()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        var field = StartStage.Find("Panel/Name/Field")!.GetComponent<InputField>()!;
        stage.WaitFor(() => field.Placeholder!.GetComponent<Text>()!.text.StartsWith("Guest", StringComparison.Ordinal), "the account");
        LogIn(8, "Maren");
        stage.Type("a");
        Assert.Equal("Marena", field.text);
        LogIn(9, "Falk");
        Assert.Equal("Marena", field.text);
        stage.Press(KeyCode.Escape);
        Assert.Equal("Maren", field.text);

        static void LogIn(long account, string name)
        {
            ScriptLuaModule.LuaModule!.Env!.Run($"require('cache').set('name of {account}', '{name}')", "test");
            LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_AutoLoginSucc, account);
        }
    }
}
