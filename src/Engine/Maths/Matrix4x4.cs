using System;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// A 4 x 4 matrix for column vectors: <c>a * b</c> applies b first, the translation is the fourth column.
/// Stored column after column, as OpenGL takes it; field names are row, then column.
/// </summary>
[StructLayout(LayoutKind.Sequential)]
public struct Matrix4x4 : IEquatable<Matrix4x4>
{
    public float m00, m10, m20, m30;
    public float m01, m11, m21, m31;
    public float m02, m12, m22, m32;
    public float m03, m13, m23, m33;

    public Matrix4x4(Vector4 column0, Vector4 column1, Vector4 column2, Vector4 column3)
    {
        (m00, m10, m20, m30) = (column0.x, column0.y, column0.z, column0.w);
        (m01, m11, m21, m31) = (column1.x, column1.y, column1.z, column1.w);
        (m02, m12, m22, m32) = (column2.x, column2.y, column2.z, column2.w);
        (m03, m13, m23, m33) = (column3.x, column3.y, column3.z, column3.w);
    }

    public static Matrix4x4 Zero => default;
    public static Matrix4x4 Identity => new() { m00 = 1, m11 = 1, m22 = 1, m33 = 1 };

    public float this[int row, int column]
    {
        readonly get => this[row + column * 4];
        set => this[row + column * 4] = value;
    }

    /// <summary>By place in memory: column after column.</summary>
    public float this[int index]
    {
        readonly get => (uint)index < 16 ? Unsafe.Add(ref Unsafe.AsRef(in m00), index) : throw new ArgumentOutOfRangeException(nameof(index));
        set => Unsafe.Add(ref m00, (uint)index < 16 ? index : throw new ArgumentOutOfRangeException(nameof(index))) = value;
    }

    public readonly Vector4 GetColumn(int column) => new(this[0, column], this[1, column], this[2, column], this[3, column]);
    public readonly Vector4 GetRow(int row) => new(this[row, 0], this[row, 1], this[row, 2], this[row, 3]);

    public void SetColumn(int column, Vector4 v)
    {
        for (var row = 0; row < 4; row++)
            this[row, column] = v[row];
    }

    public void SetRow(int row, Vector4 v)
    {
        for (var column = 0; column < 4; column++)
            this[row, column] = v[column];
    }

    public readonly Vector3 Position => new(m03, m13, m23);

    /// <summary>The rotation in a matrix made of translation, rotation and scale.</summary>
    public readonly Quaternion Rotation
    {
        get
        {
            Vector3 up = new(m01, m11, m21), forward = new(m02, m12, m22);
            if (Determinant < 0)
                forward = -forward;   // a mirrored axis, counted as z
            return Quaternion.LookRotation(forward, up);
        }
    }

    /// <summary>The lengths of the three axes, all positive but for z in a mirroring matrix.</summary>
    public readonly Vector3 LossyScale
    {
        get
        {
            Vector3 scale = new(new Vector3(m00, m10, m20).Length, new Vector3(m01, m11, m21).Length, new Vector3(m02, m12, m22).Length);
            return Determinant < 0 ? new(scale.x, scale.y, -scale.z) : scale;
        }
    }

    // The runtime's matrix is for row vectors and stored row after row: the same sixteen floats mean the same transform.
    private readonly System.Numerics.Matrix4x4 Native => Unsafe.BitCast<Matrix4x4, System.Numerics.Matrix4x4>(this);

    public readonly float Determinant => Native.GetDeterminant();

    /// <summary>The inverse; zero when there is none.</summary>
    public readonly Matrix4x4 Inverse =>
        System.Numerics.Matrix4x4.Invert(Native, out var inverse)
            ? Unsafe.BitCast<System.Numerics.Matrix4x4, Matrix4x4>(inverse)
            : default;

    public readonly Matrix4x4 Transpose =>
        Unsafe.BitCast<System.Numerics.Matrix4x4, Matrix4x4>(System.Numerics.Matrix4x4.Transpose(Native));

    public static Matrix4x4 TRS(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        float x2 = rotation.x * 2, y2 = rotation.y * 2, z2 = rotation.z * 2;
        float xx = rotation.x * x2, yy = rotation.y * y2, zz = rotation.z * z2;
        float xy = rotation.x * y2, xz = rotation.x * z2, yz = rotation.y * z2;
        float wx = rotation.w * x2, wy = rotation.w * y2, wz = rotation.w * z2;
        Unsafe.SkipInit(out Matrix4x4 m);
        m.m00 = (1 - yy - zz) * scale.x;
        m.m10 = (xy + wz) * scale.x;
        m.m20 = (xz - wy) * scale.x;
        m.m30 = 0;
        m.m01 = (xy - wz) * scale.y;
        m.m11 = (1 - xx - zz) * scale.y;
        m.m21 = (yz + wx) * scale.y;
        m.m31 = 0;
        m.m02 = (xz + wy) * scale.z;
        m.m12 = (yz - wx) * scale.z;
        m.m22 = (1 - xx - yy) * scale.z;
        m.m32 = 0;
        m.m03 = position.x;
        m.m13 = position.y;
        m.m23 = position.z;
        m.m33 = 1;
        return m;
    }

    public static Matrix4x4 Translate(Vector3 v) => Identity with { m03 = v.x, m13 = v.y, m23 = v.z };
    public static Matrix4x4 Rotate(Quaternion q) => TRS(default, q, Vector3.One);
    public static Matrix4x4 Scale(Vector3 v) => new() { m00 = v.x, m11 = v.y, m22 = v.z, m33 = 1 };

    /// <summary>
    /// Projection of a camera that looks along +z in its own space, so that the view matrix is the camera's world-to-local matrix.
    /// Clip depth runs from -1 (near) to 1 (far). The field of view is the vertical one.
    /// </summary>
    public static Matrix4x4 Perspective(float fovDegrees, float aspect, float near, float far)
    {
        var top = near * MathF.Tan(fovDegrees * (Maths.DegToRad / 2));
        return Frustum(-top * aspect, top * aspect, -top, top, near, far);
    }

    /// <summary><see cref="Perspective"/> through any rectangle on the near plane.</summary>
    public static Matrix4x4 Frustum(float left, float right, float bottom, float top, float near, float far) => new()
    {
        m00 = 2 * near / (right - left),
        m11 = 2 * near / (top - bottom),
        m02 = -(right + left) / (right - left),
        m12 = -(top + bottom) / (top - bottom),
        m22 = (far + near) / (far - near),
        m23 = -2 * far * near / (far - near),
        m32 = 1,
    };

    /// <summary>Parallel projection along +z, clip depth -1 (near) to 1 (far).</summary>
    public static Matrix4x4 Ortho(float left, float right, float bottom, float top, float near, float far) => new()
    {
        m00 = 2 / (right - left),
        m11 = 2 / (top - bottom),
        m22 = 2 / (far - near),
        m03 = -(right + left) / (right - left),
        m13 = -(top + bottom) / (top - bottom),
        m23 = -(far + near) / (far - near),
        m33 = 1,
    };

    /// <summary>Transforms a point and divides by w: also right for projections.</summary>
    public readonly Vector3 MultiplyPoint(Vector3 p)
    {
        var w = m30 * p.x + m31 * p.y + m32 * p.z + m33;
        return MultiplyPoint3x4(p) / w;
    }

    /// <summary>Transforms a point by a matrix without projection.</summary>
    public readonly Vector3 MultiplyPoint3x4(Vector3 p) => new(
        m00 * p.x + m01 * p.y + m02 * p.z + m03,
        m10 * p.x + m11 * p.y + m12 * p.z + m13,
        m20 * p.x + m21 * p.y + m22 * p.z + m23);

    /// <summary>Transforms a direction: no translation.</summary>
    public readonly Vector3 MultiplyVector(Vector3 v) => new(
        m00 * v.x + m01 * v.y + m02 * v.z,
        m10 * v.x + m11 * v.y + m12 * v.z,
        m20 * v.x + m21 * v.y + m22 * v.z);

    public static Matrix4x4 operator *(in Matrix4x4 a, in Matrix4x4 b) =>
        Unsafe.BitCast<System.Numerics.Matrix4x4, Matrix4x4>(b.Native * a.Native);

    public static Vector4 operator *(in Matrix4x4 m, Vector4 v) => new(
        m.m00 * v.x + m.m01 * v.y + m.m02 * v.z + m.m03 * v.w,
        m.m10 * v.x + m.m11 * v.y + m.m12 * v.z + m.m13 * v.w,
        m.m20 * v.x + m.m21 * v.y + m.m22 * v.z + m.m23 * v.w,
        m.m30 * v.x + m.m31 * v.y + m.m32 * v.z + m.m33 * v.w);

    public static bool operator ==(in Matrix4x4 a, in Matrix4x4 b) => a.Equals(b);
    public static bool operator !=(in Matrix4x4 a, in Matrix4x4 b) => !a.Equals(b);

    public readonly bool Equals(Matrix4x4 other) => Native.Equals(other.Native);
    public override readonly bool Equals(object? other) => other is Matrix4x4 m && Equals(m);
    public override readonly int GetHashCode() => Native.GetHashCode();

    public override readonly string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"[{m00} {m01} {m02} {m03} | {m10} {m11} {m12} {m13} | {m20} {m21} {m22} {m23} | {m30} {m31} {m32} {m33}]");
}
