using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace GameApp.Battle;

// The kinds of skills. Distances that scripts give are in thousandths of a grid step, speeds in grid steps per second of the skill's own
// clock, and every modelScale is accepted and has no effect: all skills have the scale of ChangeRootScale.
public partial class SkillMgr
{
    /// <param name="offsetPos">Aside from the start, as seen along the aim.</param>
    /// <param name="startOffset">How far towards the aim it starts.</param>
    /// <param name="maxDistance">In grid steps; it doesn't stop at its aim.</param>
    /// <param name="startTime">Where its clock begins.</param>
    /// <param name="path">The number of a <see cref="BattleBulletPath"/>.</param>
    public void CreateLineBullet(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 targetPos, Vector3 offsetPos, float startOffset, float maxDistance,
        float startTime, float moveSpeed, int path, Action<GameObject>? loadCb, Action? completedCb, float modelScale)
    {
        var start = StartOf(startPos, targetPos, offsetPos, startOffset);
        Create(new Look(SkillShowType.LineBullet, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Start = start, Aim = targetPos, MaxDistance = maxDistance, MoveSpeed = moveSpeed, Path = path,
        }, null, start);
    }

    /// <param name="yTarget">Whose height it aims at, if not the target's own.</param>
    /// <inheritdoc cref="CreateLineBullet"/>
    public void CreateTrackBullet(
        int id, string resName, string? audioName, Transform? target, Transform? yTarget, Vector3 startPos, Vector3 offsetPos, float startOffset,
        float startTime, float moveSpeed, int path, Action<GameObject>? loadCb, Action? completedCb, float modelScale)
    {
        var start = StartOf(startPos, target ? target.Position : startPos, offsetPos, startOffset);
        Create(new Look(SkillShowType.TrackBullet, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Target = target, YTarget = yTarget, Start = start, MoveSpeed = moveSpeed, Path = path,
        }, null, start);
    }

    /// <inheritdoc cref="CreateLineBullet"/>
    public void CreatePosBullet(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 targetPos, Vector3 offsetPos, float startOffset, float startTime,
        float moveSpeed, int path, Action<GameObject>? loadCb, Action? completedCb, float modelScale)
    {
        var start = StartOf(startPos, targetPos, offsetPos, startOffset);
        Create(new Look(SkillShowType.PosBullet, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Start = start, Aim = targetPos, MoveSpeed = moveSpeed, Path = path,
        }, null, start);
    }

    /// <param name="lifeTime">When it ends, on its own clock; 0 for never.</param>
    /// <inheritdoc cref="CreateLineBullet"/>
    public void CreateLineArea(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 targetPos, Vector3 offsetPos, float lifeTime, float startTime,
        Action<GameObject>? loadCb, Action? completedCb, float actionSpeed, float modelScale)
    {
        var start = StartOf(startPos, targetPos, offsetPos, 0);
        Create(new Look(SkillShowType.LineArea, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Start = start, Aim = targetPos, LifeTime = lifeTime, ActionSpeed = actionSpeed,
        }, null, start);
    }

    /// <param name="forward">Where the caster looks.</param>
    /// <inheritdoc cref="CreateLineArea"/>
    public void CreateLineSelf(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 forward, Vector3 offsetPos, float lifeTime, float startTime,
        Action<GameObject>? loadCb, Action? completedCb, float modelScale)
    {
        var start = startPos + Quaternion.LookRotation(forward) * offsetPos;
        Create(new Look(SkillShowType.LineSelf, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Start = start, Aim = start + forward, LifeTime = lifeTime,
        }, null, start);
    }

    /// <param name="target">It hangs there.</param>
    /// <param name="isSingleEffect">Whether nothing happens while such an effect is seen.</param>
    /// <param name="isASync">Whether the effect may come later.</param>
    /// <inheritdoc cref="CreateLineArea"/>
    public void CreateTrackArea(
        int id, string resName, string? audioName, Transform? target, Vector3 offsetPos, float lifeTime, float startTime, Action<GameObject>? loadCb,
        Action? completedCb, bool isSingleEffect, bool isASync, float heightOffset, float actionSpeed, float modelScale) =>
        Create(new Look(SkillShowType.TrackArea, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Target = target, Start = offsetPos, LifeTime = lifeTime, ActionSpeed = actionSpeed, IsASync = isASync, HeightOffset = heightOffset,
        }, target, offsetPos, isSingleEffect);

    /// <inheritdoc cref="CreateTrackArea"/>
    public void CreatePosArea(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 offsetPos, float lifeTime, float startTime, Action<GameObject>? loadCb,
        Action? completedCb, bool isSingleEffect, float modelScale)
    {
        var start = startPos + offsetPos;
        Create(new Look(SkillShowType.PosArea, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Start = start, Aim = start, LifeTime = lifeTime,
        }, null, start, isSingleEffect);
    }

    /// <param name="offsetPos">Has no effect.</param>
    /// <param name="len">How long the effect is without stretching, in grid steps.</param>
    /// <inheritdoc cref="CreateLineArea"/>
    public void CreateLineScale(
        int id, string resName, string? audioName, Transform? startTrans, Transform? endTrans, Vector3 offsetPos, float len, float lifeTime,
        float startTime, Action<GameObject>? loadCb, Action? completedCb, float modelScale) =>
        Create(new Look(SkillShowType.LineScale, id, resName, audioName, startTime, loadCb, completedCb)
        {
            Target = startTrans, YTarget = endTrans, LifeTime = lifeTime, Length = len,
        }, null, startTrans ? startTrans.Position : default);

    /// <param name="parent">Without one it hangs on nobody.</param>
    /// <param name="callback">Sets it up.</param>
    public void CreateEntity(int id, string resName, Transform? parent, Vector3 pos, Action<BattleSkillEntity>? callback, bool isSingleEffect)
    {
        if (GetSkillEntity(id))
        {
            EngineLog.Error($"CreateSkill id Cover! id = {id}");
            return;
        }
        if (isSingleEffect && !_dictSingleEntity.TryAdd(resName, true))
            return;
        Borrowed.Ask(Template, false, made =>
        {
            if (!_bRun || !_skillRoot || made.GetComponent<BattleSkillEntity>() is not { } skill)
            {
                Borrowed.Return(made);
                GiveUp();
                return;
            }
            made.SetActive(false);
            Borrowed.Hang(made, parent ? parent : _skillRoot.Transform);
            made.Transform.LocalPosition = pos;
            made.Name = resName;
            _dicEntity[id] = skill;
            callback?.Invoke(skill);
        }, GiveUp);

        // Else this effect could never be shown again.
        void GiveUp()
        {
            if (isSingleEffect)
                _dictSingleEntity.Remove(resName);
        }
    }

    private static Vector3 StartOf(Vector3 start, Vector3 aim, Vector3 offset, float startOffset)
    {
        start += (aim - start).Normalized * (startOffset / 1000 * GridSize);
        return start + Quaternion.LookRotation((aim - start).Normalized) * offset;
    }

    private void Create(Look look, Transform? parent, Vector3 pos, bool isSingleEffect = false) =>
        CreateEntity(look.Id, look.ResName, parent, pos, skill => skill.Init(
            look.Id, look.ResName, look.AudioName, look.Type, look.Target, look.YTarget, look.Start, look.Aim, _worldSpeed, look.MaxDistance,
            look.LifeTime, look.StartTime, look.MoveSpeed, _scale, look.Length, GetBulletPath(look.Path), look.LoadCb, look.CompletedCb,
            look.ActionSpeed, look.IsASync, look.HeightOffset), isSingleEffect);

    /// <summary>What differs between the kinds.</summary>
    private sealed record Look(
        SkillShowType Type, int Id, string ResName, string? AudioName, float StartTime, Action<GameObject>? LoadCb, Action? CompletedCb)
    {
        public Transform? Target, YTarget;
        public Vector3 Start, Aim;
        public float MaxDistance, LifeTime, MoveSpeed, Length, HeightOffset;
        public float ActionSpeed = 1;
        public int Path;
        public bool IsASync = true;
    }
}
