/*
 * Turns a layer's ordered entries into batches, each with a material, a property block and one
 * stretch of the index buffer. CanvasLayer has changed vertices written through Write, then calls
 * Build when the batching no longer holds, or Patch when only an element's triangles have changed.
 * Build makes one piece for each run of a visible element, gives it to a batch and then lays out
 * the triangles batch by batch. The parts are tied by numbers: an element's FirstPiece points into
 * the pieces, and a batch's number is also its part in the CanvasMesh. Collect emits one draw for
 * each batch.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Joins the elements of a layer into few draws. An element goes into an earlier batch of its kind when nothing that was
/// drawn since lies where it does, so the picture is the same as if every element were drawn alone.
/// </summary>
internal sealed class CanvasBatches
{
    /// <summary>How many batches an element looks back for one of its kind.</summary>
    private const int LookBack = 24;

    private static readonly int mainTexture = Shader.PropertyId("_MainTex");
    private static readonly int clipRect = Shader.PropertyId("_ClipRect");
    private static readonly int clipSoftness = Shader.PropertyId("_ClipSoftness");

    /// <summary>What one element adds to a batch, and where its triangles lie in the index buffer.</summary>
    private struct Piece
    {
        public CanvasElement Element;
        public int Run;
        /// <summary>
        /// Kept so that Patch can notice when the run has changed its texture and would belong to
        /// another batch.
        /// </summary>
        public Texture Texture;
        public int FirstIndex;
        /// <summary>
        /// Indices set aside from FirstIndex on. It can exceed what the run has now, and Patch
        /// accepts growth up to it.
        /// </summary>
        public int IndexRoom;
    }

    private readonly CanvasMesh mesh = new();
    /// <summary>
    /// Only the first batchCount are in use; the rest are spare ones from a larger build.
    /// </summary>
    private readonly List<Batch> batches = [];
    private int batchCount;
    /// <summary>
    /// In the order of the entries, not of the batches, so the pieces of one entry lie side by
    /// side.
    /// </summary>
    private Piece[] pieces = new Piece[16];
    private int pieceCount;

    public int Count => batchCount;

    /// <summary>The place for the element's vertices.</summary>
    /// <param name="moved">It is another one than before, so the triangles must be written anew.</param>
    public Span<DrawVertex> Write(CanvasElement element, out bool moved)
    {
        // An element without a stretch has SlotSize 0, so its first vertices count as a move as
        // well.
        moved = element.VertexCount > element.SlotSize;
        if (moved)
            mesh.Place(element);
        return mesh.Write(element);
    }

    public void Release(CanvasElement element)
    {
        // This sets SlotSize to 0, so the element gets a new stretch when it is next written. Its
        // pieces stay in the array until the next Build.
        mesh.Free(element);
        element.FirstPiece = -1;
        element.IsSeen = false;
    }

    /// <param name="glideRoom">How far a moving element may go before the batches are made anew.</param>
    public void Build(List<CanvasLayer.Entry> entries, float glideRoom)
    {
        Array.Clear(pieces, 0, pieceCount);
        pieceCount = batchCount = 0;
        foreach (var (element, pops) in entries)
        {
            // A mask has two entries. Only the first resets FirstPiece, so that the second doesn't
            // wipe out what the first has set.
            if (!pops)
                element.FirstPiece = -1;
            if (!element.IsSeen || (pops ? element.PopMaterial : element.Material) is not { } material)
                continue;
            if (!pops)
            {
                element.FirstPiece = pieceCount;
                // Batches are chosen by these bounds, so they hold for as long as the element's
                // cover stays inside. CanvasLayer asks for a new Build once it leaves them.
                element.BatchedBounds = element.CoverWithin(element.Glides ? glideRoom : 0);
            }
            for (var run = 0; run < element.RunCount; run++)
                Add(element, run, material);
        }
        // This has to wait until batchCount is final. After a build with 7 batches and one with 5,
        // numbers 5 and 6 are ended here.
        for (var i = batchCount; i < batches.Count; i++)
            batches[i].End();
        WriteTriangles();
    }

    /// <summary>Takes over changed triangles without touching any other element.</summary>
    /// <returns>false when the element fits its old places no more.</returns>
    public bool Patch(CanvasElement element)
    {
        // A mask's triangles lie in two places and FirstPiece knows only one, so a mask needs a
        // full Build. So does a changed number of runs, as each run has its own piece.
        if (element.FirstPiece < 0 || element.PopMaterial is not null || CountPieces(element) != element.RunCount)
            return false;
        // All runs are checked before the first is written, so a refusal leaves the index buffer
        // untouched.
        for (var run = 0; run < element.RunCount; run++)
        {
            ref var piece = ref pieces[element.FirstPiece + run];
            if (element.Runs[run].Count > piece.IndexRoom || !ReferenceEquals(element.TextureOf(run), piece.Texture))
                return false;
        }
        for (var run = 0; run < element.RunCount; run++)
            Write(pieces[element.FirstPiece + run]);
        return true;
    }

    public void Collect(DrawList list, in DrawItem common, ref int sequence)
    {
        // The batches go out in the order of their making, and the shared sequence runs on into
        // the inner layers, which keeps the painting order across them.
        for (var i = 0; i < batchCount; i++)
        {
            var batch = batches[i];
            list.Add(common with
            {
                Mesh = mesh.Mesh,
                SubMesh = i,
                Material = batch.Material,
                Block = batch.Block,
                Sequence = sequence++,
            });
        }
    }

    public void Clear()
    {
        Array.Clear(pieces, 0, pieceCount);
        pieceCount = batchCount = 0;
        batches.Clear();
        mesh.Clear();
    }

    private int CountPieces(CanvasElement element)
    {
        // FirstPiece must not be negative here; Patch has checked that before.
        var end = element.FirstPiece;
        while (end < pieceCount && ReferenceEquals(pieces[end].Element, element))
            end++;
        return end - element.FirstPiece;
    }

    private void Add(CanvasElement element, int run, Material material)
    {
        if (pieceCount == pieces.Length)
            Array.Resize(ref pieces, pieceCount * 2);
        var texture = element.TextureOf(run);
        pieces[pieceCount] = new Piece { Element = element, Run = run, Texture = texture };
        var cover = element.BatchedBounds;
        FindBatch(element, material, texture, cover).Add(pieceCount++, cover);
    }

    private Batch FindBatch(CanvasElement element, Material material, Texture texture, in Box cover)
    {
        // Goes from the newest batch to older ones. Takes is asked before Overlaps because a batch
        // keeps the order of its own pieces, so lying over one of them does no harm. A batch of
        // another kind that overlaps ends the search: the element must be painted after it.
        for (var i = batchCount - 1; i >= Math.Max(0, batchCount - LookBack); i--)
        {
            if (batches[i].Takes(element, material, texture))
                return batches[i];
            if (batches[i].Overlaps(cover))
                break;
        }
        if (batchCount == batches.Count)
            batches.Add(new Batch());
        var batch = batches[batchCount++];
        batch.Begin(element, material, texture);
        return batch;
    }

    private void WriteTriangles()
    {
        // Pieces get their places batch by batch, so each batch is one unbroken stretch. If batch
        // 0 has pieces with room for 6 and 12 indices and batch 1 one for 6, the parts are (0, 18)
        // and (18, 6).
        var total = 0;
        mesh.BeginParts(batchCount);
        for (var i = 0; i < batchCount; i++)
        {
            var start = total;
            foreach (var index in batches[i].Pieces)
            {
                ref var piece = ref pieces[index];
                piece.FirstIndex = total;
                piece.IndexRoom = RoomFor(piece.Element, piece.Run);
                total += piece.IndexRoom;
            }
            mesh.SetPart(i, start, total - start);
        }
        // Growing the array drops its content, so room is made before the first piece is written.
        mesh.ReserveIndices(total);
        for (var i = 0; i < pieceCount; i++)
            Write(pieces[i]);
    }

    /// <summary>An element whose vertices have spare places gets spare triangles, too.</summary>
    private static int RoomFor(CanvasElement element, int run)
    {
        // Counts six indices for every four vertices, as for quads. A slot of 16 with 18 indices
        // in use gets room for 24, so Patch can take a few more quads. With several runs each gets
        // its exact count.
        var count = element.Runs[run].Count;
        return element.RunCount == 1 ? Math.Max(count, element.SlotSize / 4 * 6) : count;
    }

    private void Write(in Piece piece)
    {
        var element = piece.Element;
        var run = element.Runs[piece.Run];
        mesh.WriteIndices(piece.FirstIndex, piece.IndexRoom, element.Indices.AsSpan(run.Start, run.Count), element.Slot);
    }

    /// <summary>Elements that are drawn in one go: same material, texture and clip.</summary>
    private sealed class Batch
    {
        private readonly BoxPile covers = new();
        private int[] pieces = new int[8];
        /// <summary>
        /// Still holds the last build's count when Begin is called; 0 means that the batch is new
        /// or ended and its block can't be relied on.
        /// </summary>
        private int count;
        private Texture texture = null!;
        private bool isClipped;
        private Box clip;
        private Vector2 softness;

        public Material Material { get; private set; } = null!;

        public MaterialBlock Block { get; } = new();

        public ReadOnlySpan<int> Pieces => pieces.AsSpan(0, count);

        public void Begin(CanvasElement element, Material material, Texture mainTexture)
        {
            // When texture and clip are those of the last build, the block already has the right
            // values and is left alone. The material isn't part of the block and is set either
            // way.
            var same = count > 0 && isClipped == element.IsClipped && ReferenceEquals(texture, mainTexture)
                && (!isClipped || (clip.Equals(element.Clip) && softness.Equals(element.ClipSoftness)));
            count = 0;
            covers.Clear();
            Material = material;
            if (same)
                return;
            texture = mainTexture;
            isClipped = element.IsClipped;
            clip = element.Clip;
            softness = element.ClipSoftness;
            Block.SetTexture(CanvasBatches.mainTexture, texture);
            // Without the values the shader does no work for them.
            if (!isClipped)
            {
                Block.Remove(clipRect);
                Block.Remove(clipSoftness);
                return;
            }
            Block.SetVector(clipRect, clip.ToVector4());
            Block.SetVector(clipSoftness, new Vector4(softness.x, softness.y, 0, 0));
        }

        /// <summary>A spare batch keeps nothing alive.</summary>
        public void End()
        {
            if (count == 0)
                return;
            count = 0;
            Material = null!;
            texture = null!;
            Block.Clear();
        }

        /// <summary>
        /// The clip values count only when clipped, since leftovers in an unclipped element make no
        /// difference to the picture.
        /// </summary>
        public bool Takes(CanvasElement element, Material material, Texture mainTexture) =>
            ReferenceEquals(Material, material) && ReferenceEquals(texture, mainTexture) && isClipped == element.IsClipped
            && (!isClipped || (clip.Equals(element.Clip) && softness.Equals(element.ClipSoftness)));

        public void Add(int piece, in Box cover)
        {
            if (count == pieces.Length)
                Array.Resize(ref pieces, count * 2);
            pieces[count++] = piece;
            covers.Add(cover);
        }

        public bool Overlaps(in Box cover) => covers.Overlaps(cover);
    }
}
