using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Game.WorldMap;

/// <summary>Pictures on the tiles of the map. The shader knows the middle of each one's tile.</summary>
public class TileGridMesh : GroundMesh
{
    /// <param name="stencilComp">Accepted; it is always 3.</param>
    public override void SetAtlasIDForMapHud(int nAtlasID, int stencilComp)
    {
        if (!m_mat)
        {
            ResPreLoader.goLoader.LoadAsset("GridClipWithOutline", found =>
            {
                if (found is Shader shader)
                    m_mat = new Material(shader) { Flags = ObjectFlags.KeepWhenUnused };
            }, ResourceLoadMethod.Sync);
        }
        MakeMesh();
        base.SetAtlasIDForMapHud(nAtlasID, 3);
    }

    protected override Vector2 ExtraOf(HUDVertex piece) => new(piece.WorldPos.x, piece.WorldPos.z);
}
