using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;

namespace Brimhold.Toolkit.Ui;

/// <summary>Something that has one layout for wide screens and one for tall ones.</summary>
public interface IScreenAdapt
{
    void OnLandscape();

    void OnPortrait();
}

/// <summary>Tells all screens when the window has become wide or tall.</summary>
public class ScreenAdaptManager : Behaviour
{
    private readonly List<IScreenAdapt> screenAdapts = [];

    /// <summary>The latest one; null before the client has one.</summary>
    public static ScreenAdaptManager? Instance { get; private set; }

    public bool currentIsLandscape { get; private set; }

    /// <summary>A square counts as tall.</summary>
    public static bool IsLandscape() => Screen.Height < Screen.Width;

    /// <summary>Brings a new one into the present layout at once.</summary>
    public void Register(IScreenAdapt adapt)
    {
        if (screenAdapts.Contains(adapt))
            return;
        screenAdapts.Add(adapt);
        CallFunction(adapt);
    }

    public void Remove(IScreenAdapt adapt) => screenAdapts.Remove(adapt);

    /// <param name="adapt">null is all of them, in the order of registration; likewise in the next two.</param>
    public void CallFunction(IScreenAdapt? adapt)
    {
        if (currentIsLandscape)
            OnLandscape(adapt);
        else
            OnPortrait(adapt);
    }

    public void OnLandscape(IScreenAdapt? adapt)
    {
        adapt?.OnLandscape();
        // A screen may come or go while another one is laid out.
        for (var i = 0; adapt is null && i < screenAdapts.Count; i++)
            screenAdapts[i].OnLandscape();
    }

    public void OnPortrait(IScreenAdapt? adapt)
    {
        adapt?.OnPortrait();
        for (var i = 0; adapt is null && i < screenAdapts.Count; i++)
            screenAdapts[i].OnPortrait();
    }

    /// <summary>The window has got another size. Only a turn from wide to tall or back means anything here.</summary>
    public void OnScreenRotate()
    {
        var isLandscape = IsLandscape();
        if (isLandscape == currentIsLandscape)
            return;
        currentIsLandscape = isLandscape;
        HUDUtility.RefreshIsLandscape(isLandscape);
        CallFunction(null);
    }

    protected override void Awake()
    {
        Instance = this;
        currentIsLandscape = IsLandscape();
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this))
            Instance = null;
    }
}
