/*
 * Draws the batches of a DrawList that a DrawFilter lets through. Draw goes through them in the
 * order of the list and settles which material and which passes each one gets; DrawPass then finds
 * the program, the mesh and the state, and hands over to groups, stretches or plain copies. The
 * matrices of the copies lie in the stream of Copies, which must hold them before DrawPass runs.
 * View has to fit the matrices in use, as large meshes are culled against it piece by piece.
 */
using System;
using System.Collections.Generic;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>Which of the collected things to draw, and how.</summary>
internal record struct DrawFilter(PassNames Passes)
{
    /// <summary>
    /// Both queue limits are inclusive. These starting values are set only by the constructor that
    /// takes the passes; a default DrawFilter has a LayerMask of 0 and draws nothing.
    /// </summary>
    public int LowestQueue { get; set; } = 0;
    public int HighestQueue { get; set; } = int.MaxValue;
    public int LayerMask { get; set; } = -1;
    public bool Shadows { get; set; } = false;

    /// <summary>Draws everything with this instead of its own material.</summary>
    public Material? Override { get; set; } = null;
    /// <summary>
    /// An index into the override's own passes; Passes isn't asked when Override is set.
    /// </summary>
    public int OverridePass { get; set; } = 0;

    /// <summary>Drawn with where a shader has none of the named passes.</summary>
    public Material? Fallback { get; set; } = null;

    public StateOverride? State { get; set; } = null;

    /// <summary>For shadows: only what moves, or only what stands still.</summary>
    public bool? Moves { get; set; } = null;

    /// <summary>Moves everything away, in steps of depth and by slope.</summary>
    public float DepthBias { get; set; } = 0;
}

/// <summary>Depth and stencil state that a pass sets over that of the shaders.</summary>
internal sealed class StateOverride
{
    /// <summary>
    /// Null leaves what the shader says; the same goes for Stencil.
    /// </summary>
    public (CompareFunction Test, bool Write)? Depth { get; set; }

    public (byte Reference, CompareFunction Test, StencilOperation Pass, StencilOperation Fail, StencilOperation DepthFail)? Stencil { get; set; }

    public void Apply(ref RenderState state)
    {
        if (Depth is { } depth)
            (state.DepthTest, state.DepthWrite) = depth;
        if (Stencil is { } stencil)
        {
            (state.StencilReference, state.StencilTest, state.StencilPass, state.StencilFail, state.StencilDepthFail) = stencil;
            // The shader's own masks are overruled as well, so that the reference is compared and
            // written with all eight bits.
            state.StencilReadMask = state.StencilWriteMask = 255;
        }
    }
}

/// <summary>The names by which passes of shaders are chosen.</summary>
internal sealed class PassNames(params string[] names)
{
    /// <summary>What is drawn when nobody asks for certain passes.</summary>
    public static PassNames Usual { get; } = new("UniversalForward", "LightweightForward", "SRPDefaultUnlit");

    public static PassNames ShadowCaster { get; } = new("ShadowCaster");

    public IReadOnlyList<string> All => names;

    /// <summary>
    /// Exact, with upper and lower case told apart.
    /// </summary>
    public bool Contains(string name) => Array.IndexOf(names, name) >= 0;

    /// <summary>Whether the material has left any of them on.</summary>
    public bool AreOn(Material material)
    {
        foreach (var name in names)
        {
            if (material.IsPassEnabled(name))
                return true;
        }
        return false;
    }
}

/// <summary>Turns batches into calls of the graphics library, with as few changes of state as their order allows.</summary>
internal static unsafe class BatchPainter
{
    /// <summary>Fewer copies than this aren't worth another program.</summary>
    private const int FewestGrouped = 64;

    /// <summary>What the present matrices show.</summary>
    public static Frustum View { get; set; }

    private static Material? error;

    /// <summary>
    /// Made at first need and then kept.
    /// </summary>
    private static Material Error => error ??= new Material(Shader.Find("Hidden/Error"));

    public static void Draw(DrawList list, in DrawFilter filter)
    {
        foreach (ref readonly var batch in list.Batches)
        {
            // The shift binds before the &. With a LayerMask of 5, layer 2 gives 5 >> 2 = 1 and is
            // drawn, while layer 1 gives 2, whose lowest bit is 0, and is passed over.
            if (batch.Queue < filter.LowestQueue || batch.Queue > filter.HighestQueue || (filter.LayerMask >> batch.Layer & 1) == 0
                || (filter.Moves is { } moves && moves != batch.Moves))
                continue;
            if (filter.Override is { } material)
            {
                // A part may hold fewer copies than are left, so the loop goes on where it ended:
                // parts of 60 and 40 would cover a batch of 100. Each part must be uploaded before
                // it is drawn, and must hold at least one copy, or the loop wouldn't end.
                for (var drawn = 0; drawn < batch.Count;)
                {
                    var part = list.PartFor(material, batch, drawn);
                    Copies.Upload();
                    DrawPass(part, material, filter.OverridePass, filter);
                    drawn += part.Count;
                }
                continue;
            }
            var shader = batch.Material.Shader;
            if (!shader)
            {
                DrawPass(batch, Error, 0, filter);
                continue;
            }
            var isDrawn = false;
            for (var pass = 0; pass < shader.PassCount; pass++)
            {
                var name = shader.GetPassName(pass);
                if (!filter.Passes.Contains(name))
                    continue;
                // Set before asking whether the pass is on: a shader that has the pass needs no
                // fallback, even if the material has switched it off.
                isDrawn = true;
                if (batch.Material.IsPassEnabled(name))
                    DrawPass(batch, batch.Material, pass, filter);
            }
            // A material that has switched off all the named passes wants no drawing by them, so
            // it gets no fallback either.
            if (!isDrawn && filter.Fallback is { } fallback && filter.Passes.AreOn(batch.Material))
                DrawPass(batch, fallback, 0, filter);
        }
    }

    /// <summary>Draws copies that are in the stream already with one pass of a material.</summary>
    public static void DrawPass(in DrawBatch batch, Material material, int pass, in DrawFilter filter)
    {
        var shader = material.Shader ?? Error.Shader!;
        var faces = shader.CanDrawFaces(pass) ? batch.Mesh.Faces : null;
        var mesh = faces ?? batch.Mesh;
        // Grouped programs read the matrices themselves, so this needs both enough copies and a
        // context that allows the reading. Null means the ordinary way from here on.
        var group = batch.Count >= FewestGrouped && Copies.MatricesCanBeRead ? mesh.Group : null;
        var keywords = material.KeywordMask | (batch.Block is null ? 0 : shader.ValueKeywords(batch.Block));
        var program = shader.GetProgram(pass, keywords, filter.Shadows, group is not null, faces is not null);
        if (program is null)
        {
            // The error material stands in for a program that can't be had. If its own program is
            // missing too, nothing is drawn; without this check the method would call itself
            // forever.
            if (!ReferenceEquals(material, Error))
                DrawPass(batch, Error, 0, filter);
            return;
        }
        // A group goes first, because the program was chosen for it. The welded mesh serves only
        // programs that read nothing but positions.
        mesh = group ?? (program.NeedsOnlyPositions ? batch.Mesh.Welded : null) ?? mesh;
        if (!mesh.Bind(batch.SubMesh, out var firstByte, out var indices))
            return;
        program.Use(material, batch.Block);
        program.UseCopyValues(batch.FirstValue);
        // The order matters: the filter's state goes over the shader's, then a bias other than 0
        // replaces any offset, and only the finished state is applied.
        var state = shader.GetState(pass, material, batch.Block);
        filter.State?.Apply(ref state);
        if (filter.DepthBias != 0)
            (state.OffsetFactor, state.OffsetUnits) = (filter.DepthBias, filter.DepthBias);
        Gpu.Apply(state);
        // Stretches are culled with a single matrix, so they serve only a batch of one copy. Their
        // boxes belong to the vertices at rest, so a shader that moves vertices could show parts
        // that would be left out.
        if (group is not null)
            DrawGroups(batch, group, program, firstByte, indices);
        else if (batch.Count == 1 && !shader.MovesVertices && mesh.StretchesOf(batch.SubMesh) is { Length: > 0 } stretches)
            DrawStretches(batch, mesh, stretches, firstByte, indices);
        else
            DrawCopies(batch, mesh, firstByte, indices);
    }

    /// <summary>What can be seen of a large mesh, as few longer pieces.</summary>
    private static void DrawStretches(in DrawBatch batch, Mesh mesh, ReadOnlySpan<Bounds> stretches, int firstByte, int indices)
    {
        // Read back from the stream, so the copy must have been written there already.
        var matrix = Copies.Written(batch.FirstCopy, 1)[0];
        var size = mesh.IndexType == DrawElementsType.UnsignedInt ? 4 : 2;
        int start = 0, end = 0;
        for (var i = 0; i < stretches.Length; i++)
        {
            if (!View.Sees(stretches[i].Transformed(matrix)))
                continue;
            var (first, count) = Mesh.StretchAt(i, indices);
            // A gap ends the run so far. With stretches of 300 indices of which 0, 1 and 3 are
            // seen, the first two grow into 0 to 600; the third begins at 900, so that run is
            // drawn and a new one goes from 900 to 1200. At the start the run is empty and nothing
            // is drawn for it.
            if (first != end)
            {
                if (end > start)
                    DrawCopies(batch, mesh, firstByte + start * size, end - start);
                start = first;
            }
            end = first + count;
        }
        if (end > start)
            DrawCopies(batch, mesh, firstByte + start * size, end - start);
    }

    private static void DrawCopies(in DrawBatch batch, Mesh mesh, int firstByte, int indices)
    {
        Gpu.DrawCalls++;
        if (batch.FirstCopy > 0 && Gpu.HasBaseInstance)
        {
            Gpu.Gl.DrawElementsInstancedBaseInstance(PrimitiveType.Triangles, (uint)indices, mesh.IndexType, (void*)firstByte,
                (uint)batch.Count, (uint)batch.FirstCopy);
            return;
        }
        // Without a base instance the matrix pointers themselves are moved to the first copy. That
        // is done for copy 0 as well, since an earlier draw may have left them elsewhere.
        if (!Gpu.HasBaseInstance)
            Copies.PointCurrentArray(batch.FirstCopy);
        Gpu.Gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)indices, mesh.IndexType, (void*)firstByte, (uint)batch.Count);
    }

    /// <summary>All full groups with one call, and what is left with another.</summary>
    private static void DrawGroups(in DrawBatch batch, Mesh group, ShaderProgram program, int firstByte, int indices)
    {
        Copies.BindMatrices();
        // One instance draws a whole group. With groups of 32, 100 copies make 3 full instances
        // and a rest of 4, which begins at copy 96.
        var full = batch.Count / group.GroupSize;
        var rest = batch.Count % group.GroupSize;
        if (full > 0)
        {
            program.SetGroup(batch.FirstCopy, 0, group.GroupSize);
            Gpu.DrawCalls++;
            Gpu.Gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)indices, group.IndexType, (void*)firstByte, (uint)full);
        }
        if (rest > 0)
        {
            program.SetGroup(batch.FirstCopy, full * group.GroupSize, group.GroupSize);
            Gpu.DrawCalls++;
            // Draws only the front of the group's indices. That holds only while the copies lie in
            // it one after another with equally many indices each: for a rest of 4 out of 32, an
            // eighth of them.
            Gpu.Gl.DrawElements(PrimitiveType.Triangles, (uint)(indices / group.GroupSize * rest), group.IndexType, (void*)firstByte);
        }
    }
}
