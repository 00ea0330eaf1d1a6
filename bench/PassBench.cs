/*
 * Measures what the engine adds to ten full-screen copies. CopyFeature queues one CopyPass ten
 * times in a frame, and the pass swaps its two targets after each copy, so every copy reads the
 * result of the one before. BareLoop.Draw makes the same chain with two textures and direct calls.
 * Run installs the feature in the current pipeline before the first frame, and both sides end a
 * frame with Finish, so that the work of the graphics card is counted.
 */
using System;
using Brimhold.Engine;
using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>A frame with ten full-screen passes beside the same ten draws by a loop that only calls the graphics library.</summary>
public static unsafe class PassBench
{
    /// <summary>
    /// A Repeat is 3 frames of 10 passes, so 30 copies of 921,600 pixels each.
    /// </summary>
    private const int Passes = 10, Width = 720, Height = 1280, Frames = 3, Rounds = 31;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = Width, Height = Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.ClearMode = CameraClear.Color;
        var renderer = new PipelineRenderer();
        renderer.Features.Add(new CopyFeature());
        PipelineAsset.Current = new PipelineAsset();
        PipelineAsset.Current.Renderers.Add(renderer);
        var bare = new BareLoop(Graphics.Gl);
        Measure.Ratio($"{Passes} full-screen passes", () => Repeat(() =>
        {
            host.RunFrame();
            Graphics.Gl.Finish();
        }), () => Repeat(bare.Draw), Rounds);
    }

    private static void Repeat(Action frame)
    {
        for (var i = 0; i < Frames; i++)
            frame();
    }

    /// <summary>Copies a picture to and fro.</summary>
    private sealed class CopyFeature : RenderFeature
    {
        /// <summary>
        /// The one instance is queued for all passes, since its two targets must carry over from
        /// one copy to the next.
        /// </summary>
        private readonly CopyPass pass = new();

        public override void Create()
        {
        }

        public override void AddPasses(RenderContext context)
        {
            for (var i = 0; i < Passes; i++)
                context.AddPass(pass);
        }
    }

    private sealed class CopyPass : RenderPass
    {
        private readonly Material copy = new("Hidden/Copy");
        private RenderTarget from = new(Width, Height, hasDepth: false), to = new(Width, Height, hasDepth: false);

        public override void Execute(RenderContext context)
        {
            // The next copy reads what this one wrote. Ten swaps are an even number, so each frame
            // begins with the targets in the same roles.
            context.Blit(from, to, copy);
            (from, to) = (to, from);
        }
    }

    private sealed class BareLoop
    {
        private readonly GL gl;
        private readonly uint program, array;
        private readonly uint[] textures = new uint[2], targets = new uint[2];

        public BareLoop(GL gl)
        {
            this.gl = gl;
            // The corners come from the vertex number alone: 0 to 3 give uv (0,0), (0,1), (1,0)
            // and (1,1), which become the corners of clip space, so a strip of four covers the
            // picture.
            program = BareProgram.Make(gl,
                """
                #version 330 core
                out vec2 uv;
                void main()
                {
                    uv = vec2(gl_VertexID >> 1, gl_VertexID & 1);
                    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
                }
                """,
                """
                #version 330 core
                uniform sampler2D picture;
                in vec2 uv;
                out vec4 result;
                void main() { result = texture(picture, uv); }
                """);
            // It has no attributes, but the core profile doesn't draw without a bound vertex
            // array.
            array = gl.GenVertexArray();
            for (var i = 0; i < 2; i++)
            {
                textures[i] = gl.GenTexture();
                gl.BindTexture(TextureTarget.Texture2D, textures[i]);
                gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, Width, Height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
                // The default filter wants mipmaps; with level 0 alone the texture would be
                // incomplete and couldn't be sampled properly.
                gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
                gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)TextureWrapMode.ClampToEdge);
                gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)TextureWrapMode.ClampToEdge);
                targets[i] = gl.GenFramebuffer();
                gl.BindFramebuffer(FramebufferTarget.Framebuffer, targets[i]);
                gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, textures[i], 0);
            }
        }

        public void Draw()
        {
            gl.Viewport(0, 0, Width, Height);
            // The engine draws in the same context, so its state can't be relied on here.
            gl.Disable(EnableCap.CullFace);
            gl.Disable(EnableCap.DepthTest);
            gl.Disable(EnableCap.Blend);
            gl.UseProgram(program);
            gl.BindVertexArray(array);
            // The sampler is never set and so keeps its initial value 0, which is this unit.
            gl.ActiveTexture(TextureUnit.Texture0);
            for (var i = 0; i < Passes; i++)
            {
                // Pass 0 draws to target 0 and reads texture 1, pass 1 the other way round; a
                // texture is never read while it is drawn to.
                gl.BindFramebuffer(FramebufferTarget.Framebuffer, targets[i & 1]);
                gl.BindTexture(TextureTarget.Texture2D, textures[~i & 1]);
                gl.DrawArrays(PrimitiveType.TriangleStrip, 0, 4);
            }
            gl.Finish();
        }
    }
}
