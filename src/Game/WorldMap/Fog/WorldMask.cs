using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Which channel of a picture tells its shape.</summary>
public enum EMaskChannel
{
    Red = 0,
    Alpha = 1,
}

/// <summary>What part of the world a mask of this name covers, and how it is painted.</summary>
public readonly record struct MaskWorldInfo(Material maskGeneMat)
{
    public Vector3 startPos => default;

    /// <summary>In pixels.</summary>
    public Vector2Int size => new(1024, 1024);

    /// <summary>World units for a pixel.</summary>
    public float cellSize => 7;

    /// <summary>Least x and z, width and depth, in world units.</summary>
    public Vector4 worldMinSize => new(startPos.x * cellSize, startPos.z * cellSize, size.x * cellSize, size.y * cellSize);

    public int globalSizeShaderPropId => WorldMaskShaderPropId._CloudAreaWorldBounds;
}

/// <summary>A mask that is in use.</summary>
public sealed class MaskData(RenderTarget texture, Material generator)
{
    /// <summary>All global textures that may still show the mask.</summary>
    internal readonly HashSet<int> published = [];

    public readonly RenderTarget maskTexture = texture;
    public readonly Material maskGeneratorMat = generator;

    /// <summary>Made when the mask is first blurred.</summary>
    public Material? maskBlur;

    public int useRef = 1;

    /// <summary>The global texture by which shaders read the mask.</summary>
    public string maskShaderPropName { get; private set; } = "";

    public int maskShaderPropId { get; private set; }

    internal void Name(string property) => (maskShaderPropName, maskShaderPropId) = (property, Shader.PropertyId(property));
}

/// <summary>What the masks' shaders are told.</summary>
public static class WorldMaskShaderPropId
{
    public static readonly int
        _CloudAreaWorldBounds = Shader.PropertyId(nameof(_CloudAreaWorldBounds)),
        _WorldCenter = Shader.PropertyId(nameof(_WorldCenter)),
        _Radius = Shader.PropertyId(nameof(_Radius)),
        _MaxRadius = Shader.PropertyId(nameof(_MaxRadius)),
        _InnerRadius = Shader.PropertyId(nameof(_InnerRadius)),
        _SectorAngle = Shader.PropertyId(nameof(_SectorAngle)),
        _ShapeScale = Shader.PropertyId(nameof(_ShapeScale)),
        _SectorDir = Shader.PropertyId(nameof(_SectorDir)),
        _ShapeTex = Shader.PropertyId(nameof(_ShapeTex)),
        _BlurStrength = Shader.PropertyId(nameof(_BlurStrength)),
        _OnlyShapeSimple = Shader.PropertyId(nameof(_OnlyShapeSimple)),
        _ShapeSimpleChanel = Shader.PropertyId(nameof(_ShapeSimpleChanel)),
        _RadiusFade = Shader.PropertyId(nameof(_RadiusFade)),
        _ShapeExpand = Shader.PropertyId(nameof(_ShapeExpand));
}
