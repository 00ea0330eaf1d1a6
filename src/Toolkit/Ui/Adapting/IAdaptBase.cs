using Brimhold.Engine;

namespace ScreenAdapt.ScreenAdaptItem.Base;

/// <summary>An element that has one layout for wide screens and one for tall ones.</summary>
public interface IAdaptBase
{
    void OnLandscape();

    void OnPortrait();

    void OnSaveLandscape();

    void OnSavePortrait();

    /// <summary>All elements of the screen have their new layouts.</summary>
    void OnApplyConfigFinish(bool isLandscape);
}

public abstract class AdaptBehaviour : Behaviour;
