/*
 * Draws a gathering ship from three entities: the body that CrowdRole moves, and a cargo and an
 * arm hung on its bones. DoPartAction drives the parts by name; "Gather" on the arm also plays the
 * effects of the ship's type and sends a swarm of things from ahead of the ship to a point behind
 * its middle. The numbers for this come from the tuning data, or from the field defaults where
 * there is none. _shipType selects the entry of that data through Kind, so it has to be set before
 * ResetGatherEffect. Things in flight are entities of their own, which Destroy has to remove by
 * number.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Game.City;

/// <summary>A ship that gathers: a body with an arm and a cargo. What it gathers flies into it.</summary>
public class GpuSkinCollectionShip : CrowdRole
{
    private const string CargoBone = "GD_zy", ArmBone = "GD_king", Empty = "Notcollected", Gather = "Gather";
    private const float ShadowScale = 30;

    /// <summary>How far behind its middle the ship takes in what it gathers.</summary>
    private const float IntakeDistance = 12;

    /// <summary>
    /// While it is null or gone, Kind is null too and the ship has no effects.
    /// </summary>
    private readonly ResCollectionAnimationData? _resAnimData;
    /// <summary>
    /// Slots that are used again when the type changes. The list only grows, so its length can
    /// exceed what the present type needs.
    /// </summary>
    private readonly List<ResCollectionParticle> _resCollectionParticles = new(2);

    /// <summary>What has been gathered, by its number; true while it flies.</summary>
    private readonly Dictionary<int, bool> _resEntityItemDic = new(10);
    private E_CollectionShipType _shipType;
    private ModelEntityItem? _resAnimEntityItem, _armEntityItem;
    private Vector3 _currentDir;
    private string _resDropAniModelName;

    // How things fly in. Times are in seconds, the angle in degrees to each side.
    private readonly float _delayTime = 0.3f, _intervalTime = 0.06f, _gatherActionTime = 0.5f, _durationTime = 0.5f;
    /// <summary>
    /// One gathering sends the product of the two, 5 * 2 = 10 by default.
    /// </summary>
    private readonly int _resParticleCount = 5, _batchTimes = 2;
    private readonly float _angleRange = 60, _radiusRange = 50, _height = 60;
    private readonly Curve? _curveXZ, _curveY, _curveScale;
    private readonly Vector3 _resRotationMin, _resRotationMax;
    private readonly float _resScaleMin = 1, _resScaleMax = 1;

    /// <param name="toolModelName">The arm.</param>
    /// <param name="resCollectAniModelName">The cargo.</param>
    /// <param name="resDropAniModelName">Each thing that flies in.</param>
    /// <param name="tuning">null until it has been loaded.</param>
    public GpuSkinCollectionShip(
        Transform? parent, int shipId, E_CollectionShipType shipType, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, string modelName,
        string toolModelName, string resCollectAniModelName, string resDropAniModelName, float moveSpeed, bool isCheckHeight, ResCollectionAnimationData? tuning)
        : base(parent, shipId, moveEndCallBack, loadCompleteCallBack, isCheckHeight)
    {
        (_shipType, _resDropAniModelName, _resAnimData) = (shipType, resDropAniModelName, tuning);
        (_speed, _runSpeed) = (moveSpeed, moveSpeed);
        // The body comes first, because MakePart hangs the other two on its bones.
        MakeBody(modelName, 0, 1, ShadowScale, true);
        _resAnimEntityItem = MakePart(resCollectAniModelName, Empty, CargoBone);
        _armEntityItem = MakePart(toolModelName, Idle, ArmBone);
        // Without tuning the fields keep their defaults, the two curves of movement come from
        // GameConfig, and _curveScale stays null.
        if (!tuning)
        {
            var config = GameConfig.HasInstance() ? GameConfig.Instance : null;
            (_curveXZ, _curveY) = (config?.GetAnimationCurve(1), config?.GetAnimationCurve(2));
            return;
        }
        (_intervalTime, _resParticleCount, _batchTimes) = (tuning.IntervalTime, tuning.ResCountPerBatch, tuning.BatchTimes);
        (_angleRange, _radiusRange, _durationTime, _height) = (tuning.AngleRange, tuning.DistanceRange, tuning.DurationTime, tuning.Height);
        (_curveXZ, _curveY, _curveScale) = (tuning.ResHorizontalMoveCurve, tuning.ResVerticalMoveCurve, tuning.ResScaleCurve);
        (_resScaleMin, _resScaleMax) = (tuning.ResScaleMin, tuning.ResScaleMax);
        // For a type that the data doesn't know, the delays stay at 0.3 and 0.5 seconds and the
        // rotation limits at zero.
        if (Kind is { } kind)
        {
            (_delayTime, _gatherActionTime) = (kind.DelayTime, kind.GatherActionTime);
            (_resRotationMin, _resRotationMax) = (kind.ResRotateAngleMin, kind.ResRotateAngleMax);
        }
        // Needs the type and all three entities, since the effects are hung on their bones.
        ResetGatherEffect();
    }

    /// <summary>null where the content doesn't know the ship's type.</summary>
    private SingleResourceData? Kind =>
        _resAnimData && (int)_shipType - 1 is >= 0 and var index && index < _resAnimData.ResourceDataList.Count ? _resAnimData.ResourceDataList[index] : null;

    /// <summary>Makes another ship of it. What has an empty name stays.</summary>
    public void ModelUpdate(E_CollectionShipType shipType, string? modelName, string? toolModelName, string? resCollectAniModelName, string? resDropAniModelName)
    {
        _shipType = shipType;
        Show(Body, modelName);
        Show(_armEntityItem, toolModelName);
        Show(_resAnimEntityItem, resCollectAniModelName);
        if (!string.IsNullOrEmpty(resDropAniModelName))
            _resDropAniModelName = resDropAniModelName;
        // Comes after the new type is stored, because Kind picks the effects by it.
        ResetGatherEffect();

        static void Show(ModelEntityItem? part, string? name)
        {
            if (!string.IsNullOrEmpty(name))
                part?.ShowModel(name, null);
        }
    }

    public override void SetDir(Vector3 dir, bool forceUpdate)
    {
        // Kept at the length it is given. DropItems and PointAhead multiply it by world distances,
        // which hold only for a vector of length 1.
        _currentDir = dir;
        SetRotation(Quaternion.LookRotation(dir), forceUpdate);
    }

    public override Vector3 GetDir() => (GetRotation() * Vector3.Forward).Normalized;

    /// <summary>A ship has no work of its own: it is told by name what to do.</summary>
    public override void DoAction(bool isLoop)
    {
    }

    /// <param name="partType">An <see cref="E_ShipPartType"/>.</param>
    public override void DoPartAction(
        int partType, string actionName, bool isOneTime, string? audioEvent, float playAudioTime, int audioRepeatCount, float audioDurationTime)
    {
        _resAnimEntityItem?.PlayAnimator(actionName, 0);
        switch ((E_ShipPartType)partType)
        {
            case E_ShipPartType.Cargo:
                _resAnimEntityItem?.PlayAnimator(actionName, 0, 1, isOneTime, playAudioTime, audioEvent, audioRepeatCount, null, audioDurationTime);
                break;
            case E_ShipPartType.Arm:
                Action? again = null;
                if (actionName == Gather)
                {
                    // Things are sent once for each call, while the effects start now and again
                    // whenever the animator calls back.
                    DropItems();
                    again = PlayEffects;
                    PlayEffects();
                }
                _armEntityItem?.PlayAnimator(actionName, 0, 1, isOneTime, playAudioTime, audioEvent, audioRepeatCount, again);
                break;
        }
    }

    public override bool GetBindSlotMatrix(string bindSlot, out Matrix4x4 matrix)
    {
        // Set for a ship without cargo, where the call below is skipped; null == true then gives
        // false.
        matrix = Matrix4x4.Identity;
        return _resAnimEntityItem?.GetBoneSlotTransform(bindSlot, out matrix) == true;
    }

    public override void Stop()
    {
        // The base class sets only the body to idle; the arm has an animator of its own.
        base.Stop();
        _armEntityItem?.PlayAnimator(Idle, 0);
    }

    public override void SetActive(bool active)
    {
        base.SetActive(active);
        if (_armEntityItem is not null)
            _armEntityItem.Activate = active;
        if (_resAnimEntityItem is not null)
            _resAnimEntityItem.Activate = active;
        // Hidden effects aren't stopped: their time advances only in OnUpdateBonePart, which also
        // shows them again.
        if (!active)
            _resCollectionParticles.ForEach(particle => particle.Hide());
    }

    public override void Destroy()
    {
        base.Destroy();
        Remove(ref _armEntityItem);
        Remove(ref _resAnimEntityItem);
        foreach (var (id, flies) in _resEntityItemDic)
        {
            // Those marked false have already been removed by their AnimEndCallBack.
            if (flies)
                _gpuSkinMgr?.RemoveResCollectEntity(id);
        }
        _resEntityItemDic.Clear();
    }

    /// <summary>
    /// Neither the way nor the action's name makes a difference, as a ship has one way of moving
    /// and one speed for both.
    /// </summary>
    private protected override void BeginWay(MoveWay way, string? actionName)
    {
        Body?.PlayAnimator("Run", 0);
        _armEntityItem?.PlayAnimator("Move", 0);
    }

    /// <summary>
    /// Makes an entity and hangs it on a bone of the body. It isn't removed along with the body by
    /// number, so Destroy passes it to Remove.
    /// </summary>
    private ModelEntityItem? MakePart(string model, string state, string bone)
    {
        if (_gpuSkinMgr is null)
            return null;
        var part = _gpuSkinMgr.CreateModelEntity();
        (part.IsPlayer, part.IsLightShadow, part.IsCheckHeight) = (false, false, IsCheckHeight);
        part.ShowModel(model, null);
        part.Activate = true;
        part.PlayAnimator(state, 0);
        part.SetObjectFloatParam(1);
        Body?.SkinObj?.AddBonePart(bone, part);
        return part;
    }

    /// <summary>
    /// Takes the field by reference, so that it is null afterwards and later calls on the part do
    /// nothing.
    /// </summary>
    private void Remove(ref ModelEntityItem? part)
    {
        if (part is not null)
            _gpuSkinMgr?.RemoveModelEntity(part.GetHashCode());
        part = null;
    }

    private void ResetGatherEffect()
    {
        if (!_resAnimData)
            return;
        // Each effect is detached while ParentItem still names its old parent; SetParticleData
        // below overwrites that.
        foreach (var particle in _resCollectionParticles)
            particle.ParentItem?.SkinObj?.RemoveBonePart(particle);
        var wanted = Kind?.EffectDataList ?? [];
        // Going from a type with two effects to one with a single effect, slot 0 is set up anew
        // and slot 1 stays in the list, detached.
        for (var i = 0; i < wanted.Count; i++)
        {
            if (i == _resCollectionParticles.Count)
                _resCollectionParticles.Add(new ResCollectionParticle());
            var parent = wanted[i].BoneParentType switch
            {
                E_ShipPartType.Cargo => _resAnimEntityItem,
                E_ShipPartType.Arm => _armEntityItem,
                _ => Body,
            };
            _resCollectionParticles[i].SetParticleData(wanted[i].ParticleName, wanted[i].ParticleDurationTime, parent);
            parent?.SkinObj?.AddBonePart(wanted[i].BoneName, _resCollectionParticles[i]);
        }
    }

    private void PlayEffects()
    {
        // There may be more than this ship's type has.
        for (var i = 0; i < Math.Min(Kind?.EffectDataList.Count ?? 0, _resCollectionParticles.Count); i++)
            _resCollectionParticles[i].Play();
    }

    private void DropItems()
    {
        if (_gpuSkinMgr is not { } crowds || Body is not { } body)
            return;
        // Worked out once for the whole swarm: a ship that moves on or turns doesn't take the
        // target with it.
        var target = body.Position - _currentDir * IntakeDistance;
        for (var i = 0; i < _resParticleCount * _batchTimes; i++)
        {
            // With the defaults, i = 7 is batch 1, place 2, and starts after 1 * 0.5 + 0.3 + 2 *
            // 0.06 = 0.92 seconds. A count of 0 per batch can't divide by zero here, because the
            // loop then doesn't run.
            var (batch, place) = (i / _resParticleCount, i % _resParticleCount);
            var item = crowds.CreateResCollectEntity(false);
            // Declared inside the loop, so each callback below holds the number of its own thing.
            var id = item.GetHashCode();
            _resEntityItemDic[id] = true;
            item.IsCheckHeight = false;
            item.ShowModel(_resDropAniModelName, null);
            item.Scale = Vector3.One;
            item.Position = PointAhead(body.Position);
            item.Rotation = Quaternion.Euler(Between(_resRotationMin, _resRotationMax));
            item.AnimEndCallBack = () =>
            {
                _resEntityItemDic[id] = false;
                crowds.RemoveResCollectEntity(id);
            };
            item.SetEntityMoveInfo(
                target, batch * _gatherActionTime + _delayTime + place * _intervalTime, false, Quaternion.Identity, _height, _durationTime,
                _curveXZ, _curveY, _curveScale, GameRandom.Range(_resScaleMin, _resScaleMax));
        }
    }

    /// <summary>
    /// With the defaults, a point 25 to 50 units away, up to 60 degrees to either side of the
    /// ship's direction. The turn is about the vertical axis only.
    /// </summary>
    private Vector3 PointAhead(Vector3 from)
    {
        var turn = Quaternion.Euler(0, GameRandom.Range(-_angleRange, _angleRange), 0);
        return from + turn * _currentDir * (_radiusRange * GameRandom.Range(0.5f, 1f));
    }

    /// <summary>
    /// Draws each axis separately, so the angles don't keep to a line between the two limits.
    /// </summary>
    private static Vector3 Between(Vector3 min, Vector3 max) =>
        new(GameRandom.Range(min.x, max.x), GameRandom.Range(min.y, max.y), GameRandom.Range(min.z, max.z));
}
