using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>The interface's side of the fingers: tells whether one came down on it, and plays the effect of a touch.</summary>
public class UIGestureManager : Behaviour
{
    /// <summary>How far before the camera the effect plays.</summary>
    private const float EffectDepth = 5;

    [Stored] private GameObject? _clickEffect;
    [Stored] private Camera? _uiCamera;

    private readonly List<PointerHit> results = [];
    private readonly PointerEvent _uiEventDataCurrent = new();

    /// <summary>Phase (1 started, 2 updated, 3 ended) and pixels; for pinches that begin on the interface.</summary>
    public Action<int, float>? onPinchAction;

    /// <summary>Whether the last finger came down on the interface.</summary>
    public bool isUIClickDown { get; private set; }

    /// <summary>A finger outside the window counts as on the interface.</summary>
    public bool OnFingerDown(FingerEvent e)
    {
        var (x, y) = (e.Position.x, e.Position.y);
        if (x <= 0 || x >= Screen.Width || y <= 0 || y >= Screen.Height)
            return isUIClickDown = true;
        ShowClickEffect(x, y);
        return isUIClickDown = IsPointOverUIGameObject(e.Position);
    }

    public bool OnFingerUp(FingerEvent e) => isUIClickDown;

    public bool OnFingerDrag(DragGesture g) => isUIClickDown;

    public bool OnFingerPinch(PinchGesture g)
    {
        if (isUIClickDown)
            onPinchAction?.Invoke((int)g.Phase, g.Delta);
        return isUIClickDown;
    }

    public bool IsPointOverUIGameObject(Vector2 screenPosition)
    {
        if (EventSystem.Current is not { } events)
            return false;
        _uiEventDataCurrent.Position = screenPosition;
        events.Raycast(_uiEventDataCurrent, results);
        var isOver = results.Count > 0;
        results.Clear();
        return isOver;
    }

    public void Clear()
    {
    }

    private void ShowClickEffect(float x, float y)
    {
        if (!_clickEffect || !_uiCamera)
            return;
        _clickEffect.Transform.Position = _uiCamera.ScreenToWorld(new Vector3(x, y, EffectDepth));
        // Activation starts its effects anew.
        _clickEffect.SetActive(false);
        _clickEffect.SetActive(true);
    }
}
