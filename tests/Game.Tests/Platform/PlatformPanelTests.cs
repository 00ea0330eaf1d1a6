using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using ORN.Core.Error;
using ORN.Framework;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>The platform's own panels in the running game, also after the return to the login screen.</summary>
public sealed class PlatformPanelTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private static Text? Sign(string text) => GameObject.FindAll<Text>().FirstOrDefault(t => t.text.Contains(text, StringComparison.Ordinal));

    [Fact]
    public void WaitingToastsAndErrorsAreSeenInEveryGame()
    {
        using var stage = new StartStage(sample);
        for (var game = 0; game < 2; game++)
        {
            stage.WaitForLoginScreen();
            ViewUtil.ShowLoading();
            stage.Frame(2);
            Assert.True(ViewUtil.IsLoading && TivGlobalMonoBehaviour.ShareInstance()!.TivUI_LoadingGo!.ActiveInHierarchy);
            ViewUtil.HideLoading();
            Assert.False(ViewUtil.IsLoading);

            ViewUtil.ShowORNException(ORNError.Error("916")); // a refused device is told so elsewhere
            stage.Frame(2);
            Assert.Null(Sign("916"));
            ViewUtil.ShowORNException(ORNError.Error("110101", ORNError.Error("911")));
            stage.WaitFor(() => Sign("Something went wrong · 出错了 110101-911"), "the toast");

            ORNErrorDialogUtils.SharedInstance().ShowErrorDialog("Oh", "The ink has dried", "12", hideCloseButton: false);
            stage.WaitFor(() => Sign("The ink has dried"), "the error");
            stage.Touch("OK");
            stage.WaitFor(() => !Sign("The ink has dried"), "the end of the error");
            GameHelper.ReturnLoginScene();
            stage.Frame();
        }
    }

    [Fact]
    public void AMaintenancePanelThatClosesLeavesNobodyWaiting()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        var panel = new GameObject("Maintenance").AddComponent<MaintinManager>();
        stage.WaitFor(() =>
        {
            panel.OnRefresh();
            return ViewUtil.IsLoading;
        }, "the refresh");
        panel.GameObject.SetActive(false);
        Assert.False(ViewUtil.IsLoading);
    }

    [Fact]
    public void ThePhonesAnswersAboutAccountsComeOnTheMainThread()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        List<string> answers = [];
        var game = Environment.CurrentManagedThreadId;
        void Take(string answer) => answers.Add(Environment.CurrentManagedThreadId == game ? answer : "elsewhere");
        var helper = new ThirdPlatformAccountProfileHelper();
        helper.GetGooglePlayProfile((result, profile) => Take($"{result} {profile?.GetPlatform()}"));
        stage.WaitFor(() => GameObject.Find("ORNCommonBrower.Panel.Close") != null, "Google's page");
        GameObject.Find("ORNCommonBrower.Panel.Close")!.GetComponent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => answers.Count == 1, "Google");
        helper.GetHuaweiProfile((result, profile) => Take($"{result} {profile?.GetPlatform()}"));
        stage.WaitFor(() => answers.Count == 2, "Huawei");
        new AndroidGoogleTokenListener((code, token) => Take($"{code} {token}")).InvokeLater("onComplete", 0, "t0");
        stage.WaitFor(() => answers.Count == 3, "the token");
        Assert.Equal(["Canceled googleplus", "Error ", "0 t0"], answers);
    }
}
