using System;
using Brimhold.Engine;
using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>10,000 small squares: a frame through the engine beside one of a loop that only calls the graphics library.</summary>
public static unsafe class RenderBench
{
    private const int Squares = 10000, Rows = 100, PerCall = 1000, Width = 720, Height = 1280, Frames = 10, Rounds = 41;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = Width, Height = Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = Rows / 2f;
        camera.Aspect = 1;
        camera.ClearMode = CameraClear.Color;
        camera.Transform.Position = new Vector3(0, 0, -10);
        var material = new Material("Unlit/Color");
        material.SetColor("_Color", Color.Yellow);
        var places = new Matrix4x4[Squares / PerCall][];
        for (var i = 0; i < Squares; i++)
            (places[i / PerCall] ??= new Matrix4x4[PerCall])[i % PerCall] = Place(i);
        var bare = new BareLoop(Graphics.Gl);

        Measure.Ratio("10,000 squares by 10 draws", () => Repeat(() =>
        {
            foreach (var part in places)
                Draw.Instanced(Mesh.Quad, 0, material, part, PerCall, castShadows: false);
            Finish(host);
        }), () => Repeat(bare.Draw), Rounds);
        for (var i = 0; i < Squares; i++)
        {
            var square = new GameObject("Square");
            square.Transform.Position = Place(i).Position;
            square.Transform.LocalScale = new Vector3(0.5f, 0.5f, 1);
            square.AddComponent<MeshFilter>().Mesh = Mesh.Quad;
            square.AddComponent<MeshRenderer>().SharedMaterial = material;
        }
        Measure.Ratio("10,000 squares as objects", () => Repeat(() => Finish(host)), () => Repeat(bare.Draw), Rounds);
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

    private static Matrix4x4 Place(int i) =>
        Matrix4x4.TRS(new Vector3(i % Rows - Rows / 2f + 0.5f, i / Rows - Rows / 2f + 0.5f, 0), Quaternion.Identity, new Vector3(0.5f, 0.5f, 1));

    /// <summary>The same picture with nothing around it: one buffer that never changes and one draw.</summary>
    private sealed class BareLoop
    {
        private readonly GL gl;
        private readonly uint target, program, array;

        public BareLoop(GL gl)
        {
            this.gl = gl;
            target = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
            Attach(FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8);
            Attach(FramebufferAttachment.DepthStencilAttachment, InternalFormat.Depth24Stencil8);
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
            for (var i = 0; i < Squares; i++)
                (places[i * 4], places[i * 4 + 1], places[i * 4 + 2], places[i * 4 + 3]) = (Place(i).m03, Place(i).m13, 0.5f, 0.5f);
            Fill(1, 4, places);
            gl.VertexAttribDivisor(1, 1);
            gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
            gl.BufferData<ushort>(BufferTargetARB.ElementArrayBuffer, [0, 1, 2, 2, 3, 0], BufferUsageARB.StaticDraw);
        }

        public void Draw()
        {
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
            gl.Viewport(0, 0, Width, Height);
            gl.Disable(EnableCap.CullFace);
            gl.Enable(EnableCap.DepthTest);
            gl.DepthMask(true);
            gl.ClearColor(0, 0, 0, 1);
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit);
            gl.UseProgram(program);
            gl.BindVertexArray(array);
            gl.DrawElementsInstanced(PrimitiveType.Triangles, 6, DrawElementsType.UnsignedShort, null, Squares);
            gl.Finish();
        }

        private void Attach(FramebufferAttachment place, InternalFormat format)
        {
            var buffer = gl.GenRenderbuffer();
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, format, Width, Height);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, buffer);
        }

        private void Fill(uint slot, int width, float[] numbers)
        {
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, gl.GenBuffer());
            gl.BufferData<float>(BufferTargetARB.ArrayBuffer, numbers, BufferUsageARB.StaticDraw);
            gl.EnableVertexAttribArray(slot);
            gl.VertexAttribPointer(slot, width, VertexAttribPointerType.Float, false, 0, null);
        }
    }
}
