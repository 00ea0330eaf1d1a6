using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class StandingWidgetTests
{
    /// <summary>Everything that works in every frame, also while nobody touches the screen.</summary>
    [Fact]
    public void WidgetsThatWorkAllTheTimeTakeNoMemory()
    {
        using var stage = new UiStage();
        GameConfig.Instance.uiCamera = new GameObject("Camera").AddComponent<Camera>();
        T Add<T>() where T : Component => UiStage.Add<RectTransform>(stage.Canvas, typeof(T).Name, 0, 0, 100, 40).GameObject.AddComponent<T>();

        var ticker = Add<UIAutoScroll>();
        ticker.Content = UiStage.Add<RectTransform>(ticker, "content", 0, 0, 300, 40);
        var effect = new GameObject("effect").AddComponent<MeshRenderer>();
        effect.SharedMaterial = new Material("Effects/Particle");
        var clip = UiStage.Add<RectTransform>(stage.Canvas, "clip", 0, 0, 100, 40).GameObject;
        effect.Transform.SetParent(clip.Transform, false);
        clip.AddComponent<ClipHelper>();
        Add<UIRotateIgnore>().IgnoreList.Add(ticker.Transform);
        Add<TurntableRotationAnimation>().StartRotate(100000);
        var panel = Add<UIFadeInOut>();
        panel.CheckAnimator();
        panel.GetComponent<Animator>()!.Controller = new AnimatorController("Rest", [new AnimatorLayer { states = [new AnimatorState { name = "StartFade", clip = new AnimationClip("StartFade", 1, false) }] }]);
        panel.fadeInFlag = true;
        panel.PlayFadeIn(null, false);
        panel.ReloadChild(Add<UIFadeInOutChild>().GameObject);
        Add<ClickOutsideDetector>().Init((RectTransform)ticker.Transform, null, null);
        Add<UIClickOutside>().Init((RectTransform)ticker.Transform, null, null);
        Add<UIClickOutsideMultiple>().AddNode((RectTransform)ticker.Transform, null, null);
        Add<Image3DSimulate>();
        Add<UISizeFilter>();
        stage.Frame(30);

        Assert.Equal(0, Stage.Allocated(() => stage.Frame(100)));
    }
}
