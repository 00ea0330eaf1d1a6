/*
 * Measures 1,500 animated figures drawn through the engine against the same figures drawn with
 * bare OpenGL calls. Crowd makes the meshes, the movement texture, the places and the times, and
 * draws them with the engine; BareCrowd loads the same arrays into buffers of its own. Both put
 * the shader code in Body into their vertex shaders, so the work on the graphics card is alike.
 * Other benches can use both classes, and since BareCrowd keeps a reference to its Crowd, moving
 * the one's figures changes the other's places.
 */
using System;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>
/// 1,500 figures of three kinds, each at its own moment of a movement that lies in a texture: a frame through the engine beside
/// bare instanced draws of the same meshes with the same work in the shader and ready data.
/// </summary>
public static unsafe class CrowdDrawBench
{
    /// <summary>
    /// The texture must hold 3 pixels for each bone at each moment: 20 * 30 * 3 = 1,800 of its 64 *
    /// 32 = 2,048. The shader texts repeat 64, 32 and 20 as plain numbers and have to follow any
    /// change here.
    /// </summary>
    internal const int Kinds = 3, Figures = 500, Corners = 300, Bones = 20, Moments = 30, TextureWidth = 64, TextureHeight = 32, Frames = 3, Rounds = 31;

    /// <summary>
    /// Each bone's matrix lies in the texture as three pixels, one for each row, bone after bone
    /// and moment after moment. Frame 2, bone 5 begins at pixel (2 * 20 + 5) * 3 = 135, which is
    /// row 2, column 7. The 0.5 keeps a rounding error from picking the wrong row. pose clears
    /// rows, a global, and then adds up two bones by weight (index and weight, twice, in bones),
    /// blending frame.x with frame.y by frame.z; without a blend the second pair of reads is
    /// skipped.
    /// </summary>
    internal const string Body = """
        vec4 rows[3];
        void addBone(float frame, float bone, float weight)
        {
            float pixel = (frame * SIZE.z + bone) * 3.0;
            for (int i = 0; i < 3; i++, pixel += 1.0)
            {
                float row = floor((pixel + 0.5) / SIZE.x);
                rows[i] += texelFetch(BoneAnimTex, ivec2(pixel - row * SIZE.x, row), 0) * weight;
            }
        }
        vec3 pose(vec4 frame, vec4 bones, vec3 point)
        {
            rows[0] = rows[1] = rows[2] = vec4(0.0);
            addBone(frame.x, bones.x, bones.y * (1.0 - frame.z));
            addBone(frame.x, bones.z, bones.w * (1.0 - frame.z));
            if (frame.z > 0.0)
            {
                addBone(frame.y, bones.x, bones.y * frame.z);
                addBone(frame.y, bones.z, bones.w * frame.z);
            }
            vec4 at = vec4(point, 1.0);
            return vec3(dot(rows[0], at), dot(rows[1], at), dot(rows[2], at));
        }
        """;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = RenderBench.Width, Height = RenderBench.Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Aspect, camera.ClearMode) = (true, 1, 1, CameraClear.Color);
        camera.Transform.Position = new Vector3(0, 0, -10);
        var crowd = new Crowd();
        var bare = new BareCrowd(Graphics.Gl, crowd);
        Measure.Ratio("1,500 figures", () =>
        {
            for (var i = 0; i < Frames; i++)
            {
                // The figures are handed over anew for each frame, before the frame that is to
                // show them. Finish makes the time include the graphics card's work, as it does at
                // the end of BareCrowd.Draw.
                crowd.Draw();
                host.RunFrame();
                Graphics.Gl.Finish();
            }
        }, () =>
        {
            for (var i = 0; i < Frames; i++)
                bare.Draw();
        }, Rounds);
    }

    internal sealed class Crowd
    {
        /// <summary>
        /// The name must be that of the instanced property in the shader below, which is how each
        /// figure gets its own Times entry.
        /// </summary>
        private static readonly int Frame = Engine.Shader.PropertyId("Frame");

        public readonly Vector3[] Points = new Vector3[Corners];
        public readonly Vector4[] Weights = new Vector4[Corners];
        public readonly int[] Triangles = new int[Corners];
        public readonly Half[] Movement = new Half[TextureWidth * TextureHeight * 4];
        public readonly Matrix4x4[][] Places;
        public readonly Vector4[][] Times;
        private readonly Mesh[] meshes;
        private readonly MaterialBlock block = new();
        private readonly Material material = new(Engine.Shader.FromText($$"""
            #shader Bench/Crowd
            #property BoneAnimTex texture black
            #property SIZE vector 64 32 20 1
            #property Frame vector 0 0 0 0 instanced
            #pass UniversalForward
            #cull off
            #vertex
            uniform sampler2D BoneAnimTex;
            uniform vec4 SIZE;
            {{Body}}
            void main() { gl_Position = toClip(toWorld(pose(Frame, Uv2, Position))); }
            #fragment
            out vec4 result;
            void main() { result = vec4(1.0, 1.0, 0.0, 1.0); }
            """));

        /// <summary>
        /// Takes more kinds than three as well; from the fourth on they stand where the earlier
        /// ones stand.
        /// </summary>
        public Crowd(int kinds = Kinds)
        {
            (Places, Times, meshes) = (new Matrix4x4[kinds][], new Vector4[kinds][], new Mesh[kinds]);
            for (var i = 0; i < Corners; i++)
            {
                // Lays 100 small triangles out in ten rows of ten, each with its corners at (0,
                // 0), (0, 1) and (1, 0) of its cell. Corner 35 belongs to triangle 11, so x is (1
                // + 1) * 0.004 = 0.008 and y is (1 + 0) * 0.004 = 0.004.
                Points[i] = new Vector3((i / 3 % 10 + i % 3 / 2) * 0.004f, (i / 30 + i % 3 % 2) * 0.004f, 0);
                // Two neighbouring bones for each corner, the last one paired with bone 0. The
                // weights add up to 1, so the blended matrix neither shrinks nor stretches the
                // figure.
                Weights[i] = new Vector4(i % Bones, 0.75f, (i + 1) % Bones, 0.25f);
                // Flat faces share no corners.
                Triangles[i] = i;
            }
            for (var pixel = 0; pixel < Bones * Moments * 3; pixel++)
            {
                // Writes the rows of an identity matrix: pixel % 3 is the row, and its 1 goes to
                // the column of the same number.
                Movement[pixel * 4 + pixel % 3] = (Half)1;
                // The fourth column shifts the figure by 0.001 for each moment along all three
                // axes. Pixel 135 belongs to moment 135 / 3 / 20 = 2 and gets 0.002.
                Movement[pixel * 4 + 3] = (Half)(pixel / 3 / Bones * 0.001f);
            }
            // The pixels hold numbers of a matrix, not colours, so neighbours must not be mixed.
            var texture = new Texture2D(TextureWidth, TextureHeight, TextureFormat.RgbaHalf) { Filter = TextureFilter.Point };
            texture.SetBlock(0, 0, TextureWidth, TextureHeight, MemoryMarshal.AsBytes(Movement.AsSpan()));
            texture.Apply();
            material.SetTexture("BoneAnimTex", texture);
            for (var kind = 0; kind < kinds; kind++)
            {
                var mesh = meshes[kind] = new Mesh();
                mesh.SetPositions(Points);
                mesh.SetUvs(2, Weights);
                mesh.SetTriangles(Triangles);
                (Places[kind], Times[kind]) = (new Matrix4x4[Figures], new Vector4[Figures]);
                for (var i = 0; i < Figures; i++)
                {
                    // 25 figures in a row and 20 rows for each kind, which together fill -1 to
                    // just under 1 both ways. Figure 30 of kind 1 stands at x = 5 / 12.5 - 1 =
                    // -0.6 and y = (1 + 20) / 30 - 1 = -0.3.
                    Places[kind][i] = Matrix4x4.Translate(new Vector3(i % 25 / 12.5f - 1, (i / 25 + kind % Kinds * 20) / 30f - 1, 0));
                    // Halfway between two neighbouring moments, so that the shader has to do all
                    // four bone reads. The first one stops at 28, so the second is at most 29, the
                    // last moment in the texture.
                    Times[kind][i] = new Vector4(i % (Moments - 1), i % (Moments - 1) + 1, 0.5f);
                }
            }
        }

        public void Draw()
        {
            for (var kind = 0; kind < meshes.Length; kind++)
            {
                // All kinds share one block, so each kind's times go in right before its own draw.
                block.SetVectors(Frame, Times[kind]);
                Engine.Draw.Instanced(meshes[kind], 0, material, Places[kind], Figures, block, castShadows: false);
            }
        }
    }

    internal sealed class BareCrowd
    {
        private readonly GL gl;
        private readonly uint program, target, texture;
        private readonly uint[] arrays, places;
        private readonly Crowd crowd;

        /// <summary>
        /// Records everything a draw needs in one vertex array for each kind, so that Draw only has
        /// to bind and draw. Needs a current context, and the Crowd's arrays must be filled
        /// already.
        /// </summary>
        public BareCrowd(GL gl, Crowd crowd)
        {
            (this.gl, this.crowd) = (gl, crowd);
            (arrays, places) = (new uint[crowd.Places.Length], new uint[crowd.Places.Length]);
            program = BareProgram.Make(gl,
                $$"""
                #version 330 core
                layout(location = 0) in vec3 point;
                layout(location = 1) in vec4 bones;
                layout(location = 2) in mat4 place;
                layout(location = 6) in vec4 frame;
                uniform sampler2D BoneAnimTex;
                const vec4 SIZE = vec4(64.0, 32.0, 20.0, 1.0);
                {{Body}}
                void main() { gl_Position = vec4((place * vec4(pose(frame, bones, point), 1.0)).xyz, 1.0); }
                """,
                """
                #version 330 core
                out vec4 color;
                void main() { color = vec4(1.0, 1.0, 0.0, 1.0); }
                """);
            target = RenderBench.MakeTarget(gl);
            texture = gl.GenTexture();
            gl.BindTexture(TextureTarget.Texture2D, texture);
            gl.TexImage2D<Half>(TextureTarget.Texture2D, 0, InternalFormat.Rgba16f, TextureWidth, TextureHeight, 0, PixelFormat.Rgba, PixelType.HalfFloat,
                crowd.Movement.AsSpan());
            // By default OpenGL expects smaller levels when it shrinks a texture. Only level 0 is
            // loaded, so without this filter the texture would be incomplete.
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Nearest);
            for (var kind = 0; kind < arrays.Length; kind++)
            {
                arrays[kind] = gl.GenVertexArray();
                gl.BindVertexArray(arrays[kind]);
                Fill<Vector3>(0, 3, 12, 0, crowd.Points);
                Fill<Vector4>(1, 4, 16, 0, crowd.Weights);
                places[kind] = Fill<Matrix4x4>(2, 4, 64, 1, crowd.Places[kind]);
                // A mat4 takes four slots, 2 to 5, one for each column. Fill has set the first;
                // the others point 16, 32 and 48 bytes into the same buffer, so this has to come
                // before another buffer is bound.
                for (var column = 1u; column < 4; column++)
                    Point(2 + column, 4, 64, 1, column * 16);
                Fill<Vector4>(6, 4, 16, 1, crowd.Times[kind]);
                // The vertex array remembers its index buffer, so this must happen while that
                // array is bound.
                gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
                gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, crowd.Triangles, BufferUsageARB.StaticDraw);
            }
        }

        public void Draw()
        {
            RenderBench.Begin(gl, target);
            gl.UseProgram(program);
            // No code here sets the sampler, and its default in OpenGL is unit 0, so the texture
            // goes there.
            gl.ActiveTexture(TextureUnit.Texture0);
            gl.BindTexture(TextureTarget.Texture2D, texture);
            foreach (var array in arrays)
            {
                gl.BindVertexArray(array);
                // With an index buffer bound, null means an offset of 0 into it.
                gl.DrawElementsInstanced(PrimitiveType.Triangles, Corners, DrawElementsType.UnsignedInt, null, Figures);
            }
            gl.Finish();
        }

        /// <summary>Takes all figures a step ahead, one after another.</summary>
        public void Move(float step)
        {
            for (var kind = 0; kind < places.Length; kind++)
            {
                var figures = crowd.Places[kind];
                // Changes the Crowd's own matrices in place, so its Draw shows the step too. The
                // buffer keeps its name and only gets new contents, so the vertex arrays need no
                // change.
                for (var i = 0; i < figures.Length; i++)
                    figures[i].m23 += step;
                gl.BindBuffer(BufferTargetARB.ArrayBuffer, places[kind]);
                gl.BufferData<Matrix4x4>(BufferTargetARB.ArrayBuffer, figures, BufferUsageARB.StreamDraw);
            }
        }

        /// <summary>
        /// Stride is the size of one item in bytes. A divisor of 0 goes on with each corner, 1 with
        /// each figure. The buffer stays bound afterwards, which the matrix columns rely on.
        /// </summary>
        private uint Fill<T>(uint slot, int width, uint stride, uint divisor, T[] items) where T : unmanaged
        {
            var buffer = gl.GenBuffer();
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
            gl.BufferData<T>(BufferTargetARB.ArrayBuffer, items, BufferUsageARB.StaticDraw);
            Point(slot, width, stride, divisor, 0);
            return buffer;
        }

        private void Point(uint slot, int width, uint stride, uint divisor, uint offset)
        {
            gl.EnableVertexAttribArray(slot);
            // OpenGL ties the slot to the buffer bound at this moment; offset counts bytes from
            // its start.
            gl.VertexAttribPointer(slot, width, VertexAttribPointerType.Float, false, stride, (void*)offset);
            gl.VertexAttribDivisor(slot, divisor);
        }
    }
}
