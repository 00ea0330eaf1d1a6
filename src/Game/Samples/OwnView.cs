using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Toolkit.Render;
using Quarn.Modular.UI;

namespace Brimhold.Game.Samples;

/// <summary>
/// Lets the camera beside it take the place of the client's own scene camera while it is active; the world is heard from there, too.
/// A window that is narrower than usual shows more above and below, and no less at the sides. What a cutscene leads stays with the cutscene.
/// </summary>
[Needs(typeof(Camera)), Needs(typeof(SoundListener))]
public sealed class OwnView : Behaviour
{
    /// <summary>The client's camera stays on and sees what this one would: what floats over heads belongs to its picture.</summary>
    [Stored] private bool lends;

    private Camera view = null!;
    private Camera? resting;
    private (CameraClear Clear, Color Background, float Field, float Near, float Far) before;
    private (Vector3 Position, Quaternion Rotation) stood;
    private float usualField, aspect;

    /// <summary>How the client's camera was left in the last frame, and whether a cutscene has moved it since.</summary>
    private (Vector3 Position, Quaternion Rotation, float Field) lent;
    private bool isLed;

    protected override void Awake()
    {
        view = GetComponent<Camera>()!;
        usualField = view.FieldOfView;
    }

    protected override void OnEnable()
    {
        if (CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera) is not { enabled: true } usual)
            return;
        (resting, isLed, lent) = (usual, false, ViewOf(usual));
        before = (usual.ClearMode, usual.Background, usual.FieldOfView, usual.Near, usual.Far);
        stood = (usual.Transform.Position, usual.Transform.Rotation);
        (lends ? view : usual).enabled = false;
        if (lends)
            return;
        // What draws over the usual camera's picture, such as the interface, draws over this one's. Nobody switches the other on meanwhile.
        view.Stack.AddRange(usual.Stack);
        CameraMgr.Instance.LockCameraStack(true);
    }

    protected override void OnDisable()
    {
        if (resting)
        {
            resting.enabled = true;
            (resting.ClearMode, resting.Background, resting.FieldOfView, resting.Near, resting.Far) = before;
            resting.Transform.SetPositionAndRotation(stood.Position, stood.Rotation);
            if (!lends)
                CameraMgr.Instance.LockCameraStack(false);
        }
        view.Stack.Clear();
        resting = null;
    }

    protected override void Update()
    {
        if (aspect == view.Aspect)
            return;
        aspect = view.Aspect;
        var narrower = MathF.Max(1, UIRoot.targetAspect / aspect);
        view.FieldOfView = 2 * MathF.Atan(MathF.Tan(usualField * Maths.DegToRad / 2) * narrower) * Maths.RadToDeg;
    }

    protected override void LateUpdate()
    {
        if (!lends || !resting)
            return;
        isLed = CutsceneModule.HasCutscenePlaying("") && (isLed || lent != ViewOf(resting));
        if (isLed)
            return;
        resting.Transform.SetPositionAndRotation(Transform.Position, Transform.Rotation);
        (resting.ClearMode, resting.Background, resting.FieldOfView, resting.Near, resting.Far) =
            (view.ClearMode, view.Background, view.FieldOfView, view.Near, view.Far);
        lent = ViewOf(resting);
    }

    private static (Vector3, Quaternion, float) ViewOf(Camera camera) => (camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView);
}
