using System;

namespace Brimhold.Engine;

/// <summary>An asset that is plain data: its stored fields are authored in <c>name.data.json</c>.</summary>
public abstract class DataAsset : EngineObject
{
    /// <summary>Runs once after loading, when all stored fields are filled and before the caller gets the asset.</summary>
    protected internal virtual void OnEnable() { }

    internal void Enable()
    {
        try
        {
            OnEnable();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{GetType().Name}.{nameof(OnEnable)} of \"{Name}\"");
        }
    }
}
