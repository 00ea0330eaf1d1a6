using Brimhold.Engine;
using Brimhold.Toolkit.Hud;

namespace Brimhold.Game.WorldMap;

/// <summary>Lays pictures flat on the ground instead of turning them to the screen. Their offsets are half their sizes in world units.</summary>
public abstract class GroundMesh : HUDMesh
{
    public override void FillVertex()
    {
        var shown = 0;
        for (var i = 0; i < m_SpriteVertex.size; i++)
            shown += m_SpriteVertex.buffer![i] is { bShow: true } ? 1 : 0;
        PrepareWrite(4 * shown);
        for (var i = 0; i < m_SpriteVertex.size; i++)
        {
            if (m_SpriteVertex.buffer![i] is not { bShow: true } piece)
                continue;
            piece.m_hudVertexIndex = i;
            var (middle, half, extra) = (piece.WorldPos, piece.Offset, ExtraOf(piece));
            Add(middle + new Vector3(half.x, 0, half.y), extra, piece.uvRU, piece.clrRD);
            Add(middle + new Vector3(half.x, 0, -half.y), extra, piece.uvRD, piece.clrRU);
            Add(middle + new Vector3(-half.x, 0, -half.y), extra, piece.uvLD, piece.clrLU);
            Add(middle + new Vector3(-half.x, 0, half.y), extra, piece.uvLU, piece.clrLD);
        }
    }

    /// <summary>What the shader gets with each corner, where it finds the offset of other pictures.</summary>
    protected virtual Vector2 ExtraOf(HUDVertex piece) => default;
}
