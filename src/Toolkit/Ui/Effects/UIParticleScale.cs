using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Scales an effect that was made for one screen to the present one, once, when it appears.</summary>
public class UIParticleScale : Behaviour
{
    private readonly record struct ParticleScaleData(Transform Transform, Vector3 Scale);

    private const float DesignWidth = 1624;
    private const float DesignHeight = 750;

    /// <summary>Whether it is also scaled across.</summary>
    public bool IsUniformScale;

    /// <summary>Scales this object in place of the particle systems below it.</summary>
    public bool isSelf;

    /// <summary>Stored, so that a copy isn't scaled once more.</summary>
    [Stored] private bool isScaled;

    private readonly List<ParticleScaleData> _parScaleList = [];
    private Vector3 _scale;
    private Vector3 _originalPos;

    protected override void Awake()
    {
        var systems = isSelf ? [] : GetComponentsInChildren<ParticleSystem>();
        foreach (var system in systems)
            _parScaleList.Add(new ParticleScaleData(system.Transform, system.Transform.LocalScale));
        if (systems.Length == 0)
            (_scale, _originalPos) = (Transform.LocalScale, Transform.LocalPosition);
    }

    protected override void Start()
    {
        if (isScaled)
            return;
        isScaled = true;
        var high = DesignWidth / Screen.Width * (Screen.Height / DesignHeight);
        var wide = IsUniformScale ? high : 1;
        foreach (var (transform, scale) in _parScaleList)
        {
            if (transform)
                transform.LocalScale = new Vector3(wide * scale.x, high * scale.y, 1);
        }
        if (_parScaleList.Count > 0 || _scale == Vector3.Zero)
            return;
        Transform.LocalScale = new Vector3(wide * _scale.x, high * _scale.y, 1);
        if (IsUniformScale)
            Transform.LocalPosition = new Vector3(_originalPos.x, high * _originalPos.y, _originalPos.z);
    }
}
