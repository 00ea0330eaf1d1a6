using System;

namespace Brimhold.Engine;

/// <summary>One value of a volume component. Only a value that is marked as an override changes the picture.</summary>
[Serializable]
public abstract class VolumeParameter
{
    public bool overrideState;

    internal abstract void CopyFrom(VolumeParameter other);

    /// <summary>Goes from the present value towards the other one's.</summary>
    internal abstract void Approach(VolumeParameter other, float t);
}

[Serializable]
public abstract class VolumeParameter<T>(T first) : VolumeParameter
{
    public T value = first;

    public void Override(T next)
    {
        value = next;
        overrideState = true;
    }

    /// <summary>What can't be blended changes as soon as the volume counts at all.</summary>
    protected virtual T Blend(T from, T to, float t) => t > 0 ? to : from;

    internal override void CopyFrom(VolumeParameter other)
    {
        value = ((VolumeParameter<T>)other).value;
        overrideState = other.overrideState;
    }

    internal override void Approach(VolumeParameter other, float t) => value = Blend(value, ((VolumeParameter<T>)other).value, t);
}

/// <summary>A number within limits that count when it is used.</summary>
[Serializable]
public sealed class FloatParameter(float first, float min = float.MinValue, float max = float.MaxValue) : VolumeParameter<float>(first)
{
    public FloatParameter() : this(0)
    {
    }

    /// <summary>The value, moved into the limits.</summary>
    public float Limited => Math.Clamp(value, min, max);

    protected override float Blend(float from, float to, float t) => from + (Math.Clamp(to, min, max) - from) * t;
}

[Serializable]
public sealed class IntParameter(int first, int min = int.MinValue, int max = int.MaxValue) : VolumeParameter<int>(first)
{
    public IntParameter() : this(0)
    {
    }

    public int Limited => Math.Clamp(value, min, max);
}

[Serializable]
public sealed class BoolParameter(bool first) : VolumeParameter<bool>(first)
{
    public BoolParameter() : this(false)
    {
    }
}

[Serializable]
public sealed class ColorParameter(Color first) : VolumeParameter<Color>(first)
{
    public ColorParameter() : this(Color.White)
    {
    }

    protected override Color Blend(Color from, Color to, float t) => from + (to - from) * t;
}

[Serializable]
public sealed class Vector2Parameter(Vector2 first) : VolumeParameter<Vector2>(first)
{
    public Vector2Parameter() : this(default)
    {
    }

    protected override Vector2 Blend(Vector2 from, Vector2 to, float t) => from + (to - from) * t;
}

[Serializable]
public sealed class Vector4Parameter(Vector4 first) : VolumeParameter<Vector4>(first)
{
    public Vector4Parameter() : this(default)
    {
    }

    protected override Vector4 Blend(Vector4 from, Vector4 to, float t) => from + (to - from) * t;
}

[Serializable]
public sealed class MaterialParameter() : VolumeParameter<Material?>(null);
