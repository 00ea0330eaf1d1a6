using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

public partial class HUDLineRender
{
    /// <summary>World units that one picture of a line covers: of the chosen line, and of all others.</summary>
    public const float SelectedPiece = 6.928203f, UsualPiece = 13.856406f;

    /// <summary>A line of this many pieces from its beginning on, whatever its end; with less than two, one piece from end to end.</summary>
    /// <returns>its number, or 0 when there is nothing to draw lines with</returns>
    public int AddLine(Vector3 begin, Vector3 end, int nDelta, int spriteId, float alpha, bool bSelect, bool bDynamic)
    {
        if (_hudMesh is null)
            return 0;
        var line = HUDVertex.QueryVertex();
        line.SpriteID = spriteId;
        line.InitSprite(0, 0, true);
        line.UpdateColorAlpha(alpha);
        line.Offset = default;
        line.Move = new Vector2(bSelect ? SelectedPiece : UsualPiece, 0);
        (line.WorldPos, line.DirVec, line.nDelta) = (begin, end, nDelta);
        return Register(line);
    }

    public void UpdateLine(int lineId, Vector3 begin, Vector3 end, int nDelta, float alpha)
    {
        if (!_vertexDict.TryGetValue(lineId, out var line))
            return;
        (line.WorldPos, line.DirVec, line.nDelta, line.bShow) = (begin, end, nDelta, true);
        line.UpdateColorAlpha(alpha);
        SetDirty();
    }

    /// <summary>One piece whose end keeps its shape: the part of the sprite left of its inner area.</summary>
    /// <inheritdoc cref="AddLine"/>
    public int AddSlicedLine(Vector3 begin, Vector3 end, int spriteId)
    {
        var atlases = CAtlasMng.instance;
        if (_hudMesh is null || atlases.GetSafeSpriteByID(spriteId) is not { } sprite)
            return 0;
        HUDVertex body = HUDVertex.QueryVertex(), cap = HUDVertex.QueryVertex();
        body.m_pNext = cap;
        (body.SpriteID, body.AtlasID, body.nDelta) = (spriteId, sprite.m_nAtlasID, 1);
        (body.width, body.height) = ((short)sprite.outer.width, (short)sprite.outer.height);
        cap.Offset = new Vector2((int)(sprite.inner.x - sprite.outer.x + 0.5f) / sprite.outer.width * UsualPiece, 0);
        var atlas = atlases.GetAtlasByID(sprite.m_nAtlasID);
        Rect outer = HUDVertex.ToTexCoords(sprite.outer, atlas), inner = HUDVertex.ToTexCoords(sprite.inner, atlas);
        cap.SlicedFill(0, 0, 0, 0, outer.x, outer.y, inner.x, outer.YMax);
        body.SlicedFill(0, 0, 0, 0, inner.x, outer.y, outer.XMax, outer.YMax);
        Split(body, begin, end);
        var id = Register(body);
        cap.hudMesh = _hudMesh;
        _hudMesh.PushHUDVertex(cap);
        return id;
    }

    public void UpdateSlicedLine(int lineID, Vector3 begin, Vector3 end)
    {
        if (!_vertexDict.TryGetValue(lineID, out var body))
            return;
        Split(body, begin, end);
        SetDirty();
    }

    public void ShowLine(int lineId, bool bShow)
    {
        if (!_vertexDict.TryGetValue(lineId, out var line) || line.bShow == bShow)
            return;
        line.bShow = bShow;
        if (line.m_pNext is { } cap)
            cap.bShow = bShow;
        SetDirty();
    }

    public void RemoveLine(int lineId)
    {
        if (!_vertexDict.Remove(lineId, out var line))
            return;
        ReleaseLine(line);
        m_bMeshDirty = true;
    }

    private int Register(HUDVertex line)
    {
        line.hudMesh = _hudMesh;
        _hudMesh!.PushHUDVertex(line);
        _vertexDict[line.ID] = line;
        m_bMeshDirty = true;
        return line.ID;
    }

    /// <summary>The end piece has a length of its own; a shorter line consists of it alone.</summary>
    private static void Split(HUDVertex body, Vector3 begin, Vector3 end)
    {
        var middle = begin;
        if (body.m_pNext is { } cap)
        {
            var way = begin - end;
            var (length, capLength) = (way.Length, cap.Offset.x);
            if (length > 0 && (capLength < 0 || length > capLength))
                middle = end + way * (capLength / length);
            (cap.WorldPos, cap.DirVec) = (middle, end);
        }
        (body.WorldPos, body.DirVec) = (begin, middle);
    }
}
