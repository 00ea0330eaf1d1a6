using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Fits an effect, and the elements that belong to it, to the element that it decorates.</summary>
public class UIParticleNode : Behaviour
{
    [Stored] private List<Transform> _particleTransforms = [];
    [Stored] private float width = 100;
    [Stored] private float height = 100;

    /// <summary>The size for which the rectangles are drawn.</summary>
    [Stored] private float _uiWidth = 100;
    [Stored] private float _uiHeight = 100;
    [Stored] private List<RectTransform> _uiRectTransforms = [];

    private readonly List<Vector2> _uiRectDatas = [];

    public float GetWidth() => width;

    public float GetHeight() => height;

    public void SetScale(Vector3 vecScale)
    {
        foreach (var particle in _particleTransforms)
        {
            if (particle)
                particle.LocalScale = vecScale;
        }
    }

    /// <summary>Stretches the rectangles as if they had been drawn for an element of that size.</summary>
    public void SetUIScale(float targetWeight, float targetHeight)
    {
        if (targetWeight == 0 || targetHeight == 0)
            return;
        var scale = new Vector2(targetWeight / _uiWidth, targetHeight / _uiHeight);
        for (var i = 0; i < _uiRectDatas.Count; i++)
        {
            if (_uiRectTransforms[i] is not { IsDestroyed: false } rect)
                continue;
            rect.SetSize(RectAxis.Horizontal, _uiRectDatas[i].x * scale.x);
            rect.SetSize(RectAxis.Vertical, _uiRectDatas[i].y * scale.y);
        }
    }

    protected override void Awake()
    {
        foreach (var rect in _uiRectTransforms)
            _uiRectDatas.Add(rect ? rect.Rect.Size : default);
    }
}
