/*
 * Gives pieces of ground fog their own copy of the fog material, loaded only while there is none,
 * and then builds the mesh; neither argument makes a difference.
 */
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Game.City;

/// <summary>Pieces of fog that lie on the ground.</summary>
public class ExploreFogGridMesh : GroundMesh
{
    public override void SetAtlasIDForMapHud(int nAtlasID, int stencilComp)
    {
        if (!m_mat)
        {
            ResPreLoader.goLoader.LoadAsset("VerticalFogMat", found =>
            {
                if (found is Material material)
                    m_mat = new Material(material);
            }, ResourceLoadMethod.Sync);
        }
        MakeMesh();
    }
}
