namespace Brimhold.Engine;

/// <summary>
/// Gives the camera beside it the view of the <see cref="VirtualCamera"/> with the highest priority, and glides to another one when
/// that changes. Without any the camera stays as it is.
/// </summary>
[Needs(typeof(Camera))]
public sealed class CameraBrain : Behaviour
{
    [Stored] private float blendSeconds = 1.5f;

    private Camera view = null!;
    private VirtualCamera? seen;
    private (Vector3 Place, Quaternion Rotation, float Field) from;
    private float usualField, since;

    /// <summary>How long it glides from one view to the next. It begins with the first one at once.</summary>
    public float BlendSeconds
    {
        get => blendSeconds;
        set => blendSeconds = value;
    }

    protected internal override void OnEnable()
    {
        view = GetComponent<Camera>()!;
        usualField = view.FieldOfView;
        (seen, since) = (null, float.MaxValue);
    }

    /// <summary>Whoever moves the camera otherwise finds its lens as it was.</summary>
    protected internal override void OnDisable()
    {
        if (view)
            view.FieldOfView = usualField;
    }

    protected internal override void LateUpdate()
    {
        if (Highest() is not { } wanted)
            return;
        if (!ReferenceEquals(wanted, seen))
        {
            since = seen is null ? float.MaxValue : 0;
            from = (view.Transform.Position, view.Transform.Rotation, view.FieldOfView);
            seen = wanted;
        }
        wanted.Settle();
        since += Time.DeltaTime;
        var part = blendSeconds > 0 ? Maths.Clamp01(since / blendSeconds) : 1;
        part = part * part * (3 - 2 * part);
        view.Transform.SetPositionAndRotation(
            Vector3.Lerp(from.Place, wanted.Transform.Position, part), Quaternion.Slerp(from.Rotation, wanted.Transform.Rotation, part));
        view.FieldOfView = Maths.Lerp(from.Field, wanted.FieldOfView, part);
    }

    private static VirtualCamera? Highest()
    {
        VirtualCamera? highest = null;
        foreach (var camera in VirtualCamera.Active)
        {
            if (highest is null || camera.Priority >= highest.Priority)
                highest = camera;
        }
        return highest;
    }
}
