using System.Collections.Concurrent;

namespace Brimhold.Engine;

internal enum GpuKind
{
    Texture,
    Buffer,
    VertexArray,
    Framebuffer,
    Program,
}

/// <summary>
/// Owns one object of the graphics library. When nobody frees it, its finaliser hands it to the main thread,
/// so an asset that is merely forgotten leaks no graphics memory.
/// </summary>
internal sealed class GpuHandle
{
    private static readonly ConcurrentQueue<(GpuKind Kind, uint Id, int Generation)> abandoned = new();

    private readonly GpuKind kind;
    private readonly int generation = Gpu.Generation;
    private bool freed;

    public GpuHandle(GpuKind kind)
    {
        this.kind = kind;
        var gl = Gpu.Gl;
        Id = kind switch
        {
            GpuKind.Texture => gl.GenTexture(),
            GpuKind.Buffer => gl.GenBuffer(),
            GpuKind.VertexArray => gl.GenVertexArray(),
            GpuKind.Framebuffer => gl.GenFramebuffer(),
            _ => gl.CreateProgram(),
        };
    }

    ~GpuHandle()
    {
        if (!freed)
            abandoned.Enqueue((kind, Id, generation));
    }

    public uint Id { get; }

    /// <summary>False once the window it was made for is gone.</summary>
    public bool IsValid => generation == Gpu.Generation && !freed;

    public void Free()
    {
        if (freed)
            return;
        freed = true;
        System.GC.SuppressFinalize(this);
        if (generation == Gpu.Generation)
            Delete(kind, Id);
    }

    /// <summary>Deletes what finalisers have handed over since the last call.</summary>
    public static void DeleteAbandoned()
    {
        while (abandoned.TryDequeue(out var lost))
        {
            if (lost.Generation == Gpu.Generation)
                Delete(lost.Kind, lost.Id);
        }
    }

    private static void Delete(GpuKind kind, uint id)
    {
        var gl = Gpu.Gl;
        switch (kind)
        {
            case GpuKind.Texture:
                Gpu.ForgetTexture(id);
                gl.DeleteTexture(id);
                break;
            case GpuKind.Buffer:
                gl.DeleteBuffer(id);
                break;
            case GpuKind.VertexArray:
                Gpu.ForgetVertexArray(id);
                gl.DeleteVertexArray(id);
                break;
            case GpuKind.Framebuffer:
                Gpu.ForgetFramebuffer(id);
                gl.DeleteFramebuffer(id);
                break;
            case GpuKind.Program:
                Gpu.ForgetProgram(id);
                gl.DeleteProgram(id);
                break;
        }
    }
}
