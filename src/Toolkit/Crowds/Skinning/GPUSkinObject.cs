using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Quarn.Base;

namespace Game.GPUSkinning;

/// <summary>Something that hangs on a bone of a figure in a crowd.</summary>
public interface ISkinBonePart : IClear
{
    void OnUpdateBonePart(Vector3 worldPos, Quaternion worldRot, Vector3 worldScale);
}

/// <summary>One figure of a crowd as it is drawn: where it stands and which moment of which movement it shows. It has no scene object.</summary>
public partial class GPUSkinObject : IClear
{
    private const float TerrainDepth = 1000, SameRotation = 0.999999f, LastMoment = 0.01f;

    private bool _isDirty;
    private SkinnedMeshAnimation? _skinnedInfo;
    private GameObject? _objMeshInfo;
    private Vector3 _position, _posOffset;
    private Quaternion _rotation = Quaternion.Identity;

    /// <summary>How it is drawn. Many small turns must add up until they are seen.</summary>
    private Quaternion placedRotation = Quaternion.Identity;
    private Vector3 _scale = Vector3.One;
    private Matrix4x4 _worldmatrix = Matrix4x4.Identity;
    private string _curAnimationName = "";
    private int _curAnimatorNameId;
    private bool _isOneTime;
    private float _animatorTime, _animatorLen;
    private bool _isHeightOffset = true;
    private Action? _oneTimeCallback;

    public SkinnedMeshAnimation? SkinnedInfo => _skinnedInfo;

    public GameObject? ObjMeshInfo => _objMeshInfo;

    /// <summary>Whether it stands on the ground, whatever its own height.</summary>
    public bool IsHeightOffset
    {
        set
        {
            _isDirty |= _isHeightOffset != value;
            _isHeightOffset = value;
        }
    }

    /// <summary>Chooses among the materials of each sub-mesh.</summary>
    public int MatType { get; set; }

    public int RenderLayer => _skinnedInfo ? _skinnedInfo.RenderLayer : 0;

    public bool IsDirty => _isDirty;

    public int AnimatorNameId => _curAnimatorNameId;

    /// <summary>Seconds since the movement began.</summary>
    public float AnimatorTime => _animatorTime;

    public float AnimatorLen => _animatorLen;

    /// <summary>Whether it moves on.</summary>
    public bool Activate { get; set; }

    public string AnimatorName
    {
        get => _curAnimationName;
        set
        {
            _curAnimationName = value;
            _curAnimatorNameId = GPUSkinningManager.GetNameId(value);
        }
    }

    public Vector3 Position
    {
        get => _position;
        set => Set(ref _position, value);
    }

    /// <summary>Added last, above the ground too.</summary>
    public Vector3 PosOffset
    {
        get => _posOffset;
        set => Set(ref _posOffset, value);
    }

    public Vector3 Scale
    {
        get => _scale;
        set => Set(ref _scale, value);
    }

    public Quaternion Rotation
    {
        get => _rotation;
        set
        {
            _isDirty |= !(Quaternion.Dot(value, placedRotation) > SameRotation);
            _rotation = value;
        }
    }

    public Matrix4x4 Worldmatrix
    {
        get
        {
            if (_isDirty)
                Place();
            return _worldmatrix;
        }
    }

    public void Init(SkinnedMeshAnimation? skinInfo)
    {
        _skinnedInfo = skinInfo;
        FindBonesAgain();
    }

    public void Init(object? objectInfo) => _objMeshInfo = objectInfo as GameObject;

    /// <param name="isOneTime">It stops at the end; else it begins anew and calls back each time.</param>
    /// <param name="audioPlayTime">Seconds into the movement at which the sound is heard.</param>
    /// <param name="audioRepeatCount">How many rounds have the sound; below 0 all.</param>
    /// <param name="audioDurationTime">Seconds after which it may be heard again within a round; 0 or less: once a round.</param>
    public void AnimatorPlay(
        string state,
        float time,
        bool isOneTime = false,
        float audioPlayTime = -1,
        string? audioEventName = null,
        int audioRepeatCount = -1,
        Action? oneTimeCallback = null,
        float audioDurationTime = -1)
    {
        SetCue(audioPlayTime, audioEventName, audioRepeatCount, audioDurationTime);
        _oneTimeCallback = oneTimeCallback;
        (_isOneTime, Activate, AnimatorName) = (isOneTime, true, state);
        (_animatorTime, _animatorLen) = (time, 0);
        if (!_skinnedInfo)
            return;
        foreach (var part in _skinnedInfo.Parts)
        {
            if (part?.GetAnimationIndexByNameId(_curAnimatorNameId) is >= 0 and var index)
                _animatorLen = Math.Max(_animatorLen, part.GPUAnimations[index]!.Length);
        }
        if (_animatorLen == 0)
            GPUSkinningManager.TellOnce($"The model \"{_skinnedInfo.Name}\" has no movement \"{state}\"");
    }

    /// <summary>A time outside of the movement is ignored.</summary>
    public void SetAnimatorTime(float time)
    {
        if (time >= 0 && time <= _animatorLen)
            _animatorTime = time;
    }

    public void Update(float deltaTime)
    {
        if (!Activate || !_skinnedInfo)
            return;
        UpdateCue(deltaTime);
        _animatorTime += deltaTime;
        if (_animatorTime > _animatorLen)
        {
            if (_isOneTime)
            {
                Activate = false;
                _animatorTime = _animatorLen - LastMoment;
                return;
            }
            _audioIsPlay = false;
            _animatorTime -= _animatorLen;
            _oneTimeCallback?.Invoke();
        }
        if (m_vBoneParts is { Count: > 0 })
            UpdateBoneParts();
    }

    /// <summary>The first mesh that knows the present movement; else the last one with -1.</summary>
    public void GetCurrentSkinMeshData(out SkinnedMeshAnimationData? skinnedMeshData, out int index)
    {
        (skinnedMeshData, index) = (null, -1);
        if (!_skinnedInfo)
            return;
        foreach (var part in _skinnedInfo.Parts)
        {
            if (part is null)
                continue;
            skinnedMeshData = part;
            index = part.GetAnimationIndexByNameId(_curAnimatorNameId);
            if (index >= 0)
                return;
        }
    }

    public void Clear()
    {
        (_skinnedInfo, _objMeshInfo) = (null, null);
        (_position, _posOffset, _scale) = (Vector3.Zero, Vector3.Zero, Vector3.One);
        _rotation = placedRotation = Quaternion.Identity;
        (_worldmatrix, _isDirty) = (Matrix4x4.Identity, false);
        (_animatorTime, _animatorLen, _curAnimationName, _curAnimatorNameId) = (0, 0, "", -1);
        (Activate, _isOneTime, MatType, _isHeightOffset) = (false, false, 0, false);
        SetCue(-1, null, -1, -1);
        ClearBoneParts();
        _oneTimeCallback = null;
    }

    private void Set(ref Vector3 field, Vector3 value)
    {
        _isDirty |= !field.Equals(value);
        field = value;
    }

    private void Place()
    {
        var place = _position;
        if (_isHeightOffset)
            SceneTerrainUtil.GetTerrainHeight(place, out place.y, TerrainDepth);
        _worldmatrix = Matrix4x4.TRS(place + _posOffset, _rotation, _scale);
        (placedRotation, _isDirty) = (_rotation, false);
    }
}
