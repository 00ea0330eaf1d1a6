using System.Collections;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Plateform;
using Quarn.Modular;
using Quarn.Modular.Ioc;
using Quarn.Modular.UI;
using Quarn.Modular.Update;
using Quarn.Runtime;
using Quarn.Runtime.Logging;
using Quarn.Runtime.Util;

namespace Brimhold.Game.Startup;

// From the first frame to the running game: launch screen, base core, update scene, game core.
public partial class GameMain
{
    private const int UpdateSceneLoadFrames = 30;
    private const string FailedModule = "something that a module needs";

    private ResourceLoader? loader;
    private int loadUpdateSceneProgress;

    /// <summary>Builds the game core after the update scene has done its work.</summary>
    public void RunGame()
    {
        if (updateScene != null)
        {
            LaunchLoadingMgr.StartShowLoadingTips();
            EngineObject.Destroy(updateScene.GameObject);
            updateScene = null;
        }
        if (gameCore != null)
            gameCore.Start();
        else
            gameBuilder?.Run(OnGameCreated);
    }

    public void ClearCache() => GameHelper.ClearCache();

    /// <summary>What an older client has downloaded doesn't fit this one.</summary>
    public void CheckCSVersion()
    {
        var current = GameHelper.GameGenParam!.CSVersion;
        var stored = UserDataManager.GetString(UpdateConfig.RES_VERSION_CHECK_KEY);
        if (stored.Length == 0)
            UserDataManager.SetString(UpdateConfig.RES_VERSION_CHECK_KEY, current);
        else if (stored != current)
            ClearCache(); // notes the version when it is done
    }

    /// <summary>Asks in the middle of the game whether there is something newer; the scripts get the answer as an event.</summary>
    public void RunCheckVersionWhenPlay()
    {
        if (!bRunUpdate || IoCRepository.Instance.Get<IApplicationService>() is not { } service || GameHelper.GameGenParam is not { } param)
            return;
        var debug = UserDataManager.GetInt(UpdateScene.DebugModeKey) == 1;
        service.CheckVersionWhenPlay(param.AppVerUrlAddress, param.CSVersion, GameHelper.GetGameAssetVersion(), OnCheckUpdateCallback, debug);
    }

    public void OnCreated(Core core)
    {
        baseCore = core;
        if (!core.Started)
        {
            StartFailure.Show(FailedModule);
            return;
        }
        PlateformMangaer.GetInstance();
        UpdateScene.setDefaultLang();
        HotUpdate();
    }

    public void HotUpdate()
    {
        if (UpdateScene.IsCreated())
        {
            updateScene = UpdateScene.Instance;
            updateScene!.StartGame(bRunUpdate);
        }
        else
        {
            CreateUpdateScene();
        }
    }

    public void CreateUpdateScene()
    {
        loader ??= ResourceLoader.Create();
        loadUpdateSceneProgress = UpdateSceneLoadFrames;
        loader.LoadAsset("UpdateScene", OnUpdateSceneLoaded);
    }

    private void OnUpdateSceneLoaded(EngineObject? asset)
    {
        loadUpdateSceneProgress = 0;
        LaunchLoadingMgr.UpdateLoadingProgress(0, null);
        if (asset is not GameObject template || template == null)
        {
            ResourceLoader.Destroy(loader);
            loader = null;
            // Whoever leaves while it is on its way gets no answer either.
            if (baseCore is not { Started: false })
                StartFailure.Show("the template UpdateScene");
            return;
        }
        var shown = EngineObject.Copy(template, UIRoot.Instance.Transform);
        shown.Transform.Reset();
        updateScene = shown.GetComponent<UpdateScene>();
        if (updateScene == null)
            return;
        updateScene.loader = loader;
        loader = null; // it ends with the scene now
        updateScene.StartGame(bRunUpdate);
    }

    private void OnGameCreated(Core core)
    {
        gameCore = core;
        // The scripts lead from here on; when they can't even begin, nobody else would tell the player.
        if (core.Started)
            Log.Info("The game core runs");
        else
            StartFailure.Show(FailedModule);
    }

    private static void OnCheckUpdateCallback(bool needed) => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CheckVersionRet, needed);

    private IEnumerator execGameInit()
    {
        while (LaunchLoadingMgr.CheckUiRoot() == null || loadingViewUI == null)
            yield return WaitFrameEnd.Shared;
        GameHelper.ShowLaunchLoadingPanel();
        GameHelper.SetInitTip();
        GameHelper.LoadGameGenParamConfig();
        if (GameHelper.GameGenParam == null)
        {
            StartFailure.Show("GameGenParamConfig");
            yield break;
        }
        CheckCSVersion();
        var logging = LogManager.InitAhead();
        baseBuilder = new QuarnModuleBuilder();
        yield return WaitFrameEnd.Shared;
        yield return null; // the frame with the launch screen is shown only now
        logging.Wait();
        baseBuilder.Run(OnCreated);
    }

    /// <summary>Lets the launch bar move while the update scene is being loaded.</summary>
    private void ShowUpdateSceneLoading()
    {
        if (loadUpdateSceneProgress <= 0)
            return;
        if (loadUpdateSceneProgress % 10 == 0)
            LaunchLoadingMgr.UpdateLoadingProgress(1, null);
        loadUpdateSceneProgress--;
    }
}
