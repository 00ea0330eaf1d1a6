using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.Tools.Map;

/// <summary>Gives its object a flat mesh of two by two units.</summary>
public class CustomPlane : Behaviour
{
    protected override void Start()
    {
        // Its light falls as on a wall, not as on the ground.
        var towards = new Vector3(0, 0, 1);
        var white = new Color32(255, 255, 255, 255);
        var mesh = new Mesh { Name = nameof(CustomPlane) };
        mesh.SetPositions([new(-1, 0, 1), new(1, 0, 1), new(-1, 0, -1), new(1, 0, -1)]);
        mesh.SetNormals([towards, towards, towards, towards]);
        mesh.SetColors([white, white, white, white]);
        mesh.SetUvs(0, [new Vector2(0, 0), new(1, 0), new(0, 1), new(1, 1)]);
        mesh.SetTriangles([0, 1, 2, 2, 1, 3]);
        GameObject.AddComponent<MeshFilter>().Mesh = mesh;
    }
}
