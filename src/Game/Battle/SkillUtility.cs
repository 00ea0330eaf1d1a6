/*
 * Gives scripts a static way to the one SkillMgr: each method hands its arguments on unchanged and
 * in the same order, and no state is kept here. The creating methods return nothing. A skill
 * reports through its callbacks instead, loadCb once its effect is in place and completedCb when
 * it ends, and the later calls name it by the id given at creation. An id that is still in use is
 * refused with a logged error, and then neither callback runs.
 */
using System;
using Brimhold.Engine;

namespace GameApp.Battle;

/// <summary>What scripts do with the sights of skills; each operation is that of <see cref="SkillMgr"/>.</summary>
public static class SkillUtility
{
    /// <summary>
    /// Read anew at each call, so a script can't go on using a manager that has since been
    /// replaced, as it could with a cached one.
    /// </summary>
    private static SkillMgr Skills => SkillMgr.Instance;

    /// <inheritdoc cref="SkillMgr.CreateLineBullet"/>
    public static void CreateLineBullet(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 targetPos, Vector3 offsetPos, float startOffset, float maxDistance,
        float startTime, float moveSpeed, int path, Action<GameObject>? loadCb, Action? completedCb, float modelScale) =>
        Skills.CreateLineBullet(
            id, resName, audioName, startPos, targetPos, offsetPos, startOffset, maxDistance, startTime, moveSpeed, path, loadCb, completedCb, modelScale);

    /// <inheritdoc cref="SkillMgr.CreateTrackBullet"/>
    public static void CreateTrackBullet(
        int id, string resName, string? audioName, Transform? target, Transform? yTarget, Vector3 startPos, Vector3 offsetPos, float startOffset,
        float startTime, float moveSpeed, int path, Action<GameObject>? loadCb, Action? completedCb, float modelScale) =>
        Skills.CreateTrackBullet(
            id, resName, audioName, target, yTarget, startPos, offsetPos, startOffset, startTime, moveSpeed, path, loadCb, completedCb, modelScale);

    /// <inheritdoc cref="SkillMgr.CreatePosBullet"/>
    public static void CreatePosBullet(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 targetPos, Vector3 offsetPos, float startOffset, float startTime,
        float moveSpeed, int path, Action<GameObject>? loadCb, Action? completedCb, float modelScale) =>
        Skills.CreatePosBullet(
            id, resName, audioName, startPos, targetPos, offsetPos, startOffset, startTime, moveSpeed, path, loadCb, completedCb, modelScale);

    /// <inheritdoc cref="SkillMgr.CreateLineArea"/>
    public static void CreateLineArea(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 targetPos, Vector3 offsetPos, float lifeTime, float startTime,
        Action<GameObject>? loadCb, Action? completedCb, float actionSpeed, float modelScale) =>
        Skills.CreateLineArea(id, resName, audioName, startPos, targetPos, offsetPos, lifeTime, startTime, loadCb, completedCb, actionSpeed, modelScale);

    /// <inheritdoc cref="SkillMgr.CreateLineSelf"/>
    public static void CreateLineSelf(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 forward, Vector3 offsetPos, float lifeTime, float startTime,
        Action<GameObject>? loadCb, Action? completedCb, float modelScale) =>
        Skills.CreateLineSelf(id, resName, audioName, startPos, forward, offsetPos, lifeTime, startTime, loadCb, completedCb, modelScale);

    /// <inheritdoc cref="SkillMgr.CreateTrackArea"/>
    public static void CreateTrackArea(
        int id, string resName, string? audioName, Transform? target, Vector3 offsetPos, float lifeTime, float startTime, Action<GameObject>? loadCb,
        Action? completedCb, bool isSingleEffect, bool isASync, float heightOffset, float actionSpeed, float modelScale) =>
        Skills.CreateTrackArea(
            id, resName, audioName, target, offsetPos, lifeTime, startTime, loadCb, completedCb, isSingleEffect, isASync, heightOffset, actionSpeed,
            modelScale);

    /// <inheritdoc cref="SkillMgr.CreatePosArea"/>
    public static void CreatePosArea(
        int id, string resName, string? audioName, Vector3 startPos, Vector3 offsetPos, float lifeTime, float startTime, Action<GameObject>? loadCb,
        Action? completedCb, bool isSingleEffect, float modelScale) =>
        Skills.CreatePosArea(id, resName, audioName, startPos, offsetPos, lifeTime, startTime, loadCb, completedCb, isSingleEffect, modelScale);

    /// <inheritdoc cref="SkillMgr.CreateLineScale"/>
    public static void CreateLineScale(
        int id, string resName, string? audioName, Transform? startTrans, Transform? endTrans, Vector3 offsetPos, float len, float lifeTime,
        float startTime, Action<GameObject>? loadCb, Action? completedCb, float modelScale) =>
        Skills.CreateLineScale(id, resName, audioName, startTrans, endTrans, offsetPos, len, lifeTime, startTime, loadCb, completedCb, modelScale);

    /// <summary>
    /// May be null. Ask again by id instead of keeping the result, since a view can show another
    /// skill once this one has ended.
    /// </summary>
    public static BattleSkillEntity? GetSkillEntity(int id) => Skills.GetSkillEntity(id);

    /// <inheritdoc cref="SkillMgr.BreakSkill"/>
    public static void BreakSkill(int uid) => Skills.BreakSkill(uid);

    /// <inheritdoc cref="SkillMgr.Clear"/>
    public static void Clear() => Skills.Clear();

    /// <inheritdoc cref="SkillMgr.ChangeRootScale"/>
    public static void ChangeRootScale(float rate) => Skills.ChangeRootScale(rate);

    /// <summary>
    /// A skill multiplies this by its own speed: 2 here and 0.5 there run its clock at 1. At 0 its
    /// clock stands, so it neither flies on nor reaches the end of its life time.
    /// </summary>
    public static void SetWorldSpeed(float value) => Skills.SetWorldSpeed(value);

    /// <summary>
    /// A skill marks itself as over before it calls completedCb, and clearing it takes the mark
    /// away again.
    /// </summary>
    public static bool CheckSkillOver(int id) => Skills.CheckSkillOver(id);

    /// <summary>
    /// A skill whose view has no AudioBattle stays silent, without an error.
    /// </summary>
    public static void PlayAudio(int id, string? eventName) => Skills.PlayAudio(id, eventName);

    /// <summary>
    /// Stopping the sound doesn't end the skill: its clock, effect and callbacks go on. Clearing a
    /// skill stops its sound as well.
    /// </summary>
    public static void StopAudio(int id) => Skills.StopAudio(id);

    /// <summary>
    /// Call it after creation, because Init sets the speed from its actionSpeed. Life time counts
    /// on the skill's clock: with a world speed of 1, a life time of 2 at speed 0.5 lasts about 4
    /// seconds. A change below 0.001 is ignored.
    /// </summary>
    public static void SetSkillSpeed(int id, float value) => Skills.SetSkillSpeed(id, value);
}
