using System;
using System.Collections.Generic;

namespace Brimhold.Lands;

/// <summary>What the ground of a tile is like. Woods grow on several of them.</summary>
public enum Landform : byte
{
    Sea, Lake, Beach, Meadow, Steppe, Desert, Marsh, Hills, Mountain, Tundra, Snow,
}

/// <summary>All there is to know about one tile. Heights are in tile widths above the sea; province 0 and place -1 are none.</summary>
public readonly record struct Tile(float Height, Landform Form, bool River, bool Wood, bool Road, int Province, int Alliance, int Place)
{
    public bool IsWater => Form <= Landform.Lake;
}

/// <summary>
/// The one land of the sample: 1,500 by 1,500 hexagons, always the same. Columns run east and rows north; odd rows lie half a tile to the east.
/// Both maps and the ground under the city ask it, so that a place is the same place everywhere.
/// </summary>
public sealed class Land
{
    public const int Size = 1500;

    internal readonly float[] Heights = new float[Size * Size];
    internal readonly Landform[] Forms = new Landform[Size * Size];
    internal readonly bool[] RiverTiles = new bool[Size * Size];
    internal readonly bool[] Woods = new bool[Size * Size];
    internal readonly bool[] RoadTiles = new bool[Size * Size];
    internal readonly ushort[] ProvinceOf = new ushort[Size * Size];
    internal readonly int[] PlaceOf = new int[Size * Size];

    private Land()
    {
        Array.Fill(PlaceOf, -1);
        Relief.Raise(Heights);
        Rivers = Waters.Run(this);
        Climate.Run(this);
        Provinces = Realms.Divide(this);
        Places = Settlers.Settle(this);
        Roads = RoadBuilder.Join(this);
        Realms.Share(this);
        Naming.Run(this);
    }

    public IReadOnlyList<Place> Places { get; }

    public IReadOnlyList<River> Rivers { get; }

    public IReadOnlyList<Road> Roads { get; }

    /// <summary>The first one stands for no province.</summary>
    public IReadOnlyList<Province> Provinces { get; }

    public static Land Make() => new();

    public Tile this[int x, int y] => this[x + y * Size];

    public Tile this[int tile] => new(
        Heights[tile], Forms[tile], RiverTiles[tile], Woods[tile], RoadTiles[tile], ProvinceOf[tile], Provinces[ProvinceOf[tile]].Alliance, PlaceOf[tile]);

    /// <summary>Between the middles of tiles.</summary>
    public float HeightAt(float x, float y)
    {
        int i = Math.Clamp((int)x, 0, Size - 2), j = Math.Clamp((int)y, 0, Size - 2);
        float u = Math.Clamp(x - i, 0, 1), v = Math.Clamp(y - j, 0, 1);
        var tile = i + j * Size;
        var south = Heights[tile] + (Heights[tile + 1] - Heights[tile]) * u;
        var north = Heights[tile + Size] + (Heights[tile + Size + 1] - Heights[tile + Size]) * u;
        return south + (north - south) * v;
    }

    /// <summary>The six tiles around one that isn't at the land's edge.</summary>
    internal static ReadOnlySpan<int> Around(int tile) => (tile / Size & 1) == 0 ? evenRow : oddRow;

    private static readonly int[] evenRow = [1, Size, Size - 1, -1, -Size - 1, -Size];
    private static readonly int[] oddRow = [1, Size + 1, Size, -1, -Size, -Size + 1];

    internal static bool IsEdge(int tile) => tile % Size is 0 or Size - 1 || tile / Size is 0 or Size - 1;

    internal static float Distance(int a, int b)
    {
        float x = a % Size - b % Size, y = a / Size - b / Size;
        return MathF.Sqrt(x * x + y * y);
    }
}

/// <summary>A name in the sample's three languages.</summary>
public readonly record struct Name(string English, string Chinese, string Thai);

/// <summary>What a player can go to.</summary>
public enum PlaceKind : byte
{
    City, Village, Farm, Mine, Sawmill, Camp,
}

/// <summary>Cities have levels 1 to 5, all others 1 to 3. Farms, mines, sawmills and camps have no names.</summary>
public sealed record Place(int Tile, PlaceKind Kind, int Level)
{
    public int X => Tile % Land.Size;

    public int Y => Tile / Land.Size;

    public Name Name { get; internal set; }
}

/// <summary>From the spring to the water into which it runs, whose tile is the last one.</summary>
public sealed record River(int[] Tiles, float[] Widths)
{
    public Name Name { get; internal set; }
}

/// <summary>The tiles from one city or village to another one, or to an older road.</summary>
public sealed record Road(int[] Tiles, bool IsMain);

/// <summary>A province is called after its city. Alliance 0 is nobody's land.</summary>
public sealed class Province
{
    public int Seat { get; internal set; }

    public int Alliance { get; internal set; }

    /// <summary>Index of its city; -1 while there is none.</summary>
    public int City { get; internal set; } = -1;

    public int Tiles { get; internal set; }

    internal HashSet<int> Neighbours { get; } = [];
}
