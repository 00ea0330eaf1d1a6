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

    /// <summary>The view has changed, the level not necessarily.</summary>
    public event Action? onUpdateLod;

    public static LODManager instance => m_instance;

    public int currentLevel => current?.level ?? 0;

    private static float Distance => WorldMapCameraImpl.instance.GetCurrentCameraDistance();

    /// <summary>The levels from near to far. Without <see cref="Init"/> after it the level never changes.</summary>
    public void InitData(LodLevel[] levels) => m_lodLevels = levels;

    public void Init()
    {
        if (m_lodLevels.Length > 0)
            current = m_lodLevels[0];
    }

    public void InitConfig()
    {
    }

    /// <summary>Lets each level end where the next one begins.</summary>
    public void MakeSureConfigValid()
    {
        for (var i = 1; i < m_lodLevels.Length; i++)
            m_lodLevels[i - 1].max = m_lodLevels[i].min;
    }

    public void UpdateLod()
    {
        onUpdateLod?.Invoke();
        if (current?.InRange(Distance) == false)
            ForceUpdateLod();
    }

    /// <summary>Tells the level in any case.</summary>
    public void ForceUpdateLod()
    {
        if (GetLodLevel(Distance) is not { } level)
            return;
        current = level;
        onLodChanged?.Invoke(level.level);
    }

    /// <returns>null when there are no levels</returns>
    public LodLevel? GetLodLevel(float dist)
    {
        if (m_lodLevels.Length == 0)
            return null;
        return Array.Find(m_lodLevels, level => level.max >= dist) ?? m_lodLevels[^1];
    }

    /// <summary>The farthest distance at which the level is shown.</summary>
    public float GetCameraDistanceByLod(int lodLevel)
    {
        if (m_lodLevels.Length == 0)
            return 0;
        if (Array.Find(m_lodLevels, known => known.level == lodLevel) is { } level)
            return level.max;
        return lodLevel < m_lodLevels[^1].level ? m_lodLevels[0].min : m_lodLevels[^1].max;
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
