using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace GameApp.Battle;

/// <summary>
/// Shows the skills of a fight: bullets that fly and areas that stand for a while, each under a number that the scripts choose. An unknown
/// number does nothing.
/// </summary>
public partial class SkillMgr : MonoSingleton<SkillMgr>
{
    /// <summary>The length of a grid step.</summary>
    public const float GridSize = BattleRoleEntity.GridSize;

    private const string Template = "BattleSkillPrefab", Paths = "BattleBulletPathCollectAsset";

    /// <summary>Skills hang there when they hang on nobody, a little above the ground.</summary>
    private static GameObject? _skillRoot;

    private readonly Dictionary<int, BattleSkillEntity> _dicEntity = [];
    private readonly Dictionary<int, BattleBulletPath> _pathMap = [];

    /// <summary>Effects of which no second one may be seen.</summary>
    private readonly Dictionary<string, bool> _dictSingleEntity = [];

    /// <summary>Walked in place of the table, which callbacks change.</summary>
    private readonly List<(int Id, BattleSkillEntity Skill)> walked = [];

    private bool _bRun;
    private float _worldSpeed = 1, _scale = 1;

    public BattleSkillEntity? GetSkillEntity(int id) => _dicEntity.TryGetValue(id, out var skill) && skill ? skill : null;

    public bool CheckSkillOver(int id) => GetSkillEntity(id)?.CheckOver() ?? true;

    /// <summary>Ends it now, with its callback.</summary>
    public void BreakSkill(int id) => GetSkillEntity(id)?.Break();

    /// <summary>Takes it away without its callback.</summary>
    public void RemoveSkill(int id)
    {
        if (!_dicEntity.Remove(id, out var skill) || !skill)
            return;
        _dictSingleEntity.Remove(skill.ResName);
        skill.Clear();
        Borrowed.Return(skill.GameObject);
    }

    /// <summary>
    /// Somebody goes back to his pool. What hangs on him would be seen on whoever comes from there next, and what flies to him would
    /// turn to wherever he is then.
    /// </summary>
    internal static void Leave(Transform leaving)
    {
        if (!HasInstance())
            return;
        foreach (var (id, skill) in Instance._dicEntity)
        {
            if (!skill)
                continue;
            if (skill.Transform.IsChildOf(leaving))
                Instance.RemoveSkill(id); // doesn't disturb the walk
            else
                skill.LetGo(leaving);
        }
    }

    public void SetWorldSpeed(float value)
    {
        if (MathF.Abs(value - _worldSpeed) < 0.01f)
            return;
        _worldSpeed = value;
        foreach (var skill in _dicEntity.Values)
        {
            if (skill)
                skill.SetWorldSpeed(value);
        }
    }

    public void SetSkillSpeed(int id, float value) => GetSkillEntity(id)?.SetSkillSpeed(value);

    /// <summary>Makes all skills larger or smaller, also those to come.</summary>
    public void ChangeRootScale(float rate)
    {
        if (Maths.Approximately(rate, _scale))
            return;
        _scale = rate;
        foreach (var skill in _dicEntity.Values)
        {
            if (skill)
                skill.SetScale(rate, 0);
        }
    }

    public void PlayAudio(int id, string? eventName) => GetSkillEntity(id)?.AudioPlay(eventName);

    public void StopAudio(int id) => GetSkillEntity(id)?.AudioStop(true);

    public BattleBulletPath? GetBulletPath(int uid) => _pathMap.GetValueOrDefault(uid);

    /// <summary>Takes all skills away without their callbacks, also one whose callback asks for this.</summary>
    public void Clear()
    {
        foreach (var skill in _dicEntity.Values)
        {
            if (!skill)
                continue;
            skill.Clear();
            Borrowed.Return(skill.GameObject);
        }
        _dicEntity.Clear();
        _dictSingleEntity.Clear();
    }

    public void InitBulletPath()
    {
        _pathMap.Clear();
        var loader = ResourceLoader.Create();
        loader.LoadAsset(Paths, asset =>
        {
            foreach (var path in (asset as BattleBulletPathCollect)?.pathList ?? [])
                _pathMap[path.uid] = path;
        }, ResourceLoadMethod.Sync);
        ResourceLoader.Destroy(loader);
    }

    protected override void OnInit()
    {
        _skillRoot = new GameObject("SkillRoot");
        _skillRoot.Transform.SetParentEX(Transform);
        _skillRoot.Transform.LocalPosition = new Vector3(0, 0.1f, 0);
        _skillRoot.SetLayerRecursively(GameObject.Layer);
        InitBulletPath();
        _bRun = true;
    }

    protected override void OnDispose()
    {
        _bRun = false;
        Clear();
        _pathMap.Clear();
        EngineObject.DestroyNow(_skillRoot);
        _skillRoot = null;
    }

    protected override void FixedUpdate()
    {
        walked.Clear();
        foreach (var (id, skill) in _dicEntity)
            walked.Add((id, skill));
        foreach (var (id, skill) in walked)
        {
            if (skill)
                skill.Step(Time.FixedStep);
            else
                Forget(id, skill);
        }
    }

    /// <summary>It has ended with the scene object that it hung on.</summary>
    private void Forget(int id, BattleSkillEntity ended)
    {
        if (_dicEntity.TryGetValue(id, out var known) && ReferenceEquals(known, ended))
            _dicEntity.Remove(id);
        _dictSingleEntity.Remove(ended.ResName);
    }
}
