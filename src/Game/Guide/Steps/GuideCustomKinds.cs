namespace Framework.Guide;

/// <summary>What starts guides of this game. Scripts fire types of their own as well.</summary>
public enum GuideCustomTriggerDef
{
    CustomBegin = 10000,

    /// <summary>Arguments: scene, map.</summary>
    SceneChangeState = 10001,

    /// <summary>Arguments: the screen's name, scene, map.</summary>
    OpenUI = 10002,

    /// <inheritdoc cref="OpenUI"/>
    CloseUI = 10003,
}

/// <summary>The game's own steps. All others that the guide doesn't know are the scripts'.</summary>
public enum GuideCustomStepDef
{
    CustomBegin = 20000,

    /// <summary>Ports: the cutscene's name, its number.</summary>
    WaitCutscenePlayEnd = 20001,
}

/// <summary>The game's own execute nodes. All others that the guide doesn't know are the scripts'.</summary>
public enum GuideCustomExcudeType
{
    CustomBegin = 30000,

    /// <summary>Ports: the cutscene's name; the second one gets its number.</summary>
    PlayCutscenePlay = 30001,

    /// <summary>Ports, as of the next two: the cutscene's name, its number.</summary>
    StopCutscenePlay = 30002,
    PauseCutscenePlay = 30003,
    ResumeCutscenePlay = 30004,
    StopAllCutscene = 30005,

    /// <summary>The ports get scene and map.</summary>
    GetSceneGameState = 30006,

    /// <summary>Moves nothing.</summary>
    MoveCameraTo = 30007,
}
