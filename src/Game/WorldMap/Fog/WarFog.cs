using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// The fog of war over a square of tiles. A bit for each tile says whether it is open; two textures show it, and what is highlighted,
/// to the material of the fog's object. Opening a tile costs the tile, not the map.
/// </summary>
public partial class WarFog : Behaviour
{
    public const int ID_FORMATER = 100000;
    public const int GroupSize = 5;
    public const int FADE_TYPE_EXPLORE = 2;

    // The textures keep only the alpha of these.
    public static readonly Color
        FogMaskColor = new(1, 1, 1, 0), FogMaskHas = new(1, 1, 1, 0.5f), fogMaskClear = new(1, 1, 1, 0),
        ExploreSelected = new(188 / 255f, 244 / 255f, 1, 0.8f);

    /// <summary>Above 1 the fog is one surface, else each tile has an object of its own.</summary>
    public static int LodLevel;

    private const int _nScaleSize = 2;

    /// <summary>Tiles that count as open for those who ask so.</summary>
    private readonly Dictionary<int, int> _tempOpenList = [];

    private Texture2D? _fogMaskTex, _fogMaskAlphaTex;
    private int _nMapSize;
    private bool _bIsAllFogClear;

    /// <summary>The textures have changed since they were last uploaded.</summary>
    private bool _bIsApplyMask;

    /// <summary>A bit for each tile, the lowest of a byte first; set where the tile is open.</summary>
    private byte[] _fogUnlockData = [];
    private int _fogNumber;

    /// <summary>What is highlighted.</summary>
    public Texture2D? FogMaskTex => _fogMaskTex;

    /// <summary>Where fog lies.</summary>
    public Texture2D? FogMaskAlphaTex => _fogMaskAlphaTex;

    static WarFog() => GameSession.Ended += () => (LodLevel, GROUP_SIZE) = (0, GroupSize);

    /// <param name="mapSize">Tiles along a side; below 1 it follows from the data.</param>
    /// <param name="unlockedData">Is kept, and changes with the fog.</param>
    public void InitWarFogSystem(int mapSize, byte[] unlockedData)
    {
        _tempOpenList.Clear();
        if (mapSize < 1)
        {
            EngineLog.Error("未指定地图大小");
            mapSize = (int)Math.Sqrt(8.0 * unlockedData.Length);
        }
        if ((long)mapSize * mapSize > 8L * unlockedData.Length)
            throw new ArgumentException($"{unlockedData.Length} bytes are too few for {mapSize} x {mapSize} tiles", nameof(unlockedData));
        if (mapSize != _nMapSize)
            DropTextures();
        _nMapSize = mapSize;
        _fogUnlockData = unlockedData;
        _fogNumber = 0;
        // It belongs to the former land.
        _connectionData = null;
        _bIsAllFogClear = !unlockedData.AsSpan().ContainsAnyExcept(byte.MaxValue);
        if (_bIsAllFogClear)
        {
            // What was there before must not stay in the picture.
            if (_fogMaskTex)
                DrawAll();
            _bIsApplyMask = false;
            return;
        }
        if (!_fogMaskTex)
        {
            _fogMaskTex = MakeMask("FogMask");
            _fogMaskAlphaTex = MakeMask("FogMaskAlpha");
        }
        DrawAll();
        _bIsApplyMask = false;
        if (GetComponent<MeshRenderer>() is not { Material: { } material })
            return;
        material.SetTexture("_MaskTex", _fogMaskTex);
        material.SetTexture("_MaskTexAlpha", _fogMaskTex);
    }

    /// <param name="bWithTemp">Whether tiles that are open for the moment count as open.</param>
    public bool HasFogAt(int x, int y, bool bWithTemp = true)
    {
        if (!IsInside(x, y))
            return false;
        var id = Tile2Id(x, y);
        return (_fogUnlockData[id >> 3] >> (id & 7) & 1) == 0 && !(bWithTemp && _tempOpenList.ContainsKey(id));
    }

    public void OpenFog(int x, int y)
    {
        if (!SetFog(x, y, false, out var changed))
            return;
        if (changed)
            _fogNumber--;
        if (_connectionData == null || CanExploreTile(x, y, true) == WarFogDefine.NotConnection)
            return;
        _connectionData[Tile2Id(x, y)] = WarFogDefine.NotConnection;
        BuildConnections(x, y, false);
    }

    public void CloseFog(int x, int y)
    {
        if (!SetFog(x, y, true, out var changed))
            return;
        if (changed)
            _fogNumber++;
        if (_connectionData != null)
            _connectionData[Tile2Id(x, y)] = WarFogDefine.NotConnection;
    }

    /// <summary>Lays fog that <see cref="IsAllFogOpen"/> doesn't know of.</summary>
    public void AddFog(int x, int y) => SetFog(x, y, true, out _);

    public int Tile2Id(int x, int y) => y + x * _nMapSize;

    /// <summary>Whether there was no fog from the beginning.</summary>
    public bool IsAllFogClear() => _bIsAllFogClear;

    public bool IsAllFogOpen() => _fogNumber < 1;

    public bool IsHighLevel() => LodLevel > 1;

    /// <summary>Accepted; opened tiles don't fade.</summary>
    public void CrateFadeFog(List<Vector2Int> tiles)
    {
    }

    protected override void Update()
    {
        if (!_bIsApplyMask || !_fogMaskTex || _bIsAllFogClear)
            return;
        _bIsApplyMask = false;
        Upload();
    }

    protected override void OnDestroy()
    {
        _tempOpenList.Clear();
        DropTextures();
    }

    private static byte Alpha(Color color) => ((Color32)color).a;

    private bool IsInside(int x, int y) => (uint)x < (uint)_nMapSize && (uint)y < (uint)_nMapSize;

    /// <returns>false outside the map</returns>
    private bool SetFog(int x, int y, bool fog, out bool changed)
    {
        changed = false;
        if (!IsInside(x, y))
        {
            EngineLog.Error("位置不在地图范围内");
            return false;
        }
        changed = HasFogAt(x, y, false) != fog;
        var id = Tile2Id(x, y);
        var bit = (byte)(1 << (id & 7));
        if (fog)
            _fogUnlockData[id >> 3] &= (byte)~bit;
        else
            _fogUnlockData[id >> 3] |= bit;
        SetPixel(_fogMaskTex, x, y, FogMaskColor, true);
        SetPixel(_fogMaskAlphaTex, x, y, fog ? FogMaskHas : fogMaskClear, true);
        return true;
    }

    /// <param name="apply">Whether it is to be seen in the next frame; else whenever something else is.</param>
    private void SetPixel(Texture2D? tex, int x, int y, Color color, bool apply)
    {
        if (_bIsAllFogClear || !tex || !IsInside(x, y))
            return;
        var alpha = Alpha(color);
        tex.SetBlock(x * _nScaleSize, y * _nScaleSize, _nScaleSize, _nScaleSize, [alpha, alpha, alpha, alpha]);
        _bIsApplyMask |= apply;
    }

    private void Upload()
    {
        _fogMaskTex!.Apply();
        _fogMaskAlphaTex!.Apply();
    }

    private Texture2D MakeMask(string name)
    {
        var side = _nMapSize * _nScaleSize;
        return new Texture2D(side, side, TextureFormat.Alpha8) { Name = name };
    }

    private void DropTextures()
    {
        DestroyNow(_fogMaskTex);
        DestroyNow(_fogMaskAlphaTex);
        _fogMaskTex = _fogMaskAlphaTex = null;
    }

    /// <summary>All tiles at once, a row of them after another.</summary>
    private void DrawAll()
    {
        byte covered = Alpha(FogMaskHas), open = Alpha(fogMaskClear);
        var side = _nMapSize * _nScaleSize;
        var rows = new byte[side * _nScaleSize];
        rows.AsSpan().Fill(Alpha(FogMaskColor));
        for (var y = 0; y < _nMapSize; y++)
            _fogMaskTex!.SetBlock(0, y * _nScaleSize, side, _nScaleSize, rows);
        for (var y = 0; y < _nMapSize; y++)
        {
            for (var x = 0; x < _nMapSize; x++)
            {
                var fog = HasFogAt(x, y);
                _fogNumber += fog ? 1 : 0;
                rows.AsSpan(x * _nScaleSize, _nScaleSize).Fill(fog ? covered : open);
            }
            rows.AsSpan(0, side).CopyTo(rows.AsSpan(side));
            _fogMaskAlphaTex!.SetBlock(0, y * _nScaleSize, side, _nScaleSize, rows);
        }
        Upload();
    }
}
