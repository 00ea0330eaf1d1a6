using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Names a target in a command list: a texture, a temporary target by its name's id, or what the camera draws into.</summary>
public readonly record struct TargetId
{
    internal Texture? Texture { get; private init; }

    internal int NameId { get; private init; }

    internal bool IsNone { get; private init; }

    /// <summary>The colours and depth of the camera that is being drawn.</summary>
    public static TargetId Camera => default;

    /// <summary>Nothing, as for drawing without depth.</summary>
    public static TargetId None => new() { IsNone = true };

    public static TargetId Named(string name) => Named(Shader.PropertyId(name));

    /// <summary>A temporary target, or the global texture of that name.</summary>
    public static TargetId Named(int nameId) => new() { NameId = nameId };

    public static implicit operator TargetId(Texture texture) => new() { Texture = texture };
}

internal enum CommandKind : byte
{
    Draw,
    SetTarget,
    SetViewport,
    Clear,
    SetView,
    TakeTarget,
    ReleaseTarget,
    Copy,
    Blit,
    SetGlobal,
    BeginScope,
    EndScope,
}

internal struct Command
{
    public CommandKind Kind;
    public bool Flag, SecondFlag;
    public int Number, SubMesh, Count, First;
    public TargetId A, B, C;
    public Mesh? Mesh;
    public Material? Material;
    public MaterialBlock? Block;
    public Color Color;
    public Rect Rect;
    public TargetDescription Description;
    public string? Name;
}

/// <summary>
/// Drawing that is written down now and runs later, as often as wanted. Matrices and overrides are copied at the call.
/// Lists come from a pool: <see cref="Take"/> one, run it, <see cref="Return"/> it.
/// </summary>
public sealed class CommandList
{
    /// <summary>The most copies that one instanced draw takes.</summary>
    public const int MaxCopies = 8191;

    private static readonly Stack<CommandList> free = new();

    private readonly List<MaterialBlock> blocks = [];
    private Command[] commands = new Command[16];
    private Matrix4x4[] matrices = new Matrix4x4[16];
    private int count, matrixCount, blockCount;
    private bool pooled;

    public string Name { get; set; } = "";

    public bool HasCommands => count > 0;

    internal ReadOnlySpan<Command> Commands => commands.AsSpan(0, count);

    internal ReadOnlySpan<Matrix4x4> Matrices => matrices.AsSpan(0, matrixCount);

    public static CommandList Take(string name)
    {
        var list = free.Count > 0 ? free.Pop() : new CommandList();
        list.pooled = false;
        list.Name = name;
        return list;
    }

    /// <summary>Gives the list back, empty. A second time does nothing.</summary>
    public void Return()
    {
        if (pooled)
            return;
        Clear();
        pooled = true;
        free.Push(this);
    }

    /// <summary>
    /// Runs the list now, also while no camera draws: then the camera's target is the screen, and the view is that which the list sets.
    /// </summary>
    public void Run() => RenderSystem.Run(this);

    public void Clear()
    {
        Array.Clear(commands, 0, count);
        count = matrixCount = blockCount = 0;
    }

    /// <param name="pass">-1: all passes of the material.</param>
    public void DrawMesh(Mesh mesh, in Matrix4x4 matrix, Material material, int subMesh = 0, int pass = -1, MaterialBlock? block = null) =>
        AddDraw(mesh, subMesh, material, pass, new ReadOnlySpan<Matrix4x4>(in matrix), block);

    /// <summary>Only the first <paramref name="copies"/> matrices count.</summary>
    public void DrawInstanced(Mesh mesh, int subMesh, Material material, int pass, Matrix4x4[] places, int copies, MaterialBlock? block = null)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan(copies, Math.Min(MaxCopies, places.Length));
        if (copies > 0)
            AddDraw(mesh, subMesh, material, pass, places.AsSpan(0, copies), block);
    }

    /// <summary>Draws into colours and depth of one target.</summary>
    /// <param name="keep">false: what it holds is not needed, so it need not be loaded.</param>
    public void SetTarget(TargetId target, bool keep = true) => SetTarget(target, target, keep);

    /// <summary>Depth of another size than the colours is taken as a copy of their size: things can be tested against it, but leave nothing in it.</summary>
    public void SetTarget(TargetId color, TargetId depth, bool keep = true) => SetTargets(color, null, depth, keep);

    public void SetTargets(TargetId first, TargetId? second, TargetId depth, bool keep = true)
    {
        ref var command = ref Add(CommandKind.SetTarget);
        (command.A, command.C, command.Flag) = (first, depth, keep);
        command.SecondFlag = second.HasValue;
        command.B = second.GetValueOrDefault();
    }

    /// <summary>In pixels from the lower left of the target.</summary>
    public void SetViewport(Rect rect) => Add(CommandKind.SetViewport).Rect = rect;

    public void ClearTarget(bool depth, bool color, Color value)
    {
        ref var command = ref Add(CommandKind.Clear);
        (command.Flag, command.SecondFlag, command.Color) = (color, depth, value);
    }

    public void SetViewProjection(in Matrix4x4 view, in Matrix4x4 projection)
    {
        var first = Reserve(2);
        matrices[first] = view;
        matrices[first + 1] = projection;
        Add(CommandKind.SetView).First = first;
    }

    /// <summary>Takes a target from the pool; it is also the global texture of that name. Freed at the camera's end at the latest.</summary>
    public void TakeTemporary(int nameId, in TargetDescription description)
    {
        ref var command = ref Add(CommandKind.TakeTarget);
        (command.Number, command.Description) = (nameId, description);
    }

    public void ReleaseTemporary(int nameId) => Add(CommandKind.ReleaseTarget).Number = nameId;

    /// <summary>Copies the picture, stretched where the sizes differ.</summary>
    public void Copy(TargetId source, TargetId target)
    {
        ref var command = ref Add(CommandKind.Copy);
        (command.A, command.B) = (source, target);
    }

    /// <summary>Draws a rectangle over the whole target, with the source as <c>_MainTex</c>.</summary>
    /// <param name="source">null: the material brings its textures itself.</param>
    /// <param name="pass">-1: all passes, one after another.</param>
    public void Blit(TargetId? source, TargetId target, Material material, int pass = -1)
    {
        ref var command = ref Add(CommandKind.Blit);
        (command.A, command.Flag) = (source.GetValueOrDefault(), source.HasValue);
        (command.B, command.Material, command.Number) = (target, material, pass);
    }

    public void SetGlobalFloat(int id, float value) => AddGlobal(id, PropertyKind.Float, [value]);

    public void SetGlobalVector(int id, Vector4 value) => AddGlobal(id, PropertyKind.Vector, [value.x, value.y, value.z, value.w]);

    public void SetGlobalColor(int id, Color value) => AddGlobal(id, PropertyKind.Color, [value.r, value.g, value.b, value.a]);

    public void SetGlobalMatrix(int id, in Matrix4x4 value) =>
        AddGlobal(id, PropertyKind.Matrix, MemoryMarshal.Cast<Matrix4x4, float>(new ReadOnlySpan<Matrix4x4>(in value)));

    public void SetGlobalTexture(int id, TargetId texture)
    {
        ref var command = ref Add(CommandKind.SetGlobal);
        (command.Number, command.A) = (id, texture);
    }

    /// <summary>Groups what follows under a name for tools that look at the frame.</summary>
    public void BeginScope(string name) => Add(CommandKind.BeginScope).Name = name;

    public void EndScope() => Add(CommandKind.EndScope);

    private void AddDraw(Mesh mesh, int subMesh, Material material, int pass, ReadOnlySpan<Matrix4x4> places, MaterialBlock? block)
    {
        var first = Reserve(places.Length);
        places.CopyTo(matrices.AsSpan(first));
        var kept = Keep(block);
        ref var command = ref Add(CommandKind.Draw);
        (command.Mesh, command.First, command.Count, command.Block) = (mesh, first, places.Length, kept);
        (command.Material, command.Number, command.SubMesh) = (material, pass, subMesh);
    }

    private void AddGlobal(int id, PropertyKind kind, ReadOnlySpan<float> numbers)
    {
        // Each setting keeps its own numbers, since a later one in the same list may name the same value.
        var kept = Keep(null, true)!;
        numbers.CopyTo(kept.Write(id, kind, numbers.Length));
        ref var command = ref Add(CommandKind.SetGlobal);
        (command.Number, command.Block) = (id, kept);
    }

    private ref Command Add(CommandKind kind)
    {
        if (count == commands.Length)
            Array.Resize(ref commands, count * 2);
        ref var command = ref commands[count++];
        command = default;
        command.Kind = kind;
        return ref command;
    }

    private int Reserve(int places)
    {
        if (matrixCount + places > matrices.Length)
            Array.Resize(ref matrices, Math.Max(matrices.Length * 2, matrixCount + places));
        matrixCount += places;
        return matrixCount - places;
    }

    private MaterialBlock? Keep(MaterialBlock? block, bool always = false)
    {
        if (!always && (block is null || block.IsEmpty))
            return null;
        if (blockCount == blocks.Count)
            blocks.Add(new MaterialBlock());
        var kept = blocks[blockCount++];
        if (block is null)
            kept.Clear();
        else
            kept.CopyFrom(block);
        return kept;
    }
}
