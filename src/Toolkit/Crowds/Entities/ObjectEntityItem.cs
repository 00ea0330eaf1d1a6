using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Game.GPUSkinning;
using Quarn.Base;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Crowds;

public enum ObjectEntityType
{
    Object = 0,
    Model = 1,
    Battle = 2,
}

/// <summary>
/// A thing of the world that isn't worth a scene object of its own: a soldier, a worker, a piece of road. Usually it is one of many that
/// are drawn together; where that is off it borrows an object from the pool. <see cref="GPUSkinningManager"/> makes, updates and ends it.
/// </summary>
public partial class ObjectEntityItem : IClear, IUpdate, ISkinBonePart
{
    private const int LastTicket = 65536;
    private const float SlowestSpeed = 0.01f, SameSpeed = 0.001f;

    private static int HASHCODE_TICKET = 1;

    public ObjectEntityType ObjectType;
    public bool IsPlayer;
    public bool IsLightShadow;

    private GPUSkinObject? _skinnedObj;
    private GameObject? _obj;
    private Animator? _animator;
    private string _stateName = "";
    private float _stateTime, _stateSpeed = 1;
    private ObjectEntityItem? _child;
    private Vector3 _childPosOffset;
    private GPUSkinningManager? _gpuSkinMgr;
    private int _hashId, _nameId = -1, _lastNameId = -1;
    private string _name = "";
    private protected bool _bUseSkinMesh;
    private bool _bRun;
    private int ticket;

    /// <summary>Whether it is drawn together with its like, without an object of its own.</summary>
    public bool useGPUSkin { get; set; } = true;

    public bool useGPUInstancing { get; set; }

    /// <summary>Whether its model moves.</summary>
    public bool useSkinMesh => _bUseSkinMesh;

    /// <summary>What its material makes of it is up to the shader; 1 is the usual look.</summary>
    public float floatPropertyValue { get; set; } = 1;

    public Vector4 vectorPropertyValue { get; set; } = new(1, 1, 1, 1);

    /// <summary>Seconds until the scripts are told.</summary>
    public float CountDown { get; private set; }

    public int NameId => _nameId;

    /// <summary>Grows with each model that it is to show, so that late answers find out whether they still concern the same thing.</summary>
    public int Ticket => ticket;

    /// <summary>The number of the model that it showed before.</summary>
    public int LastNameId => _lastNameId;

    public GPUSkinObject? SkinObj => _skinnedObj;

    /// <summary>The figure on whose bone it hangs.</summary>
    internal GPUSkinObject? Bearer { get; set; }

    /// <summary>null when no game runs: whoever still holds an entity then can do no harm with it.</summary>
    public GPUSkinningManager? GpuSkinMgr => _gpuSkinMgr ??= IoCRepository.Instance.Get<GPUSkinningManager>();

    /// <summary>The name of its model.</summary>
    public string Name
    {
        get => _name;
        set
        {
            _lastNameId = _nameId;
            _name = value;
            _nameId = GPUSkinningManager.GetNameId(value);
            GpuSkinMgr?.RenderChange(GetHashCode());
        }
    }

    /// <summary>The number by which the manager and the scripts know it. It keeps it in the pool.</summary>
    public override int GetHashCode() => _hashId != 0 ? _hashId : _hashId = HASHCODE_TICKET++;

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    public virtual void Init(bool bUseGpuSkin, bool bUseGpuInstancing)
    {
        ObjectType = ObjectEntityType.Object;
        (useGPUSkin, useGPUInstancing, _bUseSkinMesh) = (bUseGpuSkin, bUseGpuInstancing, false);
        SetSpeed(1);
    }

    /// <param name="parent">For an object of its own.</param>
    public void ShowModel(string name, Transform? parent)
    {
        if (useGPUSkin && _bUseSkinMesh)
            name += "_Skinning";
        if (_name.Length > 0 && _name == name)
            return;
        Name = name;
        _bRun = true;
        ticket = ticket < LastTicket ? ticket + 1 : 0;
        if (useGPUSkin)
            ShowInCrowd(name);
        else
            RequestObject(name, parent);
        CheckRenderShow();
        CheckUpdate();
    }

    /// <param name="normalTime">Where it begins: seconds in a crowd, else a part of the whole.</param>
    /// <param name="isOneTime">This and all that follows only counts in a crowd, see <see cref="GPUSkinObject.AnimatorPlay"/>.</param>
    public void PlayAnimator(
        string state,
        float normalTime,
        float actionSpeed = 1,
        bool isOneTime = false,
        float playAudioTime = -1,
        string? audioEventName = null,
        int audioRepeatCount = -1,
        Action? oneTimeCallback = null,
        float audioDurationTime = -1)
    {
        CountDown = 0;
        SetSpeed(actionSpeed);
        if (InCrowd is { } figure && _bUseSkinMesh)
        {
            figure.AnimatorPlay(state, normalTime, isOneTime, playAudioTime, audioEventName, audioRepeatCount, oneTimeCallback, audioDurationTime);
            return;
        }
        // For the object that is still to come, and for jumps within the movement.
        (_stateName, _stateTime) = (state, normalTime);
        if (_obj)
            Animator?.Play(state, 0, normalTime);
    }

    public void SetActionTime(float time)
    {
        if (InCrowd is { } figure && _bUseSkinMesh)
            figure.SetAnimatorTime(time);
        else if (_obj)
            Animator?.Play(_stateName, 0, time);
        else
            _stateTime = time;
    }

    /// <summary>How fast its time runs; next to nothing holds it still.</summary>
    public void SetSpeed(float value)
    {
        if (MathF.Abs(value - _stateSpeed) < SameSpeed)
            return;
        _stateSpeed = value;
        if (_obj && Animator is { } animator)
            animator.Speed = value;
    }

    /// <summary>How many movements its model has.</summary>
    public int GetActionCount() => Actions.Length;

    /// <param name="length">Seconds.</param>
    public bool GetAction(int index, out string action, out float length, out bool loop)
    {
        (action, length, loop) = ("", 0, false);
        var actions = Actions;
        if ((uint)index >= (uint)actions.Length || actions[index] is not { } found)
            return false;
        (action, length, loop) = (found.Name, found.Length, found.IsLooping);
        return true;
    }

    public void SetCountDown(float time) => CountDown = time;

    public void SetObjectFloatParam(float param)
    {
        floatPropertyValue = param;
        GpuSkinMgr?.ChangeMaterialProperty(GetHashCode());
    }

    public void SetObjectVectorParam(Vector4 param)
    {
        vectorPropertyValue = param;
        GpuSkinMgr?.ChangeMaterialProperty(GetHashCode());
    }

    /// <summary>A second thing that goes where this one goes, made at the first call.</summary>
    public ObjectEntityItem GetChild(bool blightShadow) => _child ??= GpuSkinMgr!.CreateObjectEntity(blightShadow);

    public void SetChildPosOffset(Vector3 offset) => _childPosOffset = offset;

    public void RemoveChild()
    {
        if (_child is not { } child)
            return;
        _child = null;
        GpuSkinMgr?.RemoveObjectEntity(child.GetHashCode());
    }

    public bool GetBoneSlotTransform(string name, out Matrix4x4 worldBonMatrix)
    {
        worldBonMatrix = Matrix4x4.Identity;
        return _skinnedObj is not null && _skinnedObj.GetBoneSlotTransform(name, out worldBonMatrix);
    }

    public void OnUpdateBonePart(Vector3 worldPos, Quaternion worldRot, Vector3 worldScale) => (Position, Rotation, Scale) = (worldPos, worldRot, worldScale);

    public virtual void Update(float deltaTime)
    {
        if (_stateSpeed < SlowestSpeed)
            return;
        var scaled = _stateSpeed * deltaTime;
        InCrowd?.Update(scaled);
        if (CountDown <= 0)
            return;
        CountDown -= scaled;
        if (CountDown <= 0 && Activate)
            GpuSkinMgr?.CallLuaEntityTimeEnd(GetHashCode());
    }

    public virtual void Clear()
    {
        Bearer?.Forget(this);
        Bearer = null;
        // Pools clear what they have just made, too, and then there is nobody to tell.
        if (_name.Length > 0 || IsRenderShow)
        {
            IsRenderShow = false;
            Name = "";
        }
        (_matType, _bActivate, IsPlayer, IsLightShadow, _lastNameId) = (0, false, false, false, -1);
        (_postion, _scale, _rotation) = (Vector3.Zero, Vector3.One, Quaternion.Identity);
        (_bRun, useGPUSkin, useGPUInstancing, _bUseSkinMesh, _isCheckHeight) = (false, true, false, false, true);
        if (_skinnedObj is { } figure)
        {
            _skinnedObj = null;
            ClassPoolMgr.Recycle(figure);
        }
        ReturnObject();
        (_stateName, _stateTime, _stateSpeed) = ("", 0, 1);
        (floatPropertyValue, vectorPropertyValue, CountDown) = (1, new Vector4(1, 1, 1, 1), 0);
        RemoveChild();
        _childPosOffset = Vector3.Zero;
        _gpuSkinMgr = null;
    }

    /// <summary>For whoever clears all at once: the child is left to him.</summary>
    public void ClearByForeach()
    {
        _child = null;
        Clear();
    }

    private GPUSkinObject? InCrowd => useGPUSkin ? _skinnedObj : null;

    private Animator? Animator => _animator ? _animator : _animator = _obj ? _obj.GetComponent<Animator>() : null;

    private ReadOnlySpan<GPUSkinedMeshFrameAnimation?> Actions =>
        _skinnedObj?.SkinnedInfo is { IsDestroyed: false, Parts: [{ } first, ..] } ? first.GPUAnimations : default;

    private void ShowInCrowd(string name)
    {
        Activate = true;
        if (_skinnedObj is null)
        {
            _skinnedObj = ClassPoolMgr.AutoCreate<GPUSkinObject>();
            (_skinnedObj.MatType, _skinnedObj.IsHeightOffset) = (_matType, _isCheckHeight);
            (_skinnedObj.Position, _skinnedObj.Rotation, _skinnedObj.Scale) = (_postion, _rotation, _scale);
        }
        if (_bUseSkinMesh)
            _skinnedObj.Init(GpuSkinMgr?.GetSkinMeshByName(name, _lastNameId));
        else
            _skinnedObj.Init(GpuSkinMgr?.GetObjMeshByName(name));
    }

    private void RequestObject(string name, Transform? parent)
    {
        ReturnObject();
        var asked = ticket;
        Pool?.RequestAsset(name, true, asset =>
        {
            if (asset == null)
                return;
            if (ticket == asked && _bRun && asset is GameObject model)
            {
                Take(model, parent);
                return;
            }
            (asset as GameObject).CustomSetActive(false);
            Pool?.RecyleAsset(asset);
        });
    }

    private void Take(GameObject model, Transform? parent)
    {
        model.CustomSetActive(true);
        if (!model.GetComponent<AssetItem>())
            model.AddComponent<AssetItem>();
        if (parent)
            model.Transform.SetParent(parent);
        _obj = model;
        model.Transform.LocalEulerAngles = Vector3.Zero;
        if (Animator is { } animator)
        {
            animator.Speed = _stateSpeed;
            if (_stateName.Length > 0)
                animator.Play(_stateName, 0, _stateTime);
        }
        (Position, Scale, Activate) = (_postion, _scale, true);
    }

    private void ReturnObject()
    {
        if (_obj is { } model)
        {
            model.CustomSetActive(false);
            Pool?.RecyleAsset(model);
        }
        (_obj, _animator) = (null, null);
    }

    private static IAssetPoolService? Pool => IoCRepository.Instance.Get<IAssetPoolService>();
}
