using System;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using FourFloats = System.Numerics.Vector4;

namespace Brimhold.Toolkit.Hud;

// Units move in every frame, and their titles with them, while the pictures themselves stay as they are. So their shapes are kept
// as numbers in a row, and following the units is one pass over these.
public partial class HUDMesh
{
    /// <summary>What shares an anchor: from there on, up to the next group.</summary>
    private readonly record struct Group(HUDAnchor Anchor, int First);

    private static HUDVertex?[] sorted = [];
    private static long[] order = [];

    /// <summary>Of corners.</summary>
    private readonly BetterList<Group> groups = new();

    /// <summary>Of pictures, hidden ones too.</summary>
    private readonly BetterList<Group> owners = new();

    /// <summary>Of each picture, before scaling.</summary>
    private readonly BetterList<Vector2> corners = new();

    /// <summary>
    /// Brings the pictures into the order of their anchors' ranks. Whole groups change places, which is quicker than taking all
    /// pictures out and putting them in again. Nothing but places may have changed since the mesh was built.
    /// </summary>
    internal void SortByAnchors()
    {
        var pictures = m_SpriteVertex.buffer.AsSpan(0, m_SpriteVertex.size);
        if (order.Length < owners.size)
            order = new long[owners.size * 2];
        if (sorted.Length < pictures.Length)
            sorted = new HUDVertex?[pictures.Length * 2];
        // Groups of the same rank keep their order.
        for (var i = 0; i < owners.size; i++)
            order[i] = (long)owners.buffer![i].Anchor.Rank << 32 | (uint)i;
        order.AsSpan(0, owners.size).Sort();
        var at = 0;
        for (var i = 0; i < owners.size; i++)
        {
            var group = (int)order[i];
            var first = owners.buffer![group].First;
            var end = group + 1 < owners.size ? owners.buffer[group + 1].First : pictures.Length;
            pictures[first..end].CopyTo(sorted.AsSpan(at));
            at += end - first;
        }
        sorted.AsSpan(0, at).CopyTo(pictures);
        sorted.AsSpan(0, at).Clear();
        VertexDirty();
    }

    /// <returns>false when the places come from elsewhere</returns>
    private bool FollowAnchors()
    {
        if (groups.size == 0 || !m_Mesh || m_Mesh.VertexCount != mVerts.size)
            return false;
        // All are hidden.
        if (corners.size == 0)
            return true;
        PlaceGroups();
        if (corners.size < mVerts.size)
            RepeatPlaces(corners.size);
        m_Mesh.SetPositions(mVerts.buffer);
        m_Mesh.SetUvs(1, mOffset.buffer);
        return true;
    }

    /// <summary>Corner by corner: shape * scale + move.</summary>
    private void PlaceGroups()
    {
        var settings = HudSetting.Instance;
        var screen = MathF.Min(s_fCameraScaleX * settings.m_fScreenScaleX, s_fCameraScaleY * settings.m_fScreenScaleY);
        var shapes = corners.buffer.AsSpan(0, corners.size);
        for (var i = 0; i < groups.size; i++)
        {
            var (anchor, first) = groups.buffer![i];
            var end = i + 1 < groups.size ? groups.buffer[i + 1].First : shapes.Length;
            Fill(mVerts.buffer.AsSpan(first, end - first), anchor.WorldPos);
            Scale(shapes[first..end], mOffset.buffer.AsSpan(first, end - first), screen * anchor.Scale, anchor.Move);
        }
    }

    /// <summary>Whole pictures: four corners are three times four numbers.</summary>
    private static void Fill(Span<Vector3> to, Vector3 place)
    {
        var (x, y, z) = (place.x, place.y, place.z);
        FourFloats first = new(x, y, z, x), second = new(y, z, x, y), third = new(z, x, y, z);
        var target = MemoryMarshal.Cast<Vector3, FourFloats>(to);
        for (var i = 0; i + 2 < target.Length; i += 3)
        {
            target[i] = first;
            target[i + 1] = second;
            target[i + 2] = third;
        }
    }

    private static void Scale(ReadOnlySpan<Vector2> from, Span<Vector2> to, float scale, Vector2 move)
    {
        var source = MemoryMarshal.Cast<Vector2, FourFloats>(from);
        var target = MemoryMarshal.Cast<Vector2, FourFloats>(to);
        var both = new FourFloats(move.x, move.y, move.x, move.y);
        for (var i = 0; i < source.Length && i < target.Length; i++)
            target[i] = source[i] * scale + both;
    }

    private void RepeatPlaces(int written)
    {
        Repeat(mVerts, written);
        Repeat(mOffset, written);
    }
}
