/*
 * Turns the shown sprites of a HUD mesh into quads lying in the XZ plane. SetAtlasIDForMapHud sees
 * to the material and asks for the mesh; FillVertex supplies four vertices for each shown sprite.
 * Hidden sprites stay in the list but get no vertices.
 */
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Hud;

namespace Brimhold.Game.WorldMap;

/// <summary>Lays the pictures of a head-up display flat on the ground, as pieces of fog whose offsets are half their sizes in world units.</summary>
public class ExploreFogGridMesh : HUDMesh
{
    public override void SetAtlasIDForMapHud(int nAtlasID, int stencilComp)
    {
        if (!m_mat)
        {
            // Loads synchronously, so that the callback can set the material before MakeMesh runs.
            ResPreLoader.goLoader.LoadAsset("VerticalFogMat", found =>
            {
                if (found is Material material)
                    m_mat = new Material(material);
            }, ResourceLoadMethod.Sync);
        }
        MakeMesh();
    }

    public override void FillVertex()
    {
        var shown = 0;
        for (var i = 0; i < m_SpriteVertex.size; i++)
            shown += m_SpriteVertex.buffer![i] is { bShow: true } ? 1 : 0;
        // Counts by the same test as the loop below: three sprites, one of them hidden, need 8
        // vertices.
        PrepareWrite(4 * shown);
        for (var i = 0; i < m_SpriteVertex.size; i++)
        {
            if (m_SpriteVertex.buffer![i] is not { bShow: true } piece)
                continue;
            piece.m_hudVertexIndex = i;
            var (middle, half) = (piece.WorldPos, piece.Offset);
            Add(middle + new Vector3(half.x, 0, half.y), default, piece.uvRU, piece.clrRD);
            Add(middle + new Vector3(half.x, 0, -half.y), default, piece.uvRD, piece.clrRU);
            Add(middle + new Vector3(-half.x, 0, -half.y), default, piece.uvLD, piece.clrLU);
            Add(middle + new Vector3(-half.x, 0, half.y), default, piece.uvLU, piece.clrLD);
        }
    }
}
