using System;

namespace Quarn.Base;

/// <summary>Once-only initialisation.</summary>
public interface IInit
{
    void Init();
}

/// <summary>An object that is initialised and disposed by its owner.</summary>
public interface IStructure : IInit, IDisposable;

/// <summary>An object that can be started and ended, possibly several times.</summary>
public interface IRunable
{
    bool Started { get; }
    void Start();
    void End();
}

/// <summary>Called every frame with the frame's time step in seconds.</summary>
public interface IUpdate
{
    void Update(float deltaTime);
}

/// <summary>Called every frame after all updates.</summary>
public interface ILateUpdate
{
    void LateUpdate();
}

/// <summary>Called on every fixed-rate physics step.</summary>
public interface IFixedUpdate
{
    void FixedUpdate();
}

/// <summary>Returns an object to its empty state. Pools call it when an object comes back, never when one is handed out.</summary>
public interface IClear
{
    void Clear();
}
