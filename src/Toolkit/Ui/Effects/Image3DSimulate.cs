using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Gives a picture of several layers some depth: they move against each other when it is scrolled or the device is tilted.</summary>
public class Image3DSimulate : Behaviour
{
    [Serializable]
    public class LayerMoveParameter
    {
        public RectTransform? trans;

        /// <summary>Nearer layers move faster.</summary>
        public float moveRate;

        /// <summary>How large it becomes when the picture is magnified; 0 is twice its size.</summary>
        public float scale;
    }

    private const float TiltFactor = 200;

    /// <summary>What scrolls the picture.</summary>
    [Stored] private ScrollView? scrollRect;

    public List<LayerMoveParameter> layerList = [];

    /// <summary>How many pictures the scroll view holds.</summary>
    public int ItemCount = 6;

    /// <summary>Whether the layers follow the tilt of the device in place of the scrolling.</summary>
    public bool UseGyroscope;

    /// <summary>Of a layer, and of the window that it is seen through.</summary>
    public float TextureWidth;
    public float MaskWidth;

    /// <summary>Seconds for magnifying; 0 is one.</summary>
    public float scaleTime;

    /// <summary>A note of the author; not used.</summary>
    public bool hasScroll;

    private float? originalPos;
    private float prevAcceleration;
    private float moveLimit;
    private float maxOffset = 50;
    private ParticleSystem[] particlesList = [];
    private SkeletonGraphic[]? skeletonList;

    public void SetScrollRect(ScrollView? scrollView)
    {
        if (scrollRect)
            scrollRect.PositionChanged.Remove(OnScrollChange);
        scrollRect = scrollView;
        Listen();
    }

    public void OnScrollChange(Vector2 position)
    {
        if (layerList.Count == 0 || UseGyroscope)
            return;
        var x = Transform.Position.x;
        originalPos ??= x;
        var moved = (x - originalPos.Value) / WorldUnits.PerUnit;
        if (moved == 0)
            return;
        foreach (var layer in layerList)
        {
            if (!layer.trans)
                continue;
            var place = -(moved / maxOffset) * moveLimit * layer.moveRate;
            if (place > moveLimit)
                place = -moveLimit * MathF.Sign(moved);
            layer.trans.LocalPosition = new Vector3(MathF.Max(0, place), layer.trans.LocalPosition.y, 0);
        }
    }

    /// <summary>Lets the layers grow, or go back to their size.</summary>
    public void Zoom(bool isMagnify)
    {
        foreach (var layer in layerList)
        {
            if (!layer.trans)
                continue;
            var size = !isMagnify ? 1 : layer.scale > 0 ? layer.scale : 2;
            Tweens.Kill(layer.trans);
            Tweens.Scale(layer.trans, new Vector3(size, size, size), scaleTime > 0 ? scaleTime : 1);
        }
    }

    public void SetParticleActive(bool active)
    {
        foreach (var system in particlesList)
        {
            if (system && system.GetComponent<ParticleRenderer>() is { } renderer)
                renderer.enabled = active;
        }
    }

    /// <summary>Whether the figures in the picture move.</summary>
    public void SetSkeletonActive(bool active)
    {
        foreach (var skeleton in skeletonList ??= GetComponentsInChildren<SkeletonGraphic>(true))
        {
            if (skeleton)
                skeleton.Frozen = !active;
        }
    }

    protected override void Start() => Listen();

    protected override void OnEnable()
    {
        if (UseGyroscope)
            Input.SensesMotion = true;
    }

    protected override void Update()
    {
        if (!UseGyroscope || layerList.Count == 0)
            return;
        var acceleration = Input.Acceleration.x;
        var change = acceleration - prevAcceleration;
        prevAcceleration = acceleration;
        if (change == 0)
            return;
        foreach (var layer in layerList)
        {
            if (!layer.trans)
                continue;
            var place = layer.trans.LocalPosition;
            var x = place.x - TiltFactor * change * layer.moveRate;
            layer.trans.LocalPosition = new Vector3(MathF.Abs(x) > moveLimit ? -moveLimit * MathF.Sign(change) : x, place.y, 0);
        }
    }

    protected override void OnDisable() => Zoom(false);

    private void Listen()
    {
        if (!scrollRect)
            return;
        scrollRect.PositionChanged.Remove(OnScrollChange);
        scrollRect.PositionChanged.Add(OnScrollChange);
        moveLimit = (TextureWidth - MaskWidth) / 2;
        maxOffset = MaskWidth * ItemCount - scrollRect.RectTransform.Rect.width;
        particlesList = GetComponentsInChildren<ParticleSystem>();
    }
}
