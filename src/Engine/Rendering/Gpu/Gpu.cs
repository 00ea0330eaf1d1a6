using System;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>
/// The graphics library with a memory of its state, so that setting what is already set costs no call.
/// Code that calls the library past this class ends with <see cref="Forget"/>.
/// </summary>
internal static class Gpu
{
    private const int Units = 16, EditUnit = 13;
    private const uint Unknown = uint.MaxValue;

    private static readonly uint[] bound = new uint[Units];
    private static GL? known;
    private static RenderState state;
    /// <summary>OpenGL 4.3 or later, for what only helps.</summary>
    private static bool isRecent;
    private static bool stateKnown;
    private static uint program, vertexArray, framebuffer;
    private static int activeUnit;
    private static (int X, int Y, int Width, int Height) viewport;

    public static GL Gl
    {
        get
        {
            var gl = Graphics.Gl;
            if (!ReferenceEquals(known, gl))
                Prepare(gl);
            return gl;
        }
    }

    /// <summary>Counts the windows that the process has had: a new one starts with empty graphics memory.</summary>
    public static int Generation { get; private set; } = 1;

    /// <summary>Whether one call can draw copies from the middle of the instance stream.</summary>
    public static bool HasBaseInstance { get; set; }

    public static int MaxBufferTexels { get; private set; }

    public static int MaxSamples { get; private set; }

    /// <summary>Draw calls since the frame began.</summary>
    public static int DrawCalls { get; set; }

    private static void Prepare(GL gl)
    {
        if (known is not null)
            Generation++;
        known = gl;
        SoftwareRenderer.Notice(gl);
        var version = gl.GetInteger(GetPName.MajorVersion) * 10 + gl.GetInteger(GetPName.MinorVersion);
        HasBaseInstance = version >= 42 || gl.IsExtensionPresent("GL_ARB_base_instance");
        isRecent = version >= 43;
        MaxBufferTexels = gl.GetInteger(GetPName.MaxTextureBufferSize);
        MaxSamples = gl.GetInteger(GLEnum.MaxSamples);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gl.Enable(EnableCap.TextureCubeMapSeamless);
        // What a mesh without the attribute gives to the shader.
        gl.VertexAttrib4((uint)VertexSlot.Color, 1f, 1f, 1f, 1f);
        gl.VertexAttrib4((uint)VertexSlot.Normal, 0f, 1f, 0f, 0f);
        gl.VertexAttrib4((uint)VertexSlot.Tangent, 1f, 0f, 0f, 1f);
        Forget();
    }

    /// <summary>The window goes away, and with it all graphics memory.</summary>
    public static void Close()
    {
        if (known is null)
            return;
        known = null;
        Generation++;
        Forget();
    }

    /// <summary>Sets everything anew at its next use.</summary>
    public static void Forget()
    {
        stateKnown = false;
        program = vertexArray = framebuffer = Unknown;
        activeUnit = -1;
        viewport = default;
        Array.Fill(bound, Unknown);
    }

    public static void UseProgram(uint id)
    {
        if (program == id)
            return;
        program = id;
        Gl.UseProgram(id);
    }

    public static void BindVertexArray(uint id)
    {
        if (vertexArray == id)
            return;
        vertexArray = id;
        Gl.BindVertexArray(id);
    }

    public static void BindFramebuffer(uint id)
    {
        if (framebuffer == id)
            return;
        framebuffer = id;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, id);
    }

    public static void BindTexture(int unit, TextureTarget target, uint id)
    {
        if (bound[unit] == id)
            return;
        ActiveUnit(unit);
        bound[unit] = id;
        Gl.BindTexture(target, id);
    }

    /// <summary>Makes a texture the one that calls change, and leaves those alone that a shader is about to read.</summary>
    public static void EditTexture(TextureTarget target, uint id)
    {
        BindTexture(EditUnit, target, id);
        ActiveUnit(EditUnit);
    }

    private static void ActiveUnit(int unit)
    {
        if (activeUnit == unit)
            return;
        activeUnit = unit;
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
    }

    public static void Viewport(int x, int y, int width, int height)
    {
        if (viewport == (x, y, width, height))
            return;
        viewport = (x, y, width, height);
        Gl.Viewport(x, y, (uint)width, (uint)height);
    }

    public static void ForgetProgram(uint id)
    {
        if (program == id)
            program = Unknown;
    }

    public static void ForgetVertexArray(uint id)
    {
        if (vertexArray == id)
            vertexArray = Unknown;
    }

    public static void ForgetFramebuffer(uint id)
    {
        if (framebuffer == id)
            framebuffer = Unknown;
    }

    /// <summary>Goes back to the target that was current before others were bound past this class.</summary>
    public static void BindFramebufferAgain()
    {
        if (framebuffer != Unknown)
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
    }

    // The library unbinds a texture that it deletes, and may give its name to the next one.
    public static void ForgetTexture(uint id)
    {
        for (var i = 0; i < Units; i++)
        {
            if (bound[i] == id)
                bound[i] = Unknown;
        }
    }

    public static void Apply(in RenderState next)
    {
        if (stateKnown && state.Equals(next))
            return;
        var gl = Gl;
        var all = !stateKnown;
        ApplyBlend(gl, next, all);
        ApplyDepth(gl, next, all);
        if (all || next.ColorMask != state.ColorMask)
            gl.ColorMask((next.ColorMask & 8) != 0, (next.ColorMask & 4) != 0, (next.ColorMask & 2) != 0, (next.ColorMask & 1) != 0);
        if (all || next.Cull != state.Cull)
        {
            Switch(gl, EnableCap.CullFace, next.Cull != CullMode.Off);
            if (next.Cull != CullMode.Off)
                gl.CullFace(next.Cull == CullMode.Front ? TriangleFace.Front : TriangleFace.Back);
        }
        ApplyStencil(gl, next, all);
        state = next;
        stateKnown = true;
    }

    private static void ApplyBlend(GL gl, in RenderState next, bool all)
    {
        if (all || next.Blends != state.Blends)
            Switch(gl, EnableCap.Blend, next.Blends);
        // Always set, so that the memory of the factors is true even while blending is off.
        if (all || next.BlendSource != state.BlendSource || next.BlendTarget != state.BlendTarget
            || next.BlendSourceAlpha != state.BlendSourceAlpha || next.BlendTargetAlpha != state.BlendTargetAlpha)
        {
            gl.BlendFuncSeparate(Factor(next.BlendSource), Factor(next.BlendTarget),
                Factor(next.BlendSourceAlpha), Factor(next.BlendTargetAlpha));
        }
    }

    private static void ApplyDepth(GL gl, in RenderState next, bool all)
    {
        if (all || next.DepthTest != state.DepthTest || next.DepthWrite != state.DepthWrite)
        {
            // A switched-off test would also switch off writing.
            var test = next.DepthTest == CompareFunction.Disabled ? CompareFunction.Always : next.DepthTest;
            Switch(gl, EnableCap.DepthTest, test != CompareFunction.Always || next.DepthWrite);
            gl.DepthFunc((DepthFunction)Compare(test));
            gl.DepthMask(next.DepthWrite);
        }
        if (all || next.OffsetFactor != state.OffsetFactor || next.OffsetUnits != state.OffsetUnits)
        {
            Switch(gl, EnableCap.PolygonOffsetFill, next.OffsetFactor != 0 || next.OffsetUnits != 0);
            gl.PolygonOffset(next.OffsetFactor, next.OffsetUnits);
        }
    }

    private static void ApplyStencil(GL gl, in RenderState next, bool all)
    {
        if (all || next.UsesStencil != state.UsesStencil)
            Switch(gl, EnableCap.StencilTest, next.UsesStencil);
        if (all || next.StencilTest != state.StencilTest || next.StencilReference != state.StencilReference
            || next.StencilReadMask != state.StencilReadMask)
        {
            var test = next.StencilTest == CompareFunction.Disabled ? CompareFunction.Always : next.StencilTest;
            gl.StencilFunc((StencilFunction)Compare(test), next.StencilReference, next.StencilReadMask);
        }
        if (all || next.StencilPass != state.StencilPass || next.StencilFail != state.StencilFail
            || next.StencilDepthFail != state.StencilDepthFail)
            gl.StencilOp(Operation(next.StencilFail), Operation(next.StencilDepthFail), Operation(next.StencilPass));
        if (all || next.StencilWriteMask != state.StencilWriteMask)
            gl.StencilMask(next.StencilWriteMask);
    }

    /// <summary>Clears what is named, the whole target or the viewport's rectangle of it.</summary>
    public static void Clear(bool color, bool depth, Color value, bool onlyViewport)
    {
        if (!color && !depth)
            return;
        // Masks count for clearing too.
        Apply(RenderState.Default);
        var gl = Gl;
        var mask = (ClearBufferMask)0;
        if (color)
        {
            gl.ClearColor(value.r, value.g, value.b, value.a);
            mask |= ClearBufferMask.ColorBufferBit;
        }
        if (depth)
            mask |= ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit;
        if (onlyViewport)
        {
            gl.Enable(EnableCap.ScissorTest);
            gl.Scissor(viewport.X, viewport.Y, (uint)viewport.Width, (uint)viewport.Height);
        }
        gl.Clear(mask);
        if (onlyViewport)
            gl.Disable(EnableCap.ScissorTest);
    }

    /// <summary>What the current target holds will all be drawn anew, so the card need not fetch it.</summary>
    public static void DropContents()
    {
        if (isRecent)
            Gl.InvalidateFramebuffer(FramebufferTarget.Framebuffer, [InvalidateFramebufferAttachment.ColorAttachment0]);
    }

    /// <summary>Groups the calls that follow under a name for tools that look at the frame.</summary>
    public static void BeginScope(string name)
    {
        if (isRecent)
            Gl.PushDebugGroup(DebugSource.DebugSourceApplication, 0, uint.MaxValue, name);
    }

    public static void EndScope()
    {
        if (isRecent)
            Gl.PopDebugGroup();
    }

    private static void Switch(GL gl, EnableCap what, bool on)
    {
        if (on)
            gl.Enable(what);
        else
            gl.Disable(what);
    }

    private static BlendingFactor Factor(BlendFactor factor) => factor switch
    {
        BlendFactor.Zero => BlendingFactor.Zero,
        BlendFactor.DstColor => BlendingFactor.DstColor,
        BlendFactor.SrcColor => BlendingFactor.SrcColor,
        BlendFactor.OneMinusDstColor => BlendingFactor.OneMinusDstColor,
        BlendFactor.SrcAlpha => BlendingFactor.SrcAlpha,
        BlendFactor.OneMinusSrcColor => BlendingFactor.OneMinusSrcColor,
        BlendFactor.DstAlpha => BlendingFactor.DstAlpha,
        BlendFactor.OneMinusDstAlpha => BlendingFactor.OneMinusDstAlpha,
        BlendFactor.SrcAlphaSaturate => BlendingFactor.SrcAlphaSaturate,
        BlendFactor.OneMinusSrcAlpha => BlendingFactor.OneMinusSrcAlpha,
        _ => BlendingFactor.One,
    };

    private static GLEnum Compare(CompareFunction function) => function switch
    {
        CompareFunction.Never => GLEnum.Never,
        CompareFunction.Less => GLEnum.Less,
        CompareFunction.Equal => GLEnum.Equal,
        CompareFunction.LessEqual => GLEnum.Lequal,
        CompareFunction.Greater => GLEnum.Greater,
        CompareFunction.NotEqual => GLEnum.Notequal,
        CompareFunction.GreaterEqual => GLEnum.Gequal,
        _ => GLEnum.Always,
    };

    private static StencilOp Operation(StencilOperation operation) => operation switch
    {
        StencilOperation.Zero => StencilOp.Zero,
        StencilOperation.Replace => StencilOp.Replace,
        StencilOperation.IncrementClamp => StencilOp.Incr,
        StencilOperation.DecrementClamp => StencilOp.Decr,
        StencilOperation.Invert => StencilOp.Invert,
        StencilOperation.IncrementWrap => StencilOp.IncrWrap,
        StencilOperation.DecrementWrap => StencilOp.DecrWrap,
        _ => StencilOp.Keep,
    };
}
