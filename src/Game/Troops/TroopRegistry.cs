using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;

namespace Brimhold.Game.Troops;

/// <summary>
/// Drives the troops of one kind in every frame, finds out which are in view, and tells the scripts about their marches. The scripts may
/// add and remove troops while they are told.
/// </summary>
/// <typeparam name="TSelf">The registry's own class.</typeparam>
public abstract class TroopRegistry<TSelf, TTroop> : MonoSingleton<TSelf>
    where TSelf : TroopRegistry<TSelf, TTroop>
    where TTroop : TroopEntityBase
{
    // How far a troop may stand beyond the edges of a screen of the usual size, in pixels, and still be in view: its soldiers reach in.
    private const float MinLenX = 110, MinLenY = 50, MinLenYTop = 200, NormalScreenX = 1624, NormalScreenY = 750;

    private readonly Dictionary<int, TTroop> _troops = new(512);

    /// <summary>What changes while the troops are walked through: a new troop, or null for one that goes.</summary>
    private readonly Dictionary<int, TTroop?> changes = [];

    private bool _bUpdate;

    /// <summary>Told the troop's type and id, and its cell as <see cref="TroopEntityBase.ToBitByAxialPos"/> packs it.</summary>
    public Action<byte, int, long>? UpdateTroopPos { get; set; }

    /// <summary>Told the troop's type and id, and whether the step is done; else the troop has stopped.</summary>
    public Action<byte, int, bool>? MarchStepComplete { get; set; }

    public void SetUpdateTroopPos(Action<byte, int, long>? callback) => UpdateTroopPos = callback;

    public void SetMarchStepComplete(Action<byte, int, bool>? callback) => MarchStepComplete = callback;

    public void CallUpdateTroopPos(byte objType, int objId, long bit) => UpdateTroopPos?.Invoke(objType, objId, bit);

    public void CallMarchStepComplete(byte objType, int objId, bool result) => MarchStepComplete?.Invoke(objType, objId, result);

    public void InsertTroopEntity(TTroop entity) => Change(entity.InstanceId, entity);

    public void RemoveTroopEntity(int instanceId) => Change(instanceId, null);

    /// <summary>Whether a troop there is in view, or so near to it that its soldiers may be.</summary>
    public bool CheckTroopPointInside(Vector3 pos)
    {
        if (CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera) is not { } camera)
            return false;
        float width = Screen.Width, height = Screen.Height;
        float sides = width / NormalScreenX * MinLenX, above = height / NormalScreenY * MinLenY, below = height / NormalScreenY * MinLenYTop;
        var seen = camera.WorldToScreen(pos);
        return seen.x >= -sides && seen.x <= width + sides && seen.y >= -below && seen.y <= height + above;
    }

    protected TTroop? Troop(int instanceId) => _troops.GetValueOrDefault(instanceId);

    protected override void OnDispose()
    {
        _troops.Clear();
        changes.Clear();
        (UpdateTroopPos, MarchStepComplete) = (null, null);
    }

    protected override void LateUpdate()
    {
        if (_troops.Count == 0)
            return;
        var camera = GameConfig.HasInstance() && GameConfig.Instance.mainCameraRoot is { IsDestroyed: false } root ? root.Transform.LocalPosition : default;
        _bUpdate = true;
        try
        {
            foreach (var troop in _troops.Values)
            {
                if (troop.IsDestroyed)
                {
                    // It has gone with its scene, and if it was never active nobody has told it.
                    troop.LeaveRegistry();
                    troop.ClearSoldiers();
                    continue;
                }
                if (troop.CheckDistanceForCamera(camera))
                    troop.SetRunning(CheckTroopPointInside(troop.Transform.Position));
                troop.TroopLateUpdate();
            }
        }
        finally
        {
            _bUpdate = false;
            foreach (var (id, troop) in changes)
                Change(id, troop);
            changes.Clear();
        }
    }

    private void Change(int id, TTroop? troop)
    {
        if (_bUpdate)
            changes[id] = troop;
        else if (troop is null)
            _troops.Remove(id);
        else
            _troops[id] = troop;
    }
}

/// <summary>The registry of all <see cref="TroopEntity"/>s.</summary>
public class WorldObjsMgr : TroopRegistry<WorldObjsMgr, TroopEntity>;
