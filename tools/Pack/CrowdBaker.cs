/*
 * Turns crowd plans in the library into records that hold a figure's mesh, its bones and where
 * these are in each frame of its movements. Run takes the plans out, bakes them in parallel, each
 * with a CrowdBaker of its own, and then adds results and faults one by one. Within a bake the
 * animations come before the texture's size, for they fill the shared list of pixels and only its
 * final length tells how large the texture must be. Bones go by their position in the list that
 * the constructor collects, so that list must be complete before anything is written.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;
using Brimhold.Formats.Content;
using SharpGLTF.Schema2;
using static Brimhold.Pack.ValueMaker;

namespace Brimhold.Pack;

/// <summary>
/// Works out all movements of a figure in advance, so that thousands of it can be drawn at once. <c>Name.crowd.json</c> beside
/// <c>Name.glb</c> asks for it, and the result is the asset <c>Name_Skinning</c>. The file names two materials for each part of the figure:
/// <c>{ "materials": ["Guard", "Bandit"] }</c>.
/// </summary>
internal sealed class CrowdBaker
{
    private const string Ending = ".crowd.json", Model = ".glb";
    /// <summary>
    /// A joint takes three pixels of four numbers in a frame. AddRows must write just these twelve
    /// numbers, or all places counted in pixels go wrong.
    /// </summary>
    private const int Rate = 30, RowsPerBone = 3, NumbersPerPixel = 4;

    private readonly Node body;
    private readonly Skin skin;
    /// <summary>
    /// A node's position here is the number by which parents and children refer to it.
    /// </summary>
    private readonly List<Node> bones = [];
    /// <summary>
    /// Four numbers make a pixel. Movements follow each other, within them the frames, and within
    /// those the joints of the skin.
    /// </summary>
    private readonly List<Half> pixels = [];

    private CrowdBaker(ModelRoot model)
    {
        // Only the first such node is baked; another skinned mesh in the model is passed over.
        body = model.LogicalNodes.FirstOrDefault(n => n is { Mesh: not null, Skin: not null })
            ?? throw new ContentException("the model has no mesh that hangs on bones");
        skin = body.Skin;
        foreach (var node in model.DefaultScene.VisualChildren)
            Collect(node);
    }

    /// <param name="folder">Where the library has been read from.</param>
    public static void Run(ContentLibrary library, string folder)
    {
        // Plans leave the library whether or not they can be baked; of a failed one only its
        // faults remain.
        var plans = library.Assets.FindAll(a => a.File.EndsWith(Ending, StringComparison.Ordinal));
        library.Assets.RemoveAll(plans.Contains);
        // ToList ends the parallel work before the loop changes the library, and AsOrdered keeps
        // the order of the plans, whichever is finished first.
        foreach (var (baked, faults) in plans.AsParallel().AsOrdered().Select(plan => Bake(plan, folder)).ToList())
        {
            if (baked is not null)
                library.Assets.Add(baked);
            library.Faults.AddRange(faults);
        }
    }

    /// <summary>
    /// Runs on several threads at once, so it collects faults in a list of its own and leaves the
    /// library alone.
    /// </summary>
    private static (ContentAsset? Baked, List<ContentFault> Faults) Bake(ContentAsset plan, string folder)
    {
        var faults = new List<ContentFault>();
        try
        {
            var settings = TextForm.ReadValue(plan.Data.ToArray()) as RecordValue ?? throw new ContentException("the materials of the figure were expected");
            PlainForm.CheckNames(faults, plan, settings, "materials", "shade");
            var name = Path.GetFileName(plan.File)[..^Ending.Length];
            var model = Path.Combine(folder, Path.GetDirectoryName(plan.File)!, name + Model);
            if (!File.Exists(model))
                throw new ContentException($"there is no {name}{Model} beside it");
            var record = new CrowdBaker(ModelRoot.Load(model)).Bake(settings);
            return (new ContentAsset { Name = name + "_Skinning", Kind = "SkinnedMeshAnimation", File = plan.File, Record = record }, faults);
        }
        catch (ContentException e)
        {
            faults.Add(new ContentFault(plan.File, e.Line, e.Message));
        }
        catch (Exception e)
        {
            // Whatever the model lacks: the rest of the content is packed all the same.
            faults.Add(new ContentFault(plan.File, 0, $"its movements can't be worked out: {e.Message.ReplaceLineEndings(" ")}"));
        }
        return (null, faults);
    }

    /// <summary>
    /// Goes depth first, so a parent gets a lower number than its children. The mesh's own node is
    /// no bone, and what hangs below it is left out with it.
    /// </summary>
    private void Collect(Node node)
    {
        if (node == body)
            return;
        bones.Add(node);
        foreach (var child in node.VisualChildren)
            Collect(child);
    }

    private RecordValue Bake(RecordValue settings)
    {
        var shape = new CrowdShape(body.Mesh);
        if (settings["shade"] is { } shade)
            shape.AddShade(Number(shade));
        // ToList makes the movements write their pixels now, before these are counted.
        var animations = body.LogicalParent.LogicalAnimations.Select(Bake).ToList();
        var (width, height) = (1, 1);
        // Width and height double in turn until all pixels fit. For 60 joints and 31 frames, 5580
        // pixels, 64 x 64 gives only 4096, so the width doubles once more and 128 x 64 gives 8192.
        while (width * height < pixels.Count / NumbersPerPixel)
        {
            width *= 2;
            if (width * height < pixels.Count / NumbersPerPixel)
                height *= 2;
        }
        // Zeros fill the texture up to its full size, in that example 2612 pixels.
        pixels.AddRange(Enumerable.Repeat((Half)0, width * height * NumbersPerPixel - pixels.Count));
        var part = Record(
            ("materials", settings["materials"] is ListValue names ? List(names.Items.OfType<TextValue>().Select(n => new AssetReference(n.Text) { Line = n.Line })) : List([])),
            ("GPUAnimations", List(animations)),
            ("BoneTree", Record(("Nodes", List(bones.Select(AsNode))))),
            ("BoneAnimTextureData", List(MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(pixels)).ToArray().Select(b => new IntegerValue(b)))),
            ("BoneAnimTex_Size_BoneNum", Record(("x", Whole(width)), ("y", Whole(height)), ("z", Whole(skin.Joints.Count)))),
            ("MeshData", shape.Write()));
        return Record(("SkinMeshCount", Whole(1)), ("SkinnedMeshDatas", List([part])));
    }

    /// <summary>
    /// One frame after another, without any blending between them: at so many frames in a second nobody sees it, and each vertex costs half.
    /// The last frame of a movement that repeats is the first one again.
    /// </summary>
    private ContentValue Bake(Animation animation)
    {
        // At least one step, or a movement without length would divide by zero below; it gets two
        // equal frames. One second gives 30 steps but 31 frames, as both ends count.
        var steps = Math.Max(1, (int)MathF.Round(animation.Duration * Rate));
        var first = pixels.Count / NumbersPerPixel;
        var frames = new List<ContentValue>();
        for (var step = 0; step <= steps; step++)
        {
            var time = animation.Duration * step / steps;
            // Vectors are rows here, so the left matrix works first: a vertex goes into the
            // joint's own space and from there to where the joint is at this time.
            for (var joint = 0; joint < skin.Joints.Count; joint++)
                AddRows(ModelSpace.Mirror(skin.InverseBindMatrices[joint] * skin.Joints[joint].GetWorldMatrix(animation, time)));
            // The pixels hold joints only; this holds every collected node, joint or not.
            frames.Add(Record(("Bones", List(bones.Select(b => AsBone(ModelSpace.Mirror(b.GetWorldMatrix(animation, time))))))));
        }
        // BeginIndex counts frames, PixelSegmentation pixels. With 20 joints a frame has 60
        // pixels, so a movement that follows one of 31 frames begins at frame 31 and pixel 1860.
        return Record(
            ("Name", new TextValue(animation.Name)),
            ("Length", Real((steps + 0.001f) / Rate)), // a hair more, so that counting its frames can't lose one
            ("IsLooping", new FlagValue(animation.Extras?["loop"]?.GetValueKind() == System.Text.Json.JsonValueKind.True)),
            ("FrameCount", Whole(steps + 1)),
            ("BeginIndex", Whole(first / (skin.Joints.Count * RowsPerBone))),
            ("PixelSegmentation", Whole(first)),
            ("FrameData", List(frames)));
    }

    /// <summary>
    /// Each pixel is a column of the matrix, with the shift as its last number. The fourth column
    /// is left out: it is 0, 0, 0, 1 in a matrix that only moves, turns and scales.
    /// </summary>
    private void AddRows(Matrix4x4 m)
    {
        foreach (var number in (ReadOnlySpan<float>)[m.M11, m.M21, m.M31, m.M41, m.M12, m.M22, m.M32, m.M42, m.M13, m.M23, m.M33, m.M43])
            pixels.Add((Half)number);
    }

    private ContentValue AsNode(Node node)
    {
        // -1 for a node that is no joint of the skin, which then gets no bindPose. The parentIndex
        // of a topmost node is -1 likewise.
        var joint = skin.Joints.ToList().IndexOf(node);
        var fields = new List<ContentField>
        {
            new("index", Whole(bones.IndexOf(node))),
            new("parentIndex", Whole(bones.IndexOf(node.VisualParent))),
            new("smrIndex", Whole(joint)),
            new("name", new TextValue(node.Name)),
        };
        // The mesh's node has no number in the list, so it can't be named as a child.
        if (node.VisualChildren.Any())
            fields.Add(new("childrenIndices", List(node.VisualChildren.Where(c => c != body).Select(c => Whole(bones.IndexOf(c))))));
        if (joint >= 0)
            fields.Add(new("bindPose", AsMatrix(ModelSpace.Mirror(skin.InverseBindMatrices[joint]))));
        return new RecordValue(null, fields);
    }

    private static ContentValue AsBone(Matrix4x4 place)
    {
        Matrix4x4.Decompose(place, out var scale, out var rotation, out var position);
        return Record(
            ("BonePosition", Vector(position)),
            ("BoneRotation", Record(("x", Real(rotation.X)), ("y", Real(rotation.Y)), ("z", Real(rotation.Z)), ("w", Real(rotation.W)))),
            ("BoneScale", Vector(scale)));
    }

    /// <summary>The engine's matrices work on columns.</summary>
    private static ContentValue AsMatrix(Matrix4x4 m)
    {
        // Rows and columns change places: the shift along x, M41 here, becomes m03.
        var fields = new List<ContentField>();
        for (var row = 0; row < 4; row++)
        {
            for (var column = 0; column < 4; column++)
                fields.Add(new($"m{row}{column}", Real(m[column, row])));
        }
        return new RecordValue(null, fields);
    }

    /// <summary>
    /// For anything but a number the exception carries the value's line, which ends up in the
    /// plan's fault.
    /// </summary>
    private static float Number(ContentValue value) => value switch
    {
        IntegerValue whole => whole.Number,
        RealValue real => (float)real.Number,
        _ => throw new ContentException("a number was expected", value.Line),
    };
}
