using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Shifts the layers of a scene within the interface as the device is tilted: near ones farther than those in the distance.</summary>
public class UI3DSceneGygo : Behaviour
{
    public Transform[] m_frontTf = [], m_centerTf = [], m_bgTf = [];

    /// <summary>Units for the whole weight of the device.</summary>
    public float frontSpeedFactor = 1.5f, centerSpeedFractor = 1, lastSpeedFractor = 0.3f;

    public Animator? animator;

    /// <summary>Frames in which the layers follow one reading of the sensor.</summary>
    public float updateInterval = 15;

    [NotStored] public bool bIsGyroEnable;
    [NotStored] public bool bIsAnimationComplete = true;

    /// <summary>Where the layers rest: front, middle, background.</summary>
    private readonly List<float> m_originalPosx = [];

    private int frameCount;
    private float acceleration, preAcceleration;

    /// <summary>The scene has come in, and its layers may move. Called by its clip.</summary>
    public void AnimationComplete()
    {
        bIsAnimationComplete = true;
        if (animator)
            animator.enabled = false;
        m_originalPosx.Clear();
        foreach (var layers in (Transform[][])[m_frontTf, m_centerTf, m_bgTf])
        {
            foreach (var layer in layers)
                m_originalPosx.Add(layer ? layer.LocalPosition.x : 0);
        }
    }

    protected override void Awake()
    {
        bIsGyroEnable = true;
        if (!animator)
            animator = GetComponent<Animator>();
        if (!animator)
        {
            AnimationComplete();
            return;
        }
        // Without an intro somebody else has to say when the layers rest.
        if (animator.Controller?.Clips is not [var intro, ..])
            return;
        if (intro.Events.Length == 0)
            intro.AddEvent(new ClipEvent(intro.Length, nameof(AnimationComplete)));
        bIsAnimationComplete = false;
    }

    protected override void OnEnable() => Input.SensesMotion = true;

    protected override void Update()
    {
        if (!bIsGyroEnable || !bIsAnimationComplete || m_originalPosx.Count == 0)
            return;
        if (frameCount == 0)
            acceleration = Input.Acceleration.x;
        if (Maths.Approximately(acceleration, preAcceleration))
            return;
        var part = updateInterval > 0 ? frameCount / updateInterval : 1;
        var tilt = Maths.Lerp(preAcceleration, acceleration, part);
        if (Maths.Approximately(part, 1))
            preAcceleration = acceleration;
        var first = Shift(m_frontTf, 0, tilt * frontSpeedFactor);
        first = Shift(m_centerTf, first, tilt * centerSpeedFractor);
        Shift(m_bgTf, first, tilt * lastSpeedFractor);
        frameCount = (frameCount + 1) % (int)(updateInterval + 1);
    }

    protected override void OnDestroy()
    {
        foreach (var child in Transform)
            child.GameObject.SetActive(false);
    }

    /// <returns>where the places of the next layers begin</returns>
    private int Shift(Transform[] layers, int first, float way)
    {
        for (var i = 0; i < layers.Length && first + i < m_originalPosx.Count; i++)
        {
            if (layers[i])
                layers[i].LocalPosition = layers[i].LocalPosition with { x = m_originalPosx[first + i] + way };
        }
        return first + layers.Length;
    }
}
