/*
 * Plays recorded command lists against the GPU and offers the same blits, copies and temporary
 * targets to passes directly. Run puts the list's matrices into the shared copy stream and then
 * carries out the commands in order; draws and blits both end in DrawPasses, which uploads the
 * stream before it paints. Target names are resolved only when a command runs, so a temporary must
 * have been taken by then. Temporaries belong to the context and not to a list, so one list can
 * take a target and a later one can use it until it is released.
 */
using System.Collections.Generic;

namespace Brimhold.Engine;

// Runs command lists.
public sealed partial class RenderContext
{
    private static readonly int mainTexture = Shader.PropertyId("_MainTex");

    /// <summary>
    /// Targets taken from the pool and not yet returned, by name id.
    /// </summary>
    private readonly Dictionary<int, RenderTarget> temporaries = [];
    private readonly MaterialBlock blitSource = new();

    /// <summary>Runs the commands now. The list keeps them.</summary>
    public void Run(CommandList list)
    {
        // One block for the whole list: a draw finds its matrices at this start plus its own
        // First. If the block starts at 100 and First is 2, its copies begin at 102.
        var copies = Copies.Reserve(list.Matrices.Length, out var places);
        list.Matrices.CopyTo(places);
        foreach (ref readonly var command in list.Commands)
        {
            switch (command.Kind)
            {
                case CommandKind.Draw:
                    DrawMesh(command, copies);
                    break;
                // Must stand before the general case, which would bind the camera's target as a
                // whole with a viewport over all of it. The keep flag is not looked at here.
                case CommandKind.SetTarget when command.A == TargetId.Camera && command.C == TargetId.Camera && !command.SecondFlag:
                    UseCameraTarget();
                    break;
                case CommandKind.SetTarget:
                    UseTargets(FindTarget(command.A), command.SecondFlag ? FindTarget(command.B) : null, FindTarget(command.C));
                    // The call names no target, so the new ones have to be bound first.
                    if (!command.Flag)
                        Gpu.DropContents();
                    break;
                case CommandKind.SetViewport:
                    Gpu.Viewport((int)command.Rect.x, (int)command.Rect.y, (int)command.Rect.width, (int)command.Rect.height);
                    TellSize(command.Rect.width, command.Rect.height);
                    break;
                case CommandKind.Clear:
                    // ClearTarget stores colour in Flag and depth in SecondFlag.
                    Gpu.Clear(command.Flag, command.SecondFlag, command.Color, true);
                    break;
                case CommandKind.SetView:
                    // Read from the list itself, not from the copy stream, although the two
                    // matrices were copied there as well.
                    SetViewProjection(list.Matrices[command.First], list.Matrices[command.First + 1]);
                    break;
                case CommandKind.TakeTarget:
                    TakeTemporary(command.Number, command.Description);
                    break;
                case CommandKind.ReleaseTarget:
                    ReleaseTemporary(command.Number);
                    break;
                case CommandKind.Copy:
                    Copy(Find(command.A), FindTarget(command.B));
                    break;
                case CommandKind.Blit:
                    Blit(command.Flag ? Find(command.A) : null, FindTarget(command.B), command.Material!, command.Number);
                    break;
                // Numbers come with a block of their own; a texture setting leaves Block null and
                // falls to the next case.
                case CommandKind.SetGlobal when command.Block is { } value:
                    Shader.Globals.SetFrom(value, command.Number);
                    break;
                case CommandKind.SetGlobal:
                    Shader.Globals.SetTexture(command.Number, Find(command.A));
                    break;
                case CommandKind.BeginScope:
                    Gpu.BeginScope(command.Name!);
                    break;
                case CommandKind.EndScope:
                    Gpu.EndScope();
                    break;
            }
        }
    }

    /// <summary>Draws a rectangle over the whole target, with the source as <c>_MainTex</c>. The target stays the current one.</summary>
    /// <param name="pass">-1: all passes, one after another.</param>
    public void Blit(Texture? source, RenderTarget? target, Material material, int pass = -1)
    {
        if (!target || !material)
            return;
        UseTargets(target, null, null);
        // Saved after UseTargets, so what that call writes to the constants outlives the restoring
        // below.
        var kept = constants;
        // The camera's own matrices stay, for shaders that work out places from the depth.
        constants.ViewProjection = Matrix4x4.Identity;
        SendConstants();
        // The block is shared by all blits. Without clearing, a blit with no source would still
        // carry the texture of the one before.
        blitSource.Clear();
        if (source)
            blitSource.SetTexture(mainTexture, source);
        DrawPasses(new DrawBatch
        {
            Mesh = BuiltInMeshes.FullScreen,
            Material = material,
            Block = blitSource,
            Count = 1,
            FirstCopy = identityCopy,
        }, pass);
        constants = kept;
        // The GPU still has the identity matrix, so the next mesh draw must send the restored
        // constants.
        constantsCurrent = false;
    }

    /// <summary>Draws a rectangle over the camera's part of the target.</summary>
    internal void DrawFullScreen(Material material, MaterialBlock? block = null)
    {
        UseCameraTarget();
        DrawPasses(new DrawBatch { Mesh = BuiltInMeshes.FullScreen, Material = material, Block = block, Count = 1, FirstCopy = identityCopy }, -1);
    }

    /// <summary>Copies a picture without a material, stretched where the sizes differ.</summary>
    public void Copy(Texture? source, RenderTarget? target)
    {
        if (!source || !target)
            return;
        PrepareToWrite(target);
        // Depth to depth and colour to colour are copied directly. A plain texture, or a mix of
        // depth and colour, has to be drawn with the copy material.
        if (source is RenderTarget { IsDepthOnly: true } depth && target.IsDepthOnly)
            Framebuffers.CopyDepth(depth, target);
        else if (source is RenderTarget { IsDepthOnly: false } from && !target.IsDepthOnly)
            Framebuffers.Copy(from, target);
        else
            Blit(source, target, CopyMaterial);
    }

    public RenderTarget TakeTemporary(int nameId, in TargetDescription description)
    {
        // A target already held under this name goes back first; otherwise its entry would be
        // overwritten and it would never return to the pool.
        ReleaseTemporary(nameId);
        var target = TargetPool.Take(description);
        temporaries[nameId] = target;
        Shader.Globals.SetTexture(nameId, target);
        return target;
    }

    public void ReleaseTemporary(int nameId)
    {
        // A name that holds no temporary is ignored, so releasing twice does no harm.
        if (temporaries.Remove(nameId, out var target))
            TargetPool.Return(target);
    }

    private void ReleaseTemporaries()
    {
        foreach (var target in temporaries.Values)
            TargetPool.Return(target);
        // Cleared so that a second call can't return the same targets again.
        temporaries.Clear();
        TargetPool.Return(resizedDepth);
        resizedDepth = null;
    }

    private void DrawMesh(in Command command, int copies)
    {
        // Recording doesn't test these, and the list may run much later.
        if (!command.Mesh || !command.Material)
            return;
        if (!constantsCurrent)
            SendConstants();
        var batch = new DrawBatch
        {
            Mesh = command.Mesh,
            SubMesh = command.SubMesh,
            Material = command.Material,
            Block = command.Block,
            FirstCopy = copies + command.First,
            Count = command.Count,
        };
        DrawPasses(batch, command.Number);
    }

    private void DrawPasses(DrawBatch batch, int pass)
    {
        // Not before: what the copies take from globals may have been set by the command before this one.
        batch.WriteValues(batch.Material);
        Copies.Upload();
        var filter = new DrawFilter(PassNames.Usual) { Shadows = shadowsReady };
        var passes = batch.Material.Shader?.PassCount ?? 1;
        // -1 runs through all passes, another number only through that one. With two passes, 1
        // draws the second and 2 draws nothing. A material without a shader counts as having one
        // pass.
        for (var i = pass < 0 ? 0 : pass; i < (pass < 0 ? passes : pass + 1) && i < passes; i++)
            BatchPainter.DrawPass(batch, batch.Material, i, filter);
    }

    private void UseTargets(RenderTarget? first, RenderTarget? second, RenderTarget? depth)
    {
        // The size comes from the first colour target, or from the depth when there is none. With
        // neither, the current binding stays.
        var size = first ?? depth;
        if (!size)
            return;
        PrepareToWrite(first);
        if (depth is { HasDepth: true })
        {
            PrepareDepth(depth);
            // The depth is swapped for one of the colours' size, so what is drawn now doesn't
            // reach the depth that was named.
            if (depth.Width != size.Width || depth.Height != size.Height)
                depth = Resize(depth, size);
        }
        else
            depth = null;
        // Setting a single target names it as both colour and depth; a depth-only one must then be
        // bound as depth alone.
        Framebuffers.Bind(first is { IsDepthOnly: true } ? null : first, second, depth);
        Gpu.Viewport(0, 0, size.Width, size.Height);
        TellSize(size.Width, size.Height);
    }

    private Texture? Find(in TargetId id)
    {
        if (id.IsNone)
            return null;
        if (id.Texture is not null)
            return id.Texture;
        // The default id has neither texture nor name and means the camera's target. None has to
        // be told apart before this, since its name id is 0 too.
        if (id.NameId == 0)
            return Target;
        // A temporary wins over the global texture, even if a later command gave the global of
        // that name another texture.
        return temporaries.TryGetValue(id.NameId, out var target) ? target : Shader.Globals.GetTexture(id.NameId);
    }

    /// <summary>
    /// A texture that can't be drawn into gives null, at which Copy and Blit do nothing.
    /// </summary>
    private RenderTarget? FindTarget(in TargetId id) => Find(id) as RenderTarget;
}
