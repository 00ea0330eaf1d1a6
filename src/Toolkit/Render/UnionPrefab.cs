using System;
using Brimhold.Engine;

namespace Brimhold.Game.Render;

/// <summary>Stand-in: will put a model together from parts that are loaded while the game runs. So far a model is complete from the start.</summary>
public class UnionPrefab : Behaviour
{
    public bool bLoad => true;

    /// <summary>Called when all parts are there.</summary>
    public void SetFinishCB(Action callback) => callback();
}
