using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>What nearly every UI shader reads of a vertex. The colour must follow the position: both are written as one vector.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct DrawVertex
{
    public Vector3 Position;
    public Color32 Color;
    public Vector4 Uv;
}

/// <summary>The rest of a vertex, kept only where a graphic has set any of it.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct DrawVertexExtra(in UiVertex v)
{
    public Vector3 Normal = v.Normal;
    public Vector4 Tangent = v.Tangent;
    public Vector4 Uv1 = v.Uv1;
    public Vector4 Uv2 = v.Uv2;
    public Vector4 Uv3 = v.Uv3;

    public static DrawVertexExtra Usual { get; } = new(new UiVertex(default, default, default));

    public static bool IsNeeded(in UiVertex v) =>
        !v.Uv1.Equals(default) || !v.Uv2.Equals(default) || !v.Uv3.Equals(default)
        || v.Normal.z != -1 || v.Normal.x != 0 || v.Normal.y != 0;
}
