/*
 * Gathers the draws asked for during a frame and hands them to the cameras in the next one. Mesh
 * and Instanced append to one list of requests; BeginFrame swaps it with the other, marks the
 * shadow casters that changed since the frame before, and puts the matrices in the Copies stream.
 * Collect then filters those requests for one camera at a time and fills its DrawList, so it
 * relies on BeginFrame having run. Now bypasses all this and runs a command list at once.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Draws meshes without objects. What is handed over is copied at the call and lasts one frame.</summary>
public static class Draw
{
    /// <summary>The most copies that one call takes.</summary>
    public const int MaxCopies = 1023;

    private static Requests next = new(), current = new();

    /// <param name="camera">null: every camera that sees the layer.</param>
    public static void Mesh(Mesh mesh, in Matrix4x4 matrix, Material material, int subMesh = 0, int layer = 0,
        Camera? camera = null, MaterialBlock? block = null, bool castShadows = true, bool receiveShadows = true)
    {
        if (mesh && material && Graphics.IsAvailable)
            next.Add(mesh, subMesh, material, new ReadOnlySpan<Matrix4x4>(in matrix), block, layer, camera, castShadows, receiveShadows);
    }

    /// <summary>Only the first <paramref name="count"/> matrices count. Values of the block that are arrays give each copy its own.</summary>
    /// <param name="leaveOutUnseen">
    /// Looks at each copy's bounds and draws only those in view. Shaders that say that they move vertices draw all.
    /// </param>
    public static void Instanced(Mesh mesh, int subMesh, Material material, Matrix4x4[] matrices, int count,
        MaterialBlock? block = null, int layer = 0, Camera? camera = null, bool castShadows = true, bool receiveShadows = true,
        bool leaveOutUnseen = false)
    {
        // Comes before the other checks, so a bad count throws even when nothing could be drawn: 5
        // with an array of 3, or 1024 with any array. Zero and below pass here and draw nothing.
        ArgumentOutOfRangeException.ThrowIfGreaterThan(count, Math.Min(MaxCopies, matrices.Length));
        if (!mesh || !material || count <= 0 || !Graphics.IsAvailable)
            return;
        // Last refers to the request that this call appends, so no other may be added before the
        // flag is set.
        next.Add(mesh, subMesh, material, matrices.AsSpan(0, count), block, layer, camera, castShadows, receiveShadows);
        // Copies with values of their own must stay where their values are.
        next.Last.LeavesOutUnseen = leaveOutUnseen && block is null or { IsEmpty: true } && material.Shader is not { MovesVertices: true };
    }

    /// <summary>Draws at once, from within <see cref="Behaviour.OnCameraRendered"/>, over what the camera shows.</summary>
    /// <param name="pass">-1: all passes.</param>
    public static void Now(Mesh mesh, in Matrix4x4 matrix, Material material, int pass = 0, int subMesh = 0)
    {
        if (RenderSystem.Context.Camera is null)
            throw new InvalidOperationException("A mesh can only be drawn at once while a camera finishes its picture");
        var list = CommandList.Take("Now");
        list.DrawMesh(mesh, matrix, material, subMesh, pass);
        RenderSystem.Context.Run(list);
        list.Return();
    }

    /// <summary>Takes over what has been asked for since the last frame.</summary>
    internal static void BeginFrame()
    {
        (current, next) = (next, current);
        // Must run before the clearing, since next now holds the frame before.
        current.FindMoving(next);
        next.Clear();
        // Without this step CopyCount would stay 0, and Collect would pass on many copies as a
        // single mesh at the first matrix.
        current.WriteCopies();
    }

    internal static void Collect(Camera camera, in Matrix4x4 culling, in Matrix4x4 view, bool onlyCasters, DrawList list) =>
        current.Collect(camera, culling, view, onlyCasters, list);

    internal static void Reset()
    {
        // With both empty, the casters of the next frame have no predecessor and count as moving.
        next.Clear();
        current.Clear();
    }

    private struct Request
    {
        public DrawItem Item;
        public int First, Count;
        public Camera? Camera;
        public bool CastsShadows, LeavesOutUnseen;
        /// <summary>
        /// Sum of the matrices and overrides, or 0 without shadows. A real sum has its lowest bit
        /// set, so a call that starts to cast shadows differs from its predecessor.
        /// </summary>
        public ulong Places;
    }

    /// <summary>One frame's draws with their matrices and overrides.</summary>
    private sealed class Requests
    {
        private readonly List<MaterialBlock> blocks = [];
        private Request[] requests = new Request[16];
        private Matrix4x4[] matrices = new Matrix4x4[MaxCopies];
        private int count, matrixCount, blockCount;

        /// <summary>
        /// Needs at least one request. The reference holds only until the next Add, which may move
        /// the requests to a larger array.
        /// </summary>
        public ref Request Last => ref requests[count - 1];

        public void Add(Mesh mesh, int subMesh, Material material, ReadOnlySpan<Matrix4x4> places, MaterialBlock? block,
            int layer, Camera? camera, bool castShadows, bool receiveShadows)
        {
            if (count == requests.Length)
                Array.Resize(ref requests, count * 2);
            if (matrixCount + places.Length > matrices.Length)
                Array.Resize(ref matrices, Math.Max(matrices.Length * 2, matrixCount + places.Length));
            places.CopyTo(matrices.AsSpan(matrixCount));
            // The index is evaluated first, so Sequence reads the raised count and starts at 1.
            // First must read matrixCount before it grows: after a call with 3 copies, the next
            // one has First 3.
            requests[count++] = new Request
            {
                Item = new DrawItem
                {
                    Mesh = mesh,
                    SubMesh = subMesh,
                    Material = material,
                    Block = Keep(block),
                    Layer = layer,
                    Matrix = places[0],
                    IgnoresShadows = !receiveShadows,
                    Sequence = count,
                },
                First = matrixCount,
                Count = places.Length,
                Camera = camera,
                CastsShadows = castShadows,
            };
            matrixCount += places.Length;
        }

        public void Clear()
        {
            Array.Clear(requests, 0, count);
            count = matrixCount = blockCount = 0;
        }

        /// <summary>Compares with the frame before, call by call: the shadows of what is the same can stay.</summary>
        public void FindMoving(Requests before)
        {
            for (var i = 0; i < count; i++)
            {
                ref var request = ref requests[i];
                if (!request.CastsShadows)
                    continue;
                var sum = new Checksum();
                sum.Add<Matrix4x4>(matrices.AsSpan(request.First, request.Count));
                sum.Add(request.Item.Block?.Signature ?? 0);
                request.Places = sum.Value;
                // Calls are paired by position, so an extra one at the front sets those behind it
                // against other predecessors. Mesh and material aren't in the sum;
                // DrawList.SignStanding takes them in.
                request.Item.Moves = i >= before.count || before.requests[i].Places != request.Places;
            }
        }

        public void WriteCopies()
        {
            if (matrixCount == 0)
                return;
            // One reservation for all calls, single meshes included, keeps the offsets valid: if
            // it starts at 100, a request with First 3 begins at copy 103.
            var first = Copies.Reserve(matrixCount, out var places);
            matrices.AsSpan(0, matrixCount).CopyTo(places);
            for (var i = 0; i < count; i++)
            {
                ref var request = ref requests[i];
                // A single mesh may still be joined with others like it.
                if (request.Count == 1)
                    continue;
                request.Item.FirstCopy = first + request.First;
                request.Item.CopyCount = request.Count;
                if (request.Item.IgnoresShadows)
                {
                    foreach (ref var place in places.Slice(request.First, request.Count))
                        place.m33 = 0;
                }
            }
        }

        public void Collect(Camera camera, in Matrix4x4 culling, in Matrix4x4 view, bool onlyCasters, DrawList list)
        {
            var frustum = new Frustum(culling);
            var mask = camera.CullingMask;
            for (var i = 0; i < count; i++)
            {
                ref readonly var request = ref requests[i];
                // Mesh and material are checked again because they may have been destroyed since
                // the call, and DrawList.Next leaves that to its caller. Layer 3 needs bit 3 of
                // the mask.
                if ((mask >> request.Item.Layer & 1) == 0 || (onlyCasters && !request.CastsShadows)
                    || (request.Camera is not null && !ReferenceEquals(request.Camera, camera))
                    || !request.Item.Mesh || !request.Item.Material)
                    continue;
                int first = request.Item.FirstCopy, copies = request.Item.CopyCount;
                if (request.LeavesOutUnseen && copies > 0 && !WriteSeen(request, frustum, out first, out copies))
                    continue;
                ref var item = ref list.Next();
                item = request.Item;
                (item.FirstCopy, item.CopyCount) = (first, copies);
                // The flag leads the sort key and keeps items from joining, so only lists of
                // casters keep it.
                item.Moves &= onlyCasters;
                // Many copies go by the first matrix, even if that copy was left out as unseen.
                item.Distance = view.MultiplyPoint3x4(item.Matrix.Position).z;
            }
        }

        private bool WriteSeen(in Request request, in Frustum frustum, out int first, out int copies)
        {
            var bounds = request.Item.Mesh.Bounds;
            var receives = request.Item.IgnoresShadows ? 0 : 1;
            copies = 0;
            // Reserves room for all copies, packs the seen ones at the front and returns the rest:
            // of 10 with 4 seen, 6 go back. GiveBack shortens the latest reservation, so nothing
            // else may reserve in between.
            first = Copies.Reserve(request.Count, out var places);
            foreach (ref readonly var matrix in matrices.AsSpan(request.First, request.Count))
            {
                if (!frustum.Sees(bounds.Transformed(matrix)))
                    continue;
                places[copies] = matrix;
                places[copies++].m33 = receives;
            }
            Copies.GiveBack(request.Count - copies);
            return copies > 0;
        }

        /// <summary>
        /// Copies the block into one reused from earlier frames, so the caller may change its own
        /// afterwards. Two calls with the same block get different copies, and DrawList joins them
        /// only if the shader takes the values from each copy.
        /// </summary>
        private MaterialBlock? Keep(MaterialBlock? block)
        {
            if (block is null || block.IsEmpty)
                return null;
            if (blockCount == blocks.Count)
                blocks.Add(new MaterialBlock());
            var kept = blocks[blockCount++];
            kept.CopyFrom(block);
            return kept;
        }
    }
}
