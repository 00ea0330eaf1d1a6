namespace Brimhold.Engine;

/// <summary>Where the shaders find what a vertex carries; <c>engine.glsl</c> declares the same numbers.</summary>
internal enum VertexSlot : uint
{
    Position = 0,
    Normal = 1,
    Tangent = 2,
    Color = 3,
    Uv0 = 4,
    Uv1 = 5,
    Uv2 = 6,
    Uv3 = 7,
    /// <summary>Which copy of a group the vertex belongs to.</summary>
    GroupPlace = 11,
    /// <summary>Four slots with the columns of the copy's matrix.</summary>
    Instance = 12,
}
