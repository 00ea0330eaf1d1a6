using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Ui;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Brings the fog of war into the scene, and opens it where the player presses at the edge of the explored land.</summary>
public class WarFogMgr : TSingleton<WarFogMgr>
{
    private const int MapSize = 400;
    private const float Middle = MapSize * WarFogDefine.TIlE_BASE_SIZE / 2f;
    private const int m_groupSize = WarFog.GroupSize;

    private readonly List<Vector2Int> opened = [];
    private WarFog? m_WarFog;
    private GameObject? m_WarFogGo, m_OpenFogEffectGo;
    private ResourceLoader? _loader;
    private bool m_bBuildConnect;

    /// <summary>null until it has been loaded.</summary>
    public WarFog? WarFog => m_WarFog ? m_WarFog : null;

    /// <summary>All land is covered at first. A second call brings new fog in place of the old.</summary>
    public void InitWarFogSystem() => _loader?.LoadGameObject("WarFog", OnWarFog);

    /// <param name="worldY">Along the world's z.</param>
    public Vector2Int Pos2Tile(float worldX, float worldY) =>
        new(Maths.FloorToInt(worldX / WarFogDefine.TIlE_BASE_SIZE), Maths.FloorToInt(worldY / WarFogDefine.TIlE_BASE_SIZE));

    /// <summary>The number of a group of tiles by its corner, other than <see cref="WarFog.Tile2Id"/>.</summary>
    public int Tile2Id(int tx, int ty) => tx + ty * WarFog.ID_FORMATER;

    /// <summary>The number of the block in which a place lies.</summary>
    public int GetFadeGroupId(float worldX, float worldY, int groupSize)
    {
        var tile = Pos2Tile(worldX, worldY);
        return Tile2Id(tile.x / groupSize * groupSize, tile.y / groupSize * groupSize);
    }

    /// <summary>The middle of a tile.</summary>
    public Vector3 TileToWorldPos(int x, int y) => new Vector3(x + 0.5f, 0, y + 0.5f) * WarFogDefine.TIlE_BASE_SIZE;

    public void OnMapClick(InputClickData clickData)
    {
        if (WarFog is not { } fog || fog.IsAllFogClear())
            return;
        // Fog that scripts have laid anew knows of no land yet.
        if (!m_bBuildConnect || !fog.HasConnections)
            RebuildConnection();
        fog.RemoveFadeGroupByType(WarFogDefine.FADE_TYPE_CLICK);
        var place = clickData.pos;
        var tile = Pos2Tile(place.x, place.z);
        var reach = fog.CanExploreTile(tile.x, tile.y);
        if (reach == WarFogDefine.ConnectionOpen)
            return;
        fog.CreateFadeGroup(GetFadeGroupId(place.x, place.z, m_groupSize), WarFogDefine.FADE_TYPE_CLICK, m_groupSize);
        if (reach == WarFogDefine.ConnectionClose)
            OpenBlock(fog, tile.x / m_groupSize * m_groupSize, tile.y / m_groupSize * m_groupSize);
    }

    /// <summary>Finds the land that is open around the middle of the map.</summary>
    public void RebuildConnection()
    {
        var middle = Pos2Tile(Middle, Middle);
        WarFog?.BuildConnections(middle.x, middle.y);
        m_bBuildConnect = true;
    }

    public void DestroyLoader()
    {
        ResourceLoader.Destroy(_loader);
        _loader = null;
    }

    protected override void OnInit()
    {
        base.OnInit();
        DestroyLoader();
        _loader = ResourceLoader.Create();
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        RemoveFog();
        EngineObject.Destroy(m_OpenFogEffectGo);
        m_OpenFogEffectGo = null;
        DestroyLoader();
    }

    private void OnWarFog(GameObject? made)
    {
        if (!made)
            return;
        RemoveFog();
        m_WarFogGo = made;
        m_WarFog = made.GetComponent<WarFog>();
        if (!m_WarFog)
        {
            EngineLog.Error("The template \"WarFog\" has no component of that name");
            return;
        }
        m_WarFog.InitWarFogSystem(MapSize, new byte[MapSize * MapSize / 8]);
        InputDispatcher.Instance.SceneGesture.onDownAction += OnMapClick;
    }

    private void RemoveFog()
    {
        EngineObject.Destroy(m_WarFogGo);
        (m_WarFogGo, m_WarFog, m_bBuildConnect) = (null, null, false);
        if (InputDispatcher.HasInstance())
            InputDispatcher.Instance.SceneGesture.onDownAction -= OnMapClick;
    }

    private void OpenBlock(WarFog fog, int left, int low)
    {
        opened.Clear();
        for (var x = left; x < left + m_groupSize; x++)
        {
            for (var y = low; y < low + m_groupSize; y++)
            {
                if (!fog.HasFogAt(x, y))
                    continue;
                fog.OpenFog(x, y);
                opened.Add(new Vector2Int(x, y));
                var place = TileToWorldPos(x, y);
                _loader?.LoadGameObject("打开迷雾的特效", effect => ShowEffect(effect, place));
            }
        }
        if (opened.Count > 0)
            fog.CrateFadeFog(opened);
    }

    /// <summary>Only the last one stays.</summary>
    private void ShowEffect(GameObject? effect, Vector3 place)
    {
        if (!effect)
            return;
        EngineObject.Destroy(m_OpenFogEffectGo);
        m_OpenFogEffectGo = effect;
        // It begins again where it belongs, or its particles would be born on the way there.
        effect.SetActive(false);
        effect.Transform.Position = place;
        effect.SetActive(true);
    }
}
