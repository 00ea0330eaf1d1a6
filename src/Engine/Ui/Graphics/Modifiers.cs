using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A component that changes the mesh of the graphic beside it, after the graphic has built it.</summary>
public interface IMeshModifier
{
    /// <param name="triangles">Three vertices for each triangle, to be changed in place; a quad is 0, 1, 2, 2, 3, 0 from the lower left clockwise.</param>
    void ModifyMesh(List<UiVertex> triangles);
}

/// <summary>A component that changes the material which the graphic beside it draws with; all of an object are asked in order.</summary>
public interface IMaterialModifier
{
    Material? Modify(Material? material);
}

/// <summary>Something that a <see cref="RectMask"/> above it clips: graphics, and also renderers that are none.</summary>
public interface IClippable
{
    /// <param name="clipRect">In the space of the root canvas.</param>
    /// <param name="valid">false: nothing clips it any more.</param>
    void SetClipRect(Rect clipRect, bool valid);

    /// <summary>The width of the fading edges, in units of the root canvas.</summary>
    void SetClipSoftness(Vector2 softness);
}
