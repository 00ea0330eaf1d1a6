using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace GameApp.Battle;

// The models that this fighter has shown, of which one is seen, and the shadow below them.
public partial class BattleRoleEntity
{
    private const string Shadow = "model_shadow", BossShadow = "model_shadow_personalboss";

    /// <summary>The scene whose tint a model gets that takes another's place during the fight.</summary>
    private const int LaterMapId = 201;

    private readonly Dictionary<string, GameObject> _modelMap = [];

    /// <summary>What has been asked for since the last <see cref="Clear"/>.</summary>
    private readonly Dictionary<string, bool> _roleNameMap = [];

    private readonly RoleShadow shadow = new(0.02f);
    private GameObject? _model;
    private Animator? _animator;
    private BattleModel? _battleModel;
    private string _roleName = "";
    private int _matIndex;

    /// <summary>Whether he is drawn over what darkens the scene, in whatever model.</summary>
    private bool isRaised;

    public bool CheckObjReady() => _model;

    /// <param name="cb">Isn't called when that model is wanted already.</param>
    public void ShowModel(string? roleName, int matIndex, int mapId, Action? cb)
    {
        if (string.IsNullOrEmpty(roleName))
            return;
        if (roleName == _roleName)
        {
            if (matIndex == _matIndex)
                return;
            _matIndex = matIndex;
            if (_battleModel)
                _battleModel.SetMat(matIndex);
            return;
        }
        // Whatever he does in the next one, this one knows nothing of it and begins anew when it returns.
        _animator?.KeepsState = false;
        _model.CustomSetActive(false);
        // The index counts at once: a later one may come before the model does.
        (_roleName, _matIndex) = (roleName, matIndex);
        (_model, _animator, _battleModel) = (null, null, null);
        if (_modelMap.TryGetValue(roleName, out var known))
        {
            known.CustomSetActive(true);
            Take(known);
            if (_battleModel)
                _battleModel.SetMat(matIndex);
            Begin(cb);
            return;
        }
        if (!_roleNameMap.TryAdd(roleName, true))
            return;
        var asked = life;
        Borrowed.Ask(roleName, true, model => Receive(model, roleName, mapId, cb, asked));
    }

    public void SetModel(string? roleName, int matIndex) => ShowModel(roleName, matIndex, LaterMapId, null);

    public void SetMat(int index)
    {
        if (!_battleModel)
            return;
        _battleModel.SetMat(index);
        _matIndex = index;
    }

    /// <inheritdoc cref="BattleModel.SetRenderQueue"/>
    public void SetRenderQueue(bool isNormal)
    {
        isRaised = !isNormal;
        if (_battleModel)
            _battleModel.SetRenderQueue(isNormal);
    }

    /// <param name="index">1 is the fighter's own ground, 2 to 16 are the model's points.</param>
    public Transform? GetModelPoint(int index) => index == 1 ? plane : _battleModel ? _battleModel.GetPoint(index) : null;

    /// <summary>The same of a model that this fighter has, seen or not.</summary>
    public Transform? GetModelPointByRole(string roleName, int index)
    {
        if (index == 1)
            return plane;
        return _modelMap.TryGetValue(roleName, out var model) && model && model.GetComponent<BattleModel>() is { } found ? found.GetPoint(index) : null;
    }

    /// <summary>A model has become the one that is seen.</summary>
    public void OnModelReady(string roleName) => CheckRoleEffect(roleName);

    public void InitShadow() => shadow.Ask(_bIsBoss ? BossShadow : Shadow, plane);

    public void SetShadowActive(bool value) => shadow.SetActive(value);

    public void SetShadowScale(float scale) => shadow.SetScale(scale);

    private void Receive(GameObject model, string roleName, int mapId, Action? cb, int asked)
    {
        if (asked != life || !_bRun || !plane)
        {
            Borrowed.Return(model);
            return;
        }
        Borrowed.Hang(model, plane);
        model.SetActive(roleName == _roleName);
        if (_modelMap.Remove(roleName, out var old))
            Borrowed.Return(old);
        _modelMap[roleName] = model;
        var look = model.GetComponent<BattleModel>();
        if (look)
            look.SetShadowOff();
        if (roleName != _roleName)
            return;
        Take(model);
        if (look)
        {
            look.SetMat(_matIndex);
            look.SetMatColor(_matIndex, mapId);
        }
        Begin(cb);
    }

    private void Take(GameObject model)
    {
        _model = model;
        _battleModel = model.GetComponent<BattleModel>();
        _animator = model.GetComponentInChildren<Animator>(true);
        // Who is hidden for a while goes on with what he did.
        _animator?.KeepsState = true;
        SetAnimatorSpeed(_worldSpeed);
    }

    private void Begin(Action? cb)
    {
        if (_battleModel && _battleModel.IsRaised != isRaised)
            _battleModel.SetRenderQueue(!isRaised);
        var shown = _model;
        cb?.Invoke();
        // The callback may have removed the fighter, or changed him.
        if (!shown || _model != shown)
            return;
        PlayAction();
        OnModelReady(_roleName);
    }
}
