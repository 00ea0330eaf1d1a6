namespace HexTiles;

/// <summary>Knows how far the camera is from the map, for the levels of detail. Whoever moves the camera tells it.</summary>
public class WorldMapCameraImpl
{
    private float m_currentCamDist;

    public static WorldMapCameraImpl instance { get; } = new();

    public void Init()
    {
    }

    public void SetCurrentCameraDistance(float value) => m_currentCamDist = value;

    public float GetCurrentCameraDistance() => m_currentCamDist;
}
