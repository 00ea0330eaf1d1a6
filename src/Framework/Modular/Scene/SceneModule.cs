using Brimhold.Engine;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;

namespace Quarn.Modular.Scene;

/// <summary>Loads scenes by name and gives each a logic object, which is started, updated every frame and ended with its scene.</summary>
public class SceneModule : UpdateModule, ISceneService
{
    [Autowired] private readonly ISceneFactory sceneFactory = null!;

    private readonly TBetterList<IScene> mScenelst = new(TBetterListDefine.Size4);
    private string loadSceneName = "";
    private Operation? async;

    public void LoadScene(string sceneName)
    {
        _UnloadScene();
        loadSceneName = sceneName;
        async?.completed -= OnLoadDone; // a load that is still under way gets no logic object
        async = SceneManager.LoadAsync(sceneName);
        async?.completed += OnLoadDone;
    }

    public void AddScene(string sceneName)
    {
        SceneManager.Load(sceneName);
        _CreateScene(sceneName);
    }

    protected override void OnInit() => IoCRepository.Instance.Bind<ISceneService>(this);

    protected override void OnDispose()
    {
        async?.completed -= OnLoadDone;
        async = null;
        _UnloadScene();
    }

    protected override void OnUpdate(float deltaTime)
    {
        for (var i = 0; i < mScenelst.Count; i++)
        {
            if (mScenelst[i].Started)
                mScenelst[i].Update(deltaTime);
        }
    }

    private void _CreateScene(string sceneName)
    {
        if (sceneFactory.Create(sceneName) is not { } scene)
            return;
        scene.SceneName = sceneName;
        mScenelst.Add(scene);
        scene.Init();
        scene.Start();
    }

    private void _UnloadScene()
    {
        for (var i = 0; i < mScenelst.Count; i++)
        {
            var scene = mScenelst[i];
            scene.End();
            scene.Dispose();
            SceneManager.UnloadAsync(scene.SceneName);
        }
        mScenelst.RemoveRange(0, mScenelst.Count);
    }

    private void OnLoadDone(Operation operation)
    {
        async = null;
        _CreateScene(loadSceneName);
    }
}
