using System;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>Which of the collected things to draw, and how.</summary>
internal record struct DrawFilter(PassNames Passes)
{
    public int LowestQueue { get; set; } = 0;
    public int HighestQueue { get; set; } = int.MaxValue;
    public int LayerMask { get; set; } = -1;
    public bool Shadows { get; set; } = false;

    /// <summary>Draws everything with this instead of its own material.</summary>
    public Material? Override { get; set; } = null;
    public int OverridePass { get; set; } = 0;

    /// <summary>Drawn with where a shader has none of the named passes.</summary>
    public Material? Fallback { get; set; } = null;

    public StateOverride? State { get; set; } = null;

    /// <summary>Moves everything away, in steps of depth and by slope.</summary>
    public float DepthBias { get; set; } = 0;
}

/// <summary>Depth and stencil state that a pass sets over that of the shaders.</summary>
internal sealed class StateOverride
{
    public (CompareFunction Test, bool Write)? Depth { get; init; }

    public (byte Reference, CompareFunction Test, StencilOperation Pass, StencilOperation Fail, StencilOperation DepthFail)? Stencil { get; init; }

    public void Apply(ref RenderState state)
    {
        if (Depth is { } depth)
            (state.DepthTest, state.DepthWrite) = depth;
        if (Stencil is { } stencil)
        {
            (state.StencilReference, state.StencilTest, state.StencilPass, state.StencilFail, state.StencilDepthFail) = stencil;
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

    public bool Contains(string name) => Array.IndexOf(names, name) >= 0;
}

/// <summary>Turns batches into calls of the graphics library, with as few changes of state as their order allows.</summary>
internal static unsafe class BatchPainter
{
    private static Material? error;

    private static Material Error => error ??= new Material(Shader.Find("Hidden/Error"));

    public static void Draw(ReadOnlySpan<DrawBatch> batches, in DrawFilter filter)
    {
        foreach (ref readonly var batch in batches)
        {
            if (batch.Queue < filter.LowestQueue || batch.Queue > filter.HighestQueue || (filter.LayerMask >> batch.Layer & 1) == 0)
                continue;
            if (filter.Override is { } material)
            {
                DrawPass(batch, material, filter.OverridePass, filter);
                continue;
            }
            var shader = batch.Material.Shader;
            if (!shader)
            {
                DrawPass(batch, Error, 0, filter);
                continue;
            }
            var drawn = false;
            for (var pass = 0; pass < shader.PassCount; pass++)
            {
                var name = shader.GetPassName(pass);
                if (!filter.Passes.Contains(name))
                    continue;
                drawn = true;
                if (batch.Material.IsPassEnabled(name))
                    DrawPass(batch, batch.Material, pass, filter);
            }
            if (!drawn && filter.Fallback is { } fallback)
                DrawPass(batch, fallback, 0, filter);
        }
    }

    /// <summary>Draws copies that are in the stream already with one pass of a material.</summary>
    public static void DrawPass(in DrawBatch batch, Material material, int pass, in DrawFilter filter)
    {
        if (!batch.Mesh.Bind(batch.SubMesh, out var firstByte, out var count))
            return;
        var shader = material.Shader ?? Error.Shader!;
        var program = shader.GetProgram(pass, material.KeywordMask, filter.Shadows);
        if (program is null)
        {
            if (ReferenceEquals(material, Error))
                return;
            (material, pass) = (Error, 0);
            shader = material.Shader!;
            program = shader.GetProgram(0, 0, false);
            if (program is null)
                return;
        }
        program.Use(material, batch.Block);
        program.UseCopyValues(batch.FirstValue);
        var state = shader.GetState(pass, material, batch.Block);
        filter.State?.Apply(ref state);
        if (filter.DepthBias != 0)
            (state.OffsetFactor, state.OffsetUnits) = (filter.DepthBias, filter.DepthBias);
        Gpu.Apply(state);
        Gpu.DrawCalls++;
        var gl = Gpu.Gl;
        if (batch.FirstCopy == 0 || !Gpu.HasBaseInstance)
        {
            if (!Gpu.HasBaseInstance)
                Copies.PointCurrentArray(batch.FirstCopy);
            gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)count, batch.Mesh.IndexType, (void*)firstByte, (uint)batch.Count);
            return;
        }
        gl.DrawElementsInstancedBaseInstance(PrimitiveType.Triangles, (uint)count, batch.Mesh.IndexType, (void*)firstByte,
            (uint)batch.Count, (uint)batch.FirstCopy);
    }
}
