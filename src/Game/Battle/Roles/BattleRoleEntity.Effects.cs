using System.Collections.Generic;
using Brimhold.Toolkit.Resources;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace GameApp.Battle;

/// <summary>An effect that a fighter carries on one of his models.</summary>
public class BattleRoleEffectData : IClear
{
    public int Code;

    /// <summary>The model it belongs to.</summary>
    public string RoleName = "";
    public string ResName = "";

    /// <inheritdoc cref="BattleRoleEntity.GetModelPoint"/>
    public int ModelPoint;

    /// <summary>Asked for.</summary>
    public bool IsLoad;

    public void Clear() => (Code, RoleName, ResName, ModelPoint, IsLoad) = (0, "", "", 0, false);
}

// Auras, glowing weapons and the like, which wait until the model that they belong to is there.
public partial class BattleRoleEntity
{
    private readonly Dictionary<int, SkillCollect> _effectMap = [];
    private readonly Dictionary<int, BattleRoleEffectData> _effectDataMap = [];
    private bool _effectActive = true;
    private int _effectCode;

    /// <summary>Grows with each <see cref="ClearAllEffect"/>, since codes begin anew there.</summary>
    private int effectLife;

    public void AddStaticEffect(string? roleName, string resName, int modelPoint)
    {
        var data = ClassPoolMgr.AutoCreate<BattleRoleEffectData>();
        (data.Code, data.RoleName, data.ResName, data.ModelPoint) = (++_effectCode, roleName ?? "", resName, modelPoint);
        _effectDataMap[data.Code] = data;
        CheckEffect(data.Code);
    }

    /// <summary>Loads the effect if its model is there.</summary>
    public void CheckEffect(int code)
    {
        if (!_effectDataMap.TryGetValue(code, out var data) || data.IsLoad)
            return;
        if (!_modelMap.ContainsKey(data.RoleName) || GetModelPointByRole(data.RoleName, data.ModelPoint) is not { IsDestroyed: false } parent)
            return;
        data.IsLoad = true;
        var asked = effectLife;
        Borrowed.Ask(data.ResName, true, effect =>
        {
            if (asked != effectLife || !_bRun || !parent || effect.GetComponent<SkillCollect>() is not { } collect)
            {
                Borrowed.Return(effect);
                return;
            }
            Borrowed.Hang(effect, parent);
            effect.SetActive(_effectActive);
            collect.ClearTrail();
            _effectMap[code] = collect;
        });
    }

    public void CheckRoleEffect(string roleName)
    {
        foreach (var (code, data) in _effectDataMap)
        {
            if (!data.IsLoad && data.RoleName == roleName)
                CheckEffect(code);
        }
    }

    public void ClearAllEffect()
    {
        effectLife++;
        foreach (var data in _effectDataMap.Values)
            ClassPoolMgr.Recycle(data);
        _effectDataMap.Clear();
        foreach (var effect in _effectMap.Values)
        {
            if (effect)
                Borrowed.Return(effect.GameObject);
        }
        _effectMap.Clear();
        _effectCode = 0;
    }

    /// <summary>Shows or hides them, also those that are still to come.</summary>
    public void SetEffectActive(bool value)
    {
        _effectActive = value;
        foreach (var effect in _effectMap.Values)
        {
            if (effect)
                effect.GameObject.CustomSetActive(value);
        }
    }

    public void ClearEffectTrial()
    {
        foreach (var effect in _effectMap.Values)
        {
            if (effect)
                effect.ClearTrail();
        }
    }
}
