using System;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace Quarn.Modular;

/// <summary>
/// An ordered set of modules that live, start, update and end together, always in order of addition.
/// Every walk goes by index over the live list, so that what is appended during a pass is reached in the same pass.
/// </summary>
public class Core : UpdateModule
{
    private readonly TBetterList<IModule> Modules = new(TBetterListDefine.Size8);
    private readonly TBetterList<IUpdate> Updates = new(TBetterListDefine.Size8);
    private readonly TBetterList<ILateUpdate> LateUpdates = new(TBetterListDefine.Size8);
    private readonly TBetterList<IFixedUpdate> FixedUpdates = new(TBetterListDefine.Size8);

    /// <summary>Neither initialises nor starts the module. A second one of exactly the same class is reported and left out.</summary>
    public void AddModule(IModule module)
    {
        if (!CheckType(module.GetType()))
            return;
        Modules.Add(module);
        if (module is IUpdate update)
            Updates.Add(update);
        if (module is ILateUpdate lateUpdate)
            LateUpdates.Add(lateUpdate);
        if (module is IFixedUpdate fixedUpdate)
            FixedUpdates.Add(fixedUpdate);
    }

    /// <summary>Disposes the module and lets it go.</summary>
    public void RemoveModule(IModule module)
    {
        module.Dispose();
        if (module is IUpdate update)
            Updates.Remove(update);
        if (module is ILateUpdate lateUpdate)
            LateUpdates.Remove(lateUpdate);
        if (module is IFixedUpdate fixedUpdate)
            FixedUpdates.Remove(fixedUpdate);
        Modules.Remove(module);
    }

    /// <summary>Lets any object join the per-frame update, once.</summary>
    public void AddUpdate(IUpdate update)
    {
        ArgumentNullException.ThrowIfNull(update); // it would end every frame from now on
        if (!Updates.Contains(update))
            Updates.Add(update);
    }

    public void RemoveUpdate(IUpdate update) => Updates.Remove(update);

    private bool CheckType(Type type)
    {
        for (var i = 0; i < Modules.Count; i++)
        {
            if (Modules[i].GetType() == type)
            {
                Log.Error("添加重复的模块! {0}", type.FullName);
                return false;
            }
        }
        return true;
    }

    protected override void OnInject()
    {
        for (var i = 0; i < Modules.Count; i++)
        {
            var module = Modules[i];
            InjectIocContext(module);
            module.Inject();
        }
    }

    protected override void OnStart()
    {
        for (var i = 0; i < Modules.Count; i++)
            Modules[i].Start();
    }

    protected override void OnEnd()
    {
        for (var i = 0; i < Modules.Count; i++)
            GameSession.Try(Modules[i].End);
    }

    protected override void OnDispose()
    {
        for (var i = 0; i < Modules.Count; i++)
            GameSession.Try(Modules[i].Dispose);
    }

    protected override void OnUpdate(float deltaTime)
    {
        for (var i = 0; i < Updates.Count; i++)
            Updates[i].Update(deltaTime);
    }

    protected override void OnLateUpdate()
    {
        for (var i = 0; i < LateUpdates.Count; i++)
            LateUpdates[i].LateUpdate();
    }

    protected override void OnFixedUpdate()
    {
        for (var i = 0; i < FixedUpdates.Count; i++)
            FixedUpdates[i].FixedUpdate();
    }
}
