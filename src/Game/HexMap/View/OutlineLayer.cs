/*
 * Keeps one OutlineObject and one tween for each highlight type in use, both found by the type's
 * number. SetTileHighLightAt is the way in: Show creates the object when needed, adds the cells
 * and starts the tween, and End destroys the object but keeps the tween for the next time. The
 * select tween drives the transparency, while the one for TYPE_HINT only measures time and calls
 * End when it is over. Release drops everything at once.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace HexTiles;

/// <summary>Lights up cells. There is one highlight of each type, whatever the number of its cells.</summary>
public class OutlineLayer : HexMapLayer
{
    private const float PulseFrom = 0.1f, PulseTo = 0.5f, PulseSeconds = 0.6f, HintSeconds = 4.5f;

    /// <summary>
    /// A type without an entry here is ignored by Show. The key has to match the constants in
    /// OutlineObject, since CreateTween chooses by the same number.
    /// </summary>
    private static readonly Dictionary<ushort, ResProto> highlights = new()
    {
        [OutlineObject.TYPE_SELECT] = Highlight(OutlineObject.TYPE_SELECT, "GuildTile"),
        [OutlineObject.TYPE_HINT] = Highlight(OutlineObject.TYPE_HINT, "maphinttile_02"),
        [OutlineObject.TYPE_HINT_LOOP] = Highlight(OutlineObject.TYPE_HINT_LOOP, "maphinttile_02"),
    };

    private readonly Dictionary<ushort, OutlineObject> m_ActiveTiles = [];
    private readonly Dictionary<ushort, Tween> tweens = [];
    private Transform OutLineRoot = null!;

    public static OutlineLayer Create(HexTileMap map, float bufferRange)
    {
        var layer = Create<OutlineLayer>(map, "Layer - Outline", bufferRange);
        layer.OnCreate();
        return layer;
    }

    /// <summary>
    /// Reads worldMap, so it runs only after the base Create has made the layer for its map. The
    /// chunk for the far view is made only if HexGridMapLayer.Instance already exists.
    /// </summary>
    private void OnCreate()
    {
        (LayerType, lodLevel_b, lodLevel_e) = (LayerType.OutLine, 0, 1);
        OutLineRoot = AddChild(Transform, "outline_root").Transform;
        var chunkRoot = AddChild(Transform, "Chunk_root").Transform;
        if (worldMap.CurrentProfile is { ShowMapView: true, HaveTileData: true })
            HexGridMapLayer.Instance?.CreateMapViewChunk(chunkRoot);
    }

    public override void SetVisible(bool isShow)
    {
        // A lock stops only showing; hiding goes through. Returning early keeps isVisible in step
        // with the scene object.
        if (isShow && worldMap.IsLockInvisibleLayer(LayerType))
            return;
        isVisible = isShow;
        GameObject.SetActive(isShow);
    }

    /// <param name="type">See <see cref="OutlineObject"/>; another one shows nothing.</param>
    /// <param name="isReset">Forgets first what this highlight has shown.</param>
    public void SetTileHighLightAt(ushort type, List<HexCoords>? tiles, bool isShow, bool isReset)
    {
        // This comes before the reset, so an empty list can't be used to clear a highlight, even
        // with isReset.
        if (tiles is not { Count: > 0 })
            return;
        if (isReset)
            End(type);
        if (isShow)
            Show(type, tiles);
        else if (m_ActiveTiles.TryGetValue(type, out var shown))
        {
            // If three cells are lit and two are removed, the highlight stays; removing the third
            // ends it.
            shown.RemoveTiles(tiles);
            if (shown.IsEmptyTiles)
                End(type);
        }
    }

    public bool IsTileHighLightAt(ushort type, HexCoords cell) => m_ActiveTiles.TryGetValue(type, out var shown) && shown.ContainTile(cell);

    public override void Release()
    {
        // Tweens go first, so that none calls back into highlights that are being destroyed. Both
        // dictionaries end up empty, which lets OnDestroy call this again after an earlier
        // release.
        foreach (var tween in tweens.Values)
            tween.Kill();
        tweens.Clear();
        foreach (var shown in m_ActiveTiles.Values)
            ResObject.Destroy(shown);
        m_ActiveTiles.Clear();
    }

    protected override void OnDestroy() => Release();

    private static ResProto Highlight(ushort id, string asset) => new() { id = id, objectType = EObjectType.SelectTile, assetInfo = asset };

    private void Show(ushort type, List<HexCoords> tiles)
    {
        if (!m_ActiveTiles.TryGetValue(type, out var shown))
        {
            if (!highlights.TryGetValue(type, out var proto))
                return;
            m_ActiveTiles[type] = shown = OutlineObject.Create(proto, OutLineRoot);
            shown.SetPos(Vector3.Zero);
        }
        // The object keeps the cells in a set and passes them to its mesh once its instance has
        // arrived, so they can be added right after creation.
        shown.AddTiles(tiles);
        shown.SetActive(true);
        // Adding cells to a lit hint restarts its 4.5 seconds for all its cells.
        if (tweens.TryGetValue(type, out var tween))
            tween.Restart();
        else
            tweens[type] = CreateTween(type);
    }

    private void End(ushort type)
    {
        if (m_ActiveTiles.Remove(type, out var shown))
            ResObject.Destroy(shown);
        if (tweens.TryGetValue(type, out var tween))
            tween.Rewind();
    }

    private Tween CreateTween(ushort type) => type switch
    {
        OutlineObject.TYPE_SELECT => Tweens.Value(SetAlpha, PulseFrom, PulseTo, PulseSeconds).SetRounds(-1, thereAndBack: true),
        // What a hint looks like is up to its asset; only its end is timed here.
        OutlineObject.TYPE_HINT => Tweens.Value(static _ => { }, 0, 1, HintSeconds).Keep().OnComplete(() => End(OutlineObject.TYPE_HINT)),
        _ => Tweens.Value(static _ => { }, PulseFrom, PulseTo, PulseSeconds).SetRounds(-1, thereAndBack: true),
    };

    private void SetAlpha(float alpha)
    {
        // Looks the highlight up at each step, because the tween outlives it and a reset puts a
        // new object in its place. The renderer is null until the instance has arrived.
        if (m_ActiveTiles.TryGetValue(OutlineObject.TYPE_SELECT, out var shown) && shown.Renderer != null)
            MaterialParamKit.SetObjectFloatParam(shown.Renderer, "_Alpha", alpha, true);
    }
}
