using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// A puzzle of rings that stand at random angles. The player turns one after the other upright; scripts hand over what their
/// listeners hear of the pointer.
/// </summary>
public class MiniGameTurnTable : Behaviour
{
    private const int Step = 10;

    /// <summary>A note of the author; not used.</summary>
    public Transform? root;

    public Animator? anim;

    /// <summary>The rings, in the order in which they are solved.</summary>
    public List<Transform> turnList = [];

    /// <summary>Seen while the ring of that number is held.</summary>
    public List<GameObject> lightList = [];

    /// <summary>Looks that all rings can take on.</summary>
    public List<Material> matList = [];

    private int _index;
    private int _lastLight = -1;
    private float _screenW;
    private float _screenH;
    private Vector2 _center;
    private Vector2 _startPos;
    private Vector2 _curPos;
    private bool _isReal;

    /// <summary>Turns all rings that aren't solved.</summary>
    /// <param name="index">One of <see cref="matList"/>.</param>
    /// <param name="overCount">How many rings are solved already.</param>
    /// <param name="size">Of the picture that shows the puzzle; its middle is the rings' centre.</param>
    /// <param name="isReal">Whether the player must touch the ring itself.</param>
    /// <param name="screenW">What the whole screen measures in units of that picture.</param>
    public void InitTurn(int index, int overCount, float size, bool isReal, float screenW, float screenH)
    {
        SetMat(index);
        (_isReal, _screenW, _screenH) = (isReal, screenW, screenH);
        _index = overCount;
        _center = new Vector2(size / 2, size / 2);
        HideLights();
        for (var i = 0; i < turnList.Count; i++)
        {
            if (!turnList[i])
                continue;
            if (i < _index)
                turnList[i].LocalEulerAngles = default;
            else
                turnList[i].Rotate(Vector3.Forward, Step * GameRandom.Range(1, 35));
        }
    }

    /// <returns>The ring that is held now; -1 when the player has touched something else.</returns>
    public int PointerDown(PointerEvent eventData)
    {
        _startPos = PointOf(eventData);
        if (!UI3DRoot.HasInstance() || UI3DRoot.Instance.GetSpineCamera() is not { IsDestroyed: false } camera
            || !PhysicsWorld.Raycast(camera.ScreenPointToRay(_startPos), out var hit))
            return -1;
        if (_isReal && (RingAt(_index) is not { } ring || hit.Transform != ring))
            return -1;
        RefreshLight(_index);
        return _index;
    }

    public void Drag(int index, PointerEvent eventData)
    {
        if (RingAt(index) is not { } ring)
            return;
        _curPos = PointOf(eventData);
        ring.Rotate(Vector3.Forward, -0.5f * Vector2.SignedAngle(_startPos - _center, _curPos - _center));
        _startPos = _curPos;
    }

    /// <returns>0: the ring doesn't stand upright; 1: it does; 2: all do.</returns>
    public int EndDrag(int index)
    {
        HideLights();
        TurnLimit(index);
        if (!CheckSuccess(index))
            return 0;
        _index++;
        return _index < turnList.Count ? 1 : 2;
    }

    /// <summary>Shows that ring as held, and no other. -1 shows none.</summary>
    public void RefreshLight(int index)
    {
        if (index == _lastLight)
            return;
        SetLight(_lastLight, false);
        _lastLight = index;
        SetLight(index, true);
    }

    /// <summary>Whether the ring stands upright, or nearly so.</summary>
    public bool CheckSuccess(int index) => RingAt(index) is { } ring && AngleFormat(ring.LocalEulerAngles.z) is > 355 or < 5;

    public bool CheckAllSuccess()
    {
        for (var i = 0; i < turnList.Count; i++)
        {
            if (!CheckSuccess(i))
                return false;
        }
        return true;
    }

    /// <summary>Lets the ring snap into the nearest of its places.</summary>
    public void TurnLimit(int index)
    {
        if (RingAt(index) is not { } ring)
            return;
        var angle = (int)AngleFormat(ring.LocalEulerAngles.z);
        var beyond = angle % Step;
        ring.LocalEulerAngles = new Vector3(0, 0, angle - beyond + (beyond >= Step / 2 ? Step : 0));
    }

    public void SetMat(int index)
    {
        if (index < 0 || index >= matList.Count)
            return;
        foreach (var ring in turnList)
        {
            if (ring && ring.GetComponent<MeshRenderer>() is { } renderer)
                renderer.Material = matList[index];
        }
    }

    public void SetAnimation(string stateName)
    {
        if (anim)
            anim.Play(stateName);
    }

    /// <summary>The same angle from 0 to 360.</summary>
    public static float AngleFormat(float y) => y < 0 ? 360 - -y % 360 : y % 360;

    private Transform? RingAt(int index) => index >= 0 && index < turnList.Count && turnList[index] ? turnList[index] : null;

    private Vector2 PointOf(PointerEvent eventData) => _center + new Vector2(
        _screenW * eventData.Position.x / Screen.Width - _screenW / 2, _screenH * eventData.Position.y / Screen.Height - _screenH / 2);

    private void HideLights()
    {
        _lastLight = -1;
        for (var i = 0; i < lightList.Count; i++)
            SetLight(i, false);
    }

    private void SetLight(int index, bool on)
    {
        if (index >= 0 && index < lightList.Count)
            lightList[index].CustomSetActive(on);
    }
}
