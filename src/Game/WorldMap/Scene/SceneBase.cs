using Quarn.Modular;
using Quarn.Modular.Scene;

namespace Brimhold.Game.WorldMap;

/// <summary>A scene with modules of its own, which live as long as it does.</summary>
public class SceneBase : IScene
{
    private Core? core = new();

    public virtual string SceneName { get; set; } = "";

    public virtual bool Started { get; private set; }

    public virtual void Init()
    {
        OnInit();
        core!.Init();
        core.Inject();
    }

    public virtual void Dispose()
    {
        OnDispose();
        core?.Dispose();
        core = null;
    }

    public virtual void Update(float deltaTime)
    {
        if (core is { Started: true })
            core.Update(deltaTime);
    }

    public virtual void Start()
    {
        core!.Start();
        Started = true;
    }

    public virtual void End()
    {
        Started = false;
        core!.End();
    }

    protected void AddModule(IModule module)
    {
        core!.AddModule(module);
        module.Init();
    }

    protected virtual void OnInit()
    {
    }

    protected virtual void OnDispose()
    {
    }
}

/// <summary>No scene of the client has modules, so none is made here.</summary>
public class SceneFactory : ISceneFactory
{
    public enum SceneType
    {
        Login = 0,
        Loading = 1,
        World = 2,
    }

    /// <returns>Always null.</returns>
    public IScene? Create(string sceneName) => null;
}
