using System;
using Brimhold.Engine;

namespace GameApp.Battle;

// Where the skill is on its clock.
public partial class BattleSkillEntity
{
    /// <summary>Who comes so near has arrived.</summary>
    private const float ArrivalDistance = 0.2f;

    /// <summary>The part of its way that is behind a bullet, 0 to 1.</summary>
    private float _movePer;

    /// <summary>Where the bullet's path has put it beside its line.</summary>
    private Vector3 _moveTemp;

    /// <summary>The length of a grid step on the way there; zero when there is no way.</summary>
    public static Vector3 StraightMotion(Vector3 startPos, Vector3 endPos) => (endPos - startPos).Normalized * GridSize;

    /// <summary>Finds out where its end is now. When somebody has gone, it stays where he was.</summary>
    public void CalcEndPos()
    {
        if (_showType == SkillShowType.LineScale)
        {
            if (_target && _yTarget)
                (_startPos, _targetPos) = (_target.Position, _yTarget.Position);
            return;
        }
        if (_bFollow)
        {
            if (!_target)
                return;
            _calcEndPos = _target.Position;
        }
        else
        {
            _calcEndPos = _targetPos;
        }
        if (_yTarget)
            _calcEndPos.y = _yTarget.Position.y;
    }

    public void TurnTo()
    {
        if (!bInit)
            return;
        switch (_showType)
        {
            case SkillShowType.TrackArea or SkillShowType.PosArea:
                break;
            case SkillShowType.TrackBullet:
                Transform.Forward = _calcEndPos - Transform.Position;
                break;
            case SkillShowType.LineScale when _target && _yTarget:
                Transform.Forward = _yTarget.Position - _target.Position;
                break;
            default:
                Transform.Forward = _targetPos - _startPos;
                break;
        }
    }

    /// <param name="len">How long the effect is without stretching, in grid steps; 0 doesn't stretch it.</param>
    public void SetScale(float value, float len)
    {
        _scale = value;
        if (_showType == SkillShowType.TrackArea)
        {
            Transform.LocalScale = Vector3.One;
            return;
        }
        if (len == 0 || _showType != SkillShowType.LineScale)
        {
            Transform.LocalScale = new Vector3(value, value, value);
            return;
        }
        var distance = _target && _yTarget ? Vector3.Distance(_target.Position, _yTarget.Position) : Vector3.Distance(_targetPos, _startPos);
        var stretch = MathF.Max(distance / GridSize / len, 1);
        Transform.LocalScale = new Vector3(value, value, stretch * value);
        if (_target)
            Transform.LocalPosition = _target.Position;
        if (_effectUvAdapt)
            _effectUvAdapt.UpdateEffectUVTiling(stretch);
    }

    /// <summary>Moves a bullet aside from its line as its path says.</summary>
    public void RunPath()
    {
        if (!_bBullet || _path is null || !root || !_path.isMove)
            return;
        RefreshMovePer();
        var time = _path.isPer ? _movePer : _path.isLoop && _crossTime > _path.totalTime ? _crossTime - _path.totalTime : _crossTime;
        _moveTemp = new Vector3(_path.moveX.Evaluate(time), _path.moveY.Evaluate(time), _path.moveZ.Evaluate(time));
        root.LocalPosition = _moveTemp;
    }

    public void RefreshMovePer()
    {
        var (done, whole) = _showType switch
        {
            SkillShowType.LineBullet => (_moveSpeed * _crossTime, _maxDistance),
            SkillShowType.TrackBullet => (Vector3.Distance(_startPos, Transform.Position), Vector3.Distance(_startPos, _target ? _target.Position : _calcEndPos)),
            SkillShowType.PosBullet => (Vector3.Distance(_startPos, Transform.Position), Vector3.Distance(_startPos, _targetPos)),
            _ => (0, 1),
        };
        _movePer = done < whole ? done / whole : 1;
    }

    /// <summary>From here on, its end is where somebody who leaves was last.</summary>
    internal void LetGo(Transform leaving)
    {
        CalcEndPos();
        if (_target && _target.IsChildOf(leaving))
            _target = null;
        if (_yTarget && _yTarget.IsChildOf(leaving))
            _yTarget = null;
    }

    /// <summary>One fixed step. <see cref="SkillMgr"/> makes it, since a skill whose effect is still loading is inactive but ages.</summary>
    internal void Step(float seconds)
    {
        if (!bInit || Speed == 0)
            return;
        _crossTime += Speed * seconds;
        if (_bBullet && _obj && !Maths.Approximately(_moveSpeed, 0) && !Maths.Approximately(Speed, 0) && Fly())
        {
            Over();
            return;
        }
        if (_showType == SkillShowType.LineScale)
        {
            CalcEndPos();
            TurnTo();
            SetScale(_scale, _effectLength);
        }
        if (_lifeTime > 0 && _crossTime > _lifeTime)
            Over();
    }

    /// <summary>Puts the bullet where its clock says, however late its effect has come.</summary>
    /// <returns>whether it has arrived</returns>
    private bool Fly()
    {
        CalcEndPos();
        var before = root ? root.Position : default;
        var travelled = _moveSpeed * _crossTime;
        var way = StraightMotion(_startPos, _calcEndPos) * travelled;
        if (_showType == SkillShowType.LineBullet)
        {
            Transform.Position = _startPos + way;
            if (travelled >= _maxDistance)
                return true;
        }
        else
        {
            var left = _calcEndPos - (_startPos + way);
            if (left.Length < ArrivalDistance || Vector3.Dot(left, way) < 0)
            {
                Transform.Position = _calcEndPos;
                return true;
            }
            Transform.Position = _startPos + way;
            if (_showType == SkillShowType.TrackBullet)
                TurnTo();
        }
        RunPath();
        if (_path is { isMove: true, isRotation: true } && root)
            FaceWay(root, before);
        return false;
    }

    /// <summary>The bullet itself stays level, so that its path rises and falls upright.</summary>
    private void FaceWay(Transform body, Vector3 before)
    {
        var way = body.Position - before;
        var level = Transform.Forward;
        level.y = 0;
        Transform.Forward = level.Normalized;
        body.Forward = way.Normalized;
    }
}
