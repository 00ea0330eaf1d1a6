using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>One cloud. It has no object in the scene.</summary>
public class CloudTransfrom
{
    public required CloudInfo CloudInfo;

    /// <summary>In the space of the clouds' layer.</summary>
    public Vector3 LocalPosition;
    public Vector3 Position;
    public Quaternion Rotation;
    public Quaternion Rotation_2D;
    public Vector3 Scale;
    public Vector3 Scale_2D;

    /// <summary>Units per second along the layer's x and z.</summary>
    public Vector2 MoveSpeed;

    internal CloudInstance.DrawInstance? group;
    internal LinkedListNode<CloudTransfrom>? place;
}

/// <summary>Draws clouds, all of one mesh and material together.</summary>
public class CloudInstance
{
    private readonly MaterialBlock mpb = new();
    private readonly Matrix4x4[] worldMatrix = new Matrix4x4[Draw.MaxCopies];

    /// <summary>In the order in which they came up, which is also the order of drawing.</summary>
    private readonly List<DrawInstance> m_vDrawClouds = [];
    private bool _2dMode;
    private float m_fCullingFactor = 2.5f;
    private Camera? m_CullingCamera;

    /// <param name="fCullingFactor">How far from the picture's middle clouds are still drawn; 1 is its edge.</param>
    public void Start(Camera? pCamera, float fCullingFactor) => (m_CullingCamera, m_fCullingFactor) = (pCamera, fCullingFactor);

    /// <summary>A cloud without mesh or material is never seen.</summary>
    public void AddCloud(CloudTransfrom trans)
    {
        if (trans.CloudInfo.Look(_2dMode) is not ({ } mesh, { } mat))
            return;
        // Clouds that look alike now may not do so in the other mode.
        var other = trans.CloudInfo.Look(!_2dMode);
        var group = m_vDrawClouds.Find(known => known.mesh == mesh && known.mat == mat
            && (known.transformList.First is not { } first || first.Value.CloudInfo.Look(!_2dMode) == other));
        if (group == null)
            m_vDrawClouds.Add(group = new DrawInstance(mesh, mat));
        trans.group = group;
        trans.place = group.transformList.AddLast(trans);
    }

    public void RemoveCloud(CloudTransfrom trans)
    {
        if (trans.place is { } place)
            trans.group!.transformList.Remove(place);
        (trans.group, trans.place) = (null, null);
    }

    /// <summary>Gives all clouds the look that suits a camera straight above them, or their usual one.</summary>
    public void Set2DMode(bool v)
    {
        _2dMode = v;
        // A cloud that joined an empty one later would wear the other mode's look.
        m_vDrawClouds.RemoveAll(group =>
        {
            if (group.transformList.Count > 0)
                return false;
            EngineObject.Destroy(group.drawMat);
            return true;
        });
        foreach (var group in m_vDrawClouds)
        {
            if (group.transformList.First!.Value.CloudInfo.Look(v) is ({ } mesh, { } mat))
                group.Wear(mesh, mat);
        }
    }

    public void Clear()
    {
        foreach (var group in m_vDrawClouds)
            EngineObject.Destroy(group.drawMat);
        m_vDrawClouds.Clear();
    }

    /// <summary>Draws the clouds in view, for this frame.</summary>
    public void Update()
    {
        var clip = Matrix4x4.Identity;
        if (m_CullingCamera)
        {
            if (!m_CullingCamera.enabled)
                return;
            clip = m_CullingCamera.CullingMatrix;
        }
        var order = 0;
        foreach (var group in m_vDrawClouds)
        {
            if (group.transformList.Count == 0)
                continue;
            group.drawMat.RenderQueue = group.mat.RenderQueue + order++;
            var count = 0;
            for (var at = group.transformList.First; at != null; at = at.Next)
            {
                var cloud = at.Value;
                if (m_CullingCamera && !PositionInView(clip, cloud.Position))
                    continue;
                worldMatrix[count++] = _2dMode
                    ? Matrix4x4.TRS(cloud.Position, cloud.Rotation_2D, cloud.Scale_2D)
                    : Matrix4x4.TRS(cloud.Position, cloud.Rotation, cloud.Scale);
                if (count < worldMatrix.Length)
                    continue;
                DrawCopies(group, count);
                count = 0;
            }
            DrawCopies(group, count);
        }
    }

    public bool PositionInView(Matrix4x4 clipMatrix, Vector3 worldPos)
    {
        var seen = clipMatrix.MultiplyPoint(worldPos);
        return seen.z <= m_fCullingFactor && MathF.Abs(seen.x) < m_fCullingFactor && MathF.Abs(seen.y) < m_fCullingFactor;
    }

    private void DrawCopies(DrawInstance group, int count) =>
        Draw.Instanced(group.mesh, 0, group.drawMat, worldMatrix, count, mpb, castShadows: false, receiveShadows: false);

    /// <summary>Clouds that share a mesh and a material. Each group has its own copy of it, so that one is drawn over the other.</summary>
    internal sealed class DrawInstance(Mesh mesh, Material mat)
    {
        public Mesh mesh = mesh;
        public Material mat = mat;
        public Material drawMat = new(mat);
        public readonly LinkedList<CloudTransfrom> transformList = new();

        public void Wear(Mesh newMesh, Material newMat)
        {
            mesh = newMesh;
            if (mat == newMat)
                return;
            EngineObject.Destroy(drawMat);
            (mat, drawMat) = (newMat, new Material(newMat));
        }
    }
}
