using Quarn.Base;

namespace HexTiles;

/// <summary>One decoration of a region. Its create id tells its kind: the millions.</summary>
public partial class SceneUnit : IInit, IClear
{
    private const int IdsOfType = 1000000;

    public enum SceneUnitType
    {
        /// <summary>A placed template.</summary>
        Normal = 0,
        River = 1,
        Road = 2,
        Lake = 3,
        RBank = 4,
        HoleSpline = 5,
        HolePolygon = 6,
    }

    /// <returns>a <see cref="SceneUnitType"/>; ids beyond the known ones are placed templates as well</returns>
    public static int GetSceneUnitType(int createId) => createId / IdsOfType;

    /// <summary>The id of a unit of this type, from its number among them.</summary>
    public static int GetSceneUnitType(int type, int createId) => createId + type * IdsOfType;

    public void Init()
    {
    }

    public void Clear()
    {
    }
}
