using System;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Effects;
using Game.GPUSkinning;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Troops;

/// <summary>
/// A troop on the map: an army with a place, a heading and soldiers around it. Scripts send it along step by step and hear from its
/// registry when it is on another cell, and when a step is done.
/// </summary>
public abstract partial class TroopEntityBase : Behaviour, ITroopTarget
{
    /// <summary>The height at which it marches unless it is told otherwise.</summary>
    public const float OffsetY = 0.1f;

    /// <summary>How far it goes between two reports of its cell: one cell.</summary>
    public const float GridSize = 6.928203f;

    /// <summary>Squared distance on the ground from the camera, within which it may come into view.</summary>
    public const float SquareAABBLimit = 4900;

    public int objId;

    /// <summary>An <see cref="ObjectType"/>.</summary>
    public byte objType;

    (int Id, byte Type) ITroopTarget.Troop => (objId, objType);

    /// <summary>It is in view and moves in every frame.</summary>
    public bool bRunning = true;

    public bool bPause;

    /// <summary>The scripts want it to be seen.</summary>
    public bool bShow = true;

    private protected bool _bCameraLimit = true, _bActive = true, _bMove, _bNeedLocalUpdate, _isForward;
    private protected float _speed, _speedUp = 1;

    /// <summary>Seconds of the next step that have passed already.</summary>
    private protected float _fixTime;

    private protected Vector3 _end;
    private protected Vector2Int _curQrPos;
    private int _matType;
    private GPUSkinningManager? _gpuSkinMgr;

    /// <summary>By which it is touched.</summary>
    public BoxCollider? selfBox { get; set; }

    /// <summary>Which cell lies there.</summary>
    public Func<Vector3, Vector2Int>? WorldPositionToHexPosition { get; set; }

    private GPUSkinningManager? Crowds => _gpuSkinMgr ??= IoCRepository.Instance.Get<GPUSkinningManager>();

    private protected abstract Vector3 TroopPosition { get; }

    /// <summary>The cell as scripts write it: r in the upper half, q in the lower.</summary>
    public long ToBitByAxialPos(short q, short r) => (r << 16) | (q & 0xFFFF);

    /// <param name="result">The target, if it isn't farther away than the step is long.</param>
    public void VectorMoveTowards(Vector3 current, Vector3 target, float maxDistanceDelta, out Vector3 result) =>
        result = Vector3.MoveTowards(current, target, maxDistanceDelta);

    /// <param name="type">Counts only with a new id.</param>
    /// <param name="bLimit">It is only drawn near the camera.</param>
    public void Init(int id, byte type, bool bLimit, int matType, bool bRandomRotation)
    {
        if (id != objId)
            (objId, objType) = (id, type);
        SetMatType(matType);
        SetCameraLimit(bLimit);
        if (bRandomRotation)
            Transform.Rotation = Quaternion.Euler(0, Random.Shared.Next(360), 0);
    }

    /// <param name="fixTime">Seconds of the next step that have passed already.</param>
    /// <param name="isFixData">Tells the scripts which cell that is.</param>
    public void SetCurrent(Vector3 pos, float fixTime, bool isFixData) => Place(pos, fixTime, isFixData);

    public void SetCurrentEx(float posX, float posY, float posZ, float fixTime, bool isFixData) => Place(new Vector3(posX, posY, posZ), fixTime, isFixData);

    /// <param name="needTime">Seconds.</param>
    public void StartMove(Vector3 end, float needTime) => StartMove2(end, needTime, true);

    public void StartMoveEx(float endX, float endY, float endZ, float needTime) => StartMove2(new Vector3(endX, endY, endZ), needTime, true);

    /// <param name="fixY">It marches at the usual height.</param>
    /// <inheritdoc cref="StartMove"/>
    public void StartMove2(Vector3 end, float needTime, bool fixY)
    {
        _end = end;
        var left = needTime - _fixTime;
        if (left <= 0)
        {
            _bMove = false;
            Place(end, 0, false);
            TellStepComplete(true);
            return;
        }
        var begin = BeginStep(left, fixY);
        (bPause, _fixTime, _bMove, _bNeedLocalUpdate) = (false, 0, true, true);
        if (fixY)
            _end.y = OffsetY;
        StopSoldiers();
        FallIn();
        // A step on the spot leaves it as it stands, even if it only lifts it.
        var way = _end - begin;
        if (way.x != 0 || way.z != 0)
            Transform.Forward = way;
        if (!bRunning)
            CalcUpdateTargetTime();
    }

    public void EndMove()
    {
        _bMove = false;
        Pause();
    }

    public abstract void Pause();

    public void Resume() => bPause = false;

    public void SetSpeedUp(float speedUp) => _speedUp = speedUp;

    public void SetVisible(bool show)
    {
        bShow = show;
        CheckActive();
    }

    public void SetCameraLimit(bool isLimit)
    {
        _bCameraLimit = isLimit;
        if (!isLimit)
            SetRunning(true);
    }

    public void SetRunning(bool value)
    {
        if (value == bRunning)
            return;
        OnRunningChange(value);
        bRunning = value;
        CheckActive();
    }

    /// <returns>Whether the registry has to find out if it is in view.</returns>
    public bool CheckDistanceForCamera(Vector3 cameraPos)
    {
        if (!_bCameraLimit || !bShow)
            return false;
        if (bRunning)
            return true;
        var place = TroopPosition;
        double x = place.x - cameraPos.x, z = place.z - cameraPos.z;
        return x * x + z * z <= SquareAABBLimit;
    }

    /// <summary>Moves it on by a frame. Its registry calls this, also while its object is hidden.</summary>
    public abstract void TroopLateUpdate();

    public virtual void CalcUpdateTargetTime()
    {
    }

    public void PlayFollowEffectForTroop(string effectName, bool bAsync, float effectTime, Action<GameObject?>? callback, Action? completeFunc) =>
        EffectHelper.PlayFollowEffect(effectName, bAsync, effectTime, GameObject, callback, completeFunc);

    public void Clear()
    {
        (bShow, _bActive, bRunning, bPause, _matType, _speedUp) = (false, false, false, true, 0, 1);
        ClearSoldiers();
    }

    protected override void OnDestroy()
    {
        selfBox = null;
        LeaveRegistry();
        ClearSoldiers();
    }

    /// <summary>From now on it is driven in every frame.</summary>
    internal abstract void JoinRegistry();

    internal abstract void LeaveRegistry();

    /// <returns>where the step begins</returns>
    private protected abstract Vector3 BeginStep(float seconds, bool fixY);

    private protected abstract void OnPlaced(Vector3 pos);

    private protected virtual void OnRunningChange(bool runs) => CalcUpdateTargetTime();

    private protected abstract void TellCell(long bit);

    private protected abstract void TellStepComplete(bool result);

    private protected void TellCell(Vector3 pos)
    {
        UpdateCell(pos);
        TellCell(ToBitByAxialPos((short)_curQrPos.x, (short)_curQrPos.y));
    }

    private void UpdateCell(Vector3 pos) => _curQrPos = WorldPositionToHexPosition?.Invoke(pos) ?? default;

    private void Place(Vector3 pos, float fixTime, bool isFixData)
    {
        _fixTime = fixTime;
        if (Vector3.Distance(pos, Transform.Position) > GridSize)
            StopSoldiers();
        Transform.Position = pos;
        OnPlaced(pos);
        SetSoldierPos();
        if (isFixData)
            TellCell(pos);
        else
            UpdateCell(pos);
    }

    private void CheckActive()
    {
        var active = bShow && bRunning;
        if (GameObject.ActiveSelf != active)
            GameObject.SetActive(active);
        if (active == _bActive)
            return;
        _bActive = active;
        ActivateSoldiers();
        if (active && _bMove && !bPause)
            FallIn();
    }
}
