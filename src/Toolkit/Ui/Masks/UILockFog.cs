using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Fog over locked land, drawn by the interface: its corners follow four points of the world. The material learns as _WorldCamPos which
/// point of the map is in the middle of the screen.
/// </summary>
public class UILockFog : Graphic
{
    private const float Upright = 90, Ahead = 0.1f;
    private const int Corners = 4;

    private static readonly int worldCamPos = Shader.PropertyId("_WorldCamPos");

    private readonly Vector3[] worldCorners = new Vector3[Corners];
    private readonly Vector2[] screenCorners = new Vector2[Corners];
    private Camera? uiCamera, sceneCamera;
    private Transform? sceneFogPanel;
    private bool isInit;

    /// <summary>Takes the corners from a mesh of four vertices.</summary>
    public void SetFogPanel(Transform? fogPanel)
    {
        if (!fogPanel)
            return;
        sceneFogPanel = fogPanel;
        if (fogPanel.GetComponent<MeshFilter>() is not { } filter)
        {
            EngineLog.Error("对象上没有MeshFilter组件");
            return;
        }
        if (filter.Mesh is not { IsDestroyed: false } mesh)
        {
            EngineLog.Error("MeshFilter中没有网格数据");
            return;
        }
        if (mesh.VertexCount != Corners)
        {
            EngineLog.Warn($"这不是一个标准的四边形面片，它包含 {mesh.VertexCount} 个顶点");
            return;
        }
        for (var i = 0; i < Corners; i++)
            worldCorners[i] = fogPanel.TransformPoint(mesh.Positions[i]);
        isInit = true;
    }

    public void SetWorldCorners(Vector3 corners1, Vector3 corners2, Vector3 corners3, Vector3 corners4)
    {
        (worldCorners[0], worldCorners[1], worldCorners[2], worldCorners[3]) = (corners1, corners2, corners3, corners4);
        isInit = true;
    }

    /// <summary>The fog stands still until it gets corners again.</summary>
    public void Clear()
    {
        sceneFogPanel = null;
        isInit = false;
    }

    public void InitInEditor() => SetFogPanel(sceneFogPanel);

    public void ClearInEditor() => Clear();

    public void UpdateFogVertex()
    {
        if (!isInit || !uiCamera || !sceneCamera)
            return;
        var moved = false;
        for (var i = 0; i < Corners; i++)
        {
            var seen = ScreenPlace(sceneCamera, worldCorners[i]);
            moved |= !seen.Equals(screenCorners[i]);
            screenCorners[i] = seen;
        }
        if (moved)
            MarkVerticesDirty();
    }

    protected override void Start()
    {
        base.Start();
        uiCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);
        sceneCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);
    }

    protected override void LateUpdate()
    {
        base.LateUpdate();
        UpdateFogVertex();
    }

    protected override void OnDestroy()
    {
        Clear();
        (uiCamera, sceneCamera) = (null, null);
        base.OnDestroy();
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        // In the order in which the corners follow one another around the quad.
        Add(0, new Vector2(0, 0));
        Add(2, new Vector2(0, 1));
        Add(3, new Vector2(1, 1));
        Add(1, new Vector2(1, 0));
        builder.AddTriangle(0, 1, 2);
        builder.AddTriangle(2, 3, 0);
        TellPlace();

        void Add(int corner, Vector2 uv)
        {
            RectTools.ScreenToLocal(RectTransform, screenCorners[corner], uiCamera, out var place);
            builder.AddVertex(place, Color, uv);
        }
    }

    private void TellPlace()
    {
        if (!sceneCamera)
            return;
        var ray = sceneCamera.ScreenPointToRay(new Vector3(Screen.Width / 2, Screen.Height / 2));
        // A camera that sees no ground leaves the material as it is.
        if (!new Plane(Vector3.Up, 0).Raycast(ray, out var distance))
            return;
        var middle = ray.GetPoint(distance);
        Material.SetVector(worldCamPos, new Vector4(middle.x, 0, middle.z, 0));
    }

    private static Vector2 ScreenPlace(Camera camera, Vector3 corner)
    {
        var eye = camera.Transform;
        // What lies behind the camera would appear on the wrong side.
        if (eye.LocalEulerAngles.x < Upright && Vector3.Dot(corner - eye.Position, eye.Forward) <= 0)
            corner.z = eye.Position.z + Ahead;
        return RectTools.WorldToScreen(camera, corner);
    }
}
