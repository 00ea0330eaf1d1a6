/*
 * Holds the fixed settings of a draw (blending, culling, depth, stencil and colour mask) as one
 * value that can be compared. Gpu.Apply skips a state equal to the last one and otherwise sends
 * only the groups that differ, translating the enums into those of the library.
 */
using System;

namespace Brimhold.Engine;

/// <summary>The numbers are those that materials and content use, such as <c>_StencilComp</c>.</summary>
public enum CompareFunction
{
    /// <summary>
    /// Gpu treats this as Always, for depth and stencil alike.
    /// </summary>
    Disabled = 0,
    Never = 1,
    Less = 2,
    Equal = 3,
    LessEqual = 4,
    Greater = 5,
    NotEqual = 6,
    GreaterEqual = 7,
    Always = 8,
}

public enum StencilOperation
{
    Keep = 0,
    Zero = 1,
    Replace = 2,
    /// <summary>
    /// Clamp stops at the end of the range and wrap goes round: in eight bits, 255 stays 255 or
    /// becomes 0.
    /// </summary>
    IncrementClamp = 3,
    DecrementClamp = 4,
    Invert = 5,
    IncrementWrap = 6,
    DecrementWrap = 7,
}

public enum BlendFactor
{
    Zero = 0,
    One = 1,
    DstColor = 2,
    SrcColor = 3,
    OneMinusDstColor = 4,
    SrcAlpha = 5,
    OneMinusSrcColor = 6,
    DstAlpha = 7,
    OneMinusDstAlpha = 8,
    SrcAlphaSaturate = 9,
    OneMinusSrcAlpha = 10,
}

/// <summary>
/// Names the side that is left out. Gpu.Prepare makes clockwise triangles the front.
/// </summary>
public enum CullMode
{
    Off = 0,
    Front = 1,
    Back = 2,
}

/// <summary>How fragments reach the target: everything of a pass that is not its program.</summary>
internal struct RenderState : IEquatable<RenderState>
{
    public BlendFactor BlendSource, BlendTarget, BlendSourceAlpha, BlendTargetAlpha;
    public CullMode Cull;
    public CompareFunction DepthTest;
    /// <summary>
    /// Works without a depth test too, since Gpu then keeps the test on and lets everything pass.
    /// </summary>
    public bool DepthWrite;
    /// <summary>Alpha 1, blue 2, green 4, red 8.</summary>
    public byte ColorMask;
    /// <summary>Pulls surfaces that lie on others towards the camera.</summary>
    public float OffsetFactor, OffsetUnits;
    public CompareFunction StencilTest;
    /// <summary>
    /// Applied when both tests pass, when the stencil test fails, and when only the depth test
    /// fails.
    /// </summary>
    public StencilOperation StencilPass, StencilFail, StencilDepthFail;
    public byte StencilReference, StencilReadMask, StencilWriteMask;

    /// <summary>
    /// Fields not named here are 0, which means Zero, Keep or no offset. Start from this and not
    /// from default, whose colour mask of 0 writes no colour.
    /// </summary>
    public static RenderState Default => new()
    {
        BlendSource = BlendFactor.One,
        BlendSourceAlpha = BlendFactor.One,
        Cull = CullMode.Back,
        DepthTest = CompareFunction.LessEqual,
        DepthWrite = true,
        ColorMask = 15,
        StencilTest = CompareFunction.Always,
        StencilReadMask = 255,
        StencilWriteMask = 255,
    };

    /// <summary>
    /// One and Zero just replace the target, which is what happens with blending off.
    /// </summary>
    public readonly bool Blends => BlendSource != BlendFactor.One || BlendTarget != BlendFactor.Zero
        || BlendSourceAlpha != BlendFactor.One || BlendTargetAlpha != BlendFactor.Zero;

    /// <summary>
    /// A test that always passes still counts if it changes the stencil, as Always with Replace
    /// does.
    /// </summary>
    public readonly bool UsesStencil => StencilTest != CompareFunction.Always && StencilTest != CompareFunction.Disabled
        || StencilPass != StencilOperation.Keep || StencilFail != StencilOperation.Keep || StencilDepthFail != StencilOperation.Keep;

    /// <summary>
    /// A new field must be compared here too, or Gpu.Apply would miss its change.
    /// </summary>
    public readonly bool Equals(RenderState o) =>
        BlendSource == o.BlendSource && BlendTarget == o.BlendTarget && BlendSourceAlpha == o.BlendSourceAlpha
        && BlendTargetAlpha == o.BlendTargetAlpha && Cull == o.Cull && DepthTest == o.DepthTest && DepthWrite == o.DepthWrite
        && ColorMask == o.ColorMask && OffsetFactor == o.OffsetFactor && OffsetUnits == o.OffsetUnits
        && StencilTest == o.StencilTest && StencilPass == o.StencilPass && StencilFail == o.StencilFail
        && StencilDepthFail == o.StencilDepthFail && StencilReference == o.StencilReference
        && StencilReadMask == o.StencilReadMask && StencilWriteMask == o.StencilWriteMask;

    public override readonly bool Equals(object? other) => other is RenderState state && Equals(state);

    /// <summary>
    /// A few fields are enough: equal states still get equal hashes, and Equals settles the rest.
    /// </summary>
    public override readonly int GetHashCode() => HashCode.Combine(BlendSource, BlendTarget, Cull, DepthTest, StencilReference);
}
