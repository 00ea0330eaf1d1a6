using System;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime;

namespace Brimhold.Game.Startup;

/// <summary>Hides registered objects that have been out of the camera's view for a while, and shows them when they come back.</summary>
public class InstnaceCullingJob : TSingleton<InstnaceCullingJob>, IUpdate
{
    public static void AddInstance(GameObject? obj) => throw new NotImplementedException();

    public static void RemoveInstance(GameObject? obj) => throw new NotImplementedException();

    public virtual void Update(float deltaTime) => throw new NotImplementedException();
}
