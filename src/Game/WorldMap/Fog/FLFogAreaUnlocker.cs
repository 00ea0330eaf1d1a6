/*
 * Sets fog areas to a chosen state through the manager that Start finds in the scene. Entering a
 * volume or colliding leads to Touch, which picks the area by its component or else by number and
 * name; TriggerUnlock does it for a given number. Apart from this, Update sends the object's
 * viewport position to a shader global each frame, if wanted.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Changes the state of fog areas that it touches, or on demand, and tells shaders where on the screen it is.</summary>
public class FLFogAreaUnlocker : Behaviour
{
    private const int AnyArea = -1;

    public int specificAreaId = AnyArea;
    public UnlockState unlockState = UnlockState.Unlocked;

    /// <summary>Passed on; makes no difference.</summary>
    public bool isGrid;
    public bool updateAttractionCenter = true;
    public string shaderUVPropertyName = "_VacuumUV";

    private FLFogAreaStatusMgr? fogAreaStatusMgr;
    private int attractionCenterID;

    /// <param name="areaId">-1: the unlocker's own one, if it has one.</param>
    public void TriggerUnlock(int areaId = AnyArea)
    {
        // With -1 both here and as the unlocker's own number, nothing happens.
        if (areaId == AnyArea)
            areaId = specificAreaId;
        if (fogAreaStatusMgr && areaId != AnyArea)
            Unlock(areaId, "Manually unlocked fog area with ID: ");
    }

    public void UpdateAttractionCenter()
    {
        // Without a main camera the shaders keep the last position.
        if (Camera.Main is not { } camera)
            return;
        var seen = camera.WorldToViewport(Transform.Position);
        Shader.SetGlobalVector(attractionCenterID, new Vector4(seen.x, seen.y, 0, 0));
    }

    /// <summary>
    /// The name is looked up once; changing it later has no effect.
    /// </summary>
    protected override void Awake() => attractionCenterID = Shader.PropertyId(shaderUVPropertyName);

    protected override void Start()
    {
        fogAreaStatusMgr = GameObject.FindFirst<FLFogAreaStatusMgr>();
        if (!fogAreaStatusMgr)
            EngineLog.Error("FLFogAreaStatusMgr not found in the scene!");
    }

    protected override void Update()
    {
        if (updateAttractionCenter)
            UpdateAttractionCenter();
    }

    protected override void OnVolumeEntered(Collider other) => Touch(other.GameObject);

    protected override void OnCollisionBegan(Collider other) => Touch(other.GameObject);

    /// <summary>Whether the name holds "Area_" with exactly this number.</summary>
    private static bool IsNamed(string name, int areaId)
    {
        var text = $"Area_{areaId}";
        for (var at = name.IndexOf(text, StringComparison.Ordinal); at >= 0; at = name.IndexOf(text, at + 1, StringComparison.Ordinal))
        {
            // A digit after the match means a longer number: 1 is not found in Area_12, but the
            // search goes on and finds it in Area_12_Area_1.
            var end = at + text.Length;
            if (end == name.Length || !char.IsAsciiDigit(name[end]))
                return true;
        }
        return false;
    }

    private void Touch(GameObject touched)
    {
        if (!fogAreaStatusMgr)
            return;
        const string done = "Unlocked fog area with ID: ";
        // A component decides alone: if its number is not the wanted one, the name is not tried.
        if (touched.GetComponent<FLFogAreaStatus>() is { } area)
        {
            if (specificAreaId == AnyArea || specificAreaId == area.areaId)
                Unlock(area.areaId, done);
            return;
        }
        foreach (var id in fogAreaStatusMgr.FogAreaStatuses.Keys)
        {
            if (!IsNamed(touched.Name, id) && (specificAreaId == AnyArea || specificAreaId != id))
                continue;
            Unlock(id, done);
            // Only the first area that fits is changed.
            return;
        }
    }

    private void Unlock(int areaId, string message)
    {
        fogAreaStatusMgr!.SetState(areaId, unlockState, isGrid);
        EngineLog.Write(message + areaId);
    }
}
