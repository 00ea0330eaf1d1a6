using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Resources;
using GameApp.Audio;

namespace GameApp.Battle;

/// <summary>
/// What the scene shows of a fighter: a model chosen by name, what hangs on it, and straight walks. <see cref="BattleMgr"/> lends it out
/// again and again, so whatever was asked for before the last <see cref="Clear"/> goes back to its pool.
/// </summary>
public partial class BattleRoleEntity : SceneObject, IClickTarget
{
    /// <summary>The length of a grid step: 4 times the square root of 3.</summary>
    public const float GridSize = 6.928203f;
    public const int ActionLayer = 0;

    /// <summary>On exactly while the fighter can be clicked.</summary>
    public BoxCollider? selfBox;

    /// <summary>Model and shadow hang there. Scaled by the fighter's size.</summary>
    public Transform? plane;
    public AudioBattle? audio;

    /// <summary>Between <see cref="Init(int, string, int, bool, bool, int, System.Action?, float, float, float, bool)"/> and <see cref="Clear"/>.</summary>
    private bool _bRun;

    private bool _canClick;
    private string _actionName = "";
    private float _worldSpeed, _moveSpeed, _actionSpeed;
    private bool _bIsBoss;

    /// <summary>Grows with each <see cref="Clear"/>.</summary>
    private int life;

    /// <param name="matIndex">Which of its materials each part of the model wears.</param>
    /// <param name="mapId">The scene whose tint the model gets.</param>
    /// <param name="cb">Once the model is shown.</param>
    public void Init(
        int id, string roleName, int matIndex, bool canClick, bool isActive, int mapId, System.Action? cb, float size, float worldSpeed,
        float shadowScale, bool isBoss)
    {
        (m_id, _worldSpeed, _canClick) = (id, worldSpeed, canClick);
        GameObject.SetActive(isActive);
        _bRun = true;
        if (plane)
            plane.LocalScale = new Vector3(size, size, size);
        if (selfBox)
            selfBox.enabled = canClick;
        (_effectCode, _effectActive, _bIsBoss) = (0, true, isBoss);
        shadow.Begin(shadowScale);
        InitShadow();
        ShowModel(roleName, matIndex, mapId, cb);
    }

    /// <summary>Gives everything back and waits for the next fighter.</summary>
    public void Clear()
    {
        AudioStop(true);
        Release();
        (m_id, _canClick, isRaised) = (0, false, false);
        GameObject.SetActive(false);
        _effectActive = true;
        (_bMove, _curMoveCount, _moveFixTime) = (false, 0, 0);
        (_roleName, _actionName) = ("", "");
        _curPos = _lastPos = _moveEndPos = Vector3.Zero;
        _worldSpeed = _moveSpeed = _actionSpeed = 1;
    }

    /// <summary>Whether the view is somebody's.</summary>
    internal bool IsShown => _bRun;

    public void ChangeId(int id) => m_id = id;

    public void SetWorldSpeed(float value)
    {
        if (System.MathF.Abs(value - _worldSpeed) < 0.01f)
            return;
        _worldSpeed = value;
        SetAnimatorSpeed(_worldSpeed);
    }

    /// <param name="ignoreWorld">Whether the action goes on while the fight is slow or stands still.</param>
    public void SetActionSpeed(float value, bool ignoreWorld)
    {
        if (!ignoreWorld && System.MathF.Abs(value - _actionSpeed) < 0.001f)
            return;
        _actionSpeed = value;
        SetAnimatorSpeed(ignoreWorld ? 1 : _worldSpeed);
    }

    /// <summary>Plays a state of the model's animator from its start, now or once the model is there.</summary>
    public void Play(string? actionName, bool ignoreWorld)
    {
        if (string.IsNullOrEmpty(actionName))
            return;
        _actionName = actionName;
        // Also after an action that ignored the world.
        SetAnimatorSpeed(ignoreWorld ? 1 : _worldSpeed);
        PlayAction();
    }

    public void SetBoolParam(string name, bool value)
    {
        if (_animator)
            _animator.SetBool(name, value);
    }

    public void SetFloatParam(string name, float value)
    {
        if (_animator)
            _animator.SetFloat(name, value);
    }

    public bool CheckClick() => _canClick;

    public void SetCanClick(bool value)
    {
        _canClick = value;
        if (selfBox)
            selfBox.enabled = value;
    }

    public void SetActive(bool value) => GameObject.CustomSetActive(value);

    public void SetHurtEffect(bool isActive)
    {
        if (_battleModel)
            _battleModel.SetHurtEffect(isActive);
    }

    public void AudioPlay(string? eventName)
    {
        if (audio)
            audio.Play(eventName);
    }

    public void AudioStop(bool bClear)
    {
        if (audio)
            audio.Stop(bClear);
    }

    protected override void Awake()
    {
        m_type = (byte)ObjectType.BattleRole;
        Clear();
    }

    protected override void OnDestroy()
    {
        AudioStop(true);
        Release();
    }

    /// <summary>Models, effects and shadow go back, also those that are still on their way.</summary>
    private void Release()
    {
        _bRun = false;
        life++;
        ClearAllEffect();
        (_model, _animator, _battleModel) = (null, null, null);
        _roleNameMap.Clear();
        foreach (var model in _modelMap.Values)
            GiveBack(model);
        _modelMap.Clear();
        shadow.Return();
    }

    /// <summary>Others borrow the same models, and nobody there ends a fight's slowness or knows what they have worn.</summary>
    private static void GiveBack(GameObject model)
    {
        if (!model)
            return;
        if (model.GetComponentInChildren<Animator>(true) is { } animator)
            (animator.Speed, animator.KeepsState) = (1, false);
        model.GetComponent<BattleModel>()?.RestoreLook();
        Borrowed.Return(model);
    }

    private void SetAnimatorSpeed(float world)
    {
        if (_animator)
            _animator.Speed = _actionSpeed * world;
    }

    private void PlayAction()
    {
        if (_animator && _actionName.Length > 0)
            _animator.Play(_actionName, ActionLayer, 0);
    }
}

/// <inheritdoc/>
public class OpenBattleRoleEntity : BattleRoleEntity;
