using System;
using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Game.Tests.Ui;

/// <summary>The root of the interface in a window, as the start scene has it. The windows are small, so that they are drawn fast.</summary>
internal sealed class RootStage : IDisposable
{
    public RootStage(int width = 270, int height = 480, bool isFitAuto = true)
    {
        Stage = new Stage(width, height);
        var root = new GameObject("UINewRoot", typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler), typeof(GraphicRaycaster));
        var scaler = root.GetComponent<CanvasScaler>()!;
        scaler.ScaleMode = ScaleMode.ReferenceSize;
        scaler.ReferenceSize = new Vector2(1080, 1920);
        root.SetActive(false);
        Root = root.AddComponent<UIRoot>();
        Root.isFitAuto = isFitAuto;
        Root.SafeAreaCenterTf = Add("Centre", root.Transform);
        var masks = Add("Masks", root.Transform);
        Root.SafeAreaLeftTf = Add("Left", masks);
        Root.SafeAreaRightTf = Add("Right", masks);
        root.SetActive(true);
        Stage.Frame(2);
    }

    public Stage Stage { get; }

    public UIRoot Root { get; }

    /// <summary>An element that fills its parent.</summary>
    public static RectTransform Add(string name, Transform parent)
    {
        var made = (RectTransform)new GameObject(name, typeof(RectTransform)).Transform;
        made.SetParent(parent, false);
        made.NormalizeMax();
        return made;
    }

    public void Resize(int width, int height)
    {
        Stage.Host.Resize(width, height);
        Stage.Frame(2);
    }

    public void Dispose() => Stage.Dispose();
}
