using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Keeps objects from turning with what they hang below.</summary>
public class UIRotateIgnore : Behaviour
{
    public List<Transform> IgnoreList = [];

    /// <summary>How they stand in the world, in degrees.</summary>
    public Vector3 ignoreRotation;

    protected override void LateUpdate()
    {
        var rotation = Quaternion.Euler(ignoreRotation);
        foreach (var target in IgnoreList)
        {
            if (target)
                target.Rotation = rotation;
        }
    }
}

/// <summary>Turns towards the main camera of the start without leaning forwards or back.</summary>
public class LookAtCameraYRotationOnly : Behaviour
{
    private Camera? cameraToLookAt;

    protected override void Start() => cameraToLookAt = Camera.Main;

    protected override void Update()
    {
        if (!cameraToLookAt)
            return;
        var eye = cameraToLookAt.Transform.Position;
        Transform.LookAt(new Vector3(eye.x, Transform.Position.y, eye.z));
    }
}
