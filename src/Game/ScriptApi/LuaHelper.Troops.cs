using System;
using Brimhold.Engine;
using Brimhold.Game.Troops;
using Brimhold.Game.Troops.Avoidance;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace Brimhold.Game.ScriptApi;

// What the scripts hear of marches, the line by which the player chooses one, and making way for each other.
public static partial class LuaHelper
{
    // Units in a second, and how many seconds ahead somebody looks for others and for what stands in his way.
    private const float FastestWalk = 1, LookAhead = 5;

    /// <summary>The one line that the player draws; it ends with the game.</summary>
    private static class ChosenMarch
    {
        static ChosenMarch() => GameSession.Ended += End;

        public static LineEntity? Line { get; private set; }

        public static void Begin() => Line ??= ClassPoolMgr.AutoCreate<LineEntity>();

        public static void End()
        {
            if (Line is { } line)
                ClassPoolMgr.Recycle(line);
            Line = null;
        }
    }

    /// <summary>Makes the line; until then and after <see cref="DestroyUITroopLine"/> what concerns it does nothing.</summary>
    public static void CreateUITroopLine() => ChosenMarch.Begin();

    public static void DestroyUITroopLine() => ChosenMarch.End();

    /// <summary>Chooses the picture of the line.</summary>
    public static void SetSelectMarchSprite(int spriteId) => ChosenMarch.Line?.BeginMarchLine(Vector3.Zero, Vector3.Zero, spriteId, spriteId);

    /// <summary>Draws the line from a troop to where the finger leads it.</summary>
    public static void BeginFollowMarchLine(Vector3 begin, Vector3 end, int spriteId)
    {
        ChosenMarch.Line?.BeginMarchLine(begin, end, spriteId, spriteId);
        ShowFollowMarch(true);
    }

    public static void ShowFollowMarch(bool bShow)
    {
        if (bShow)
            ChosenMarch.Line?.ShowTroopLine(true);
        else
            ChosenMarch.Line?.Clear();
    }

    /// <summary>Adds a point to the path that the player chooses.</summary>
    public static void SetSelectMarchPath(Vector3 vec) => ChosenMarch.Line?.SetSelectMarchPath(vec);

    /// <summary>Draws the line along the chosen path.</summary>
    public static void ShowSelectMarch(bool bShow)
    {
        if (bShow)
            ChosenMarch.Line?.ShowTroopLineForGoOut();
        else
            ChosenMarch.Line?.Clear();
    }

    /// <param name="callback">Told a troop's type and id, and its cell as <see cref="ToBitByAxialPos"/> packs it.</param>
    public static void BindTroopUpdateTroopPos(Action<byte, int, long> callback) => WorldObjsMgr.Instance.SetUpdateTroopPos(callback);

    public static void UnBindTroopUpdateTroopPos() => WorldObjsMgr.Instance.SetUpdateTroopPos(null);

    /// <param name="callback">Told a troop's type and id, and whether its step is done; else it has stopped.</param>
    public static void BindTroopMarchStepComplete(Action<byte, int, bool> callback) => WorldObjsMgr.Instance.SetMarchStepComplete(callback);

    public static void UnBindTroopMarchStepComplete() => WorldObjsMgr.Instance.SetMarchStepComplete(null);

    /// <inheritdoc cref="BindTroopUpdateTroopPos"/>
    public static void BindTroopUpdateTroopPosNew(Action<byte, int, long> callback) => NewWorldObjsMgr.Instance.SetUpdateTroopPos(callback);

    public static void UnBindTroopUpdateTroopPosNew() => NewWorldObjsMgr.Instance.SetUpdateTroopPos(null);

    /// <inheritdoc cref="BindTroopMarchStepComplete"/>
    public static void BindTroopMarchStepCompleteNew(Action<byte, int, bool> callback) => NewWorldObjsMgr.Instance.SetMarchStepComplete(callback);

    public static void UnBindTroopMarchStepCompleteNew() => NewWorldObjsMgr.Instance.SetMarchStepComplete(null);

    public static void ClearPhysicWorld() => WorldPhysic.Instance.Clear();

    /// <summary>Adds somebody who makes way, at the origin; his place is set next.</summary>
    /// <returns>His number.</returns>
    public static int AddWorldPhysicNode(float physicRadius) => WorldPhysic.Instance.AddNode(Vector3.Zero, Vector3.Zero, physicRadius);

    public static void RemoveWorldPhysicNode(int nodeId) => WorldPhysic.Instance.RemoveNode(nodeId);

    /// <summary>Adds something round that stands in the way.</summary>
    /// <returns>Its key.</returns>
    public static long AddWorldPhysicObs(float posx, float posy, float posz, float radius) =>
        WorldPhysic.Instance.AddStaticObstacle(new Vector3(posx, posy, posz), radius);

    public static void RemoveWorldPhysicObs(long key) => WorldPhysic.Instance.RemoveStaticObstacle(key);

    public static void SetWorldPhysicPosition(int nodeId, float x, float y, float z) => WorldPhysic.Instance.SetNodePosition(nodeId, new Vector3(x, y, z));

    /// <summary>Where he wants to go, in units a second.</summary>
    public static void SetWorldPhysicSpeed(int nodeId, float x, float y, float z) => WorldPhysic.Instance.SetNodeSpeed(nodeId, new Vector3(x, y, z));

    /// <returns>How he goes so that he meets nobody.</returns>
    public static Vector3 ComputerWorldPhysicVelocity(int nodeId) =>
        WorldPhysic.Instance.ComputerNewVelocity(nodeId, WorldPhysic.Instance.GetNodeSpeed(nodeId), out _, FastestWalk, LookAhead, LookAhead);
}
