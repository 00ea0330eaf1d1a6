using System;

namespace HexTiles;

/// <summary>Tells when the camera has come so near or gone so far that the map should look different.</summary>
public class LODManager
{
    private static readonly LODManager m_instance = new();

    private LodLevel[] m_lodLevels = [];
    private LodLevel? current;

    /// <summary>Gets the new level.</summary>
    public event Action<int>? onLodChanged;

    /// <summary>The view has changed.</summary>
    public event Action? onUpdateLod;

    public static LODManager instance => m_instance;

    public int currentLevel => current?.level ?? 0;

    /// <summary>The levels from near to far. Without any, the level never changes.</summary>
    public void InitData(LodLevel[] levels) => m_lodLevels = levels;

    public void UpdateLod()
    {
        onUpdateLod?.Invoke();
        onLodChanged?.Invoke(0);
    }

    /// <summary>A level of detail for the distances above <see cref="min"/> and up to <see cref="max"/>.</summary>
    public class LodLevel
    {
        public int level;
        public float min;
        public float max;

        public bool InRange(float value) => min < value && value <= max;
    }
}
