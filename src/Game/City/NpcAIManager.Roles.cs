using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene.Roles;

namespace Brimhold.Game.City;

// Who lives in the city, and what each of them is told. moveEnd is called each time a walk has ended, loaded once somebody with a model of
// his own is seen; those who are drawn in crowds never call it.
public partial class NpcAIManager
{
    /// <param name="workerType">A <see cref="WorkerTypeEnum"/>.</param>
    /// <param name="actionId">The hash of the state in which he works; the usual one unless it is above 0.</param>
    /// <param name="modelName">Not used: all workers look alike.</param>
    public void AddWorker(
        int id, int workerType, Action? callBack, Action<GameObject>? LoadCompleteCallBack, int actionId, string? modelName, bool isCheckHeight)
    {
        if (!_roleDict.ContainsKey(id))
            Add(id, new Worker(_parent, id, (WorkerTypeEnum)workerType, callBack, LoadCompleteCallBack, actionId, isCheckHeight));
    }

    /// <param name="workAction">The state in which he works.</param>
    public void AddResident(
        int id, int workerType, Action? callBack, Action<GameObject>? LoadCompleteCallBack, string? workAction, string modelName, bool isCheckHeight)
    {
        if (!_roleDict.ContainsKey(id))
            Add(id, new GpuSkinWorker(_parent, id, (WorkerTypeEnum)workerType, callBack, LoadCompleteCallBack, workAction, modelName, isCheckHeight));
    }

    /// <param name="shipType">An <see cref="E_CollectionShipType"/>.</param>
    public void AddCollectionShip(
        int id, int shipType, Action? callBack, Action<GameObject>? LoadCompleteCallBack, string modelName, string toolModelName,
        string resCollectAniModelName, string resDropAniModelName, float moveSpeed, bool isCheckHeight)
    {
        if (_roleDict.ContainsKey(id))
            return;
        Add(id, new GpuSkinCollectionShip(
            _parent, id, (E_CollectionShipType)shipType, callBack, LoadCompleteCallBack, modelName, toolModelName, resCollectAniModelName,
            resDropAniModelName, moveSpeed, isCheckHeight, _resCollectionAnimationData));
    }

    public void AddHero(
        int id, string modelName, Action? callBack, Action<GameObject>? LoadCompleteCallBack, string? moveAudioEvent, float heightOffset,
        float moveSpeed, bool isCheckHeight, float scale)
    {
        if (!_roleDict.ContainsKey(id))
            Add(id, new InnerCityHero(_parent, id, modelName, callBack, LoadCompleteCallBack, moveAudioEvent, heightOffset, moveSpeed, isCheckHeight, scale));
    }

    public void AddSoldier(
        int id, string modelName, Action? callBack, Action<GameObject>? LoadCompleteCallBack, string? moveAudioEvent, bool isCheckHeight)
    {
        if (!_roleDict.ContainsKey(id))
            Add(id, new InnerCitySoldier(_parent, id, modelName, callBack, LoadCompleteCallBack, moveAudioEvent, isCheckHeight));
    }

    /// <summary>Makes another ship of one that there is.</summary>
    public void UpdateCollectionShipModel(
        int id, int shipType, string? modelName, string? toolModelName, string? resCollectAniModelName, string? resDropAniModelName)
    {
        if (Role(id) is not { } role)
        {
            EngineLog.Write($"UpdateCollectionShipModel resType id = {id} shipType = {shipType}");
            return;
        }
        if (role is not GpuSkinCollectionShip ship)
            throw new ArgumentException($"{id} is a {role.GetType().Name}, no ship");
        ship.ModelUpdate((E_CollectionShipType)shipType, modelName, toolModelName, resCollectAniModelName, resDropAniModelName);
    }

    public void RemoveRole(int id)
    {
        if (!_roleDict.Remove(id, out var role))
            return;
        role.Destroy();
        CutsceneRoleManager.Instance.RemoveRole(id);
    }

    public void RemoveAll()
    {
        foreach (var role in _roleDict.Values)
            role.Destroy();
        _roleDict.Clear();
        if (CutsceneRoleManager.HasInstance())
            CutsceneRoleManager.Instance.RemoveAllByType(CutsceneObjectType.Role);
    }

    public void Clear() => RemoveAll();

    /// <returns>null for somebody who isn't seen yet, and for those who are drawn in crowds.</returns>
    public Transform? GetTransform(int id) => Role(id)?.Figure;

    /// <param name="forceUpdate">At once, instead of with the next step.</param>
    public void SetWorkerOriginalPosition(int id, Vector3 pos, bool forceUpdate) => Role(id)?.SetPosition(pos, forceUpdate);

    public Vector3 GetWorkerPosition(int id) =>
        Role(id) is not { } role ? Vector3.Zero : role.Figure is { } figure ? figure.Position : role.GetPosition();

    /// <inheritdoc cref="SetWorkerOriginalPosition"/>
    public void SetDir(int id, Vector3 dir, bool forceUpdate) => Role(id)?.SetDir(dir, forceUpdate);

    /// <inheritdoc cref="SetWorkerOriginalPosition"/>
    public void SetRotation(int id, Quaternion rot, bool forceUpdate) => Role(id)?.SetRotation(rot, forceUpdate);

    /// <returns>Euler degrees for somebody with a scene object, a direction for others.</returns>
    public Vector3 GetDir(int id) =>
        Role(id) is not { } role ? Vector3.Zero : role.Figure is { } figure ? figure.EulerAngles : role.GetDir();

    public void DoAction(int id, bool isLoop) => Role(id)?.DoAction(isLoop);

    /// <inheritdoc cref="InnerCityRole.DoAction(string, string?, float, int, float)"/>
    public void DoAction(int id, string actionName, string? audioEvent, float playAudioTime, int audioRepeatCount, float audioDurationTime) =>
        Role(id)?.DoAction(actionName, audioEvent, playAudioTime, audioRepeatCount, audioDurationTime);

    /// <summary>What a part does depends on who has it, see <see cref="GpuSkinWorker"/> and <see cref="GpuSkinCollectionShip"/>.</summary>
    public void DoPartAction(
        int id, int partType, string actionName, bool isOneTime, string? audioEvent, float playAudioTime, int audioRepeatCount, float audioDurationTime) =>
        Role(id)?.DoPartAction(partType, actionName, isOneTime, audioEvent, playAudioTime, audioRepeatCount, audioDurationTime);

    public void StopAction(int id) => Role(id)?.StopAction();

    public void Stop(int id) => Role(id)?.Stop();

    /// <param name="callBack">Gets the number of who has appeared.</param>
    public void FadeIn(int id, float time, Action<int>? callBack) => Role(id)?.FadeIn(time, callBack);

    /// <param name="callBack">Gets the number of who has faded.</param>
    public void FadeOut(int id, float time, Action<int>? callBack) => Role(id)?.FadeOut(time, callBack);

    public void SetActive(int id, bool active) => Role(id)?.SetActive(active);

    public void SetSpeed(int id, float speed, float runSpeed) => Role(id)?.SetSpeed(speed, runSpeed);

    public void SetActByCutscene(int id, bool bActByCutscene)
    {
        if (Role(id) is { } role)
            role.ActByCutscene = bActByCutscene;
    }

    public void SetMoveBlock(int id, bool moveBlock) => Role(id)?.SetMoveBlock(moveBlock);

    private void Add(int id, InnerCityRole role)
    {
        _roleDict.Add(id, role);
        CutsceneRoleManager.Instance.AddRole(id, role);
    }
}
