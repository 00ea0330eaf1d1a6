/*
 * Checks bones that swing by themselves and a mesh that is bent by its bones. Flag writes a
 * complete glTF model as text, with its buffer embedded, so each corner's place can be worked out
 * by hand. The skin test first compares baked corners and then looks at the drawn picture, since
 * baking and drawing both have to follow the bones.
 */
using System;
using System.IO;
using System.Linq;
using Brimhold.Engine.Tests.Assets;
using Xunit;

namespace Brimhold.Engine.Tests.Animation;

public sealed class SkinTests
{
    /// <summary>A flag of two triangles, 1 wide and 2 high. Its lower corners hang on the foot, the upper ones on the tip, which stands 1 above it.</summary>
    private static string Flag()
    {
        // The blocks are written in the order of the buffer views, without gaps: 48 bytes of
        // positions, 16 of joints, 64 of weights, 128 of matrices and 6 of indices. Whoever
        // changes one has to adapt the offsets and lengths in the text below.
        var data = new MemoryStream();
        var writer = new BinaryWriter(data);
        void Write(params float[] values) => Array.ForEach(values, writer.Write);
        Write(0, 0, 0, 1, 0, 0, 1, 2, 0, 0, 2, 0);
        // Which bones come first doesn't matter, nor whether the weights add up to 1.
        writer.Write([0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0]);
        // The second corner names the foot twice with a half each; the fourth has only a weight of
        // 0.5, on the tip, and must follow it fully all the same.
        Write(1, 0, 0, 0, 0.5f, 0.5f, 0, 0, 0, 1, 0, 0, 0, 0, 0.5f, 0);
        Write(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
        // Matrices are stored column by column, so the last four numbers are the move: 1 down,
        // which undoes the tip's place 1 above the foot.
        Write(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -1, 0, 1);
        writer.Write([0, 1, 2, 2, 3, 0]);
        return $$"""
            { "asset": { "version": "2.0" }, "scene": 0, "scenes": [{ "nodes": [0, 1] }],
              "nodes": [ { "name": "Cloth", "mesh": 0, "skin": 0 }, { "name": "Foot", "children": [2] }, { "name": "Tip", "translation": [0, 1, 0] } ],
              "skins": [{ "joints": [1, 2], "inverseBindMatrices": 3 }],
              "meshes": [{ "primitives": [{ "attributes": { "POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 2 }, "indices": 4 }] }],
              "accessors": [
                { "bufferView": 0, "componentType": 5126, "count": 4, "type": "VEC3", "min": [0, 0, 0], "max": [1, 2, 0] },
                { "bufferView": 1, "componentType": 5121, "count": 4, "type": "VEC4" },
                { "bufferView": 2, "componentType": 5126, "count": 4, "type": "VEC4" },
                { "bufferView": 3, "componentType": 5126, "count": 2, "type": "MAT4" },
                { "bufferView": 4, "componentType": 5121, "count": 6, "type": "SCALAR" } ],
              "bufferViews": [
                { "buffer": 0, "byteLength": 48 }, { "buffer": 0, "byteOffset": 48, "byteLength": 16 }, { "buffer": 0, "byteOffset": 64, "byteLength": 64 },
                { "buffer": 0, "byteOffset": 128, "byteLength": 128 }, { "buffer": 0, "byteOffset": 256, "byteLength": 6 } ],
              "buffers": [{ "byteLength": {{data.Length}}, "uri": "data:application/octet-stream;base64,{{Convert.ToBase64String(data.ToArray())}}" }] }
            """;
    }

    [Fact]
    public void SpringyBonesLagBehindAndComeToRest()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Root", "Root/Tip");
        var (root, tip) = (figure.Transform.Find("Root")!, figure.Transform.Find("Root/Tip")!);
        tip.LocalPosition = new Vector3(0, -1);
        var springs = figure.AddComponent<SpringyBones>();
        stage.Frame();
        figure.Transform.Position = new Vector3(0.5f, 0);
        stage.Frame();
        // The root has jumped to 0.5, and the tip may have followed only part of the way. Its
        // distance from the root must stay 1, as a bone swings but doesn't stretch.
        Assert.InRange(tip.Position.x, -0.2f, 0.3f);
        Assert.Equal(1, (tip.Position - root.Position).Length, 3);
        stage.Frame(120);
        Assert.Equal(0.5f, tip.Position.x, 2);
        figure.Transform.Position = default;
        stage.Frame();
        // Switching the springs off puts the tip straight below the root at once, without another
        // frame.
        springs.enabled = false;
        Assert.Equal(0, tip.Position.x, 3);
    }

    [Fact]
    public void AModelsSkinFollowsItsBones()
    {
        using var stage = new Stage(100, 100);
        using var content = new ContentFolder();
        content.Write("a/Flag.gltf", Flag());
        var flag = EngineObject.Copy(Brimhold.Engine.Assets.OpenLoose(content.Path).Load<GameObject>("Flag")!);
        var skin = flag.GetComponentInChildren<SkinnedMeshRenderer>()!;
        Assert.Equal(["Foot", "Tip"], skin.Bones.Select(b => b!.Name));
        Vector3[] Baked()
        {
            var mesh = new Mesh();
            skin.Bake(mesh);
            // Rounding takes away the small errors of turning, so that the corners can be compared
            // exactly.
            return [.. mesh.Positions.ToArray().Select(p => new Vector3(MathF.Round(p.x, 4), MathF.Round(p.y, 4), MathF.Round(p.z, 4)))];
        }
        // The model's x runs the other way in the engine.
        Assert.Equal([new(0, 0), new(-1, 0), new(-1, 2), new(0, 2)], Baked());

        // The tip turns a quarter against the clock, and the whole figure moves.
        skin.Bones[1]!.LocalEulerAngles = new Vector3(0, 0, 90);
        flag.Transform.Position = new Vector3(3, 0);
        // Around the tip at (0, 1) the corner (-1, 2) lies at (-1, 1), which turns to (-1, -1) and
        // lands on (-1, 0). The figure's own move by 3 doesn't show, since corners are baked
        // relative to it.
        Assert.Equal([new(0, 0), new(-1, 0), new(-1, 0), new(-1, 1)], Baked());

        // Where the cloth is drawn: a long way from where it was modelled, and it moves from frame to frame.
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.ClearMode, camera.Background) = (true, 2, CameraClear.Color, Color.Black);
        // Models look towards +z, so they are seen from there.
        camera.Transform.Position = new Vector3(3, 0, 5);
        camera.Transform.EulerAngles = new Vector3(0, 180, 0);
        RenderSettings.Ambient = Color.White;
        stage.Frame();
        // Takes a point relative to the figure. A half height of 2 on 100 pixels makes 25 pixels a
        // unit, and x is subtracted because the camera looks from the front: (-0.2, 1.5) is pixel
        // (55, 12).
        bool IsSeen(float x, float y) => stage.Picture()[(int)(50 - x * 25), (int)(50 - y * 25)].g > 40;
        // With the tip still turned, the cloth reaches no higher than 1.
        Assert.False(IsSeen(-0.2f, 1.5f));
        skin.Bones[1]!.LocalEulerAngles = default;
        stage.Frame();
        Assert.True(IsSeen(-0.2f, 1.5f));
        // Moving the foot takes the tip along as its child, so the cloth now spans x from 0 to 1
        // instead of -1 to 0.
        skin.Bones[0]!.LocalPosition = new Vector3(1, 0);
        stage.Frame();
        Assert.Equal((false, true), (IsSeen(-0.2f, 1.5f), IsSeen(0.8f, 1.5f)));
    }
}
