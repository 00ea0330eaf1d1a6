using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Gives a scene within the interface light, air and a lens of its own. While it lives they hold for everything that is drawn;
/// afterwards all is as it was.
/// </summary>
public class UI3DSceneConfig : Behaviour
{
    public AmbientMode m_AmbientMode;
    public Color m_AmbientLight, m_AmbientSkyColor, m_AmbientEquatorColor, m_AmbientGroundColor;

    /// <summary>Whether the sun of the world shines on it, too.</summary>
    public bool m_AmbientLightEnable;

    public Material? m_SkyboxMaterial;
    public float m_SkyboxLightIntensity = 1;

    public float m_ShadowDepthBias, m_ShadowNormalBias;
    public float m_ShadowDistance = 160;
    public float m_ShadowSplit = 0.08f;
    public int m_MsaaSampleCount = 1;

    /// <summary>The contrast from which on edges are smoothed; 1: none.</summary>
    public float m_FxaaThreshold = 1;

    public bool m_SSAO, m_PlanarShadow;
    public Vector4 m_ShadowOffset = new(0, -0.5f, 0, 0);
    public bool m_useDepthTexture;

    public ReflectionMode m_DefaultReflectionMode;
    public CubeMap? m_CustomReflection;

    public bool m_PhysicalCamera;
    public Vector2 m_SensorSize, m_Shift;
    public GateFit m_GateFit = GateFit.Vertical;
    public float m_FieldOfView = 60;
    public float m_farClipPlane = 1000;
    public Vector3 m_CameraLocalPosition, m_CameraLocalEulerAngles;
    public int m_volumeLayerMask;

    public bool m_fogEnable;
    public Color m_fogColor;
    public float m_fogStartDistance, m_fogEndDistance;
    public float m_flareFadeSpeed, m_haloStrength, m_flareStrength;

    public Camera? _ui3DCamera;

    /// <summary>Those that live, the latest one last. Its values are the ones that hold.</summary>
    private static readonly List<UI3DSceneConfig> living = [];

    private SceneLook before = null!;
    private CameraLook? cameraBefore;
    private bool bInit;

    /// <summary>Such a device keeps its number of samples for each pixel.</summary>
    public static bool IsIpadDevice { get; set; }

    /// <summary>As it was before this scene, like the others here.</summary>
    public float d_ShadowSplit { get => before.ShadowSplit; set => before.ShadowSplit = value; }

    public float d_haloStrength { get => before.HaloStrength; set => before.HaloStrength = value; }

    public float d_flareStrength { get => before.FlareStrength; set => before.FlareStrength = value; }

    public Vector3 d_CameraLocalPosition
    {
        get => cameraBefore?.LocalPosition ?? default;
        set => cameraBefore?.LocalPosition = value;
    }

    public Vector3 d_CameraLocalEulerAngles
    {
        get => cameraBefore?.LocalEulerAngles ?? default;
        set => cameraBefore?.LocalEulerAngles = value;
    }

    public void SetSkyboxLightIntensity(float intensity) => RenderSettings.AmbientIntensity = m_SkyboxLightIntensity = intensity;

    public void SetShift(float shiftx, float shifty)
    {
        if (_ui3DCamera)
            _ui3DCamera.LensShift = new Vector2(shiftx, shifty);
    }

    /// <summary>Applies the values once more, after scripts have changed them. In the first frame they are applied anyway.</summary>
    public void ResetConfig()
    {
        if (bInit)
            SetAllDirty();
    }

    protected override void Awake()
    {
        if (!_ui3DCamera)
            _ui3DCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UI3DCamera);
        BackupAllData();
        living.Add(this);
        SetAllDirty();
    }

    protected override void Start() => bInit = true;

    /// <summary>
    /// A new screen may open in the frame in which the old one goes. What the old one has found then passes to the next one, which puts
    /// it back in its turn.
    /// </summary>
    protected override void OnDestroy()
    {
        var at = living.IndexOf(this);
        if (at < 0)
            return;
        living.RemoveAt(at);
        if (cameraBefore is not null)
        {
            if (living.FindIndex(at, s => s.cameraBefore?.Camera == cameraBefore.Camera) is var heir and >= 0)
                living[heir].cameraBefore = cameraBefore;
            else
                cameraBefore.PutBack();
        }
        if (at < living.Count)
        {
            before.GoOnFor(living[at].before);
            living[at].before = before;
        }
        else
        {
            before.PutBack();
        }
        _ui3DCamera = null;
        bInit = false;
    }

    private void BackupAllData()
    {
        before = new SceneLook(living.Count > 0 ? living[^1].before : null);
        if (_ui3DCamera)
            cameraBefore = new CameraLook(_ui3DCamera);
    }

    private void SetAllDirty()
    {
        SetLight();
        if (RenderPipelineMgr.Instance.GetCurPipelineAsset() is { } pipeline)
        {
            (pipeline.ShadowDepthBias, pipeline.ShadowNormalBias) = (m_ShadowDepthBias, m_ShadowNormalBias);
            (pipeline.ShadowDistance, pipeline.TwoCascadeSplit) = (m_ShadowDistance, m_ShadowSplit);
            if (!IsIpadDevice)
                pipeline.MsaaSamples = m_MsaaSampleCount;
        }
        SceneLook.SetFeatures(m_FxaaThreshold, m_SSAO, m_PlanarShadow, m_ShadowOffset);
        RenderPipelineMgr.Instance.SetCameraDepthTextureActive(m_useDepthTexture);
        SetCamera();
        RenderSettings.Fog = m_fogEnable;
        (RenderSettings.FogColor, RenderSettings.FogStart, RenderSettings.FogEnd) = (m_fogColor, m_fogStartDistance, m_fogEndDistance);
        (RenderSettings.FlareFadeSpeed, RenderSettings.HaloStrength, RenderSettings.FlareStrength) = (m_flareFadeSpeed, m_haloStrength, m_flareStrength);
    }

    private void SetLight()
    {
        RenderSettings.AmbientMode = m_AmbientMode;
        switch (m_AmbientMode)
        {
            case AmbientMode.Sky:
                RenderSettings.SkyMaterial = m_SkyboxMaterial;
                RenderSettings.UpdateEnvironment();
                RenderSettings.AmbientIntensity = m_SkyboxLightIntensity;
                break;
            case AmbientMode.ThreeColors:
                (RenderSettings.AmbientSky, RenderSettings.AmbientSide, RenderSettings.AmbientGround) = (m_AmbientSkyColor, m_AmbientEquatorColor, m_AmbientGroundColor);
                break;
            case AmbientMode.Flat:
                RenderSettings.Ambient = m_AmbientLight;
                break;
        }
        if (before.Sun)
            before.Sun.enabled = m_AmbientLightEnable;
        RenderSettings.ReflectionMode = m_DefaultReflectionMode;
        if (m_CustomReflection)
            RenderSettings.CustomReflection = m_CustomReflection;
    }

    private void SetCamera()
    {
        if (!_ui3DCamera)
            return;
        (_ui3DCamera.Physical, _ui3DCamera.SensorSize, _ui3DCamera.LensShift, _ui3DCamera.GateFit) = (m_PhysicalCamera, m_SensorSize, m_Shift, m_GateFit);
        (_ui3DCamera.FieldOfView, _ui3DCamera.Far, _ui3DCamera.VolumeMask) = (m_FieldOfView, m_farClipPlane, m_volumeLayerMask);
        (_ui3DCamera.Transform.LocalPosition, _ui3DCamera.Transform.LocalEulerAngles) = (m_CameraLocalPosition, m_CameraLocalEulerAngles);
    }
}
