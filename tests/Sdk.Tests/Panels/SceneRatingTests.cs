using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Base.Foundation.UI.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Panels;

/// <summary>The rating dialogs that a game places in its scene, on the templates of the others.</summary>
public sealed class SceneRatingTests : IDisposable, ORNBehaviourLifeCycleInterface
{
    private readonly PanelStage stage = new("ar");
    private readonly List<string> heard = [];

    public void Dispose() => stage.Dispose();

    void ORNBehaviourLifeCycleInterface.OnPrepared() => heard.Add("prepared");
    void ORNBehaviourLifeCycleInterface.OnShow() => heard.Add("shown");
    void ORNBehaviourLifeCycleInterface.OnDismiss() => heard.Add("gone");

    private T Place<T>(string name) where T : SceneRatingDialog
    {
        var made = EngineObject.Copy(BuiltIn.Load<GameObject>($"ORNSDK/Prefabs/AppRating/{name}YellowG")!, stage.Ui.Canvas.Transform);
        var dialog = made.Transform.Find(name + "Root")!.GameObject.AddComponent<T>();
        dialog.SetLifeCycle(this);
        return dialog;
    }

    [Fact]
    public void ADialogAnswersOnceAtEachShowing()
    {
        var dialog = Place<ORNStandardRatingBehaviour>("AppRatingStandardDialog");
        dialog.SetPresenter(new StandardRatingUIPresenter(dialog, new StandardRatingUIModel(() => heard.Add("like"), null, null, null)));
        for (var i = 0; i < 2; i++)
        {
            heard.Clear();
            dialog.ShowUIPanel();
            stage.Seconds(0.5f);
            var like = PanelStage.Find("AppRatingStandardDialog.Like")!.GetComponent<Button>()!;
            like.Clicked.Raise();
            like.Clicked.Raise();
            stage.Seconds(0.5f);
            Assert.Equal(["prepared", "shown", "like", "gone", "gone"], heard);
            Assert.False(dialog.Transform.Parent!.GameObject.ActiveSelf);
        }
    }

    [Fact]
    public void FromRightToLeftTheFourthStarIsStillTheFourth()
    {
        const string Name = "AppRatingStandardNegativeSubmitDialog";
        var dialog = Place<ORNStandardNegativeSubmitRatingBehaviour>(Name);
        dialog.ShowUIPanel();
        stage.Seconds(0.5f);
        stage.Touch(Name + ".Rating4");
        stage.Picture("rating-scene-ar");
        Assert.Equal([4, 3, 2, 1, 0], Array.ConvertAll([1, 2, 3, 4, 5], i => PanelStage.Find($"{Name}.Rating{i}")!.Transform.SiblingIndex));
        var lit = PanelStage.Find(Name + ".Rating1")!.GetComponent<Image>()!.Sprite;
        Assert.Equal([true, true, true, true, false], Array.ConvertAll([1, 2, 3, 4, 5], i => PanelStage.Find($"{Name}.Rating{i}")!.GetComponent<Image>()!.Sprite == lit));
    }
}
