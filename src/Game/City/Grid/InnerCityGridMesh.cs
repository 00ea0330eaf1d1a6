/*
 * Writes each shown cell of the buffer as a flat white square of four vertices. The disc isn't
 * part of that geometry: its centre, radius and colour are only set on the material, so it moves
 * without the squares being filled again. SetAtlasIDForMapHud has to run first, since it makes the
 * material that UpdateGridColor needs.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Game.City;

/// <summary>The cells of one area as squares on the ground, with a coloured disc where something is to be built.</summary>
public class InnerCityGridMesh : HUDMesh
{
    private static readonly int centerPos = Shader.PropertyId("_CenterPos"), radius = Shader.PropertyId("_Radius"), centerColor = Shader.PropertyId("_CenterColor");
    private static readonly Color _vertexColor = Color.White, _blockColor = new(1, 0, 0), _emptyColor = new(0, 1, 0);

    public float CenterRange = 50;

    /// <summary>Makes the material and the mesh; the arguments are those of other meshes.</summary>
    public override void SetAtlasIDForMapHud(int nAtlasID, int stencilComp)
    {
        // A later call keeps the material there is, but still goes through MakeMesh.
        if (!m_mat)
        {
            m_mat = HudMaterials.Make("InnerCityGridClip");
            ResPreLoader.goLoader.LoadAsset("InnerCityGrid_MipMap", found => m_mat.SetTexture("_MainTex", found as Texture), ResourceLoadMethod.Sync);
        }
        MakeMesh();
    }

    public override void FillVertex()
    {
        var cells = m_SpriteVertex.buffer.AsSpan(0, m_SpriteVertex.size);
        var shown = 0;
        foreach (var cell in cells)
            shown += cell is { bShow: true } ? 1 : 0;
        // Null and hidden cells get no room: with three cells, the middle one hidden, this is 8
        // vertices.
        PrepareWrite(4 * shown);
        for (var i = 0; i < cells.Length; i++)
        {
            if (cells[i] is not { bShow: true } cell)
                continue;
            // Counts skipped cells too, so in that case the last cell gets 2, though its square is
            // the second.
            cell.m_hudVertexIndex = i;
            cell.SetColor(_vertexColor);
            var (place, half) = (cell.WorldPos, cell.Offset);
            // Offset is half a side: 3.5 around x = 10.5 reaches from 7 to 14.
            Add(place + new Vector3(half.x, 0, half.y), default, new Vector2(1, 1), _vertexColor);
            Add(place + new Vector3(half.x, 0, -half.y), default, new Vector2(1, 0), _vertexColor);
            Add(place + new Vector3(-half.x, 0, -half.y), default, new Vector2(0, 0), _vertexColor);
            Add(place + new Vector3(-half.x, 0, half.y), default, new Vector2(0, 1), _vertexColor);
        }
    }

    /// <summary>Moves the disc.</summary>
    public void UpdateGridColor(Vector3 centerPos, float radius, bool isBlock)
    {
        if (!m_mat)
            return;
        // The parameters hide the property ids of the same names, hence the class name.
        m_mat.SetVector(InnerCityGridMesh.centerPos, new Vector4(centerPos.x, centerPos.y, centerPos.z, 0));
        m_mat.SetFloat(InnerCityGridMesh.radius, radius);
        m_mat.SetColor(centerColor, isBlock ? _blockColor : _emptyColor);
    }
}
