using System;
using System.Collections.Generic;

namespace Quarn.Runtime.Assertions.Comparers;

/// <summary>Takes floats for equal that differ by no more than an absolute or relative tolerance.</summary>
public class FloatComparer(float error, bool relative) : IEqualityComparer<float>
{
    public const float kEpsilon = 0.00001f;

    public static readonly FloatComparer s_ComparerWithDefaultTolerance = new();

    private readonly float m_Error = error;
    private readonly bool m_Relative = relative;

    public FloatComparer()
        : this(kEpsilon, false)
    {
    }

    public FloatComparer(bool relative)
        : this(kEpsilon, relative)
    {
    }

    public FloatComparer(float error)
        : this(error, false)
    {
    }

    public bool Equals(float a, float b) => m_Relative ? AreEqualRelative(a, b, m_Error) : AreEqual(a, b, m_Error);

    /// <summary>The same for all floats, since equal ones must share it.</summary>
    public int GetHashCode(float obj) => base.GetHashCode();

    public static bool AreEqual(float expected, float actual, float error) => Math.Abs(actual - expected) <= error;

    /// <param name="error">As a part of the larger of the two.</param>
    public static bool AreEqualRelative(float expected, float actual, float error) =>
        expected == actual || Math.Abs((actual - expected) / Math.Max(Math.Abs(expected), Math.Abs(actual))) <= error;
}
