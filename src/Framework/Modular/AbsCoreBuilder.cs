using System;
using System.Collections;
using System.Collections.Generic;
using Quarn.Modular;
using Quarn.Modular.Ioc;

/// <summary>
/// Composes a core. A concrete builder's <see cref="Create"/> adds its modules one per frame, then initialises and injects the core,
/// runs <see cref="StartModule"/> to its end and calls <see cref="OnCreated"/>.
/// </summary>
public abstract class AbsCoreBuilder
{
    protected Core mCore = null!;
    protected Action<Core>? OnCreated;

    private readonly List<IModule> _moduleList = [];

    /// <summary>The core that was built last, from the beginning of its building on.</summary>
    public Core? Core => mCore;

    public void Run(Action<Core>? onCreated)
    {
        OnCreated = onCreated;
        mCore = new Core();
        Create();
    }

    protected abstract void Create();

    /// <summary>Takes the module from the repository, which makes and initialises it the first time.</summary>
    protected void AddModule(Type type)
    {
        var module = (IModule)IoCRepository.Instance.Create(type, type);
        mCore.AddModule(module);
        _moduleList.Add(module);
    }

    /// <summary>Starts one module per step in order of addition, and the core in the last step. Modules that already run cost no step.</summary>
    protected IEnumerator StartModule(Action yieldReturn)
    {
        foreach (var module in _moduleList)
        {
            if (module.Started)
                continue;
            module.Start();
            yieldReturn();
            yield return null;
        }
        mCore.Start();
    }
}
