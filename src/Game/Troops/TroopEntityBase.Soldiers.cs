using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Effects;
using Game.GPUSkinning;

namespace Brimhold.Game.Troops;

// The soldiers around a troop. Each has a place and a turn in the troop's own frame, and follows when the troop turns.
public abstract partial class TroopEntityBase
{
    // How fast soldiers turn with their troop, and how fast they find their new place: parts of the rest in a second.
    private const float RotationSpeed = 15, LocalMoveSpeed = 2;
    private const float SmallestTurn = 0.01f, SmallestSqrWay = 1e-10f;

    private struct Soldier(int id, ModelEntityItem figure)
    {
        public readonly int Id = id;
        public readonly ModelEntityItem Figure = figure;

        /// <summary>Its place as the scripts gave it, in the troop's frame.</summary>
        public Vector3 Offset;

        /// <summary>Euler degrees, relative to the troop.</summary>
        public Vector3 Turn;

        /// <summary>Its place relative to the troop's in the frame of the world: while the troop stands, and on the march.</summary>
        public Vector3 Standing, Marching;
    }

    private readonly List<Soldier> soldiers = [];

    private Span<Soldier> Soldiers => CollectionsMarshal.AsSpan(soldiers);

    private protected bool HasSoldiers => soldiers.Count > 0;

    /// <returns>the new soldier's number; he isn't seen before he is told what to look like</returns>
    public int CreateSoldier()
    {
        if (Crowds is not { } crowds)
            return 0;
        var figure = crowds.CreateModelEntity();
        (figure.Activate, figure.IsPlayer, figure.MatType) = (false, true, _matType);
        (figure.IsLightShadow, figure.IsCheckHeight) = (true, false);
        figure.SetObjectFloatParam(0);
        soldiers.Add(new Soldier(figure.GetHashCode(), figure));
        return figure.GetHashCode();
    }

    /// <param name="offsetX">His place in the troop's frame.</param>
    /// <param name="dirX">His turn in Euler degrees, relative to the troop.</param>
    public void SetSoldierShowInfo(
        int id, string modelName, float offsetX, float offsetY, float offsetZ, float dirX, float dirY, float dirZ, float scale, bool isPlayer)
    {
        if (IndexOf(id) is not (>= 0 and var index))
            return;
        ref var soldier = ref Soldiers[index];
        var figure = soldier.Figure;
        figure.ShowModel(modelName, Transform);
        soldier.Offset = new Vector3(offsetX, offsetY, offsetZ);
        soldier.Turn = new Vector3(dirX, dirY, dirZ);
        soldier.Standing = InFormation(soldier.Offset);
        soldier.Marching = Transform.Rotation * soldier.Offset;
        (figure.IsPlayer, figure.Activate) = (isPlayer, _bActive);
        figure.StopMove();
        figure.Position = Transform.Position + soldier.Standing;
        figure.Scale = new Vector3(scale, scale, scale);
        figure.Rotation = InFormation(Quaternion.Euler(soldier.Turn));
        // Who joins on the march still has to turn with the others.
        _bNeedLocalUpdate |= _bMove;
    }

    /// <summary>Lets one soldier walk to another place. The next time that the troop is placed he is back at his own.</summary>
    /// <param name="speed">The seconds that he takes.</param>
    /// <param name="endDirY">Degrees to which he turns on his way; below 0 he looks where he goes.</param>
    public void SetSoldierMove(int id, float speed, float offsetX, float offsetY, float offsetZ, float endDirY)
    {
        if (IndexOf(id) is not (>= 0 and var index))
            return;
        ref var soldier = ref Soldiers[index];
        var target = TroopPosition + InFormation(new Vector3(offsetX, offsetY, offsetZ));
        if (endDirY < 0)
            soldier.Figure.SetEntityMoveInfo(target, speed, false, Quaternion.Identity);
        else
            soldier.Figure.SetEntityMoveInfo(target, speed, true, InFormation(Quaternion.Euler(soldier.Turn.x, endDirY, soldier.Turn.z)));
    }

    public void SetSoldierDir(int id, int dirY)
    {
        if (Figure(id) is { } figure)
            figure.Rotation = InFormation(Quaternion.Euler(0, dirY, 0));
    }

    public virtual void ClearSoldier(int id)
    {
        if (IndexOf(id) is not (>= 0 and var index))
            return;
        soldiers.RemoveAt(index);
        Crowds?.RemoveModelEntity(id);
    }

    public virtual void ClearSoldiers()
    {
        foreach (ref readonly var soldier in Soldiers)
            Crowds?.RemoveModelEntity(soldier.Id);
        soldiers.Clear();
    }

    public void PlayAnimator(int id, string actionName, float time, float actionSpeed, bool isOneTime) =>
        Figure(id)?.PlayAnimator(actionName, time, actionSpeed, isOneTime);

    public void SetEntityCountDown(int id, float time) => Figure(id)?.SetCountDown(time);

    /// <returns>the troop's place when he isn't there</returns>
    public Vector3 GetSoldierPos(int soliderHashCode) => Figure(soliderHashCode)?.Position ?? TroopPosition;

    /// <summary>Chooses among the materials of the soldiers' models.</summary>
    public void SetMatType(int type)
    {
        if (type == _matType)
            return;
        _matType = type;
        foreach (ref readonly var soldier in Soldiers)
            soldier.Figure.MatType = type;
    }

    public void PlayStaticPosEffectForSoldier(
        int soldierId, string effectName, bool bAsync, float effectTime, Action<GameObject?>? callback, Action? completeFunc)
    {
        if (Figure(soldierId) is { } figure)
            PlayEffectAt(figure, effectName, bAsync, effectTime, callback, completeFunc);
    }

    /// <summary>Plays an effect where a soldier stands. One that arrives after he has gone stays where it was asked for.</summary>
    /// <param name="callback">Gets null when there is no such effect.</param>
    internal static void PlayEffectAt(
        ObjectEntityItem soldier, string effectName, bool bAsync, float effectTime, Action<GameObject?>? callback, Action? completeFunc)
    {
        var asked = soldier.Ticket;
        EffectHelper.PlayStaticPosEffect(effectName, bAsync, effectTime, soldier.Position, effect =>
        {
            if (effect && soldier.Activate && soldier.Ticket == asked)
                effect.Transform.SetPositionAndRotation(soldier.Position, soldier.Rotation);
            callback?.Invoke(effect);
        }, completeFunc);
    }

    /// <summary>Soldiers take their places and turns from the troop's heading also while it stands.</summary>
    public void SetTroopIsForward(bool value) => _isForward = value;

    public void SetTroopDir(Vector3 begin, Vector3 end)
    {
        Transform.Forward = end - begin;
        UpdateSoldierItemDir();
    }

    public void SetTroopDirEx(float beginX, float beginY, float beginZ, float endX, float endY, float endZ) =>
        SetTroopDir(new Vector3(beginX, beginY, beginZ), new Vector3(endX, endY, endZ));

    /// <summary>The second number of each point is its z.</summary>
    public void SetTroopDirBySubGridPos(float beginX, float beginY, float endX, float endY) =>
        SetTroopDir(new Vector3(beginX, 0, beginY), new Vector3(endX, 0, endY));

    public void SetTroopDirForward() => UpdateSoldierItemDir();

    /// <summary>Turns all soldiers to the troop's heading at once.</summary>
    public void UpdateSoldierItemDir()
    {
        if (!GPUSkinningManager.UseGPUSkinning)
            return;
        var place = Transform.Position;
        var heading = Transform.Rotation;
        foreach (ref var soldier in Soldiers)
        {
            soldier.Standing = soldier.Marching = heading * soldier.Offset;
            soldier.Figure.Rotation = Quaternion.Euler(soldier.Turn) * heading;
            soldier.Figure.Position = place + soldier.Standing;
        }
    }

    /// <summary>Keeps the soldiers around the marching troop, and turns them with it.</summary>
    public void SmoothRotate()
    {
        if (!GPUSkinningManager.UseGPUSkinning)
        {
            _bNeedLocalUpdate = false;
            return;
        }
        var place = Transform.Position;
        if (_bNeedLocalUpdate)
        {
            _bNeedLocalUpdate = SettleSoldiers(place, Transform.Rotation);
            return;
        }
        foreach (ref readonly var soldier in Soldiers)
            soldier.Figure.Position = place + soldier.Marching;
    }

    private protected void SetSoldierPos()
    {
        if (!GPUSkinningManager.UseGPUSkinning)
            return;
        var place = TroopPosition;
        foreach (ref readonly var soldier in Soldiers)
            soldier.Figure.Position = place + soldier.Standing;
        // In the midst of a march they go on as they were.
        TurnOffsets();
    }

    /// <summary>Puts the soldiers where they are on a march. They may be seen before the troop's next update.</summary>
    private void FallIn()
    {
        TurnOffsets();
        if (!GPUSkinningManager.UseGPUSkinning)
            return;
        var place = Transform.Position;
        foreach (ref readonly var soldier in Soldiers)
            soldier.Figure.Position = place + soldier.Marching;
    }

    /// <summary>Else whoever still walked by himself would go back there when the troop rests.</summary>
    private void StopSoldiers()
    {
        foreach (ref readonly var soldier in Soldiers)
            soldier.Figure.StopMove();
    }

    private protected ModelEntityItem? Figure(int id) => IndexOf(id) is >= 0 and var index ? Soldiers[index].Figure : null;

    /// <returns>Whether anybody still moves.</returns>
    private bool SettleSoldiers(Vector3 place, Quaternion heading)
    {
        var seconds = Time.DeltaTime;
        var changes = false;
        foreach (ref var soldier in Soldiers)
        {
            var figure = soldier.Figure;
            var rotation = figure.Rotation;
            var turn = Quaternion.Euler(soldier.Turn) * heading;
            if (AngleBetween(turn, rotation) > SmallestTurn)
            {
                figure.Rotation = Quaternion.Slerp(rotation, turn, seconds * RotationSpeed);
                changes = true;
            }
            var target = heading * soldier.Offset;
            if ((soldier.Marching - target).SqrLength < SmallestSqrWay)
            {
                soldier.Marching = target;
            }
            else
            {
                soldier.Marching = Vector3.Lerp(soldier.Marching, target, seconds * LocalMoveSpeed);
                changes = true;
            }
            figure.Position = place + soldier.Marching;
        }
        return changes;
    }

    private void TurnOffsets()
    {
        var heading = Transform.Rotation;
        foreach (ref var soldier in Soldiers)
            soldier.Marching = heading * soldier.Offset;
    }

    private void ActivateSoldiers()
    {
        if (!GPUSkinningManager.UseGPUSkinning)
            return;
        foreach (ref readonly var soldier in Soldiers)
            soldier.Figure.Activate = _bActive;
    }

    private Vector3 InFormation(Vector3 offset) => _isForward ? Transform.Rotation * offset : offset;

    private Quaternion InFormation(Quaternion turn) => _isForward ? turn * Transform.Rotation : turn;

    /// <summary>Degrees. Two that are all but equal count as equal, since their angle would be no more than noise.</summary>
    private static float AngleBetween(Quaternion a, Quaternion b)
    {
        var dot = MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1);
        return dot > 0.999999f ? 0 : 2 * MathF.Acos(dot) * Maths.RadToDeg;
    }

    private int IndexOf(int id)
    {
        var soldiers = Soldiers;
        for (var i = 0; i < soldiers.Length; i++)
        {
            if (soldiers[i].Id == id)
                return i;
        }
        return -1;
    }
}
