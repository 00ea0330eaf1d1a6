using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>Covers the sides of a camera's picture with two bars where the screen is wider than the interface.</summary>
public class CameraSafeAreaMask : Behaviour
{
    /// <summary>Without one the bars stay as they are.</summary>
    public Camera? camera;

    /// <summary>The bars, which share a parent.</summary>
    public RectTransform? SafeAreaLeftTf;
    public RectTransform? SafeAreaRightTf;

    protected override void Start() => FitScreen();

    protected override void OnRectChanged() => FitScreen();

    protected override void OnDestroy()
    {
        camera = null;
        SafeAreaLeftTf = SafeAreaRightTf = null;
    }

    private void FitScreen()
    {
        if (!camera || !UIRoot.HasInstance() || !UIRoot.Instance.isFitAuto)
            return;
        var shape = (float)Screen.Width / Screen.Height;
        var isWide = shape > UIRoot.targetAspect;
        if ((SafeAreaLeftTf ? SafeAreaLeftTf : SafeAreaRightTf) is { IsDestroyed: false } bar)
            bar.Parent.CustomSetActive(isWide);
        if (!isWide)
            return;
        var margin = (1 - UIRoot.targetAspect / shape) / 2;
        UIRoot.Stretch(SafeAreaLeftTf, 0, margin);
        UIRoot.Stretch(SafeAreaRightTf, 1 - margin, 1);
    }
}
