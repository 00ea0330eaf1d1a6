using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Draws a mesh flat in the interface. It is read once, when the component is created.</summary>
public class MeshImage : MaskableGraphic
{
    /// <summary>Added once the mesh is turned, before it is scaled.</summary>
    public Vector3 overridePostion;

    /// <summary>In degrees.</summary>
    public Vector3 overrideRotation;

    public Vector3 overrideScale = new(100, 100, 100);
    public Texture? texture;
    public Mesh? mesh;

    private int[] m_triangles = [];
    private Vector3[] m_vertices = [];
    private Vector2[] m_UVs = [];

    public override Texture MainTexture => texture ? texture : base.MainTexture;

    protected override void Awake()
    {
        if (!mesh)
            return;
        m_vertices = mesh.Positions.ToArray();
        m_UVs = mesh.GetUvs(0);
        for (var part = 0; part < mesh.SubMeshCount; part++)
            m_triangles = [.. m_triangles, .. mesh.GetTriangles(part)];
    }

    protected override void OnDestroy()
    {
        m_triangles = [];
        m_vertices = [];
        m_UVs = [];
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        var turn = Quaternion.Euler(overrideRotation);
        for (var i = 0; i < m_vertices.Length; i++)
            builder.AddVertex(Vector3.Scale(overrideScale, turn * m_vertices[i] + overridePostion), Color, i < m_UVs.Length ? m_UVs[i] : default);
        for (var i = 0; i + 2 < m_triangles.Length; i += 3)
            builder.AddTriangle(m_triangles[i], m_triangles[i + 1], m_triangles[i + 2]);
    }
}
