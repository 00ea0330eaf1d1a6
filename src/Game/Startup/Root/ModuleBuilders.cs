using System;
using System.Collections;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Troops;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Game.GPUSkinning;
using Quarn.Modular.Database;
using Quarn.Modular.Job;
using Quarn.Modular.NetWork;

namespace Brimhold.Game.Startup;

/// <summary>Builds the base core: what is needed before the game's content is known to be current.</summary>
public class QuarnModuleBuilder : AbsCoreBuilder
{
    private const int FullBar = 100;

    protected override void Create() => GameMain.BeginRoutine(DoCreate());

    private IEnumerator DoCreate()
    {
        Type[] modules = [typeof(DatabaseModule), typeof(ApplicationModule), typeof(ResPackModule), typeof(AssetsFileModule), typeof(AssetBundleModule)];
        foreach (var type in modules)
        {
            AddModule(type);
            LaunchLoadingMgr.UpdateLoadingProgress(1, null);
        }
        mCore.Init();
        mCore.Inject();
        AssetBundleConfig.ResourceLoadMode = ResourceLoadMode.AssetBundle;
        AssetBundleConfig.BUseSBP = GameHelper.GameGenParam!.bUseSBP;
        AssetBundleConfig.BUseAAB = GameHelper.GameGenParam.bUseAAB;
        yield return StartModule(() => LaunchLoadingMgr.UpdateLoadingProgress(FullBar, null));
        OnCreated?.Invoke(mCore);
    }
}

/// <summary>Builds the game core; from its script module on the scripts lead.</summary>
public class GameModuleBuilder : AbsCoreBuilder
{
    protected override void Create() => GameMain.BeginRoutine(DoCreate());

    private IEnumerator DoCreate()
    {
        Type[] modules =
        [
            typeof(NetworkModule), typeof(JobModule), typeof(AssetPoolModule), typeof(SpriteManager), typeof(GPUSkinningManager),
            typeof(ScriptLuaModule), typeof(ConsoleModule), typeof(AsyncJobSystem), typeof(CutsceneModule), typeof(WorldMaskManager),
            typeof(GuideSystemModule),
        ];
        foreach (var type in modules)
        {
            AddModule(type);
            LaunchLoadingMgr.UpdateLoadingProgress(1, null);
        }
        mCore.Init();
        mCore.Inject();
        LaunchLoadingMgr.Init();
        yield return StartModule(() => LaunchLoadingMgr.UpdateLoadingProgress(1, null));
        OnCreated?.Invoke(mCore);
    }
}
