/*
 * Measures how many frames per second are possible while a large extra surface is drawn, and hands
 * the result to GraphicQualitySetting. Update waits until the scene camera is off and the UI
 * camera is on, then switches the scene camera on and opens the way for OnCameraRendered, which
 * draws and keeps the time. Update counts the frames meanwhile. StopTest reports the rate and
 * destroys the object, either when the time is up or when called from outside.
 */
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Settings;

/// <summary>Draws a heavy surface for two seconds and sets the quality by the frames that were possible.</summary>
public class PerformanceCheck : Behaviour
{
    private const int FramesToSettle = 10;

    [Stored] private Material? mat;
    [Stored] private float totalTime = 2;

    private Mesh? mesh;
    private int delay;
    private int _State; // 0 waits, 1 measures
    private int _FrameCount;
    private Camera? mainCamera;
    private Camera? uiCamera;
    private Camera? ui3DCamera;
    private bool isStart;
    private float testTime;
    private double startTime = -1;
    private bool isMinimised;

    /// <summary>Ends the test with what has been measured.</summary>
    public void StopTest()
    {
        // Zero means that no time was measured, and the quality stays as it is. Otherwise 90
        // frames in 2 seconds report 45.
        if (testTime > 0)
            GraphicQualitySetting.ChangeGraphicQuality(_FrameCount / testTime);
        Destroy(GameObject);
    }

    protected override void Awake()
    {
        mainCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);
        uiCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);
        ui3DCamera = GameObject.Find("UI3DCamera")?.GetComponent<Camera>();
    }

    protected override void Update()
    {
        if (mainCamera != null && uiCamera != null && !mainCamera.enabled && uiCamera.enabled)
        {
            mainCamera.enabled = true;
            if (ui3DCamera != null)
                ui3DCamera.enabled = false;
            isStart = true;
        }
        // Counted here because OnCameraRendered doesn't look at which camera it is called for.
        if (_State == 1)
            _FrameCount++;
    }

    protected override void OnCameraRendered(Camera camera)
    {
        if (mat == null || !isStart || isMinimised)
            return;
        if (_State == 0)
        {
            // Ten calls pass without drawing; the eleventh builds the mesh and starts the
            // measurement.
            if (++delay <= FramesToSettle)
                return;
            mesh = BuildMesh();
            _State = 1;
        }
        if (mesh == null)
            return;
        // True at the first draw and after each pause. Count and clock start together, so frames
        // from before a pause don't raise the rate.
        if (startTime < 0)
        {
            _FrameCount = 0;
            startTime = Time.RealTime;
        }
        Draw.Now(mesh, Matrix4x4.TRS(new Vector3(0, 0, -170), Quaternion.Identity, Vector3.One), mat);
        testTime = (float)(Time.RealTime - startTime);
        if (testTime >= totalTime)
            StopTest();
    }

    protected override void OnApplicationPause(bool paused)
    {
        isMinimised = paused;
        startTime = -1; // measured anew
    }

    protected override void OnDisable()
    {
        if (mesh != null)
            DestroyNow(mesh);
        mesh = null;
        if (mainCamera != null)
            mainCamera.enabled = true;
        if (ui3DCamera != null)
            ui3DCamera.enabled = true;
    }

    private static Mesh BuildMesh()
    {
        var built = new Mesh();
        built.SetPositions([new(0, 0, 0), new(100, 0, 0), new(0, 0, 100), new(100, 0, 100)]);
        built.SetUvs(0, [new(0, 0), new(1, 0), new(0, 1), new(1, 1)]);
        // The triangles share the edge from 1 to 2 and are wound alike, so both face the same
        // side.
        built.SetTriangles([0, 2, 1, 2, 3, 1]);
        return built;
    }
}

/// <inheritdoc/>
public class OpenPerformanceCheck : PerformanceCheck;
