using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>A corner of a UI mesh, in the space of its element.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct UiVertex
{
    public Vector3 Position;
    public Vector3 Normal;
    public Vector4 Tangent;
    public Color32 Color;
    public Vector4 Uv0;
    public Vector4 Uv1;
    public Vector4 Uv2;
    public Vector4 Uv3;

    public UiVertex(Vector3 position, Color32 color, Vector2 uv)
    {
        Position = position;
        Normal = new Vector3(0, 0, -1);
        Tangent = new Vector4(1, 0, 0, -1);
        Color = color;
        Uv0 = new Vector4(uv.x, uv.y, 0, 0);
    }
}
