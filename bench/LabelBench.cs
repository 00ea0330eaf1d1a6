/*
 * Compares whole engine frames that show many HUD labels with a single instanced draw made
 * directly in OpenGL. Run builds the labels, copies each one's parameters and matrix out of the
 * engine, and gives them to BareLabels, which uploads them once and only draws afterwards. Both
 * ways use the same shader text, font atlas and quad layout, so the difference is what the engine
 * adds. BareLabels works in the engine's own GL context and must be made after the labels hold
 * their data and before the host is disposed.
 */
using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Engine.Tests;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Settings;
using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>8,000 labels, each a canvas of its own: whole frames beside one bare instanced draw of the same data by the same shader.</summary>
public static unsafe class LabelBench
{
    private const int Labels = 8000, Columns = 80, Quads = 9, Frames = 3, Rounds = 31;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = RenderBench.Width, Height = RenderBench.Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        // An orthographic size of 1 with an aspect of 1 shows -1 to 1 in both directions. World x
        // and y are then clip coordinates already, which is why the bare shader needs no camera
        // matrix.
        var camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Aspect, camera.ClearMode) = (true, 1, 1, CameraClear.Color);
        camera.Transform.Position = new Vector3(0, 0, -10);
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = camera;
        new GameObject("Run").AddComponent<HudRun>();
        // Two matrices for each label, side by side: label 3 has its param1 at 6 and its param2 at
        // 7. The shader of BareLabels relies on this order.
        var numbers = new Matrix4x4[Labels * 2];
        var places = new Matrix4x4[Labels];
        var material = new Material("HUD/Instanced");
        for (var i = 0; i < Labels; i++)
        {
            var text = new HudText { m_Text = $"No. {i:0000}", m_FontSize = 1 };
            var label = new GameObject("Label");
            // Inactive while it is put together, so that the canvas first becomes active with its
            // material, mesh, font and text in place.
            label.SetActive(false);
            // 80 columns and 100 rows fill the view from -0.99 to about 0.99. The first division
            // by Columns is one of whole numbers and gives the row: label 81 is in column 1 of row
            // 1.
            label.Transform.Position = new Vector3(i % Columns / 40f - 0.99f, i / Columns / 50f - 0.99f, i % 7);
            var canvas = label.AddComponent<HudCanvasRenderer>();
            (canvas.material, canvas.mesh, canvas.fontAsset, canvas.componets) = (material, BuiltIn.Load<Mesh>("NineQuads"), FontAsset.Default, [text]);
            label.SetActive(true);
            // Read only after the label is active, as the values are copied here and later changes
            // wouldn't reach the bare draw.
            var snippet = text.GetDataSnippet(0)!;
            (numbers[i * 2], numbers[i * 2 + 1], places[i]) = (snippet.param1.value.data, snippet.param2.value.data, label.Transform.LocalToWorld);
        }
        host.RunFrame();
        host.RunFrame();
        // Comes after two whole frames, because the constructor copies the font's atlas and
        // mapping as they are at that moment.
        var bare = new BareLabels(Graphics.Gl, numbers, places);
        Measure.Ratio($"{Labels} labels", () =>
        {
            for (var i = 0; i < Frames; i++)
            {
                host.RunFrame();
                // Makes the engine wait for the card in each frame, as Draw does, so that both
                // times include the drawing.
                Graphics.Gl.Finish();
            }
        }, () =>
        {
            for (var i = 0; i < Frames; i++)
                bare.Draw();
        }, Rounds);
        HudRendererCenter.Destory();
    }

    /// <summary>All data lies ready on the card.</summary>
    private sealed class BareLabels
    {
        private readonly GL gl;
        private readonly uint program, target, array, values, letters, mapping;

        public BareLabels(GL gl, Matrix4x4[] numbers, Matrix4x4[] places)
        {
            this.gl = gl;
            var shader = File.ReadAllText(Path.Combine(Checkout.Root, "src", "Engine", "Rendering", "Shaders", "Hud", "hud-instanced.glsl"));
            // The 7 is the length of the marker #vertex. What lies between it and #fragment is the
            // vertex stage, and the rest is the fragment stage.
            var stages = shader[(shader.IndexOf("#vertex", StringComparison.Ordinal) + 7)..].Split("#fragment");
            // Supplies what the shared shader text expects around it. Each instance owns 8 texels
            // of 16 bytes, 4 per matrix: instance 3 reads param1 from texels 24 to 27 and param2
            // from 28 to 31. halfNumber widens a 16-bit float by shifting its bits into place and
            // multiplying by 2 to the power of 112, the difference of the exponent biases: 0x3C00
            // becomes 2 to the power of -112, and then 1.
            program = BareProgram.Make(gl,
                """
                #version 330 core
                layout(location = 0) in vec3 Position;
                layout(location = 1) in mat4 place;
                uniform usamplerBuffer values;
                const mat4 View = mat4(1.0);
                uvec4 _Param1Bits(int i) { return texelFetch(values, gl_InstanceID * 8 + i); }
                uvec4 _Param2Bits(int i) { return texelFetch(values, gl_InstanceID * 8 + 4 + i); }
                float halfNumber(uint bits) { return uintBitsToFloat((bits & 0x8000u) << 16 | (bits & 0x7FFFu) << 13) * 5.192296858534828e33; }
                vec2 halves(uint bits) { return vec2(halfNumber(bits >> 16), halfNumber(bits)); }
                vec3 toWorld(vec3 point) { return (place * vec4(point, 1.0)).xyz; }
                vec4 toClip(vec3 point) { return vec4(point.xy, 0.0, 1.0); }
                """ + "\n" + stages[0],
                "#version 330 core\n" + stages[1]);
            target = RenderBench.MakeTarget(gl);

            var corners = new List<Vector3>();
            var triangles = new List<int>();
            // Each quad has four corners of its own, and their z carries the quad's number, 0 to
            // 8. Quad 1 has the indices 4, 5, 6, 6, 7, 4.
            for (var quad = 0; quad < Quads; quad++)
            {
                foreach (var corner in (ReadOnlySpan<int>)[0, 1, 2, 2, 3, 0])
                    triangles.Add(quad * 4 + corner);
                corners.AddRange([new Vector3(0, 0, quad), new Vector3(0, 1, quad), new Vector3(1, 1, quad), new Vector3(1, 0, quad)]);
            }
            array = gl.GenVertexArray();
            // Stays bound until the indices are filled in, since the vertex array records the
            // attributes and the element buffer.
            gl.BindVertexArray(array);
            Fill(BufferTargetARB.ArrayBuffer, corners.ToArray());
            gl.EnableVertexAttribArray(0);
            gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, 12, null);
            // An attribute pointer takes the buffer bound at the time of the call, so the corners'
            // pointer had to be set before this binds the matrices.
            Fill(BufferTargetARB.ArrayBuffer, places);
            // A mat4 input takes four locations, 1 to 4, one column of 16 bytes each. The divisor
            // of 1 advances them per label instead of per corner.
            for (var column = 0u; column < 4; column++)
            {
                gl.EnableVertexAttribArray(1 + column);
                gl.VertexAttribPointer(1 + column, 4, VertexAttribPointerType.Float, false, 64, (void*)(column * 16));
                gl.VertexAttribDivisor(1 + column, 1);
            }
            Fill(BufferTargetARB.ElementArrayBuffer, triangles.ToArray());

            var buffer = Fill(BufferTargetARB.TextureBuffer, numbers);
            values = gl.GenTexture();
            gl.BindTexture(TextureTarget.TextureBuffer, values);
            gl.TexBuffer(TextureTarget.TextureBuffer, SizedInternalFormat.Rgba32ui, buffer);
            letters = MakeTexture(FontAsset.Default.Atlas, InternalFormat.Rgba8, PixelType.UnsignedByte, TextureMinFilter.Linear);
            // The mapping is data to look up, so it is sampled without blending neighbouring
            // entries, unlike the letters.
            mapping = MakeTexture(FontAsset.Default.Mapping, InternalFormat.Rgba16f, PixelType.HalfFloat, TextureMinFilter.Nearest);

            // Uniform1 writes to the program in use, so this must come first. The values stay with
            // the program, and Draw needn't set them again.
            gl.UseProgram(program);
            Set("values", 0);
            Set("_MainTex", 1);
            Set("_FontMappingTex", 2);
            Set("_AtlasTex", 1);
            Set("_AtlasMappingTex", 2);
            gl.Uniform1(gl.GetUniformLocation(program, "_TextureWidth"), (float)FontAsset.Default.Atlas.Width);
            gl.Uniform1(gl.GetUniformLocation(program, "_TextureHeight"), (float)FontAsset.Default.Atlas.Height);
            gl.Uniform1(gl.GetUniformLocation(program, "_FontMappingWidth"), (float)FontAsset.Default.Mapping.Width);

            void Set(string sampler, int unit) => gl.Uniform1(gl.GetUniformLocation(program, sampler), unit);
        }

        public void Draw()
        {
            RenderBench.Begin(gl, target);
            // The engine's frames run in the same context between these draws and leave their own
            // state, so blending, program, textures and vertex array are all set each time.
            gl.Enable(EnableCap.Blend);
            gl.BlendFunc(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha);
            gl.UseProgram(program);
            // The units must match the samplers set in the constructor: 0 for values, 1 for
            // letters, 2 for the mapping.
            Bind(0, TextureTarget.TextureBuffer, values);
            Bind(1, TextureTarget.Texture2D, letters);
            Bind(2, TextureTarget.Texture2D, mapping);
            gl.BindVertexArray(array);
            // 54 indices for each of 8,000 instances. The null is an offset of 0 into the element
            // buffer, not a missing array.
            gl.DrawElementsInstanced(PrimitiveType.Triangles, Quads * 6, DrawElementsType.UnsignedInt, null, Labels);
            gl.Finish();
        }

        private void Bind(int unit, TextureTarget kind, uint texture)
        {
            gl.ActiveTexture(TextureUnit.Texture0 + unit);
            gl.BindTexture(kind, texture);
        }

        private uint Fill<T>(BufferTargetARB kind, T[] items) where T : unmanaged
        {
            var buffer = gl.GenBuffer();
            gl.BindBuffer(kind, buffer);
            gl.BufferData<T>(kind, items, BufferUsageARB.StaticDraw);
            return buffer;
        }

        private uint MakeTexture(Texture2D from, InternalFormat format, PixelType type, TextureMinFilter filter)
        {
            var texture = gl.GenTexture();
            gl.BindTexture(TextureTarget.Texture2D, texture);
            gl.TexImage2D(TextureTarget.Texture2D, 0, format, (uint)from.Width, (uint)from.Height, 0, PixelFormat.Rgba, type, from.RawPixels);
            // Only level 0 is uploaded. The default minifying filter wants mipmaps, and without
            // them the texture would be incomplete.
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)filter);
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)filter);
            return texture;
        }
    }
}
