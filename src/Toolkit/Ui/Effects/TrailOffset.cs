using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets the texture of a trail stand still in the world by moving it along by the way that the object has come.</summary>
public class TrailOffset : Behaviour
{
    private static readonly int offsetProperty = Shader.PropertyId("_Offset");

    /// <summary>Of the texture for each unit of the way; an object that belongs to a level counts in that level's units.</summary>
    public float offset = -1;

    private Vector3 _posOld;
    private float _offsetSize;
    private Material? _material;

    protected override void Start()
    {
        if (FindReference().LossyScale.x is not 0 and var scale)
            offset /= scale;
        _posOld = Transform.Position;
        if (GetComponent<TrailRenderer>() is not { } trail)
            return;
        trail.Texture = TrailTexture.Tiled;
        _material = trail.SharedMaterial;
    }

    protected override void Update()
    {
        var now = Transform.Position;
        _offsetSize += Vector3.Distance(now, _posOld);
        _posOld = now;
        if (_material)
            _material.SetFloat(offsetProperty, offset * _offsetSize);
    }

    /// <summary>What holds the level that the object is part of; without a level the object itself.</summary>
    private Transform FindReference()
    {
        for (var at = Transform.Parent; at; at = at.Parent)
        {
            if (at.Name.Contains("Level_", System.StringComparison.Ordinal))
                return at.Parent ?? at;
        }
        return Transform;
    }
}
