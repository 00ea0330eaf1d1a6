/*
 * Loads a glTF model and makes a template of its node tree, with meshes, materials, animation
 * clips and embedded textures as further assets. The constructor settles the names of meshes and
 * materials first, because the assets refer to each other by name. Assets then walks the scene
 * with AddNode, which fills objects, paths and made; renderers, skins and clips are built from
 * these and must come later. An instance serves one model and one call of Assets, since those
 * collections only grow.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using System.Numerics;
using Brimhold.Formats.Bundles;
using SharpGLTF.Schema2;
using SharpGLTF.Validation;
using static Brimhold.Formats.Content.ModelSpace;

namespace Brimhold.Formats.Content;

/// <summary>
/// Makes a template, meshes and materials of a glTF model. With the mirrored space (<see cref="ModelSpace"/>) the order of the
/// corners changes and the sense of rotations. Texture rows run upwards instead of downwards.
/// </summary>
internal sealed class ModelImport
{
    /// <summary>The engine's general shaders for surfaces with vertex colours and a base colour.</summary>
    private const string Lit = "Lit/Colour", LitTransparent = "Lit/Transparent", Unlit = "Unlit/Texture";

    private readonly string name;
    private readonly string file;
    private readonly ModelRoot model;
    private readonly Dictionary<Mesh, string> meshNames = [];
    private readonly Dictionary<Material, string> materialNames = [];
    /// <summary>
    /// The object at index i has the id i + 1, as AddNode counts on.
    /// </summary>
    private readonly List<ContentObject> objects = [];
    /// <summary>
    /// Each node's path below the root object, without the root's name; MotionImport finds its
    /// targets by it.
    /// </summary>
    private readonly Dictionary<Node, string> paths = [];
    /// <summary>
    /// Holds only nodes of the chosen scene. A node missing here has no object to refer to.
    /// </summary>
    private readonly Dictionary<Node, ContentObject> made = [];

    private ModelImport(string name, string file, ModelRoot model)
    {
        this.name = name;
        this.file = file;
        this.model = model;
        // The only mesh of a model bears the model's name; several add their own, and so do materials.
        foreach (var mesh in model.LogicalMeshes)
            meshNames.Add(mesh, model.LogicalMeshes.Count == 1 ? name : Unique(meshNames.Values, mesh.Name, mesh.LogicalIndex));
        // Material names also avoid the mesh names, not only each other.
        foreach (var material in model.LogicalMaterials)
            materialNames.Add(material, Unique(materialNames.Values.Concat(meshNames.Values), material.Name, material.LogicalIndex));
    }

    public static IEnumerable<ContentAsset> Read(string name, string path, string file)
    {
        ModelRoot model;
        try
        {
            // TryFix lets the library mend what it can instead of refusing the model at once.
            model = ModelRoot.Load(path, new ReadSettings { Validation = ValidationMode.TryFix });
        }
        catch (Exception e)
        {
            // Whatever the library throws becomes a content fault of this file. The message is put
            // on one line.
            throw new ContentException($"the model can't be read: {e.Message.ReplaceLineEndings(" ")}");
        }
        return new ModelImport(name, file, model).Assets();
    }

    /// <summary>The files beside a model that belong to it and are no assets of their own.</summary>
    public static IEnumerable<string> Buffers(RecordValue gltf) =>
        (gltf["buffers"] as ListValue)?.Items.OfType<RecordValue>().Select(b => (b["uri"] as TextValue)?.Text).OfType<string>() ?? [];

    private List<ContentAsset> Assets()
    {
        // The root takes id 1 before any node is added, and the top nodes name it as their parent.
        var root = new ContentObject { Id = 1, Name = name };
        root.Components.Add(new ContentComponent { Class = "Transform" });
        objects.Add(root);
        // The default scene, else the first one. Without any scene the template is the bare root.
        foreach (var node in (model.DefaultScene ?? model.LogicalScenes.FirstOrDefault())?.VisualChildren ?? [])
            AddNode(node, 1, "");
        // Waits until all nodes have objects, because a skin may name joints that come later in
        // the tree than its mesh.
        foreach (var (node, item) in made.Where(m => m.Key.Mesh is not null))
            item.Components.AddRange(Renderers(node, node.Mesh));

        var assets = new List<ContentAsset> { new() { Name = name, Kind = AssetKinds.Template, File = file, Objects = objects } };
        assets.AddRange(model.LogicalMeshes.Select(AsMesh));
        assets.AddRange(model.LogicalMaterials.Select(AsMaterial));
        // Needs the filled paths; channels for nodes outside the scene are left out.
        assets.AddRange(model.LogicalAnimations.Select(new MotionImport(name, file, paths).Read));
        // Only pictures inside the model. Those beside it have a source path and are read as files
        // of their own.
        assets.AddRange(model.LogicalImages.Where(i => string.IsNullOrEmpty(i.Content.SourcePath)).Select(AsTexture));
        return assets;
    }

    /// <summary>
    /// Adds the object before its children, so a parent's id always stands earlier in the list.
    /// </summary>
    private void AddNode(Node node, int parent, string above)
    {
        var place = node.LocalTransform.GetDecomposed();
        // Clips and code find objects by path, in which "/" separates the names.
        var own = (node.Name ?? $"Node{node.LogicalIndex}").Replace('/', '_');
        var item = new ContentObject { Id = objects.Count + 1, Parent = parent, Name = own };
        // A node "Spine" below "Hips" gets "Hips/Spine".
        paths.Add(node, above + own);
        // In the mirrored space a position (1, 2, 3) becomes (-1, 2, 3). A turn about x keeps its
        // sense and turns about y and z are reversed, hence the signs in the quaternion. Scale has
        // no side and stays.
        item.Components.Add(new ContentComponent
        {
            Class = "Transform",
            Fields =
            [
                new("localPosition", Vector(-place.Translation.X, place.Translation.Y, place.Translation.Z)),
                new("localRotation", Vector(place.Rotation.X, -place.Rotation.Y, -place.Rotation.Z, place.Rotation.W)),
                new("localScale", Vector(place.Scale.X, place.Scale.Y, place.Scale.Z)),
            ],
        });
        objects.Add(item);
        made.Add(node, item);
        foreach (var child in node.VisualChildren)
            AddNode(child, item.Id!.Value, above + own + "/");
    }

    private IEnumerable<ContentComponent> Renderers(Node node, Mesh mesh)
    {
        var shape = new ContentField("mesh", new AssetReference(meshNames[mesh]));
        // One entry for each primitive, in the order in which AsMesh adds the sub-meshes, so that
        // both lists match by index. A primitive without a material gets the built-in lit shader's
        // reference.
        var materials = new ContentField("materials", new ListValue(
            [.. mesh.Primitives.Select(p => p.Material is { } m ? new AssetReference(materialNames[m]) : (ContentValue)new BuiltInReference(Lit))]));
        if (node.Skin is not { } skin)
        {
            return
            [
                new ContentComponent { Class = "MeshFilter", Fields = [shape] },
                new ContentComponent { Class = "MeshRenderer", Fields = [materials] },
            ];
        }
        // Joints outside the scene move nothing; the others stand in the order that the mesh counts them in.
        var bones = skin.Joints.Select(j => made.TryGetValue(j, out var bone) ? new LocalReference(bone.Id!.Value) : ContentValue.Null).ToList();
        // The first joint serves as root bone, so the skin must have at least one.
        return [new ContentComponent { Class = "SkinnedMeshRenderer", Fields = [shape, materials, new("bones", new ListValue(bones)), new("rootBone", bones[0])] }];
    }

    private ContentAsset AsMesh(Mesh mesh)
    {
        var data = new MeshData();
        // A mesh is tied to the first skin that it is used with.
        var skin = made.Keys.FirstOrDefault(n => n.Mesh == mesh && n.Skin is not null)?.Skin;
        // All primitives share one vertex list, and each adds one sub-mesh.
        foreach (var primitive in mesh.Primitives)
            AddPrimitive(data, primitive, skin is not null);
        // In the order of the skin's joints, the same as "bones" in the renderer, since vertices
        // name bones by index.
        if (skin is not null)
            data.BindPoses.AddRange(skin.InverseBindMatrices.Select(Mirror));
        return new ContentAsset { Name = meshNames[mesh], Kind = AssetKinds.Mesh, File = file, Record = data.Head(), Data = data.Body() };
    }

    private static void AddPrimitive(MeshData data, MeshPrimitive primitive, bool hasBones)
    {
        // Where this primitive's vertices begin. Its own indices count from 0 and are shifted by
        // this below.
        var first = data.Positions.Count;
        // null for a missing attribute, which tells Fill to use the filler.
        IEnumerable<T>? Read<T>(string attribute, Func<Accessor, IEnumerable<T>> read) =>
            primitive.GetVertexAccessor(attribute) is { } accessor ? read(accessor) : null;

        data.Positions.AddRange((Read("POSITION", a => a.AsVector3Array()) ?? []).Select(Mirror));
        // Taken after the positions are in, because the other lists are filled up to this length.
        // If 4 vertices without normals precede 3 with them, the list gets 4 zeros and then the 3.
        var count = data.Positions.Count;
        MeshData.Fill(data.Normals, first, count, Read("NORMAL", a => a.AsVector3Array())?.Select(Mirror), default);
        // Mirroring x turns the third axis round, and so does turning the texture rows: the sign in w stays.
        MeshData.Fill(data.Tangents, first, count, Read("TANGENT", a => a.AsVector4Array())?.Select(t => t with { X = -t.X }), default);
        // The filler has all four bytes at 255: opaque white, which leaves a colour it is
        // multiplied with unchanged.
        MeshData.Fill(data.Colors, first, count, Read("COLOR_0", a => a.AsColorArray())?.Select(Displayed), uint.MaxValue);
        MeshData.Fill(data.Uv0, first, count, Read("TEXCOORD_0", a => a.AsVector2Array())?.Select(Upwards), default);
        MeshData.Fill(data.Uv1, first, count, Read("TEXCOORD_1", a => a.AsVector2Array())?.Select(Upwards), default);
        // For a skinned mesh each primitive needs entries, even one without joints: its vertices
        // then hang wholly on bone 0.
        if (hasBones)
        {
            var joints = Read("JOINTS_0", a => a.AsVector4Array()) ?? Enumerable.Repeat(Vector4.Zero, count - first);
            var weights = Read("WEIGHTS_0", a => a.AsVector4Array()) ?? Enumerable.Repeat(Vector4.UnitX, count - first);
            // Weights are divided by their sum, so (2, 2, 0, 0) becomes (0.5, 0.5, 0, 0). The
            // lower bound avoids dividing by zero; weights that are all zero stay so.
            data.Bones.AddRange(joints.Zip(weights, (j, w) => new VertexBones(j, w / Math.Max(1e-6f, Vector4.Dot(w, Vector4.One)))));
        }

        var corners = new List<int>();
        // Mirroring turns a triangle's face round, and swapping the last two corners turns it
        // back. With first = 4, the corners (0, 1, 2) become 4, 6, 5.
        foreach (var (a, b, c) in primitive.GetTriangleIndices())
            corners.AddRange([first + a, first + c, first + b]);
        // Added even when empty, or later sub-meshes would slip to the wrong material.
        data.SubMeshes.Add(corners);
    }

    private ContentAsset AsMaterial(Material material)
    {
        var properties = new List<ContentField>();
        if (material.FindChannel("BaseColor") is { } channel)
        {
            var color = channel.Color;
            // Red, green and blue are amounts of light and are converted, 0.5 to about 0.735.
            // Alpha is no light and stays as it is.
            properties.Add(new("_Color", new RecordValue(null,
            [
                new("r", new RealValue(Displayed(color.X))),
                new("g", new RealValue(Displayed(color.Y))),
                new("b", new RealValue(Displayed(color.Z))),
                new("a", new RealValue(color.W)),
            ])));
            // The same name that AsTexture gives an embedded picture, so the reference meets its
            // asset.
            if (channel.Texture?.PrimaryImage is { } image)
                properties.Add(new("_MainTex", new AssetReference(NameOf(image))));
        }
        // Unlit is tested first, so an unlit material that blends gets the unlit shader. Alpha
        // modes other than BLEND use the opaque one.
        var shader = material.Unlit ? Unlit : material.Alpha == AlphaMode.BLEND ? LitTransparent : Lit;
        return new ContentAsset
        {
            Name = materialNames[material],
            Kind = AssetKinds.Material,
            File = file,
            Record = new RecordValue(null, [new("shader", new TextValue(shader)), new("properties", new RecordValue(null, properties))]),
        };
    }

    /// <summary>A picture beside the model is an asset of its own, named like its file; one inside it bears the model's name too.</summary>
    private string NameOf(Image image) => image.Content.SourcePath is { Length: > 0 } source
        ? System.IO.Path.GetFileNameWithoutExtension(source)
        : $"{name}_picture{image.LogicalIndex}";

    private ContentAsset AsTexture(Image image) => new()
    {
        Name = NameOf(image),
        Kind = AssetKinds.Texture,
        File = file,
        Record = new RecordValue(null, [new("wrap", new TextValue("repeat")), new("mips", new FlagValue(true))]),
        Data = image.Content.Content,
        Compressed = true,
    };

    /// <summary>
    /// For a model "tree", a part "leaf" is called "tree_leaf", or "tree_leaf_3" if that is taken
    /// and its index is 3. A nameless one is "tree_3".
    /// </summary>
    private string Unique(IEnumerable<string> taken, string? own, int index)
    {
        var wanted = string.IsNullOrEmpty(own) ? $"{name}_{index}" : $"{name}_{own}";
        return taken.Contains(wanted) ? $"{wanted}_{index}" : wanted;
    }

    /// <summary>
    /// A height of 0.25 from the top becomes 0.75 from the bottom.
    /// </summary>
    private static Vector2 Upwards(Vector2 uv) => uv with { Y = 1 - uv.Y };

    /// <summary>
    /// Names the values x, y, z, w in turn, so it takes four at most; three give a record without
    /// w.
    /// </summary>
    private static RecordValue Vector(params ReadOnlySpan<float> values)
    {
        var fields = new List<ContentField>();
        for (var i = 0; i < values.Length; i++)
            fields.Add(new("xyzw"[i].ToString(), new RealValue(values[i])));
        return new RecordValue(null, fields);
    }
}
