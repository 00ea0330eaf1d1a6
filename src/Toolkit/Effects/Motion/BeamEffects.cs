using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>Stretches and turns a beam so that it reaches its target.</summary>
public class EffectScaleForwardUpdate : Behaviour
{
    /// <summary>How long the beam is in its own size.</summary>
    public float OriginalScale = 180;

    public Transform? Target;
    public bool isUpdate;

    public void StartAnim(GameObject? target)
    {
        Target = target ? target.Transform : null;
        isUpdate = true;
    }

    public void StopAnim() => isUpdate = false;

    protected override void Update()
    {
        if (!isUpdate || !Target)
            return;
        var way = Target.Position - Transform.Position;
        Transform.LocalScale = new Vector3(1, 1, way.Length / OriginalScale);
        Transform.Forward = way.Normalized;
    }
}

/// <summary>Repeats the texture of a stretched effect as often as its length asks for.</summary>
public class EffectUvUpdate : Behaviour
{
    private OpenEffectUVAdapt? effectUVAdapt;

    protected override void Start() => effectUVAdapt = GetComponent<OpenEffectUVAdapt>();

    protected override void Update()
    {
        if (effectUVAdapt)
            effectUVAdapt.UpdateEffectUVTiling(Transform.LocalScale.z);
    }
}
