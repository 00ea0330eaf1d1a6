using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace OpenScripts.GameApp.LODMap.MiniArea;

/// <summary>
/// Knows who owns each cell, and paints owners and borders into the pictures that the territories' material reads. Changes are seen
/// once a picture is applied. Without the picture that it needs an operation does nothing.
/// </summary>
public class MiniAreaToolBase
{
    /// <summary>The way to each neighbour, clockwise from the upper one. The odd ones of their numbers 1 to 8 are sides.</summary>
    protected static readonly Vector2Int[] AngleList = [new(0, 1), new(1, 1), new(1, 0), new(1, -1), new(0, -1), new(-1, -1), new(-1, 0), new(-1, 1)];

    /// <summary>How many pieces borders are made of. The pictures hold a piece's number as a share of it.</summary>
    public float LineTypeCount = BorderPieces.Count;

    /// <summary>For each neighbour of the cell that was looked at last, whether somebody else owns it.</summary>
    protected readonly byte[] AngleResult = new byte[8];

    /// <summary>The borders of all areas; never changes.</summary>
    protected Texture2D? _gridMap;

    /// <summary>The borders that are shown.</summary>
    protected Texture2D? _areaLineMap;
    protected Texture2D? _areaColorMap;
    protected int _gridWidth, _gridHeight;

    /// <summary>Who owns each cell; 0 is nobody.</summary>
    private short[] _cells = [];

    /// <summary>Begins a map on which nobody owns anything.</summary>
    public void SetGridMap(Texture2D map)
    {
        (_gridMap, _gridWidth, _gridHeight) = (map, map.Width, map.Height);
        _cells = new short[_gridWidth * _gridHeight];
    }

    public void SetAreaLineMap(Texture2D map) => _areaLineMap = map;

    public void SetAreaColorMap(Texture2D map) => _areaColorMap = map;

    public void Clear()
    {
        _gridMap = _areaLineMap = _areaColorMap = null;
        (_cells, _gridWidth, _gridHeight) = ([], 0, 0);
    }

    public short GetAreaType(int x, int y) => IsInside(x, y) ? _cells[x + y * _gridWidth] : (short)0;

    /// <param name="flag">One piece's number in each byte.</param>
    public void SetPointType(int x, int y, short flag)
    {
        if (IsInside(x, y))
            Paint(_areaLineMap, x, y, GetCellColor(flag));
    }

    public void ApplyColorMap() => _areaColorMap?.Apply();

    public void ApplyLineMap() => _areaLineMap?.Apply();

    /// <returns>The pieces for the cell that was looked at last, one in each byte.</returns>
    public short GetCellFlag() => BorderPieces.Of(AngleResult);

    public Color GetCellColor() => GetCellColor(GetCellFlag());

    public Color GetCellColor(short flag) => new(IntToColorValue(flag >> 8), IntToColorValue(flag & 255), 0, 0);

    public float IntToColorValue(int v) => v / LineTypeCount;

    public virtual void SetAreaMapInfoMgr(AreaMapInfoMgr mgr)
    {
    }

    public virtual void HideLine(int lineID, bool apply)
    {
    }

    public virtual void ShowLine(int lineID, bool apply)
    {
    }

    /// <summary>Gives the area that holds the cell to an owner.</summary>
    /// <param name="typeID">0 is nobody.</param>
    /// <param name="refreshAreaMap">Whether borders are drawn anew, too.</param>
    public virtual bool SetAreaType(int x, int y, short typeID, Color color, bool refreshAreaMap) => true;

    /// <inheritdoc cref="SetAreaType(int, int, short, Color, bool)"/>
    /// <param name="apply">false when further areas follow, after which the caller applies both pictures.</param>
    public virtual bool SetAreaType(int areaID, short typeID, Color color, bool refreshAreaMap, bool apply) => true;

    /// <summary>Changes owner and colour, but applies nothing.</summary>
    /// <returns>The former owner.</returns>
    public virtual short SetAreaType(int areaID, short typeID, Color color) => 0;

    /// <returns>Whether the area that holds the cell touches land of this owner.</returns>
    public virtual bool CheckAreaArrive(int x, int y, short TypeID) => false;

    protected bool IsInside(int x, int y) => (uint)x < (uint)_gridWidth && (uint)y < (uint)_gridHeight;

    /// <returns>The former owner.</returns>
    protected short SetOwner(int x, int y, short typeID, Color color)
    {
        if (!IsInside(x, y))
            return 0;
        Paint(_areaColorMap, x, y, color);
        ref var owner = ref _cells[x + y * _gridWidth];
        var former = owner;
        owner = typeID;
        return former;
    }

    /// <summary>Draws the border around this owner's land as far as it runs through the cell.</summary>
    protected void DrawBorder(int x, int y, short typeID)
    {
        for (var i = 0; i < 8; i++)
        {
            int nextX = x + AngleList[i].x, nextY = y + AngleList[i].y;
            AngleResult[i] = IsInside(nextX, nextY) && GetAreaType(nextX, nextY) == typeID ? (byte)0 : (byte)1;
        }
        SetPointType(x, y, GetCellFlag());
    }

    /// <summary>Shows the cell's border as it is between areas, whoever owns them.</summary>
    protected void RestoreBorder(int x, int y)
    {
        if (_gridMap != null && IsInside(x, y))
            Paint(_areaLineMap, x, y, _gridMap.GetPixel(x, y));
    }

    /// <returns>The numbers of the cell's two pieces.</returns>
    protected (int First, int Second) PiecesOf(Texture2D map, int x, int y)
    {
        var pixel = map.GetPixel(x, y);
        return ((int)(LineTypeCount * pixel.r + 0.5f), (int)(LineTypeCount * pixel.g + 0.5f));
    }

    private static void Paint(Texture2D? map, int x, int y, Color color)
    {
        if (map != null && x < map.Width && y < map.Height)
            map.SetPixel(x, y, color);
    }
}
