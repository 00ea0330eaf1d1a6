/*
 * Measures render features against plain OpenGL draws of equal size and texture reads. Run sets up
 * one camera and one pipeline renderer, and Compare adds a feature ten times to that renderer's
 * list, times three frames and empties the list again. The other side renders the same three
 * frames without features and then runs BareDraws thirty times. The feature list is shared by all
 * comparisons, so each must leave it empty for the next. The last comparison times features that
 * are switched off against an empty list.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>
/// The client's passes over a whole picture, each ten times in a frame, beside a loop that only calls the graphics library and draws
/// pictures of the same sizes with the same number of looks at a texture. What is switched off is compared with what isn't there.
/// </summary>
public static unsafe class FeatureBench
{
    private const int Times = 10, Width = 720, Height = 1280, Rounds = 21;
    /// <summary>
    /// A quarter of each side gives 180 by 320, which is a sixteenth of the pixels.
    /// </summary>
    private const int SmallWidth = Width / 4, SmallHeight = Height / 4;

    /// <summary>
    /// Set by Run before anything is measured, because Frames reads it. The using declaration in
    /// Run owns and disposes the engine.
    /// </summary>
    private static EngineHost host = null!;

    public static void Run()
    {
        using var engine = host = new EngineHost(new HostOptions { Width = Width, Height = Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.ClearMode = CameraClear.Color;
        // This stays on for both sides of every comparison, so the depth texture cancels out of
        // the difference.
        PipelineAsset.Current = new PipelineAsset { DepthTexture = true };
        PipelineAsset.Current.Renderers.Add(new PipelineRenderer());

        var blur = new Material("Hidden/OffsetBlur");
        // Six draws: one small with 1 look, four small with 7, one full with 1. That makes 29
        // looks at 57,600 pixels and one at 921,600, together 2,592,000 texture reads per blur.
        Draw[] blurred = [new(SmallWidth, SmallHeight, 1), .. Enumerable.Repeat(new Draw(SmallWidth, SmallHeight, 7), 4), new(Width, Height, 1)];
        Compare("blur", new SceneBlurFeature { settings = { m_Material = blur } }, blurred);
        Compare("fog", new DistanceFogFeature { settings = { fogMaterial = new Material("Hidden/Copy") } }, new(Width, Height, 1), new(Width, Height, 1));
        Compare("what bends the picture", new DistortRendererFeature { settings = { IsOnlyShowOpaque = false } }, new Draw(Width / 2, Height / 2, 1));
        // A layer has colours, its distances as colours, and a depth.
        Compare("a layer of glass", new DepthPeelingFeature { settings = { m_Material = new Material("Hidden/PeeledLayers"), PassCount = 1 } },
            new(Width, Height, 0), new(Width, Height, 0), new(Width, Height, 0), new(Width, Height, 2));
        var smoke = new BlitRTFeature { material = new Material("Hidden/HalfSizeLayer") };

        // The two features are measured as a pair, in this order. Their counterpart is a clear at
        // half the size and a full draw with 4 looks.
        Compare("smoke at half the size", [new RTScaleObjectRender(), smoke], new(Width / 2, Height / 2, 0), new(Width, Height, 4));

        RenderFeature[] all =
        [
            new SceneBlurFeature(), new UIBlurFeature(), new DistanceFogFeature(), new DepthFogFeature(), new DistortRendererFeature(),
            new DepthPeelingFeature(), new FurRendererFeature(), new RTScaleObjectRender(), new BlitRTFeature(),
        ];
        foreach (var feature in all)
            feature.Active = false;
        var features = PipelineAsset.Current.Renderers[0].Features;
        // Here the nine features are added once, not ten times, and removed inside the timed
        // action, so the other side finds an empty list.
        Measure.Ratio($"{all.Length} features that are off", () =>
        {
            features.AddRange(all);
            Frames();
            features.Clear();
        }, Frames, Rounds);
    }

    private static void Compare(string name, RenderFeature feature, params Draw[] draws) => Compare(name, [feature], draws);

    private static void Compare(string name, RenderFeature[] features, params Draw[] draws)
    {
        var present = PipelineAsset.Current.Renderers[0].Features;
        // The GL objects are made before the timing starts and deleted when the method returns, so
        // neither is measured.
        using var bare = new BareDraws(Graphics.Gl, draws);
        Measure.Ratio($"{Times} times {name}", () =>
        {
            // Ten copies in the list times the three frames of Frames make 30 passes, the same
            // number as the bare loop's Times * 3.
            for (var i = 0; i < Times; i++)
                present.AddRange(features);
            Frames();
            present.Clear();
        }, () =>
        {
            // The rest of the frame is the same for both.
            Frames();
            for (var i = 0; i < Times * 3; i++)
                bare.Run();
            // Frames has already waited for its own work. This second wait includes the bare
            // draws, which would otherwise be timed only for being issued.
            Graphics.Gl.Finish();
        }, Rounds);
    }

    private static void Frames()
    {
        for (var i = 0; i < 3; i++)
            host.RunFrame();
        // Waits until the graphics card is done, so the time covers the drawing and not just the
        // queuing of commands.
        Graphics.Gl.Finish();
    }

    /// <summary>A rectangle over a whole target; without looks the target is only cleared.</summary>
    private readonly record struct Draw(int Width, int Height, int Looks);

    private sealed class BareDraws : IDisposable
    {
        private readonly GL gl;
        private readonly (Draw Size, uint Program, uint Texture, uint Target)[] steps;
        /// <summary>
        /// The vertex array holds no attributes, but the core profile refuses to draw without one
        /// bound. The picture is what the first draw reads.
        /// </summary>
        private readonly uint array, picture;

        public BareDraws(GL gl, Draw[] draws)
        {
            // The field must be set before the steps are made, because Program and Allocate use it
            // and not the parameter.
            this.gl = gl;
            array = gl.GenVertexArray();
            steps = Array.ConvertAll(draws, d => (d, Program(d.Looks), gl.GenTexture(), gl.GenFramebuffer()));
            picture = gl.GenTexture();
            Allocate(picture, Width, Height);
            foreach (var (size, _, texture, target) in steps)
            {
                Allocate(texture, size.Width, size.Height);
                gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
                gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, texture, 0);
            }
        }

        public void Run()
        {
            // The engine's frame may leave these on, and each could drop or blend pixels that the
            // count of looks assumes are written.
            gl.Disable(EnableCap.CullFace);
            gl.Disable(EnableCap.DepthTest);
            gl.Disable(EnableCap.Blend);
            gl.BindVertexArray(array);
            gl.ActiveTexture(TextureUnit.Texture0);
            var source = picture;
            foreach (var (size, program, texture, target) in steps)
            {
                gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
                // Targets differ in size, so the viewport has to follow each of them for the
                // rectangle to cover it exactly.
                gl.Viewport(0, 0, (uint)size.Width, (uint)size.Height);
                if (size.Looks == 0)
                {
                    // A clear leaves source as it was, so the next draw doesn't read the cleared
                    // target but the last drawn one, or the picture if there was none.
                    gl.Clear(ClearBufferMask.ColorBufferBit);
                    continue;
                }
                gl.UseProgram(program);
                gl.BindTexture(TextureTarget.Texture2D, source);
                gl.DrawArrays(PrimitiveType.TriangleStrip, 0, 4);
                // Each draw reads what the one before wrote. As every step has its own texture,
                // none reads the target it is drawing to.
                source = texture;
            }
        }

        public void Dispose()
        {
            foreach (var (_, program, texture, target) in steps)
            {
                gl.DeleteProgram(program);
                gl.DeleteTexture(texture);
                gl.DeleteFramebuffer(target);
            }
            gl.DeleteTexture(picture);
            gl.DeleteVertexArray(array);
        }

        private void Allocate(uint texture, int width, int height)
        {
            gl.BindTexture(TextureTarget.Texture2D, texture);
            // The null pointer reserves storage without uploading pixels.
            gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, (uint)width, (uint)height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
            // The default filter expects mipmaps. With only level 0 present the texture would be
            // incomplete and couldn't be sampled.
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)TextureWrapMode.ClampToEdge);
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)TextureWrapMode.ClampToEdge);
        }

        /// <summary>
        /// The vertex shader needs no buffer: the IDs 0 to 3 give (0,0), (0,1), (1,0) and (1,1), a
        /// strip over the whole target. The fragment shader averages its looks, each 0.004 further
        /// right, so 7 looks weigh a seventh each and reach 0.024. Steps that only clear get a
        /// program too, and Math.Max keeps their weight from being a division by zero.
        /// </summary>
        private uint Program(int looks) => BareProgram.Make(gl,
            """
            #version 330 core
            out vec2 uv;
            void main()
            {
                uv = vec2(gl_VertexID >> 1, gl_VertexID & 1);
                gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
            }
            """,
            $$"""
            #version 330 core
            uniform sampler2D picture;
            in vec2 uv;
            out vec4 result;
            void main()
            {
                result = vec4(0.0);
                for (int i = 0; i < {{looks}}; i++)
                    result += texture(picture, uv + vec2(0.004 * float(i), 0.0)) * {{1f / Math.Max(1, looks)}};
            }
            """);
    }
}
