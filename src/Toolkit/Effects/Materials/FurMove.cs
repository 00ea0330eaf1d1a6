using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>
/// Lets fur swing after the movements of its object. That is the work of a compute shader; drawing here has none, so fur is told to
/// stand still.
/// </summary>
public class FurMove : Behaviour
{
    // Notes of the author, for the shader.
    public Vector4 _vertex = new(0.1f, 0.1f, 0.1f, 1);
    public float _MoveScale = 0.1f, _Spring = 0.01f, _Damper = 0.03f, _Gravity;

    protected override void OnEnable()
    {
        if (GetComponent<MeshFilter>()?.Mesh is not { VertexCount: > 0 } || GetComponent<Renderer>() is not { } renderer)
            return;
        foreach (var material in renderer.Materials)
            material?.DisableKeyword("_SPRING_MOVE");
    }
}
