/*
 * Passes the scripts' static calls on to the one BattleMgr and adds the set-up of two things on
 * its ground, the tile grid and the skill shape. GridInit comes first and leaves its key in the
 * manager; the other grid calls hand that key to TileGridRender, and changed tiles are shown by
 * GridRebuildMesh. SkillShapeInit borrows the shape's template, and the shape calls reach it
 * through Shape once it has been delivered. The state of both lives on the manager, not here.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Resources;

namespace GameApp.Battle;

/// <summary>What scripts do with a fight: its fighters, the marks on its ground, and the shape of the skill that is being aimed.</summary>
public static class BattleUtility
{
    private const string ShapeTemplate = "SkillShape";
    /// <summary>
    /// Heights above the manager's transform. The shape lies 0.041 higher than the grid, so the two
    /// do not share a plane.
    /// </summary>
    private const float GridHeight = 0.039f, ShapeHeight = 0.08f;
    private const int GridAtlas = 1;

    /// <summary>
    /// Looked up at each use and not stored, so that the grid key and the shape read through it
    /// belong to the manager of the moment.
    /// </summary>
    private static BattleMgr Fight => BattleMgr.Instance;

    /// <summary>
    /// A destroyed engine object still leaves a reference that is not null, so IsDestroyed is asked
    /// as well. Otherwise the ?. calls below would go to a dead shape.
    /// </summary>
    private static BattleSkillShapeMgr? Shape => Fight.skillShapeMgr is { IsDestroyed: false } shape ? shape : null;

    /// <inheritdoc cref="BattleMgr.BattleStart"/>
    public static void BattleStart(bool isUseUI3DScene) => Fight.BattleStart(isUseUI3DScene);

    /// <inheritdoc cref="BattleMgr.BattleEnd"/>
    public static void BattleEnd() => Fight.BattleEnd();

    /// <summary>
    /// A value less than 0.01 away from the present speed is dropped: at 1, 1.005 changes nothing,
    /// while 1.02 is told to the fighters in the table. At a speed below 0.01 the manager's Update
    /// no longer moves them on.
    /// </summary>
    public static void SetWorldSpeed(float value) => Fight.SetWorldSpeed(value);

    public static void SetRoleMoveSpeed(int id, float value) => Fight.SetRoleMoveSpeed(id, value);

    /// <inheritdoc cref="BattleRoleEntity.SetActionSpeed"/>
    public static void SetRoleActionSpeed(int id, float value, bool ignoreWorld) => Fight.SetRoleActionSpeed(id, value, ignoreWorld);

    /// <inheritdoc cref="BattleMgr.AddRole"/>
    public static void AddRole(
        int id, string roleName, int matIndex, float size, bool canClick, bool isActive, int mapId, Action? cb, float shadowScale, bool isBoss) =>
        Fight.AddRole(id, roleName, matIndex, size, canClick, isActive, mapId, cb, shadowScale, isBoss);

    /// <inheritdoc cref="BattleMgr.ChangeRoleId"/>
    public static void ChangeRoleId(int oldId, int newId) => Fight.ChangeRoleId(oldId, newId);

    /// <summary>
    /// The fighter's object goes back to Borrowed, so a script must not go on using an entity,
    /// object or transform that it got for this number.
    /// </summary>
    public static void RemoveRole(int id) => Fight.RemoveRole(id);

    public static GameObject? GetRoleObj(int id) => Fight.GetRoleObj(id);

    public static Transform? GetRoleTransform(int id) => Fight.GetRoleTransform(id);

    public static BattleRoleEntity? GetRole(int id) => Fight.GetRole(id);

    /// <inheritdoc cref="BattleRoleEntity.Play"/>
    public static void PlayRoleAction(int id, string? actionName, bool ignoreWorld) => Fight.PlayRoleAction(id, actionName, ignoreWorld);

    /// <inheritdoc cref="BattleRoleEntity.GetModelPoint"/>
    public static Transform? GetRoleModelPoint(int id, int index) => Fight.GetRoleModelPoint(id, index);

    /// <summary>
    /// False means either that the fighter is not ready or that there is none with this number.
    /// </summary>
    public static bool CheckRoleObjReady(int id) => Fight.CheckRoleObjReady(id);

    public static void SetRoleActive(int id, bool isActive) => Fight.SetRoleActive(id, isActive);

    public static void SetRoleShadowActive(int id, bool isActive) => Fight.SetRoleShadowActive(id, isActive);

    public static void SetRoleHurtEffect(int id, bool isActive) => Fight.SetRoleHurtEffect(id, isActive);

    public static void SetRolePos(int id, float posX, float posY, float posZ) => Fight.SetRolePos(id, posX, posY, posZ);

    public static Vector3 GetRolePos(int id) => Fight.GetRolePos(id);

    /// <inheritdoc cref="BattleRoleEntity.GetRolePosWithOffset"/>
    public static Vector3 GetRolePosWithOffset(int id, float x, float y, float z) => Fight.GetRolePosWithOffset(id, x, y, z);

    /// <inheritdoc cref="BattleRoleEntity.SetRoleDir"/>
    public static void SetRoleDir(int id, float dirY) => Fight.SetRoleDir(id, dirY);

    /// <inheritdoc cref="BattleMgr.SetRoleDirForwardPos"/>
    public static void SetRoleDirForwardPos(int id, float posX, float posY, float posZ) => Fight.SetRoleDirForwardPos(id, posX, posY, posZ);

    /// <inheritdoc cref="BattleRoleEntity.RoleStartMove"/>
    public static void RoleStartMove(int id, int count, float endX, float endY, float endZ, float moveSpeed) =>
        Fight.RoleStartMove(id, count, endX, endY, endZ, moveSpeed);

    public static void RoleStopMove(int id) => Fight.RoleStopMove(id);

    public static void RoleSetCanClick(int id, bool value) => Fight.RoleSetCanClick(id, value);

    /// <inheritdoc cref="BattleMgr.CheckRoleIsLeft"/>
    public static bool CheckRoleIsLeft(int id1, int id2) => Fight.CheckRoleIsLeft(id1, id2);

    /// <inheritdoc cref="BattleModel.SetRenderQueue"/>
    public static void SetRoleRenderQueue(int id, bool isNormal) => Fight.SetRoleRenderQueue(id, isNormal);

    public static void SetRoleMat(int id, int index) => Fight.SetRoleMat(id, index);

    public static void SetRoleModel(int id, string roleName, int matIndex) => Fight.SetRoleModel(id, roleName, matIndex);

    public static void AddRoleStaticEffect(int id, string roleName, string resName, int modelPoint) =>
        Fight.AddRoleStaticEffect(id, roleName, resName, modelPoint);

    public static void ClearRoleAllEffect(int id) => Fight.ClearRoleAllEffect(id);

    public static void SetEffectActive(int id, bool value) => Fight.SetEffectActive(id, value);

    public static void PlayRoleAudio(int id, string? eventName) => Fight.PlayRoleAudio(id, eventName);

    public static void StopRoleAudio(int id) => Fight.StopRoleAudio(id);

    /// <inheritdoc cref="BattleMgr.SetVolumeRadialBlur"/>
    public static void SetVolumeRadialBlur(float blurValue) => Fight.SetVolumeRadialBlur(blurValue);

    /// <inheritdoc cref="BattleMgr.SetSkillDarkActive"/>
    public static void SetSkillDarkActive(bool value) => Fight.SetSkillDarkActive(value);

    /// <inheritdoc cref="BattleMgr.RoleMoveComplete"/>
    public static void BindRoleMoveComplete(Action<int, int>? callback) => Fight.BindRoleMoveComplete(callback);

    /// <summary>
    /// There is room for one callback: binding replaces the former one, and this clears it whoever
    /// bound it.
    /// </summary>
    public static void UnBindRoleMoveComplete() => Fight.UnBindRoleMoveComplete();

    /// <summary>Makes the grid on which the field is marked, once.</summary>
    public static int GridInit()
    {
        // A key above 0 means that the grid stands, so repeated calls return the same key and make
        // no second object.
        if (Fight.GridKey > 0)
            return Fight.GridKey;
        var grid = new GameObject("BattleGrid", typeof(MeshFilter), typeof(MeshRenderer));
        grid.Transform.SetParentEX(Fight.Transform);
        grid.Transform.LocalPosition = new Vector3(0, GridHeight, 0);
        // BattleStart sets the layer of the manager and what hangs on it. A grid made after that
        // has to copy the layer here, or the camera of the fight might not show it.
        grid.SetLayerRecursively(Fight.GameObject.Layer);
        return Fight.GridKey = TileGridRender.Instance.Init(grid, GridAtlas);
    }

    /// <summary>
    /// Ends the grid itself, unlike GridClearData, which keeps the key.
    /// </summary>
    public static void GridClear()
    {
        // The key is needed here, so it is reset afterwards; at 0 the next GridInit builds a new
        // grid.
        TileGridRender.Instance.ClearByKey(Fight.GridKey);
        Fight.GridKey = 0;
    }

    /// <summary>
    /// Uses the key that GridInit stored, so that call has to come first. Several adds and removes
    /// can share one GridRebuildMesh at their end.
    /// </summary>
    public static void GridAdd(short q, short r, int spriteId, float alpha) => TileGridRender.Instance.AddTileData(Fight.GridKey, q, r, spriteId, alpha);

    public static void GridRemove(short q, short r) => TileGridRender.Instance.RemoveTileData(Fight.GridKey, q, r);

    /// <summary>Shows what was changed.</summary>
    public static void GridRebuildMesh() => TileGridRender.Instance.RebuildMesh(Fight.GridKey);

    /// <summary>
    /// The key stays, so the same grid can be filled again without another GridInit.
    /// </summary>
    public static void GridClearData() => TileGridRender.Instance.ClearData(Fight.GridKey);

    public static void GridSetVisible(bool value) => TileGridRender.Instance.SetVisible(Fight.GridKey, value);

    /// <summary>Brings the shapes that show where a skill will land. Until then the operations below do nothing.</summary>
    public static void SkillShapeInit()
    {
        // A living shape is kept; one that was destroyed counts as none and is asked for anew.
        if (Shape)
            return;
        Borrowed.Ask(ShapeTemplate, false, made =>
        {
            // A template without the component is of no use here and goes back, and Shape stays
            // null.
            if (made.GetComponent<BattleSkillShapeMgr>() is not { } shape)
            {
                Borrowed.Return(made);
                return;
            }
            made.SetActive(true);
            Borrowed.Hang(made, Fight.Transform);
            // Set after hanging, because a local position counts from the parent.
            made.Transform.LocalPosition = new Vector3(0, ShapeHeight, 0);
            // Stored last, so that the shape calls find it when it is already active, hung and in
            // place.
            Fight.skillShapeMgr = shape;
        });
    }

    public static void SkillShapeHide() => Shape?.Hide();

    /// <inheritdoc cref="BattleSkillShapeMgr.SetTarget"/>
    public static void SkillShapeSetTarget(Vector3 target) => Shape?.SetTarget(target);

    /// <summary>
    /// Without a shape the answer is false, the same as for a point outside it.
    /// </summary>
    public static bool SkillShapeCheckInside(Vector3 target) => Shape?.CheckInside(target) ?? false;

    /// <param name="radius">Sizes are in thousandths of a grid step.</param>
    public static void SkillShapeShowCircle(float radius, Vector3 center) => Shape?.ShowCircle(radius, center);

    /// <inheritdoc cref="BattleSkillShapeMgr.ShowSector"/>
    public static void SkillShapeShowSector(float radius, float angle, Vector3 center, Vector3 target) => Shape?.ShowSector(radius, angle, center, target);

    public static void SkillShapeShowRect(float len, float wid, Vector3 center) => Shape?.ShowRect(len, wid, center);

    /// <inheritdoc cref="BattleSkillShapeMgr.ShowRay"/>
    public static void SkillShapeShowRay(float len, float wid, Vector3 center, Vector3 target, float startOffset) =>
        Shape?.ShowRay(len, wid, center, target, startOffset);
}
