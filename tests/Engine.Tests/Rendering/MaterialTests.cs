/*
 * Checks where a drawn value comes from and who owns a material. Values are looked up in the
 * renderer's block, the material, the globals and the shader's defaults, and the tests read the
 * winner from pixels. Other tests follow the copies that a renderer makes when its Material or
 * Materials is read: it ends these with itself, while shared materials live on. The rest covers
 * the storage of values in a block, keywords, passes and the release of unused assets.
 */
using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class MaterialTests
{
    /// <summary>
    /// The fragment colour is the property itself, so a pixel shows directly which source won.
    /// White is the default that the shader declares.
    /// </summary>
    private const string Tinted = """
        #shader Test/Tinted
        #property _TestTint color 1 1 1 1
        #pass UniversalForward
        #vertex
        void main() { gl_Position = toClip(toWorld(Position)); }
        #fragment
        uniform vec4 _TestTint;
        out vec4 result;
        void main() { result = _TestTint; }
        """;

    /// <summary>
    /// Sources are added from the weakest to the strongest, so each look must change the colour:
    /// white, blue, green, red. Taking the block away brings back the material's green, which shows
    /// that the block never wrote into the material.
    /// </summary>
    [Fact]
    public void AValueComesFromTheOverrideThenTheMaterialThenTheGlobalThenTheShader()
    {
        using var stage = new Stage(8, 8);
        FlatCamera(8);
        var renderer = Show(Mesh.Quad, new Material(Shader.FromText(Tinted)), size: 8);
        var block = new MaterialBlock();
        var seen = new List<Color32>();
        void Look()
        {
            stage.Frame();
            seen.Add(stage.Picture()[4, 4]);
        }
        Look();
        Shader.SetGlobalColor("_TestTint", Color.Blue);
        Look();
        renderer.SharedMaterial!.SetColor("_TestTint", Color.Green);
        Look();
        block.SetColor("_TestTint", Color.Red);
        renderer.SetBlock(block);
        Look();
        renderer.SetBlock(null);
        Look();
        Assert.Equal([White, Blue, Green, Red, Green], seen);
    }

    /// <summary>
    /// The colour is (r, g, b + list[1]). The first material gives (0, 1, 0 + 1), cyan. The second
    /// has no tint and a list of one, so list[1] must read 0 and not the 1 left by the draw before:
    /// black. The third sets a single float on a vec4, which fills x and leaves the rest 0: red.
    /// </summary>
    [Fact]
    public void AValueThatIsNoPropertyStaysWithItsMaterial()
    {
        using var stage = new Stage(30, 10);
        FlatCamera(10);
        var shader = Shader.FromText("""
            #shader Test/Undeclared
            #pass UniversalForward
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            uniform vec4 _TestTint;
            uniform float _TestList[2];
            out vec4 result;
            void main() { result = vec4(_TestTint.rg, _TestTint.b + _TestList[1], 1.0); }
            """);
        var (first, second, third) = (new Material(shader), new Material(shader), new Material(shader));
        first.SetColor("_TestTint", Color.Green);
        first.SetFloats("_TestList", [1, 1]);
        second.SetFloats("_TestList", [1]);
        third.SetFloat("_TestTint", 1);
        var place = -10;
        foreach (var material in new[] { first, second, third })
        {
            Show(Mesh.Quad, material, new Vector3(place, 0, 0), 10);
            place += 10;
        }
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((new Color32(0, 255, 255), Black, Red), (picture[5, 5], picture[15, 5], picture[25, 5]));
    }

    [Fact]
    public void SharedMaterialOwnCopyAndOverridesAreThreeThings()
    {
        using var stage = new Stage(30, 10);
        FlatCamera(10);
        var shared = Plain(Color.White);
        var left = Show(Mesh.Quad, shared, new Vector3(-10, 0, 0), 10);
        var middle = Show(Mesh.Quad, shared, size: 10);
        var right = Show(Mesh.Quad, shared, new Vector3(10, 0, 0), 10);

        // Reading Material gives this renderer its own copy in place of the shared one. The red
        // set on the shared material further down therefore reaches only the left square; the
        // right one is covered by its block.
        middle.Material!.SetColor("_Color", Color.Green);
        Assert.Equal(shared.Name + "(Clone)", middle.Material.Name);
        var block = new MaterialBlock();
        block.SetColor("_Color", Color.Blue);
        block.SetFloat("_Other", 3);
        right.SetBlock(block);
        shared.SetColor("_Color", Color.Red);
        stage.Frame();
        var picture = stage.Picture();
        Assert.Equal((Red, Green, Blue), (picture[5, 5], picture[15, 5], picture[25, 5]));

        // Read, change one value, write back: the other override stays, and the caller's block is its own.
        var read = new MaterialBlock();
        right.GetBlock(read);
        read.SetColor("_Color", Color.White);
        right.SetBlock(read);
        // SetBlock has taken a copy, so clearing the caller's block leaves the renderer's values.
        // GetBlock then fills the cleared block again.
        read.Clear();
        right.GetBlock(read);
        Assert.Equal((3f, Color.White), (read.GetFloat("_Other"), read.GetColor("_Color")));

        // The copy is fetched before its renderer goes. The comparison with null is true for a
        // destroyed object although the variable still holds a reference, so Assert.Null would not
        // do here.
        var copy = middle.Material;
        EngineObject.DestroyNow(middle.GameObject);
        Assert.True(copy == null);
        Assert.True(shared != null && left.SharedMaterial == shared);
    }

    [Fact]
    public void ACopyKeepsTheLookOfItsOriginalWhateverBecomesOfThat()
    {
        using var stage = new Stage(10, 10);
        FlatCamera(10);
        var shared = Plain(Color.White);
        var original = Show(Mesh.Quad, shared, size: 10);
        // Two slots hold the same material, but reading Material copies only the first; the second
        // must still be the shared one at the end.
        original.SharedMaterials = [shared, shared];
        original.Material!.SetColor("_Color", Color.Green);
        original.GameObject.SetActive(false);

        // Copying the component copies its whole object, and the inactive state with it. The copy
        // of a copy must have a green material of its own, because the original's turns red and
        // then ends with its renderer.
        var copy = EngineObject.Copy(EngineObject.Copy(original));
        original.Material.SetColor("_Color", Color.Red);
        EngineObject.DestroyNow(original.GameObject);
        copy.GameObject.SetActive(true);
        var read = copy.SharedMaterials;
        Assert.Same(shared, read[1]);
        // The renderer's own material is written back through the shared property. It stays the
        // renderer's property all the same and ends with it below.
        copy.SharedMaterials = [read[0]];
        stage.Frame();
        Assert.Equal(Green, stage.Picture()[5, 5]);
        EngineObject.DestroyNow(copy.GameObject);
        Assert.True(read[0] == null && shared != null);
    }

    [Fact]
    public void OfMaterialsThatAreReadAndWrittenBackOnlyTheExchangedOneEnds()
    {
        using var stage = new Stage();
        var renderer = Show(Mesh.Quad, Plain(Color.White));
        renderer.SharedMaterials = [Plain(Color.White), Plain(Color.White), Plain(Color.White)];
        var (read, next) = (renderer.Materials, Plain(Color.Red));
        // Reading Materials made three copies. Writing back ends those that no slot holds any
        // more, 0 and 1. The third stays although it has moved and now fills two slots.
        renderer.Materials = [read[2], next, read[2]];
        Assert.True(read[0] == null && read[1] == null && read[2] != null);
        // SharedMaterial writes the first slot only. The third slot still holds the renderer's own
        // copy, so reading Materials again returns that same object and not a new copy.
        renderer.SharedMaterial = next;
        Assert.Equal([next, next, read[2]], renderer.SharedMaterials);
        Assert.Same(read[2], renderer.Materials[2]);
        EngineObject.DestroyNow(renderer.GameObject);
        Assert.True(read[2] == null && next != null);
    }

    [Fact]
    public void WhatWasDrawnLastGoesWithTheUnusedAssets()
    {
        using var stage = new Stage(8, 8);
        FlatCamera(8);
        var (material, texture) = DrawAndDrop();
        stage.Frame();
        EngineMemory.UnloadUnused();
        Assert.Equal((false, false), (material.IsAlive, texture.IsAlive));

        // Without inlining, the strong references end with this method's stack frame and only the
        // weak ones leave it. Inlined, its locals could keep both assets alive in the test.
        [MethodImpl(MethodImplOptions.NoInlining)]
        (WeakReference Material, WeakReference Texture) DrawAndDrop()
        {
            var (drawn, picture) = (new Material("Unlit/Texture"), new Texture2D(2, 2));
            drawn.SetTexture("_MainTex", picture);
            var renderer = Show(Mesh.Quad, drawn, size: 8);
            stage.Frame();
            EngineObject.DestroyNow(renderer.GameObject);
            return (new WeakReference(drawn), new WeakReference(picture));
        }
    }

    [Fact]
    public void ValuesOfAllKindsSurviveGrowingAndShrinking()
    {
        var values = new MaterialBlock();
        // One list grows from 1 to 20 entries while the other shrinks from 20 to 1. The vector and
        // the matrix must keep their values through every change of length around them. Both hold
        // the round number, so a value left over from the round before would show.
        for (var round = 1; round <= 20; round++)
        {
            values.SetFloats("_List", new float[round]);
            values.SetVector("_Place", new Vector4(round, 2, 3, 4));
            values.SetMatrix("_Turn", Matrix4x4.Translate(new Vector3(round, 0, 0)));
            values.SetVectors("_Places", new Vector4[21 - round]);
            Assert.Equal((round, round), (values.GetVector("_Place").x, values.GetMatrix("_Turn").m03));
        }
        // Packed halves look like numbers that arithmetic would change.
        var packed = BitConverter.UInt32BitsToSingle(0x00010002);
        // With these bits the float is subnormal, which flushing to zero would lose, so the
        // comparison is made on the bits.
        values.SetFloat("_Packed", packed);
        Assert.Equal(0x00010002u, BitConverter.SingleToUInt32Bits(values.GetFloat("_Packed")));
        // Removing one value leaves the others in place, and a missing one reads as 0 without an
        // error.
        values.Remove(Shader.PropertyId("_Place"));
        Assert.Equal((false, 20f, 0f), (values.Has("_Place"), values.GetMatrix("_Turn").m03, values.GetFloat("_Place")));
    }

    /// <summary>
    /// The keyword works when either the material or the global switch has it on: after the
    /// material's is turned off, the global one keeps the square green. With its only pass disabled
    /// the square is not drawn, and the black background shows.
    /// </summary>
    [Fact]
    public void KeywordsAndPassesAreSwitchedByNameHereAndEverywhere()
    {
        using var stage = new Stage(8, 8);
        FlatCamera(8);
        var shader = Shader.FromText("""
            #shader Test/Switched
            #keywords _TEST_GREEN
            #property _Step range 0 4 2
            #pass UniversalForward
            #vertex
            void main() { gl_Position = toClip(toWorld(Position)); }
            #fragment
            out vec4 result;
            void main()
            {
            #ifdef _TEST_GREEN
                result = vec4(0, 1, 0, 1);
            #else
                result = vec4(1, 0, 0, 1);
            #endif
            }
            """)!;
        var material = new Material(shader);
        Show(Mesh.Quad, material, size: 8);
        Color32 Look()
        {
            stage.Frame();
            return stage.Picture()[4, 4];
        }
        Assert.Equal(Red, Look());
        material.EnableKeyword("_TEST_GREEN");
        Assert.Equal(Green, Look());
        material.DisableKeyword("_TEST_GREEN");
        Shader.EnableGlobalKeyword("_TEST_GREEN");
        Assert.Equal(Green, Look());
        material.SetPassEnabled("UniversalForward", false);
        Assert.Equal(Black, Look());
        // The numbers after range are least, greatest and default, so 0 4 2 gives a maximum of 4
        // and a value of 2. An unknown shader name gives a material whose Shader is null.
        Assert.Equal((PropertyKind.Range, 4f), (shader.Properties[0].Kind, shader.Properties[0].Max));
        Assert.Equal((2f, true, false), (material.GetFloat("_Step"), material.HasProperty("_Step"), material.HasProperty("_None")));
        Assert.Null(new Material("No such shader").Shader);
    }
}
