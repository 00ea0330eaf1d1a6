using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// Ribbons between points of the world. Each corner is stored with a unit vector across the ribbon as it is seen, and the shader
/// makes its width; so a ribbon must be built anew when the camera has moved.
/// </summary>
public class HUDLineMesh : HUDMesh
{
    private const float Shortest = 0.00001f;

    private Matrix4x4 view;
    private Vector2 halfScreen;

    /// <summary>Across the ribbon that was written last.</summary>
    public Vector2 DirOffset;

    /// <param name="stencilComp">Lines have no use for it.</param>
    public override void SetAtlasIDForMapHud(int nAtlasID, int stencilComp)
    {
        if (!m_mat)
            m_mat = HudMaterials.Make("UIHUDLine");
        MakeMesh();
        base.SetAtlasIDForMapHud(nAtlasID, stencilComp);
    }

    public override void FillVertex()
    {
        var count = 0;
        for (var i = 0; i < m_SpriteVertex.size; i++)
        {
            if (m_SpriteVertex.buffer![i] is { bShow: true } line)
                count += line.nDelta > 0 ? line.nDelta : 1;
        }
        PrepareWrite(4 * count);
        if (GetHUDMainCamera() is not { } camera)
            return;
        view = camera.CullingMatrix;
        halfScreen = new Vector2(Screen.Width, Screen.Height) * 0.5f;
        for (var i = 0; i < m_SpriteVertex.size; i++)
        {
            if (m_SpriteVertex.buffer![i] is not { bShow: true } line)
                continue;
            line.m_hudVertexIndex = i;
            if (line.nDelta < 2)
            {
                FillOneVertex(line.WorldPos, line.DirVec, line);
                continue;
            }
            var way = line.DirVec - line.WorldPos;
            var step = way.Length < Shortest ? default : way * (line.Move.x / way.Length);
            var from = line.WorldPos;
            for (var piece = 0; piece < line.nDelta; piece++, from += step)
                FillOneVertex(from, from + step, line);
        }
    }

    private void FillOneVertex(Vector3 begin, Vector3 end, HUDVertex v)
    {
        // Also right when one of the ends lies behind the camera.
        Vector4 a = view * new Vector4(begin.x, begin.y, begin.z, 1), b = view * new Vector4(end.x, end.y, end.z, 1);
        var along = new Vector2((b.x * a.w - a.x * b.w) * halfScreen.x, (b.y * a.w - a.y * b.w) * halfScreen.y);
        var across = LineRotate(along, -90);
        Add(begin, across, v.uvRU, v.clrRD);
        Add(begin, -across, v.uvRD, v.clrRU);
        Add(end, -across, v.uvLD, v.clrLU);
        Add(end, across, v.uvLU, v.clrLD);
    }

    /// <summary>A vector of length 1, turned to the left by these degrees.</summary>
    private Vector2 LineRotate(Vector2 vec, float angle)
    {
        var length = vec.Length;
        if (length < Shortest)
            return DirOffset = default;
        var (sin, cos) = System.MathF.SinCos(angle * Maths.DegToRad);
        return DirOffset = new Vector2(vec.x * cos - vec.y * sin, vec.x * sin + vec.y * cos) / length;
    }
}
