/*
 * Keeps the fighters in _dicRole, the table that BattleMgr's Update and SetWorldSpeed walk, and
 * passes orders for a number on to the entity filed under it. AddRole borrows an object and files
 * the fighter when that object is delivered, so an order given before then reaches whoever still
 * has the number, or nobody. RemoveRole and ChangeRoleId hand displaced fighters to GiveBack,
 * which clears them and returns the object. The other methods go through GetRole.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace GameApp.Battle;

// The fighters by their numbers. An unknown number does nothing.
public partial class BattleMgr
{
    /// <param name="roleName">The model's template.</param>
    /// <param name="matIndex">Which of its materials each part of the model wears.</param>
    /// <param name="mapId">The scene whose tint the model gets.</param>
    /// <param name="cb">Once the model is shown.</param>
    public void AddRole(
        int id, string roleName, int matIndex, float size, bool canClick, bool isActive, int mapId, Action? cb, float shadowScale, bool isBoss) =>
        Borrowed.Ask(RoleTemplate, false, made =>
        {
            // Asked on delivery, since the manager may have been disposed after the request:
            // OnDispose clears both _bRun and _roleRoot.
            if (!_bRun || !_roleRoot || made.GetComponent<BattleRoleEntity>() is not { } role)
            {
                // The object is already lent by now, so a refusal has to hand it back; cb is not
                // called then.
                Borrowed.Return(made);
                return;
            }
            // Without this the assignment below would overwrite the former holder's entry, and his
            // object would not be given back.
            RemoveRole(id);
            made.SetActive(true);
            Borrowed.Hang(made, _roleRoot.Transform);
            made.Name = NameOf(id);
            // Filed before Init, so that whatever Init sets off can already find the fighter by
            // his number.
            _dicRole[id] = role;
            // The present world speed goes along because SetWorldSpeed tells it to those in the
            // table at that moment, and a newcomer would miss it.
            role.Init(id, roleName, matIndex, canClick, isActive, mapId, cb, size, _worldSpeed, shadowScale, isBoss);
        });

    /// <summary>Who had the new number is removed.</summary>
    public void ChangeRoleId(int oldId, int newId)
    {
        // An unknown oldId ends here, before the holder of newId is touched. Changing 3 to 7 takes
        // 3 out, removes the fighter at 7 if there is one, and files the first under 7.
        if (oldId == newId || !_dicRole.Remove(oldId, out var role))
            return;
        RemoveRole(newId);
        role.ChangeId(newId);
        role.GameObject.Name = NameOf(newId);
        _dicRole[newId] = role;
    }

    public void RemoveRole(int id)
    {
        // Out of the table first, so a second call with the same number finds nothing to give
        // back.
        if (_dicRole.Remove(id, out var role))
            GiveBack(role);
    }

    /// <returns>null when there is nobody with that number</returns>
    public BattleRoleEntity? GetRole(int id) => _dicRole.TryGetValue(id, out var role) && role ? role : null;

    public GameObject? GetRoleObj(int id) => GetRole(id)?.GameObject;

    public Transform? GetRoleTransform(int id) => GetRole(id)?.Transform;

    /// <inheritdoc cref="BattleRoleEntity.GetModelPoint"/>
    public Transform? GetRoleModelPoint(int id, int index) => GetRole(id)?.GetModelPoint(index);

    public bool CheckRoleObjReady(int id) => GetRole(id)?.CheckObjReady() ?? false;

    public void SetRoleMoveSpeed(int id, float value) => GetRole(id)?.SetMoveSpeed(value);

    /// <inheritdoc cref="BattleRoleEntity.SetActionSpeed"/>
    public void SetRoleActionSpeed(int id, float value, bool ignoreWorld) => GetRole(id)?.SetActionSpeed(value, ignoreWorld);

    /// <inheritdoc cref="BattleRoleEntity.Play"/>
    public void PlayRoleAction(int id, string? actionName, bool ignoreWorld) => GetRole(id)?.Play(actionName, ignoreWorld);

    public void SetActionBoolParam(int id, string paramName, bool value) => GetRole(id)?.SetBoolParam(paramName, value);

    public void SetActionFloatParamParam(int id, string paramName, float value) => GetRole(id)?.SetFloatParam(paramName, value);

    public void SetRoleActive(int id, bool isActive) => GetRole(id)?.SetActive(isActive);

    public void SetRoleShadowActive(int id, bool isActive) => GetRole(id)?.SetShadowActive(isActive);

    public void SetRoleHurtEffect(int id, bool isActive) => GetRole(id)?.SetHurtEffect(isActive);

    public void SetRolePos(int id, float posX, float posY, float posZ) => GetRole(id)?.SetRolePos(posX, posY, posZ);

    /// <summary>
    /// An unknown number gives (0, 0, 0), the same as a fighter at the origin; GetRole tells the
    /// two apart.
    /// </summary>
    public Vector3 GetRolePos(int id) => GetRole(id)?.GetRolePos() ?? default;

    /// <inheritdoc cref="BattleRoleEntity.GetRolePosWithOffset"/>
    public Vector3 GetRolePosWithOffset(int id, float x, float y, float z) => GetRole(id)?.GetRolePosWithOffset(x, y, z) ?? default;

    /// <inheritdoc cref="BattleRoleEntity.SetRoleDir"/>
    public void SetRoleDir(int id, float dirY) => GetRole(id)?.SetRoleDir(dirY);

    /// <summary>Looks at a point.</summary>
    public void SetRoleDirForwardPos(int id, float posX, float posY, float posZ) => GetRole(id)?.SetRoleDirForwardPos(posX, posY, posZ);

    /// <inheritdoc cref="BattleRoleEntity.RoleStartMove"/>
    public void RoleStartMove(int id, int count, float endX, float endY, float endZ, float moveSpeed) =>
        GetRole(id)?.RoleStartMove(count, endX, endY, endZ, moveSpeed);

    public void RoleStopMove(int id) => GetRole(id)?.RoleStopMove();

    public void RoleSetCanClick(int id, bool value) => GetRole(id)?.SetCanClick(value);

    /// <inheritdoc cref="BattleModel.SetRenderQueue"/>
    public void SetRoleRenderQueue(int id, bool isNormal) => GetRole(id)?.SetRenderQueue(isNormal);

    public void SetRoleMat(int id, int index) => GetRole(id)?.SetMat(index);

    public void SetRoleModel(int id, string roleName, int matIndex) => GetRole(id)?.SetModel(roleName, matIndex);

    public void AddRoleStaticEffect(int id, string roleName, string resName, int modelPoint) => GetRole(id)?.AddStaticEffect(roleName, resName, modelPoint);

    public void ClearRoleAllEffect(int id) => GetRole(id)?.ClearAllEffect();

    public void SetEffectActive(int id, bool value) => GetRole(id)?.SetEffectActive(value);

    public void PlayRoleAudio(int id, string? eventName) => GetRole(id)?.AudioPlay(eventName);

    public void StopRoleAudio(int id) => GetRole(id)?.AudioStop(true);

    /// <summary>Whether the second stands to the right of the first or before him, as the fight is seen.</summary>
    public bool CheckRoleIsLeft(int id1, int id2)
    {
        if (GetRoleTransform(id1) is not { } first || GetRoleTransform(id2) is not { } second)
            return false;
        var way = second.Position - first.Position;
        var angle = Math.Atan2(way.z, way.x) * (180 / Math.PI);
        // Atan2 gives -180 to 180 degrees on the ground, 0 along x and 90 along z; negative ones
        // are lifted, so -90 becomes 270.
        if (angle < 0)
            angle += 360;
        // Half a circle, from just above 225 through 0 to 45. A second fighter at (1, 0, 0) from
        // the first gives 0 and true, at (0, 0, -1) 270 and true, at (0, 0, 1) 90 and false. Two
        // on one spot give 0, so true.
        return angle is <= 45 or > 225;
    }
}
