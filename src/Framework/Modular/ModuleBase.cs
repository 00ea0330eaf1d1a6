using Quarn.Base;
using Quarn.Modular.Ioc;

namespace Quarn.Modular;

/// <summary>A long-lived service of the client, held by a <see cref="Core"/>.</summary>
public interface IModule : IStructure, IRunable, IInjectable;

/// <summary>
/// Base of every module. The lifecycle operations guard themselves and call the hooks that subclasses override.
/// Failures of hooks reach the caller.
/// </summary>
public abstract class ModuleBase : IModule
{
    private bool mInit;

    /// <summary>True between <see cref="Start"/> and <see cref="End"/>.</summary>
    public bool Started { get; private set; }

    /// <summary>Once only until <see cref="Dispose"/>; after a failing <see cref="OnInit"/> it can be called again.</summary>
    public void Init()
    {
        if (mInit)
            return;
        OnInit();
        mInit = true;
    }

    public void Start()
    {
        if (Started)
            return;
        Started = true;
        OnStart();
    }

    public void End()
    {
        if (!Started)
            return;
        Started = false;
        OnEnd();
    }

    /// <summary>Ends the module first if it runs. It may be initialised again afterwards.</summary>
    public void Dispose()
    {
        End();
        if (mInit)
        {
            OnDispose();
            mInit = false;
        }
    }

    public void Inject() => OnInject();

    protected void InjectIocContext(object instance) => IocHelper.InjectIocContext(instance);

    protected virtual void OnInject()
    {
    }

    protected virtual void OnInit()
    {
    }

    protected virtual void OnDispose()
    {
    }

    protected virtual void OnStart()
    {
    }

    protected virtual void OnEnd()
    {
    }
}

/// <summary>Base of every module that needs the frame. Its hooks run only while it is started.</summary>
public abstract class UpdateModule : ModuleBase, IUpdate, ILateUpdate, IFixedUpdate
{
    public void Update(float deltaTime)
    {
        if (Started)
            OnUpdate(deltaTime);
    }

    public void LateUpdate()
    {
        if (Started)
            OnLateUpdate();
    }

    public void FixedUpdate()
    {
        if (Started)
            OnFixedUpdate();
    }

    protected virtual void OnUpdate(float deltaTime)
    {
    }

    protected virtual void OnLateUpdate()
    {
    }

    protected virtual void OnFixedUpdate()
    {
    }
}
