using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>Tells one material where its object is. There is one in the game; it stays when scenes change, and further ones go at once.</summary>
public class ObjectPositionUpdater : Behaviour
{
    public Material? material;

    private Vector3 lastPosition;

    public static ObjectPositionUpdater? Instance { get; private set; }

    public void UpdateMaterialPosition()
    {
        if (material)
            material.SetVector("_ObjectPos", Transform.Position);
    }

    protected override void Awake()
    {
        if (Instance)
        {
            DestroyNow(GameObject);
            return;
        }
        Instance = this;
        GameObject.DontDestroyOnLoad();
    }

    protected override void Start()
    {
        if (!material)
        {
            EngineLog.Error("Material is not assigned.");
            return;
        }
        lastPosition = Transform.Position;
        UpdateMaterialPosition();
    }

    protected override void Update()
    {
        if (Transform.Position == lastPosition)
            return;
        lastPosition = Transform.Position;
        UpdateMaterialPosition();
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this))
            Instance = null;
    }
}

/// <summary>Tells all shaders where something is.</summary>
public class TransferTransform : Behaviour
{
    private static readonly int objectPosition = Shader.PropertyId("_ObjectPosition");

    public Transform? target;

    protected override void Update()
    {
        if (target)
            Shader.SetGlobalVector(objectPosition, target.Position);
    }
}

/// <summary>Bends the world away from the camera while it is switched on.</summary>
public class CurvedController : Behaviour
{
    private const string Keyword = "_CURVED_WORLD";
    private static readonly int CurveStrength = Shader.PropertyId("CurveStrength"), CurvePeakOffset = Shader.PropertyId("CurvePeakOffset");

    public float curveStrength, curvePeakOffset;

    /// <summary>After a change of the two.</summary>
    public void ApplyArguments()
    {
        Shader.SetGlobalFloat(CurveStrength, curveStrength);
        Shader.SetGlobalFloat(CurvePeakOffset, curvePeakOffset);
    }

    protected override void OnEnable()
    {
        Shader.EnableGlobalKeyword(Keyword);
        ApplyArguments();
    }

    protected override void OnDisable() => Shader.DisableGlobalKeyword(Keyword);
}
