/*
 * Builds a figure from rigid pieces on a tree of joints and writes it as a skinned, animated GLB
 * file, or freezes it in one pose as a single solid. Callers add joints and fill the solids they
 * get back, add movements, and then call Save or Still, which both walk the same list of joints
 * once. That list must hold a parent before its children, and its order also numbers the joints of
 * the skin. A movement is a function of time, which Save samples at even steps into keys.
 */
using System;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Text.Json.Nodes;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace Brimhold.Art;

/// <summary>A figure of solids that hang on joints, each moving as a whole, and the movements that it knows.</summary>
internal sealed class Puppet
{
    private sealed record Joint(string Name, string? Parent, Vector3 Place, Solid Shape);

    private sealed record Movement(string Name, float Seconds, bool Loops, Func<float, Pose> PoseAt, int KeysPerSecond);

    /// <summary>Degrees by which joints are turned about x, y and z, and how far the first joint has moved.</summary>
    public sealed class Pose : Dictionary<string, Vector3>
    {
        public Vector3 Shift { get; init; }
    }

    private readonly List<Joint> joints = [];
    private readonly List<Movement> movements = [];

    /// <param name="place">Of the joint in the whole figure, whose solids are modelled where they belong.</param>
    /// <returns>What moves with the joint.</returns>
    public Solid AddJoint(string name, string? parent, Vector3 place)
    {
        // The parent must have been added already, because Still and Save look it up by name among
        // the joints they have passed.
        joints.Add(new Joint(name, parent, place, new Solid()));
        return joints[^1].Shape;
    }

    /// <param name="poseAt">Asked for times from 0 to 1.</param>
    public void AddMovement(string name, float seconds, bool loops, Func<float, Pose> poseAt, int keysPerSecond = 12) =>
        movements.Add(new Movement(name, seconds, loops, poseAt, keysPerSecond));

    /// <summary>The figure as it stays in one pose, for those who never move.</summary>
    public Solid Still(Pose pose)
    {
        var still = new Solid();
        var places = new Dictionary<string, Matrix4x4>();
        foreach (var joint in joints)
        {
            // A joint that the pose does not name gets a zero vector and so keeps its rest
            // position.
            var radians = pose.GetValueOrDefault(joint.Name) * (MathF.PI / 180);
            var turn = Matrix4x4.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
            // Here the shift moves each joint without a parent, while AddAnimation puts it on the
            // first joint only.
            var above = joint.Parent is null ? Matrix4x4.CreateTranslation(pose.Shift) : places[joint.Parent];
            // Matrices apply from left to right: the joint goes to the origin, turns there, goes
            // back, and then follows its parent. Without the first step, pieces would swing about
            // the origin of the figure.
            places[joint.Name] = Matrix4x4.CreateTranslation(-joint.Place) * turn * Matrix4x4.CreateTranslation(joint.Place) * above;
            still.Add(joint.Shape, places[joint.Name]);
        }
        return still;
    }

    public void Save(string path)
    {
        var model = ModelRoot.CreateModel();
        var scene = model.UseScene(0);
        var nodes = new Dictionary<string, Node>();
        foreach (var joint in joints)
        {
            var node = nodes[joint.Name] = joint.Parent is null ? scene.CreateNode(joint.Name) : nodes[joint.Parent].CreateNode(joint.Name);
            // A node holds its offset from its parent: a neck at height 1.42 on a body at 1.2 gets
            // 0.22. A joint without a parent is measured from the origin.
            var above = joints.Find(j => j.Name == joint.Parent)?.Place ?? Vector3.Zero;
            node.LocalMatrix = Matrix4x4.CreateTranslation(Solid.Mirror(joint.Place - above));
        }
        var skin = model.CreateSkin();
        // The skin takes the rest position of the joints from their nodes, so these must be in
        // place by now. Joints go in the order of the list, since MakeMesh writes indices into it.
        skin.BindJoints(Matrix4x4.Identity, [.. joints.Select(j => nodes[j.Name])]);
        var body = scene.CreateNode("Body");
        body.Mesh = MakeMesh(model, Path.GetFileNameWithoutExtension(path));
        body.Skin = skin;
        foreach (var movement in movements)
            AddAnimation(model, nodes, movement);
        // A GLB file carries one binary chunk, while each attribute was given bytes of its own.
        model.MergeBuffers();
        model.SaveGLB(path);
    }

    private SharpGLTF.Schema2.Mesh MakeMesh(ModelRoot model, string name)
    {
        var corners = joints.SelectMany((j, index) => j.Shape.MirroredCorners.Select(c => (c.Position, c.Normal, c.Color, Joint: index))).ToList();
        var mesh = model.CreateMesh(name);
        var part = mesh.CreatePrimitive();

        void Add(string attribute, DimensionType dimensions, IEnumerable<float> values)
        {
            // The format wants little-endian floats, whatever the machine uses.
            var bytes = values.SelectMany(v =>
            {
                var four = new byte[4];
                BinaryPrimitives.WriteSingleLittleEndian(four, v);
                return four;
            }).ToArray();
            var accessor = model.CreateAccessor();
            accessor.SetVertexData(model.UseBufferView(bytes, 0, null, 0, BufferMode.ARRAY_BUFFER), 0, corners.Count, new AttributeFormat(dimensions));
            part.SetVertexAccessor(attribute, accessor);
        }
        Add("POSITION", DimensionType.VEC3, corners.SelectMany(c => Numbers(c.Position)));
        Add("NORMAL", DimensionType.VEC3, corners.SelectMany(c => Numbers(c.Normal)));
        Add("COLOR_0", DimensionType.VEC3, corners.SelectMany(c => Numbers(c.Color)));
        // Full weight on one joint keeps the pieces rigid; the other three slots are only there
        // because the attribute has four.
        Add("WEIGHTS_0", DimensionType.VEC4, corners.SelectMany(_ => new float[] { 1, 0, 0, 0 }));
        var owners = model.CreateAccessor();
        // The index is cast to a byte, so a figure can have at most 256 joints.
        var ownerBytes = corners.SelectMany(c => new byte[] { (byte)c.Joint, 0, 0, 0 }).ToArray();
        owners.SetVertexData(model.UseBufferView(ownerBytes, 0, null, 0, BufferMode.ARRAY_BUFFER), 0, corners.Count, new AttributeFormat(DimensionType.VEC4, EncodingType.UNSIGNED_BYTE));
        part.SetVertexAccessor("JOINTS_0", owners);
        return mesh;
    }

    private static IEnumerable<float> Numbers(Vector3 v) => [v.X, v.Y, v.Z];

    private void AddAnimation(ModelRoot model, Dictionary<string, Node> nodes, Movement movement)
    {
        var animation = model.CreateAnimation(movement.Name);
        if (movement.Loops)
            animation.Extras = new JsonObject { ["loop"] = true };
        // Half a second at 32 keys gives 16 steps and 17 keys, the last one at time 1. Seconds
        // must be above zero, or equal times would clash as dictionary keys below.
        var count = Math.Max(2, (int)MathF.Round(movement.Seconds * movement.KeysPerSecond));
        var poses = Enumerable.Range(0, count + 1).Select(i => (Time: movement.Seconds * i / count, Pose: movement.PoseAt(i / (float)count))).ToList();
        // Figures share movements, and not each has all joints.
        foreach (var name in poses.SelectMany(p => p.Pose.Keys).Distinct().Where(nodes.ContainsKey).ToList())
            animation.CreateRotationChannel(nodes[name], poses.ToDictionary(p => p.Time, p => Turn(p.Pose.GetValueOrDefault(name))), true);
        // A translation channel replaces the offset of the node, so the place of the joint is
        // added to each shift.
        var first = joints[0];
        if (poses.Exists(p => p.Pose.Shift != Vector3.Zero))
            animation.CreateTranslationChannel(nodes[first.Name], poses.ToDictionary(p => p.Time, p => Solid.Mirror(first.Place + p.Pose.Shift)), true);
    }

    /// <summary>About z, then x, then y, in the mirrored space of the file.</summary>
    private static Quaternion Turn(Vector3 degrees)
    {
        var radians = degrees * (MathF.PI / 180);
        var turn = Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
        // Mirroring x leaves a turn about x as it is and reverses those about y and z.
        return new Quaternion(turn.X, -turn.Y, -turn.Z, turn.W);
    }
}
