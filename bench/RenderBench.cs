/*
 * Measures three ways to draw through the engine, each against bare calls that give a comparable
 * picture: squares by instanced draws, the same squares as objects, and labels whose quads are
 * packed into matrices. Run needs this order, because the objects stay in the scene once made. It
 * then destroys its camera, and MeasureLabels adds one that shows no objects and draws the labels
 * from a handler when the camera has finished. Labels owns the data that BareLabels uploads too,
 * while Begin and MakeTarget give both bare loops the same kind of target and starting state.
 */
using System;
using Brimhold.Engine;
using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>
/// 10,000 small squares, and 8,000 labels of nine quads with data of their own: a frame through the engine beside one of a loop
/// that only calls the graphics library.
/// </summary>
public static unsafe class RenderBench
{
    internal const int Width = 720, Height = 1280;

    /// <summary>
    /// Rows is also the number of columns, so Squares has to be Rows * Rows; Squares / PerCall
    /// gives the 10 draws.
    /// </summary>
    private const int Squares = 10000, Rows = 100, PerCall = 1000, Frames = 10, Rounds = 41;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = Width, Height = Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        // Half the height is 50 units and the aspect is 1, so the grid of 100 by 100 fills the
        // picture, as the division by 50 does in BareLoop's shader.
        camera.OrthographicSize = Rows / 2f;
        camera.Aspect = 1;
        camera.ClearMode = CameraClear.Color;
        camera.Transform.Position = new Vector3(0, 0, -10);
        var material = new Material("Unlit/Color");
        material.SetColor("_Color", Color.Yellow);
        var places = new Matrix4x4[Squares / PerCall][];
        // Square 2345 becomes entry 345 of part 2; a part is made when its first square comes.
        for (var i = 0; i < Squares; i++)
            (places[i / PerCall] ??= new Matrix4x4[PerCall])[i % PerCall] = Place(i);
        var bare = new BareLoop(Graphics.Gl);

        Measure.Ratio("10,000 squares by 10 draws", () => Repeat(() =>
        {
            foreach (var part in places)
                Draw.Instanced(Mesh.Quad, 0, material, part, PerCall, castShadows: false);
            Finish(host);
        }), () => Repeat(bare.Draw), Rounds);
        // The objects are made only now, or they would have been drawn in the first comparison as
        // well.
        for (var i = 0; i < Squares; i++)
        {
            var square = new GameObject("Square");
            square.Transform.Position = Place(i).Position;
            square.Transform.LocalScale = new Vector3(0.5f, 0.5f, 1);
            square.AddComponent<MeshFilter>().Mesh = Mesh.Quad;
            square.AddComponent<MeshRenderer>().SharedMaterial = material;
        }
        Measure.Ratio("10,000 squares as objects", () => Repeat(() => Finish(host)), () => Repeat(bare.Draw), Rounds);
        // Without this camera the squares are left in the scene but no longer drawn, since the
        // next camera has a culling mask of 0.
        EngineObject.DestroyNow(camera.GameObject);
        MeasureLabels(host);
    }

    private static void MeasureLabels(EngineHost host)
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.CullingMask, camera.ClearMode, camera.Background) = (true, 0, CameraClear.Color, Color.Black);
        var labels = new Labels();
        var list = CommandList.Take("Labels");
        RenderContext.CameraFinished += (context, _) =>
        {
            // The one list is used for all frames, so without Clear the draws of earlier frames
            // would pile up.
            list.Clear();
            // With both matrices the identity, the places of the labels are clip space coordinates
            // already.
            list.SetViewProjection(Matrix4x4.Identity, Matrix4x4.Identity);
            labels.Record(list);
            context.Run(list);
        };
        var bare = new BareLabels(Graphics.Gl, labels);
        Measure.Ratio("8,000 labels", () => Repeat(() => Finish(host)), () => Repeat(bare.Draw), Rounds);
        // The handler keeps using the list, so it goes back only after the last measured frame.
        list.Return();
    }

    private static void Repeat(Action frame)
    {
        for (var i = 0; i < Frames; i++)
            frame();
    }

    private static void Finish(EngineHost host)
    {
        host.RunFrame();
        Graphics.Gl.Finish();
    }

    /// <summary>
    /// Centres lie one unit apart around the origin, and squares half a unit wide leave gaps
    /// between them. Number 1234 is column 34 of row 12, at (-15.5, -37.5).
    /// </summary>
    private static Matrix4x4 Place(int i) =>
        Matrix4x4.TRS(new Vector3(i % Rows - Rows / 2f + 0.5f, i / Rows - Rows / 2f + 0.5f, 0), Quaternion.Identity, new Vector3(0.5f, 0.5f, 1));

    /// <summary>Each copy is nine quads, whose corners and sizes are pairs of halves in its own matrices.</summary>
    private sealed class Labels
    {
        public const int Count = 8000, Quads = 9;

        /// <summary>
        /// Only Places holds transforms. First and Second use a matrix as room for 16 packed pairs,
        /// one for each quad: its corner in First and its size in Second.
        /// </summary>
        public readonly Matrix4x4[] Places = new Matrix4x4[Count], First = new Matrix4x4[Count], Second = new Matrix4x4[Count];
        public readonly Vector3[] Corners = new Vector3[Quads * 4];
        public readonly int[] Triangles = new int[Quads * 6];
        private readonly MaterialBlock block = new();
        private readonly Mesh mesh = new();
        /// <summary>
        /// The shader finds a quad's pair by column and component: quad 6 reads column 6 &gt;&gt; 2
        /// = 1, component 6 &amp; 3 = 2.
        /// </summary>
        private readonly Material material = new(Engine.Shader.FromText("""
            #shader Bench/Labels
            #property _Param1 matrix instanced
            #property _Param2 matrix instanced
            #pass UniversalForward
            #cull off
            #depth test always write off
            #vertex
            void main()
            {
                int quad = int(Position.z);
                vec2 at = halves(_Param1Bits(quad >> 2)[quad & 3]) + halves(_Param2Bits(quad >> 2)[quad & 3]) * Position.xy;
                gl_Position = toClip(toWorld(vec3(at, 0.0)));
            }
            #fragment
            out vec4 result;
            void main() { result = vec4(1.0, 1.0, 0.0, 1.0); }
            """));

        public Labels()
        {
            // X and Y name the corner of a unit square and Z carries the number of the quad to the
            // shader: corner 26 is (1, 1, 6).
            for (var i = 0; i < Corners.Length; i++)
                Corners[i] = new Vector3(i % 4 / 2, i % 4 is 1 or 2 ? 1 : 0, i / 4);
            for (var i = 0; i < Triangles.Length; i++)
                Triangles[i] = i / 6 * 4 + (i % 6) switch { 0 or 5 => 0, 1 => 1, 2 or 3 => 2, _ => 3 };
            mesh.SetPositions(Corners);
            mesh.SetTriangles(Triangles);
            // Sixteen floats are the 64 bytes of one matrix. Nine are filled for each label, and
            // the rest aren't read by the shaders.
            Span<float> corners = stackalloc float[16], sizes = stackalloc float[16];
            for (var i = 0; i < Count; i++)
            {
                // Labels stand in 80 columns and 100 rows over clip space: number 4040 is column
                // 40 of row 50, at (0, 0).
                Places[i] = Matrix4x4.TRS(new Vector3(i % 80 / 40f - 1, i / 80 / 50f - 1, 0), Quaternion.Identity, new Vector3(0.002f, 0.002f, 1));
                for (var quad = 0; quad < Quads; quad++)
                    (corners[quad], sizes[quad]) = (Pack(quad, 0), Pack(0.8f, 2));
                // The matrix is copied out of the span, which the next label fills again.
                First[i] = System.Runtime.InteropServices.MemoryMarshal.Cast<float, Matrix4x4>(corners)[0];
                Second[i] = System.Runtime.InteropServices.MemoryMarshal.Cast<float, Matrix4x4>(sizes)[0];
            }
        }

        public void Record(CommandList list)
        {
            // The blocks are set again for each frame, as BareLabels uploads its data again for
            // each draw.
            block.SetMatrices("_Param1", First);
            block.SetMatrices("_Param2", Second);
            list.DrawInstanced(mesh, 0, material, 0, Places, Count, block);
        }

        /// <summary>
        /// The first number goes to the upper 16 bits and the second to the lower: (1, 0) becomes
        /// 0x3C000000. The float only carries these bits and has no meaning as a number.
        /// </summary>
        private static float Pack(float x, float y) =>
            BitConverter.UInt32BitsToSingle((uint)BitConverter.HalfToUInt16Bits((Half)x) << 16 | BitConverter.HalfToUInt16Bits((Half)y));
    }

    /// <summary>The same data in instanced attributes, sent anew for each frame, and one draw.</summary>
    private sealed class BareLabels
    {
        private readonly GL gl;
        private readonly Labels labels;
        /// <summary>
        /// One buffer, data, holds the places, the corners and the sizes one after another, each
        /// part Count * 64 bytes long.
        /// </summary>
        private readonly uint program, array, data, target;

        public BareLabels(GL gl, Labels labels)
        {
            (this.gl, this.labels) = (gl, labels);
            // half16 moves the bits of a half into a float and corrects the exponent by a factor
            // of 2^112, the difference of the biases 127 and 15. So 0x3C00 becomes 2^-112 and then
            // 1.
            program = BareProgram.Make(gl,
                """
                #version 330 core
                layout(location = 0) in vec3 corner;
                layout(location = 1) in mat4 place;
                layout(location = 5) in uvec4 corners[4];
                layout(location = 9) in uvec4 sizes[4];
                float half16(uint bits) { return uintBitsToFloat((bits & 0x8000u) << 16 | (bits & 0x7FFFu) << 13) * 5.192296858534828e33; }
                vec2 halves(uint bits) { return vec2(half16(bits >> 16), half16(bits)); }
                void main()
                {
                    int quad = int(corner.z);
                    uvec4 at = quad < 4 ? corners[0] : quad < 8 ? corners[1] : corners[2], size = quad < 4 ? sizes[0] : quad < 8 ? sizes[1] : sizes[2];
                    gl_Position = place * vec4(halves(at[quad & 3]) + halves(size[quad & 3]) * corner.xy, 0.0, 1.0);
                }
                """,
                """
                #version 330 core
                out vec4 color;
                void main() { color = vec4(1.0, 1.0, 0.0, 1.0); }
                """);
            target = MakeTarget(gl);
            array = gl.GenVertexArray();
            gl.BindVertexArray(array);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, gl.GenBuffer());
            gl.BufferData<Vector3>(BufferTargetARB.ArrayBuffer, labels.Corners, BufferUsageARB.StaticDraw);
            gl.EnableVertexAttribArray(0);
            gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, 0, null);
            gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
            gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, labels.Triangles, BufferUsageARB.StaticDraw);
            data = gl.GenBuffer();
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, data);
            for (var slot = 1u; slot < 13; slot++)
            {
                // Four slots make one matrix, a column of 16 bytes each. Slot 7 is column 2 of the
                // second part, at 512,000 + 32 bytes.
                var at = (void*)((slot - 1) / 4 * Labels.Count * 64 + (slot - 1) % 4 * 16);
                gl.EnableVertexAttribArray(slot);
                // Slots from 5 on are packed bits and need the integer call; the other would turn
                // them into floats by value.
                if (slot < 5)
                    gl.VertexAttribPointer(slot, 4, VertexAttribPointerType.Float, false, 64, at);
                else
                    gl.VertexAttribIPointer(slot, 4, VertexAttribIType.UnsignedInt, 64, at);
                // The slot advances once for each label, not for each corner.
                gl.VertexAttribDivisor(slot, 1);
            }
        }

        public void Draw()
        {
            Begin(gl, target);
            // Begin has switched the depth test on, but the labels of the engine neither test nor
            // write depth.
            gl.Disable(EnableCap.DepthTest);
            gl.UseProgram(program);
            gl.BindVertexArray(array);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, data);
            // Fresh storage of 192 bytes a label, three matrices, lets the driver leave the old
            // one to a draw that may still use it. The three uploads then fill it at the offsets
            // set in the constructor.
            gl.BufferData(BufferTargetARB.ArrayBuffer, Labels.Count * 192, null, BufferUsageARB.StreamDraw);
            gl.BufferSubData<Matrix4x4>(BufferTargetARB.ArrayBuffer, 0, labels.Places);
            gl.BufferSubData<Matrix4x4>(BufferTargetARB.ArrayBuffer, Labels.Count * 64, labels.First);
            gl.BufferSubData<Matrix4x4>(BufferTargetARB.ArrayBuffer, Labels.Count * 128, labels.Second);
            gl.DrawElementsInstanced(PrimitiveType.Triangles, (uint)labels.Triangles.Length, DrawElementsType.UnsignedInt, null, Labels.Count);
            gl.Finish();
        }
    }

    /// <summary>
    /// Sets all the state it relies on, because the engine's frames run in the same context and may
    /// leave it otherwise.
    /// </summary>
    internal static void Begin(GL gl, uint target)
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
        gl.Viewport(0, 0, Width, Height);
        gl.Disable(EnableCap.CullFace);
        gl.Enable(EnableCap.DepthTest);
        // Clearing depth obeys this mask, so it has to be on before Clear.
        gl.DepthMask(true);
        gl.ClearColor(0, 0, 0, 1);
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit);
    }

    /// <summary>
    /// Gives a framebuffer of Width by Height with colour and depth-stencil, and leaves it bound;
    /// Attach works on the bound framebuffer.
    /// </summary>
    internal static uint MakeTarget(GL gl)
    {
        var target = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
        Attach(FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8);
        Attach(FramebufferAttachment.DepthStencilAttachment, InternalFormat.Depth24Stencil8);
        return target;

        void Attach(FramebufferAttachment place, InternalFormat format)
        {
            var buffer = gl.GenRenderbuffer();
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, format, Width, Height);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, buffer);
        }
    }

    /// <summary>The same picture with nothing around it: one buffer that never changes and one draw.</summary>
    private sealed class BareLoop
    {
        private readonly GL gl;
        private readonly uint target, program, array;

        public BareLoop(GL gl)
        {
            this.gl = gl;
            target = MakeTarget(gl);
            // The shader scales a corner, moves it to its place and divides by 50: the lower left
            // of square 0 is -0.25 - 49.5 = -49.75, so -0.995 in clip space.
            program = BareProgram.Make(gl,
                """
                #version 330 core
                layout(location = 0) in vec2 corner;
                layout(location = 1) in vec4 place;
                void main() { gl_Position = vec4((corner * place.zw + place.xy) / 50.0, 0.0, 1.0); }
                """,
                """
                #version 330 core
                out vec4 color;
                void main() { color = vec4(1.0, 1.0, 0.0, 1.0); }
                """);
            array = gl.GenVertexArray();
            gl.BindVertexArray(array);
            Fill(0, 2, [-0.5f, -0.5f, -0.5f, 0.5f, 0.5f, 0.5f, 0.5f, -0.5f]);
            var places = new float[Squares * 4];
            // m03 and m13 are the X and Y of the translation, so the centres are the same as the
            // engine's.
            for (var i = 0; i < Squares; i++)
                (places[i * 4], places[i * 4 + 1], places[i * 4 + 2], places[i * 4 + 3]) = (Place(i).m03, Place(i).m13, 0.5f, 0.5f);
            Fill(1, 4, places);
            gl.VertexAttribDivisor(1, 1);
            gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
            // The indices are ushort, which has to agree with UnsignedShort in Draw.
            gl.BufferData<ushort>(BufferTargetARB.ElementArrayBuffer, [0, 1, 2, 2, 3, 0], BufferUsageARB.StaticDraw);
        }

        /// <summary>
        /// Nothing is uploaded here: six indices are drawn 10,000 times from buffers filled once.
        /// </summary>
        public void Draw()
        {
            Begin(gl, target);
            gl.UseProgram(program);
            gl.BindVertexArray(array);
            gl.DrawElementsInstanced(PrimitiveType.Triangles, 6, DrawElementsType.UnsignedShort, null, Squares);
            gl.Finish();
        }

        /// <summary>
        /// Puts the numbers into a new buffer and ties it to the slot of the bound vertex array,
        /// which must therefore be bound before. A stride of 0 means tightly packed.
        /// </summary>
        private void Fill(uint slot, int width, float[] numbers)
        {
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, gl.GenBuffer());
            gl.BufferData<float>(BufferTargetARB.ArrayBuffer, numbers, BufferUsageARB.StaticDraw);
            gl.EnableVertexAttribArray(slot);
            gl.VertexAttribPointer(slot, width, VertexAttribPointerType.Float, false, 0, null);
        }
    }
}
