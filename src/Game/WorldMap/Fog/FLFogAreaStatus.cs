using System.Collections;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

public enum UnlockState
{
    Locked = 0,
    HalfUnlocked = 1,
    Unlocked = 2,
}

/// <summary>An area of fog in the scene. When its state changes, what its materials show glides to the new one.</summary>
public class FLFogAreaStatus : Behaviour
{
    /// <summary>Transitions run faster than the authored duration says.</summary>
    private const float Pace = 1.5f;

    /// <summary>Fog rises above its mesh, so that it is seen although the mesh itself isn't.</summary>
    private const float Margin = 200;

    private static readonly int unlockArea = Shader.PropertyId("_UnlockArea");

    /// <summary>The state that the area is in or on its way to.</summary>
    public UnlockState targetState;
    public float duration = 1;
    public int areaId;

    /// <summary>Changed in this frame.</summary>
    [NotStored] public bool isUpdated;

    /// <summary>How open it is now: 0 locked, 1 unlocked.</summary>
    [NotStored] public float currentValue;

    public Vector3 particleScale = Vector3.One;

    /// <summary>Factors over the seconds since the effect began; a curve without keys counts as 1.</summary>
    public Curve? m_particleScaleCurveX, m_particleScaleCurveY, m_particleScaleCurveZ;

    public Vector3 m_EffectOffset;

    /// <summary>Where the effect flies to, which way it looks there, and the part of the way that it covers in a second.</summary>
    [NotStored] public Vector3 absorbPosition, absorbDirection;
    public float absorbSpeed = 5;

    private float startValue, targetValue, timer;
    private bool isTransitioning;
    private MeshRenderer? meshRenderer;
    private Material?[] materials = [];
    private ParticleSystem? particleSystem;
    private Transform? m_pParticleCtlTransform;
    private bool m_bCreateParticle, particlePlayed;
    private float m_fCurveTime;

    /// <summary>Takes effect in the next frame.</summary>
    public void SetState(UnlockState newState) => targetState = newState;

    public void SetParticleEffectScale(Vector3 scale, Curve? scaleCueveX, Curve? scaleCueveY, Curve? scaleCueveZ)
    {
        particleScale = scale;
        (m_particleScaleCurveX, m_particleScaleCurveY, m_particleScaleCurveZ) = (scaleCueveX, scaleCueveY, scaleCueveZ);
    }

    public void SetParticleEffectOffset(Vector3 offset) => m_EffectOffset = offset;

    /// <summary>Does nothing: all areas share the effect of their <see cref="FLFogAreaStatusMgr"/>.</summary>
    public void SetParticleEffectPrefab(GameObject? prefab)
    {
    }

    /// <summary>Lets an effect fly from the area to where fog is drawn in; only once in the area's life.</summary>
    public void PlayParticleEffect()
    {
        if (m_bCreateParticle)
            return;
        m_bCreateParticle = true;
        if (!particleSystem)
            particleSystem = FLFogAreaStatusMgr.Pool(Transform, out m_pParticleCtlTransform);
        if (!particleSystem)
            return;
        particleSystem.Time = 0;
        particleSystem.Play();
        particlePlayed = true;
        m_fCurveTime = 0;
        if (m_pParticleCtlTransform)
            StartRoutine(FreeWhenOver());
    }

    protected override void Start()
    {
        meshRenderer = GetComponent<MeshRenderer>();
        if (meshRenderer)
        {
            materials = meshRenderer.Materials;
            var bounds = meshRenderer.Bounds;
            bounds.Expand(Margin);
            meshRenderer.Bounds = bounds;
        }
        InitializeState();
        isUpdated = false;
    }

    protected override void Update()
    {
        var value = GetStateValue(targetState);
        if (!Maths.Approximately(targetValue, value))
            StartTransition(value);
        if (isTransitioning)
            Step();
        if (targetState != UnlockState.Unlocked)
            particlePlayed = false;
        else if (particlePlayed && m_pParticleCtlTransform)
            SteerEffect(m_pParticleCtlTransform);
    }

    protected override void OnDestroy() => FreeEffect();

    private static float GetStateValue(UnlockState state) => state switch
    {
        UnlockState.Unlocked => 1,
        UnlockState.HalfUnlocked => 0.5f,
        _ => 0,
    };

    private static float At(Curve? curve, float time) => curve is { KeyCount: > 0 } ? curve.Evaluate(time) : 1;

    private void InitializeState()
    {
        startValue = targetValue = currentValue = GetStateValue(targetState);
        UpdateMaterials(currentValue);
    }

    private void StartTransition(float newTarget)
    {
        timer = 0;
        isTransitioning = isUpdated = true;
        (startValue, targetValue) = (currentValue, newTarget);
    }

    private void Step()
    {
        timer += Time.DeltaTime * Pace;
        var part = duration > 0 ? Maths.Clamp01(timer / duration) : 1;
        currentValue = Maths.Lerp(startValue, targetValue, part);
        UpdateMaterials(currentValue);
        isUpdated = true;
        if (part >= 1)
            EndTransition();
    }

    private void EndTransition()
    {
        isTransitioning = isUpdated = false;
        currentValue = targetValue;
    }

    private void UpdateMaterials(float value)
    {
        foreach (var material in materials)
        {
            if (material)
                material.SetFloat(unlockArea, value);
        }
    }

    private void SteerEffect(Transform root)
    {
        root.Position = Vector3.Lerp(root.Position, absorbPosition, Time.DeltaTime * absorbSpeed);
        m_fCurveTime += Time.DeltaTime;
        root.Forward = absorbDirection;
        root.LocalScale = Vector3.Scale(particleScale, new Vector3(
            At(m_particleScaleCurveX, m_fCurveTime), At(m_particleScaleCurveY, m_fCurveTime), At(m_particleScaleCurveZ, m_fCurveTime)));
    }

    private IEnumerator FreeWhenOver()
    {
        do
            yield return null;
        while (particleSystem && particleSystem.IsAlive());
        FreeEffect();
    }

    private void FreeEffect()
    {
        if (m_pParticleCtlTransform)
            FLFogAreaStatusMgr.Free(particleSystem, m_pParticleCtlTransform);
        (particleSystem, m_pParticleCtlTransform, particlePlayed) = (null, null, false);
    }
}
