using System.Collections.Generic;
using Brimhold.Engine;
using ScreenAdapt.ScreenAdaptItem.Base;

namespace Brimhold.Toolkit.Ui;

/// <summary>Gives a screen the layout for the present shape of the window.</summary>
public class ScreenAdaptRoot : Behaviour, IScreenAdapt
{
    /// <summary>What has two layouts; anything else in the list is passed over.</summary>
    public List<EngineObject> AdaptBases = [];

    /// <inheritdoc cref="ScreenAdaptManager.IsLandscape"/>
    public static bool IsLandscape() => ScreenAdaptManager.IsLandscape();

    public void OnLandscape() => Apply(true);

    public void OnPortrait() => Apply(false);

    protected override void Start() => ScreenAdaptManager.Instance?.Register(this);

    protected override void OnDestroy() => ScreenAdaptManager.Instance?.Remove(this);

    private void Apply(bool isLandscape)
    {
        foreach (var item in AdaptBases)
        {
            if (item is not IAdaptBase adapt || !item)
                continue;
            if (isLandscape)
                adapt.OnLandscape();
            else
                adapt.OnPortrait();
        }
        // Some need the others' new sizes.
        foreach (var item in AdaptBases)
        {
            if (item is IAdaptBase adapt && item)
                adapt.OnApplyConfigFinish(isLandscape);
        }
    }
}

/// <summary>Scales a canvas in one way for wide windows and in another for tall ones, and notices when the window turns.</summary>
public class CanvasAdapt : Behaviour, IScreenAdapt
{
    public CanvasAdaptConfig LandscapeConfig;
    public CanvasAdaptConfig PortraitConfig;
    public CanvasScaler? mComponent;

    public void OnLandscape() => ApplyConfig(LandscapeConfig);

    public void OnPortrait() => ApplyConfig(PortraitConfig);

    public void ApplyConfig(CanvasAdaptConfig config)
    {
        if (!mComponent)
            return;
        mComponent.ReferenceSize = config.referenceResolution;
        mComponent.Match = config.matchWidthOrHeight;
        // Grids count in the same call how many columns they have room for.
        mComponent.Apply();
    }

    protected override void Start() => ScreenAdaptManager.Instance?.Register(this);

    protected override void OnRectChanged() => ScreenAdaptManager.Instance?.OnScreenRotate();

    protected override void OnDestroy() => ScreenAdaptManager.Instance?.Remove(this);
}

public struct CanvasAdaptConfig
{
    public Vector2 referenceResolution;

    /// <summary>0 goes by the width, 1 by the height.</summary>
    public float matchWidthOrHeight;
}
