using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace ScreenAdapt.ScreenAdaptItem.Base;

/// <summary>
/// Keeps two layouts of one component, for wide and for tall screens, and applies the one that fits. Subclasses say what a layout is.
/// </summary>
/// <typeparam name="T">The layout.</typeparam>
/// <typeparam name="T1">The kind of component, on the same object.</typeparam>
public abstract class AdaptBase<T, T1> : AdaptBehaviour, IAdaptBase where T1 : Component
{
    [Stored] protected T LandscapeConfig = default!;
    [Stored] protected T PortraitConfig = default!;

    /// <summary>Set by the first save, which fills both layouts.</summary>
    [Stored] protected bool IsFirstInitialize;

    private readonly Dictionary<Type, Component?> ComponentDict = [];
    private T1? _mComponent;

    protected T1? mComponent => _mComponent ? _mComponent : _mComponent = GetBehaviour<T1>();

    public virtual void OnLandscape() => ApplyConfig(ref LandscapeConfig);

    public virtual void OnPortrait() => ApplyConfig(ref PortraitConfig);

    public virtual void OnSaveLandscape()
    {
        Save(ref LandscapeConfig);
        if (IsFirstInitialize)
            return;
        IsFirstInitialize = true;
        OnSavePortrait();
    }

    public virtual void OnSavePortrait()
    {
        Save(ref PortraitConfig);
        if (IsFirstInitialize)
            return;
        IsFirstInitialize = true;
        OnSaveLandscape();
    }

    public virtual void OnApplyConfigFinish(bool isLandscape) => ApplyConfigFinish(isLandscape);

    protected virtual void ApplyConfig(ref T config)
    {
    }

    /// <summary>Reads the component's present layout.</summary>
    protected virtual void SaveProperty(ref T config)
    {
    }

    /// <summary>Runs when all items of the screen have their new layouts.</summary>
    protected virtual void ApplyConfigFinish(bool isLandscape)
    {
    }

    /// <summary>Looks only once for each kind: a component that is added later isn't found.</summary>
    protected T2? GetBehaviour<T2>() where T2 : Component
    {
        if (!ComponentDict.TryGetValue(typeof(T2), out var found))
            ComponentDict[typeof(T2)] = found = GetComponent<T2>();
        return found as T2;
    }

    private void Save(ref T config)
    {
        if (config is null)
            config = Activator.CreateInstance<T>();
        SaveProperty(ref config);
    }
}
