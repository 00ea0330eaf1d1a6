/*
 * Reads and writes position, angles, rotation and scale of cutscene objects, and passes other
 * orders on to them. A setter packs its value into a fresh CutsceneParam and offers it through
 * SetParameter; only when that gives false does it write to the transform. Getters go the same way
 * through GetParameter. Actions, the height check, holding and slot matrices have no such second
 * way, so there the object's own answer is the result.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Asks objects of a cutscene, and tells them what to do. What an object doesn't do itself is done to its transform. Nobody at all gives
/// false.
/// </summary>
public static class CutsceneObjectUtil
{
    public static bool PlayAction(ICutsceneObject? obj, string action, int layer, float time)
    {
        var param = Cleared();
        param.SetAction(action, layer, time);
        return obj?.SetParameter(EParamType.ePlayAction, param) ?? false;
    }

    /// <summary>
    /// The type alone is the message; the parameter carries no value of its own.
    /// </summary>
    public static bool SetParamTerrainHeightCheck(ICutsceneObject? obj) => obj?.SetParameter(EParamType.eTerrainHeightCheck, Cleared()) ?? false;

    /// <summary>While it is held, an object does nothing of its own.</summary>
    public static bool SetParamHold(ICutsceneObject? obj, bool bHold)
    {
        if (HasOnlyATransform(obj))
            return false;
        var param = Cleared();
        param.SetBool(bHold);
        return obj?.SetParameter(EParamType.eHold, param) ?? false;
    }

    public static bool SetParamPosition(ICutsceneObject? obj, Vector3 position)
    {
        if (Tell(obj, EParamType.ePosition, position))
            return true;
        // The pattern fails for a missing transform and for a destroyed one, which a test for null
        // alone could let through.
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        transform.Position = position;
        return true;
    }

    public static bool SetParamEulerAngle(ICutsceneObject? obj, Vector3 angles)
    {
        if (Tell(obj, EParamType.eEulerAngle, angles))
            return true;
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        transform.EulerAngles = angles;
        return true;
    }

    public static bool SetParamQuaternion(ICutsceneObject? obj, Quaternion rotation)
    {
        // The check for binder objects stands here because the Tell for quaternions, unlike the
        // one for vectors, doesn't make it itself.
        if (!HasOnlyATransform(obj) && Tell(obj, rotation))
            return true;
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        transform.Rotation = rotation;
        return true;
    }

    /// <param name="scale">Of the object itself, without its parents'.</param>
    public static bool SetParamScale(ICutsceneObject? obj, Vector3 scale)
    {
        if (Tell(obj, EParamType.eScale, scale))
            return true;
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        transform.LocalScale = scale;
        return true;
    }

    /// <summary>
    /// When the result is false the caller's value is untouched, so whatever it held before the
    /// call can serve as a default. The getters for angles, rotation and scale keep to this too.
    /// </summary>
    public static bool GetParamPosition(ICutsceneObject? obj, ref Vector3 position)
    {
        if (Ask(obj, EParamType.ePosition, ref position))
            return true;
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        position = transform.Position;
        return true;
    }

    public static bool GetParamEulerAngle(ICutsceneObject? obj, ref Vector3 angles)
    {
        if (Ask(obj, EParamType.eEulerAngle, ref angles))
            return true;
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        angles = transform.EulerAngles;
        return true;
    }

    public static bool GetParamQuaternion(ICutsceneObject? obj, ref Quaternion rotation)
    {
        var param = Cleared();
        // Rotation is asked for under its own type and not worked out from angles. An object that
        // answers only eEulerAngle is therefore read from its transform here.
        if (obj?.GetParameter(EParamType.eQuraternion, ref param) ?? false)
        {
            rotation = param.ToQuaternion();
            return true;
        }
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        rotation = transform.Rotation;
        return true;
    }

    /// <inheritdoc cref="SetParamScale"/>
    public static bool GetParamScale(ICutsceneObject? obj, ref Vector3 scale)
    {
        if (Ask(obj, EParamType.eScale, ref scale))
            return true;
        if (obj?.GetUniyTransform() is not { IsDestroyed: false } transform)
            return false;
        scale = transform.LocalScale;
        return true;
    }

    /// <param name="matrix">Of the slot, in the world; the identity when the object has no such slot.</param>
    public static bool GetParamBindSlotMatrix(ICutsceneObject? obj, string bindSlot, ref Matrix4x4 matrix)
    {
        // Set before asking, so unlike the other getters this one overwrites the caller's value
        // even when it returns false.
        matrix = Matrix4x4.Identity;
        var param = Cleared();
        // The same parameter carries the slot's name to the object and brings the matrix back.
        param.SetString(bindSlot);
        if (!(obj?.GetParameter(EParamType.eBindSlotMatrix, ref param) ?? false))
            return false;
        matrix = param.ToMatrix();
        return true;
    }

    /// <summary>Spares the question, which every clip would ask in every frame.</summary>
    private static bool HasOnlyATransform(ICutsceneObject? obj) => obj is BinderUnityObject;

    /// <summary>
    /// Each question starts from a new parameter, so nothing is left over from an earlier one.
    /// </summary>
    private static CutsceneParam Cleared() => new() { matrixData = Matrix4x4.Identity };

    private static bool Tell(ICutsceneObject? obj, EParamType type, Vector3 value)
    {
        // Skipping changes no result, because BinderUnityObject answers false to every parameter.
        // If it ever handled one itself, this check would keep the setters from reaching it.
        if (HasOnlyATransform(obj))
            return false;
        var param = Cleared();
        param.SetVector3(value);
        return obj?.SetParameter(type, param) ?? false;
    }

    private static bool Tell(ICutsceneObject? obj, Quaternion rotation)
    {
        var param = Cleared();
        param.SetQuaternion(rotation);
        return obj?.SetParameter(EParamType.eQuraternion, param) ?? false;
    }

    /// <summary>
    /// The answer is copied out only after the object has said true; what it may have put into the
    /// parameter before a false is dropped.
    /// </summary>
    private static bool Ask(ICutsceneObject? obj, EParamType type, ref Vector3 value)
    {
        var param = Cleared();
        if (!(obj?.GetParameter(type, ref param) ?? false))
            return false;
        value = param.ToVector3();
        return true;
    }
}
