using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Resources;
using GameApp.Audio;

namespace GameApp.Battle;

/// <summary>How a skill is seen.</summary>
public enum SkillShowType
{
    None = 0,

    /// <summary>Flies straight on, up to a distance.</summary>
    LineBullet = 1,

    /// <summary>Flies to somebody who may move.</summary>
    TrackBullet = 2,
    PosBullet = 3,

    /// <summary>Stands at its start and faces its aim.</summary>
    LineArea = 4,

    /// <summary>Stays with somebody.</summary>
    TrackArea = 5,
    PosArea = 6,

    /// <summary>Reaches from one to another.</summary>
    LineScale = 7,

    /// <summary>Stands before its caster.</summary>
    LineSelf = 8,
}

/// <summary>
/// The sight of one skill, with a clock of its own that runs as fast as the fight and the skill do. It ends when it arrives, when its
/// time is over, or when its effect is missing.
/// </summary>
public partial class BattleSkillEntity : Behaviour
{
    /// <summary>The length of a grid step.</summary>
    public const float GridSize = BattleRoleEntity.GridSize;

    /// <summary>Carries the effect. A bullet's path moves it.</summary>
    public Transform? root;
    public AudioBattle? audio;

    /// <summary>Set up and not ended.</summary>
    private bool bInit;

    private bool _bOver;
    private int _id;
    private string _resName = "";
    private SkillShowType _showType;

    /// <summary>Whom it follows, or where it begins if it reaches from one to another.</summary>
    private Transform? _target;

    /// <summary>Whose height counts at its end, or where it ends if it reaches from one to another.</summary>
    private Transform? _yTarget;

    private Vector3 _targetPos, _startPos, _calcEndPos;

    /// <summary>In grid steps.</summary>
    private float _maxDistance;

    /// <summary>When it ends, on its own clock; 0 for never.</summary>
    private float _lifeTime;

    private Action<GameObject>? _loadCb;
    private Action? _completedCb;
    private BattleBulletPath? _path;
    private GameObject? _obj;
    private SkillCollect? _skillCollect;
    private readonly List<Director> _playableDirectorList = [];

    /// <summary>How fast the effect's parts are without a skill.</summary>
    private readonly List<(Animator Animator, float Speed)> animatorSpeeds = [];
    private readonly List<(ParticleSystem Particles, float Speed)> particleSpeeds = [];
    private EffectUVAdapt? _effectUvAdapt;

    /// <summary>Its clock, in seconds.</summary>
    private float _crossTime;

    private float _worldSpeed = 1, _skillSpeed = 1;

    /// <summary>In grid steps per second.</summary>
    private float _moveSpeed = 1;

    /// <summary>How long the effect is without stretching, in grid steps.</summary>
    private float _effectLength;

    private float _scale = 1, _heightOffset;
    private bool _isASync = true;

    /// <summary>Grows with each <see cref="Clear"/>: what was asked for before goes back.</summary>
    private int life;

    /// <summary>The effect. Still known once the view has been destroyed.</summary>
    internal string ResName => _resName;

    private bool _bBullet => _showType is SkillShowType.LineBullet or SkillShowType.TrackBullet or SkillShowType.PosBullet;

    private bool _bFollow => _showType is SkillShowType.TrackBullet or SkillShowType.TrackArea;

    private float Speed => _worldSpeed * _skillSpeed;

    public void Init(
        int id, string resName, string? audioName, SkillShowType showType, Transform? target, Transform? yTarget, Vector3 startPos, Vector3 targetPos,
        float worldSpeed, float maxDistance, float lifeTime, float startTime, float moveSpeed, float scale, float len, BattleBulletPath? path,
        Action<GameObject>? loadCb, Action? completedCb, float actionSpeed, bool isASync, float heightOffset)
    {
        (_id, _resName, _showType, _target, _yTarget) = (id, resName ?? "", showType, target, yTarget);
        (_startPos, _targetPos, _maxDistance, _moveSpeed, _path) = (startPos, targetPos, maxDistance, moveSpeed, path);
        (_crossTime, _lifeTime, _worldSpeed, _skillSpeed) = (startTime, lifeTime, worldSpeed, actionSpeed);
        (_scale, _effectLength, _heightOffset, _isASync) = (scale, len, heightOffset, isASync);
        (_loadCb, _completedCb) = (loadCb, completedCb);
        // Who is to fly to nobody has arrived.
        _calcEndPos = startPos;
        (bInit, _bOver) = (true, false);
        if (root)
            root.Reset();
        CalcEndPos();
        TurnTo();
        SetScale(scale, len);
        AudioPlay(audioName);
        CreateAsset();
    }

    /// <summary>Gives the effect back, and calls nobody.</summary>
    public void Clear()
    {
        life++;
        AudioStop(true);
        (bInit, _bOver, _id, _resName, _showType) = (false, false, 0, "", SkillShowType.None);
        _worldSpeed = _moveSpeed = _skillSpeed = _scale = 1;
        RestoreSpeeds();
        Borrowed.Return(_obj);
        (_obj, _skillCollect, _effectUvAdapt) = (null, null, null);
        _playableDirectorList.Clear();
        (_target, _yTarget, _path, _loadCb, _completedCb) = (null, null, null, null, null);
        _targetPos = _startPos = _calcEndPos = Vector3.Zero;
        _crossTime = _lifeTime = _maxDistance = _effectLength = _heightOffset = 0;
    }

    public bool CheckOver() => _bOver;

    public void Break()
    {
        if (!_bOver)
            Over();
    }

    public void Over()
    {
        (bInit, _bOver) = (false, true);
        _completedCb?.Invoke();
        // The callback may have cleared all skills, and this view may show another one by now.
        if (_bOver)
            SkillMgr.Instance.RemoveSkill(_id);
    }

    public void SetWorldSpeed(float value)
    {
        if (MathF.Abs(value - _worldSpeed) < 0.01f)
            return;
        _worldSpeed = value;
        RefreshSkillCollectSpeed();
    }

    public void SetSkillSpeed(float value)
    {
        if (MathF.Abs(value - _skillSpeed) < 0.001f)
            return;
        _skillSpeed = value;
        RefreshSkillCollectSpeed();
    }

    /// <summary>Makes the effect's parts as fast as the skill.</summary>
    public void RefreshSkillCollectSpeed()
    {
        if (!_skillCollect)
            return;
        foreach (var animator in _skillCollect.animatorList ?? [])
        {
            if (animator)
                animator.Speed = Speed;
        }
        foreach (var particles in _skillCollect.particleSystemList ?? [])
        {
            if (particles)
                particles.SimulationSpeed = Speed;
        }
    }

    /// <summary>Before the effect is there the event is only named, and heard when it comes.</summary>
    public void AudioPlay(string? eventName)
    {
        if (!audio)
            return;
        if (_obj)
            audio.Play(eventName);
        else
            audio.SetEvent(eventName);
    }

    public void AudioStop(bool bClear)
    {
        if (audio)
            audio.Stop(bClear);
    }

    public void AudioRePlay()
    {
        if (audio)
            audio.RePlay(false);
    }

    public void CreateAsset()
    {
        if (!bInit || _bOver || _obj)
            return;
        var asked = life;
        Borrowed.Ask(_resName, _isASync, effect =>
        {
            if (asked != life || !bInit || !root)
            {
                Borrowed.Return(effect);
                return;
            }
            effect.SetActive(true);
            Borrowed.Hang(effect, root);
            effect.Transform.LocalPosition = new Vector3(0, _heightOffset, 0);
            _obj = effect;
            _effectUvAdapt = effect.GetComponent<EffectUVAdapt>();
            CreateAssetInit();
        }, () =>
        {
            if (asked == life && bInit)
                CreateAssetInit();
        });
    }

    /// <summary>The effect has come, or never will.</summary>
    public void CreateAssetInit()
    {
        if (!_obj)
        {
            Over();
            return;
        }
        GameObject.SetActive(true);
        AudioRePlay();
        CollectMotionComponent();
        ClearTrail();
        RefreshSkillCollectSpeed();
        _loadCb?.Invoke(_obj);
    }

    /// <summary>Finds the timelines that run on the skill's clock.</summary>
    public void CollectMotionComponent()
    {
        _skillCollect = _obj ? _obj.GetComponent<SkillCollect>() : null;
        if (!_skillCollect)
            return;
        foreach (var animator in _skillCollect.animatorList ?? [])
        {
            if (animator)
                animatorSpeeds.Add((animator, animator.Speed));
        }
        foreach (var particles in _skillCollect.particleSystemList ?? [])
        {
            if (particles)
                particleSpeeds.Add((particles, particles.SimulationSpeed));
        }
        if (_skillCollect.unionPrefab)
        {
            foreach (var bind in _skillCollect.unionPrefab.timeLineBindList)
                Add(bind ? bind.Director : null);
        }
        else if (_skillCollect.timelineDynamicBind)
        {
            Add(_skillCollect.timelineDynamicBind.Director);
        }
        else
        {
            foreach (var director in _skillCollect.playableDirectorList ?? [])
                Add(director);
        }

        void Add(Director? director)
        {
            if (director)
                _playableDirectorList.Add(director);
        }
    }

    /// <summary>Others borrow the same effects, and may not know of speeds.</summary>
    private void RestoreSpeeds()
    {
        foreach (var (animator, speed) in animatorSpeeds)
        {
            if (animator)
                animator.Speed = speed;
        }
        foreach (var (particles, speed) in particleSpeeds)
        {
            if (particles)
                particles.SimulationSpeed = speed;
        }
        animatorSpeeds.Clear();
        particleSpeeds.Clear();
    }

    public void ClearTrail()
    {
        if (_skillCollect)
            _skillCollect.ClearTrail();
    }

    protected override void LateUpdate()
    {
        if (!bInit || !_obj)
            return;
        foreach (var director in _playableDirectorList)
        {
            if (!director)
                continue;
            director.Time = _crossTime;
            director.Evaluate();
        }
    }

    protected override void OnDestroy()
    {
        var effect = _resName;
        Clear();
        (_resName, _bOver) = (effect, true);
    }
}

/// <inheritdoc/>
public class OpenBattleSkillEntity : BattleSkillEntity;
