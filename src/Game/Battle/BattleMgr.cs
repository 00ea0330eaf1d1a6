using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace GameApp.Battle;

/// <summary>
/// Shows a fight that the scripts decide: its fighters under their numbers, the speed of its world, and the dark and the blur behind a
/// great blow.
/// </summary>
public partial class BattleMgr : MonoSingleton<BattleMgr>
{
    private const string RoleTemplate = "BattleRolePrefab", DarkTemplate = "BattleSkillDark";

    /// <summary>Below it the world stands still.</summary>
    private const float LeastWorldSpeed = 0.01f;

    private static GameObject? _roleRoot;

    private readonly Dictionary<int, BattleRoleEntity> _dicRole = [];

    /// <summary>Walked in place of the table, which callbacks may change.</summary>
    private readonly List<BattleRoleEntity> walked = [];

    private GameObject? _skillDark;
    private bool _bStart, _bRun, _bUseUI3DScene;
    private float _worldSpeed = 1;
    private Volume? _globalVolume;

    /// <summary>Told the fighter's number and that of his walk.</summary>
    public Action<int, int>? RoleMoveComplete { get; set; }

    /// <summary>The marks on the ground; 0 while there are none.</summary>
    public int GridKey { get; set; }

    /// <summary>Shows where a skill is aimed, once the scripts have asked for that.</summary>
    public BattleSkillShapeMgr? skillShapeMgr;

    /// <summary>Where fighters and skills hang when they hang on nothing else.</summary>
    private E_Camera_Def ShowingCamera => _bUseUI3DScene ? E_Camera_Def.UI3DCamera : E_Camera_Def.SceneCamera;

    /// <param name="isUseUI3DScene">Whether the fight is shown among the models of the interface.</param>
    public void BattleStart(bool isUseUI3DScene)
    {
        (_bUseUI3DScene, _bStart) = (isUseUI3DScene, true);
        var layer = isUseUI3DScene ? Layers.UI3D : Layers.Default;
        GameObject.SetLayerRecursively(layer);
        SkillMgr.Instance.GameObject.SetLayerRecursively(layer);
        if (!_skillDark || CameraMgr.Instance.GetCameraByType(ShowingCamera) is not { } camera)
            return;
        _skillDark.Transform.SetParentEX(camera.Transform);
        _skillDark.SetLayerRecursively(layer);
    }

    /// <summary>The fighters stay until the scripts remove them.</summary>
    public void BattleEnd()
    {
        if (_globalVolume)
            SetVolumeRadialBlur(0);
        _globalVolume = null;
        SetSkillDarkActive(false);
        _bStart = _bUseUI3DScene = false;
    }

    public void SetWorldSpeed(float value)
    {
        if (MathF.Abs(value - _worldSpeed) < 0.01f)
            return;
        _worldSpeed = value;
        foreach (var role in _dicRole.Values)
            role.SetWorldSpeed(value);
    }

    /// <summary>Darkens the scene, so that only what is drawn late is seen.</summary>
    public void SetSkillDarkActive(bool value)
    {
        if (_skillDark)
        {
            _skillDark.SetActive(value);
            return;
        }
        if (!value)
            return;
        Borrowed.Ask(DarkTemplate, false, dark =>
        {
            if (!_bRun || CameraMgr.Instance.GetCameraByType(ShowingCamera) is not { } camera)
            {
                Borrowed.Return(dark);
                return;
            }
            dark.SetActive(true);
            Borrowed.Hang(dark, camera.Transform);
            _skillDark = dark;
        });
    }

    /// <summary>Smears the picture away from its middle, during a fight.</summary>
    public void SetVolumeRadialBlur(float blurValue)
    {
        if (!_bStart)
            return;
        if (!_globalVolume)
            _globalVolume = RenderPipelineMgr.Instance.GetGlobalVolume();
        if (_globalVolume && _globalVolume.Profile is { } profile && profile.Find<RadialBlur>() is { } blur)
            blur.blurRadius.Override(blurValue);
    }

    public void BindRoleMoveComplete(Action<int, int>? callback) => RoleMoveComplete = callback;

    public void UnBindRoleMoveComplete() => RoleMoveComplete = null;

    public void CallRoleMoveComplete(int id, int count) => RoleMoveComplete?.Invoke(id, count);

    protected override void OnInit()
    {
        _roleRoot = new GameObject("Role");
        _roleRoot.Transform.SetParentEX(Transform);
        _bRun = true;
    }

    protected override void OnDispose()
    {
        // The picture would stay blurred in the next game.
        BattleEnd();
        _bRun = false;
        foreach (var role in _dicRole.Values)
            GiveBack(role);
        _dicRole.Clear();
        Borrowed.Return(_skillDark);
        (_skillDark, _globalVolume, _roleRoot, skillShapeMgr) = (null, null, null, null);
    }

    protected override void Update()
    {
        if (!_bStart || _worldSpeed < LeastWorldSpeed)
            return;
        walked.Clear();
        walked.AddRange(_dicRole.Values);
        foreach (var role in walked)
        {
            // An earlier one's arrival may have removed this one.
            if (role && role.IsShown)
                role.BattleUpdate();
        }
    }

    private static string NameOf(int id) => id.ToString(CultureInfo.InvariantCulture);

    private static void GiveBack(BattleRoleEntity role)
    {
        if (!role)
            return;
        SkillMgr.Leave(role.Transform);
        role.Clear();
        Borrowed.Return(role.GameObject);
    }
}
