using System;
using System.Collections.Generic;
using System.Numerics;
using System.Runtime.Intrinsics;

namespace Brimhold.Engine;

/// <summary>
/// The boxes of all active renderers, each coordinate in an array of its own, so that eight of them are tested at once.
/// Only the boxes of what has moved are computed anew.
/// </summary>
internal static class RendererTable
{
    private const int Coordinates = 6;

    /// <summary>What has stood still for so long will probably go on doing so.</summary>
    private const int RestlessFrames = 30;

    private static readonly List<Renderer> moved = [];
    private static readonly float[][] boxes = new float[Coordinates][];
    private static Renderer?[] renderers = [];
    private static Matrix4x4[] places = [];
    private static int count;

    public static int Count => count;

    public static void Add(Renderer renderer)
    {
        if (count == renderers.Length)
            Grow();
        renderer.tableSlot = count;
        renderers[count++] = renderer;
        Queue(renderer);
    }

    public static void Remove(Renderer renderer)
    {
        var slot = renderer.tableSlot;
        if (slot < 0)
            return;
        renderer.tableSlot = -1;
        var last = --count;
        if (slot != last)
        {
            renderers[slot] = renderers[last];
            renderers[slot]!.tableSlot = slot;
            places[slot] = places[last];
            foreach (var coordinate in boxes)
                coordinate[slot] = coordinate[last];
        }
        renderers[last] = null;
    }

    public static void QueuePlacement(Renderer renderer)
    {
        renderer.movedAt = Time.FrameCount;
        Queue(renderer);
    }

    /// <summary>Has the box computed anew.</summary>
    public static void Queue(Renderer renderer)
    {
        // Without graphics nobody would ever empty the list.
        if (renderer.placementQueued || !Graphics.IsAvailable)
            return;
        renderer.placementQueued = true;
        moved.Add(renderer);
    }

    public static void Clear()
    {
        Array.Clear(renderers);
        count = 0;
        moved.Clear();
    }

    /// <summary>From the renderer's space to the world, as of this frame. Kept here because a walk over the objects themselves takes longer.</summary>
    public static ref readonly Matrix4x4 PlaceOf(Renderer renderer) => ref places[renderer.tableSlot];

    /// <summary>Brings boxes and places up to date.</summary>
    public static void Refresh()
    {
        foreach (var renderer in moved)
        {
            renderer.placementQueued = false;
            var slot = renderer.tableSlot;
            if (slot < 0)
                continue;
            var box = renderer.Bounds;
            places[slot] = renderer.Transform.LocalToWorld;
            boxes[0][slot] = box.Center.x;
            boxes[1][slot] = box.Center.y;
            boxes[2][slot] = box.Center.z;
            boxes[3][slot] = box.Extents.x;
            boxes[4][slot] = box.Extents.y;
            boxes[5][slot] = box.Extents.z;
        }
        moved.Clear();
    }

    /// <summary>Lets every renderer in the camera's view and layers add what it shows.</summary>
    /// <param name="culling">From the world to clip space.</param>
    /// <param name="view">From the world to the camera's space, for the distances.</param>
    public static void Collect(Camera camera, in Matrix4x4 culling, in Matrix4x4 view, bool onlyCasters, DrawList list)
    {
        Span<Vector4> planes = stackalloc Vector4[6];
        for (var axis = 0; axis < 3; axis++)
        {
            planes[axis * 2] = culling.GetRow(3) + culling.GetRow(axis);
            planes[axis * 2 + 1] = culling.GetRow(3) - culling.GetRow(axis);
        }
        var mask = camera.CullingMask;
        for (var start = 0; start < count; start += Vector256<float>.Count)
        {
            var seen = See(start, planes);
            while (seen != 0)
            {
                var slot = start + BitOperations.TrailingZeroCount(seen);
                seen &= seen - 1;
                if (slot >= count)
                    break;
                var renderer = renderers[slot]!;
                if ((mask >> renderer.GameObject.Layer & 1) == 0 || (onlyCasters && !renderer.CastShadows))
                    continue;
                var distance = view.m20 * boxes[0][slot] + view.m21 * boxes[1][slot] + view.m22 * boxes[2][slot] + view.m23;
                var before = list.Count;
                renderer.Collect(camera, list, distance);
                if (onlyCasters && Time.FrameCount - renderer.movedAt < RestlessFrames)
                    list.MarkMoving(before);
            }
        }
    }

    /// <returns>one bit for each of the eight boxes from <paramref name="start"/> on that reaches into the frustum</returns>
    private static uint See(int start, ReadOnlySpan<Vector4> planes)
    {
        var x = Vector256.LoadUnsafe(ref boxes[0][start]);
        var y = Vector256.LoadUnsafe(ref boxes[1][start]);
        var z = Vector256.LoadUnsafe(ref boxes[2][start]);
        var width = Vector256.LoadUnsafe(ref boxes[3][start]);
        var height = Vector256.LoadUnsafe(ref boxes[4][start]);
        var depth = Vector256.LoadUnsafe(ref boxes[5][start]);
        var seen = 0xFFu;
        foreach (ref readonly var plane in planes)
        {
            var reach = x * plane.x + y * plane.y + z * plane.z + Vector256.Create(plane.w)
                + width * MathF.Abs(plane.x) + height * MathF.Abs(plane.y) + depth * MathF.Abs(plane.z);
            seen &= Vector256.GreaterThanOrEqual(reach, Vector256<float>.Zero).ExtractMostSignificantBits();
        }
        return seen;
    }

    private static void Grow()
    {
        var size = Math.Max(64, renderers.Length * 2);
        Array.Resize(ref renderers, size);
        Array.Resize(ref places, size);
        for (var i = 0; i < Coordinates; i++)
            Array.Resize(ref boxes[i], size);
    }
}
