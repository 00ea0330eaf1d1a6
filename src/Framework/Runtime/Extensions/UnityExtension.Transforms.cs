/*
 * Gives code and scripts short ways to read and write a transform's position, rotation and scale
 * through any of its object's components. Setters for one axis read the whole value, replace one
 * number and write it all back; getters with several out parameters go through Split. Nothing is
 * stored here, and no method checks its component for null, so the caller must have a live one.
 */
using Brimhold.Engine;

public static partial class UnityExtension
{
    public static void SetLocalPositionZero(this Component cmpt) => cmpt.Transform.LocalPosition = Vector3.Zero;
    public static void SetPositionEx(this Component comp, float x, float y, float z) => comp.Transform.Position = new Vector3(x, y, z);
    public static void SetLocalPosition(this Component cmpt, Vector3 pos) => cmpt.Transform.LocalPosition = pos;
    public static void SetLocalPositionEx(this Component cmpt, float x, float y, float z) => cmpt.Transform.LocalPosition = new Vector3(x, y, z);
    /// <summary>
    /// Inside the braces the left x is the vector's field and the right one the parameter: (1, 2,
    /// 3) with x 5 becomes (5, 2, 3).
    /// </summary>
    public static void SetLocalPositionX(this Component cmpt, float x) => cmpt.Transform.LocalPosition = cmpt.Transform.LocalPosition with { x = x };
    public static void SetLocalPositionY(this Component cmpt, float y) => cmpt.Transform.LocalPosition = cmpt.Transform.LocalPosition with { y = y };
    /// <summary>
    /// Copies the numbers, not the place in the world. If both have local (1, 0, 0) but the
    /// target's parent stands at (10, 0, 0) and this one's at the origin, both unrotated and
    /// unscaled, they end up 10 apart.
    /// </summary>
    public static void SetLocalPositionFromTarget(this Component cmpt, Component target) => cmpt.Transform.LocalPosition = target.Transform.LocalPosition;
    public static Vector3 GetLocalPosition(this Component cmpt) => cmpt.Transform.LocalPosition;
    public static void GetLocalPositionEx(this Component cmpt, out float x, out float y, out float z) => Split(cmpt.Transform.LocalPosition, out x, out y, out z);
    public static float GetLocalPositionX(this Component cmpt) => cmpt.Transform.LocalPosition.x;
    public static float GetLocalPositionY(this Component cmpt) => cmpt.Transform.LocalPosition.y;
    public static void GetPositionEx(this Component comp, out float x, out float y, out float z) => Split(comp.Transform.Position, out x, out y, out z);

    public static void GetRotationEx(this Component comp, out float x, out float y, out float z, out float w) => Split(comp.Transform.Rotation, out x, out y, out z, out w);
    public static void GetLocalRotationEx(this Component comp, out float x, out float y, out float z, out float w) => Split(comp.Transform.LocalRotation, out x, out y, out z, out w);
    /// <summary>
    /// Takes the four parts of a quaternion, not angles, and passes them on without normalising
    /// them; no rotation is 0, 0, 0, 1. For angles there is SetLocalEulerAnglesEx.
    /// </summary>
    public static void SetRotationEx(this Component comp, float x, float y, float z, float w) => comp.Transform.Rotation = new Quaternion(x, y, z, w);
    public static void SetLocalRotationEx(this Component comp, float x, float y, float z, float w) => comp.Transform.LocalRotation = new Quaternion(x, y, z, w);
    public static void SetLocalRotationOne(this Component cmpt) => cmpt.Transform.LocalRotation = Quaternion.Identity;
    public static void SetLocalEulerAnglesEx(this Component cmpt, float x, float y, float z) => cmpt.Transform.LocalEulerAngles = new Vector3(x, y, z);
    /// <summary>
    /// Writes back y and z as the getter gives them, so the result depends on how the engine
    /// expresses the present rotation in angles.
    /// </summary>
    public static void SetLocalEulerAnglesX(this Component cmpt, float x) => cmpt.Transform.LocalEulerAngles = cmpt.Transform.LocalEulerAngles with { x = x };
    public static void SetLocalEulerAnglesZ(this Component cmpt, float z) => cmpt.Transform.LocalEulerAngles = cmpt.Transform.LocalEulerAngles with { z = z };
    public static float GetLocalEulerAnglesX(this Component cmpt) => cmpt.Transform.LocalEulerAngles.x;
    public static float GetLocalEulerAnglesZ(this Component cmpt) => cmpt.Transform.LocalEulerAngles.z;

    /// <summary>
    /// The scale setters here do not touch ms_ActiveBackup. An object of scale 2 that
    /// CustomSetVisible has hidden appears when it is set to 3, yet RestoreScale later puts it back
    /// to 2.
    /// </summary>
    public static void SetLocalScaleOne(this Component cmpt) => cmpt.Transform.LocalScale = Vector3.One;
    public static void SetLocalScaleVal(this Component cmpt, float val) => cmpt.Transform.LocalScale = new Vector3(val, val, val);
    public static void SetLocalScale(this Component cmpt, Vector3 pos) => cmpt.Transform.LocalScale = pos;
    public static void SetLocalScaleEx(this Component cmpt, float x, float y, float z) => cmpt.Transform.LocalScale = new Vector3(x, y, z);
    public static void SetLocalScaleX(this Component cmpt, float x) => cmpt.Transform.LocalScale = cmpt.Transform.LocalScale with { x = x };
    public static void SetLocalScaleY(this Component cmpt, float y) => cmpt.Transform.LocalScale = cmpt.Transform.LocalScale with { y = y };
    public static void SetLocalScaleZ(this Component cmpt, float z) => cmpt.Transform.LocalScale = cmpt.Transform.LocalScale with { z = z };
    /// <summary>
    /// For an object hidden by scale this gives zeros, not the scale it will have when it is shown
    /// again.
    /// </summary>
    public static void GetLocalScale(this Component cmpt, out float x, out float y, out float z) => Split(cmpt.Transform.LocalScale, out x, out y, out z);

    private static void Split(Vector3 vector, out float x, out float y, out float z) => (x, y, z) = (vector.x, vector.y, vector.z);

    /// <summary>
    /// Keeps the order x, y, z, w of the setters, so what GetRotationEx gives can be handed to
    /// SetRotationEx as it is.
    /// </summary>
    private static void Split(Quaternion q, out float x, out float y, out float z, out float w) => (x, y, z, w) = (q.x, q.y, q.z, q.w);
}
