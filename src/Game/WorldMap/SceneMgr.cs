using System;
using System.Collections;
using Brimhold.Engine;
using Brimhold.Game.Ui;
using OpenScripts.GameApp.LODMap.Tools;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Stand-in: will show the map that is seen from afar.</summary>
public class SceneMgr : Singleton<SceneMgr>
{
    public SceneMgr() => GameSession.Ending += Clear;

    private bool _gameMode = true;

    public LODCameraBridge LODCameraBridge { get; } = new();

    public bool GetGameMode() => _gameMode;

    public void SetGameMode(bool v) => _gameMode = v;

    /// <returns>null while no map is shown.</returns>
    public WorldScene? GetWorldScene() => null;

    public void Clear()
    {
    }
}

/// <summary>Stand-in: will show a map from its camera's object.</summary>
public class WorldScene : Behaviour
{
    public Routine CustomStartCoroutine(IEnumerator routine) => StartRoutine(routine);
}

/// <summary>Hands the touches of the map that is seen from afar to the scripts. No map raises them yet.</summary>
public class LODCameraBridge
{
    public Action<InputClickData>? onDownAction;
    public Action<InputClickData>? onUpAction;
    public Action<int, Vector2, Vector3>? onDragAction;
    public Action<int, float>? onPinchAction;
}
