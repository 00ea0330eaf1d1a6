using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

public static class CutsceneUtil
{
    public static Vector3 GetPosition(Matrix4x4 matrix) => matrix.Position;

    /// <summary>From p0 to p3, drawn towards the two between them.</summary>
    public static Vector3 Bezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        var s = 1 - t;
        return s * s * s * p0 + 3 * s * s * t * p1 + 3 * s * t * t * p2 + t * t * t * p3;
    }

    /// <returns>The curve's value at that place; the place itself without a curve.</returns>
    internal static float Along(Curve? curve, float place) => curve is { KeyCount: > 0 } ? curve.Evaluate(place) : place;

    /// <summary>An object whose binder hasn't come yet, or has gone, counts as nobody. So does one that a clip has asked for and waits for.</summary>
    internal static bool IsThere([NotNullWhen(true)] ICutsceneObject? obj) => obj switch
    {
        BinderUnityObject binder => binder.IsValid(),
        AInstanceDriver instance => instance.GetUniyObject(),
        _ => obj is not null,
    };

    /// <param name="path">
    /// Below the last one of the track's actors who stands in the scene; he himself takes the place of a slot that he doesn't have.
    /// </param>
    /// <param name="asker">Doesn't count as an actor.</param>
    /// <returns>null when there is nobody.</returns>
    internal static Transform? FindSlot(CutsceneTrack track, string path, ACutsceneDriver asker)
    {
        List<ICutsceneObject>? actors = null;
        track.FindActors(ref actors);
        Transform? slot = null;
        for (var i = (actors?.Count ?? 0) - 1; i >= 0 && slot is null; i--)
        {
            if (actors![i] != asker)
                slot = FindSlot(actors[i], path);
        }
        ListPool<ICutsceneObject>.Release(actors);
        return slot;
    }

    /// <inheritdoc cref="FindSlot(CutsceneTrack, string, ACutsceneDriver)"/>
    internal static Transform? FindSlot(ICutsceneObject? actor, string path) =>
        actor?.GetUniyObject() is { IsDestroyed: false } sceneObject ? sceneObject.Transform.Find(path) ?? sceneObject.Transform : null;
}
