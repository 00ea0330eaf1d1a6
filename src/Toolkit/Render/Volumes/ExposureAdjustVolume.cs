using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Hands three brightness values of a volume to the game's shaders. They are the same for everything that is drawn, so what was
/// handed over last is remembered for all volumes together.
/// </summary>
[Serializable]
public class ExposureAdjustVolume : VolumeComponent
{
    public FloatParameter fRoleExposure = new(1, 0.1f, 2);
    public FloatParameter fLuminance = new(1, 1, 4);
    public FloatParameter fParticleExposure = new(1, 0.1f, 2);

    private static readonly string[] names = ["_ExposureRole", "_fLuminance", "_ExposureParticle"];
    private static readonly (float Value, bool Overrides)[] published = [(-1, false), (-1, false), (-1, false)];

    /// <summary>Back to 1 everywhere.</summary>
    public static void Reset()
    {
        for (var i = 0; i < names.Length; i++)
        {
            Shader.SetGlobalFloat(names[i], 1);
            published[i] = (-1, false);
        }
    }

    /// <summary>Hands over what has changed.</summary>
    public void EditorReresh()
    {
        Publish(0, fRoleExposure);
        Publish(1, fLuminance);
        Publish(2, fParticleExposure);
    }

    public override void Override(VolumeComponent state, float t)
    {
        base.Override(state, t);
        EditorReresh();
    }

    protected override void OnEnable()
    {
        EditorReresh();
        base.OnEnable();
    }

    protected override void OnDisable()
    {
        Reset();
        base.OnDisable();
    }

    private static void Publish(int index, FloatParameter parameter)
    {
        var current = (parameter.Limited, parameter.overrideState);
        if (published[index] == current)
            return;
        published[index] = current;
        Shader.SetGlobalFloat(names[index], parameter.overrideState ? parameter.Limited : 1);
    }
}
