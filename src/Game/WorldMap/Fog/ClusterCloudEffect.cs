using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// A group of clouds around its object, all drawn together. They follow the object, flash when an effect plays on them, and can
/// dissolve one after another.
/// </summary>
public partial class ClusterCloudEffect : Behaviour
{
    private const int MostAttempts = 1000;

    private static readonly int cloudValues = Shader.PropertyId("Cluster_ColorExposureDisslove"), dissloveDirection = Shader.PropertyId("_ClusterCloudDissloveDir");

    public Mesh? cloudMesh;
    public Material? cloudMaterial;
    public int randCount = 6;

    /// <summary>The box in which clouds stand, in the object's own units.</summary>
    public Vector3 areaSize = new(600, 1, 600);
    public Vector2 scaleRange = new(30, 60);

    /// <summary>Between the middles of two clouds.</summary>
    public float minDistance = 20;

    /// <summary>The most that a cloud is tilted, in degrees.</summary>
    public float upAngleRange = 10;

    // The layout in the object's own space. One of the wrong length is replaced.
    public Vector3[]? localOffsets;
    public Quaternion[]? localRotations;
    public Vector3[]? localScales;

    private Matrix4x4[]? m_arrMatrices;

    /// <summary>For each cloud: exposure, how far it has dissolved, and its turn while it does.</summary>
    private Vector4[]? m_arrColorExposures;
    private Matrix4x4[] slice = [];
    private MaterialBlock? m_PropertyBlock;
    private Vector3 m_lastPosition, m_lastEulerAngle, m_lastScale;

    public Matrix4x4[]? matrices => m_arrMatrices;

    public MaterialBlock? propertyBlock => m_PropertyBlock;

    /// <summary>Places the clouds: by chance, unless there is a layout of the right length.</summary>
    public void GenerateCloudMatrices(bool bForce = false)
    {
        randCount = Math.Max(0, randCount);
        if (bForce || localOffsets?.Length != randCount || localRotations?.Length != randCount || localScales?.Length != randCount)
            LayOut();
        if (m_arrMatrices?.Length != randCount)
            m_arrMatrices = new Matrix4x4[randCount];
        if (m_arrColorExposures?.Length != randCount)
            m_arrColorExposures = new Vector4[randCount];
        m_vExposureControlls.Clear();
        UpdateCloudMatricesByPosition();
    }

    public void UpdateCloudMatricesByPosition()
    {
        if (m_arrMatrices == null || localOffsets == null || localRotations == null || localScales == null)
            return;
        var (scale, rotation) = (Transform.LossyScale, Transform.Rotation);
        for (var i = 0; i < m_arrMatrices.Length; i++)
            m_arrMatrices[i] = Matrix4x4.TRS(PlaceOf(i), rotation * localRotations[i], Vector3.Scale(localScales[i], scale));
    }

    /// <summary>Takes the number of clouds from the children of a transform, and places them anew.</summary>
    public void CustomGenClusterClound(Transform? CustomCluster)
    {
        if (!CustomCluster)
            return;
        randCount = CustomCluster.ChildCount;
        GenerateCloudMatrices(true);
    }

    /// <summary>Moves and draws the clouds, for this frame.</summary>
    public void UpdateFrame()
    {
        Follow();
        UpdateExposures();
        var canBurst = UpdateDisslove();
        DrawClouds();
        FreeEffects();
        if (canBurst && autoEfect)
            BurstWhenDue();
    }

    protected override void Start()
    {
        (m_lastPosition, m_lastEulerAngle, m_lastScale) = (Transform.Position, Transform.EulerAngles, Transform.LossyScale);
        GenerateCloudMatrices();
    }

    protected override void Update() => UpdateFrame();

    protected override void OnDestroy() => EndEffects();

    private Vector3 PlaceOf(int cloud) => Transform.Position + Transform.Rotation * Vector3.Scale(localOffsets![cloud], Transform.LossyScale);

    private void LayOut()
    {
        localOffsets = new Vector3[randCount];
        localRotations = new Quaternion[randCount];
        localScales = new Vector3[randCount];
        Array.Fill(localRotations, Quaternion.Identity);
        var half = areaSize * 0.5f;
        for (int placed = 0, attempt = 0; placed < randCount && attempt < MostAttempts; attempt++)
        {
            var offset = new Vector3(GameRandom.Range(-half.x, half.x), GameRandom.Range(-half.y, half.y), GameRandom.Range(-half.z, half.z));
            if (IsTooClose(offset, placed))
                continue;
            localOffsets[placed] = offset;
            if (upAngleRange > 0.01f)
            {
                var tilt = GameRandom.Range(0, upAngleRange);
                localRotations[placed] = Quaternion.AngleAxis(tilt, Quaternion.AngleAxis(GameRandom.Range(0f, 360f), Vector3.Up) * Vector3.Right);
            }
            localScales[placed++] = Vector3.One * GameRandom.Range(scaleRange.x, scaleRange.y);
        }
    }

    private bool IsTooClose(Vector3 offset, int placed)
    {
        for (var i = 0; i < placed; i++)
        {
            if (Vector3.Distance(localOffsets![i], offset) < minDistance)
                return true;
        }
        return false;
    }

    private void Follow()
    {
        var (position, angles, scale) = (Transform.Position, Transform.EulerAngles, Transform.LossyScale);
        if (position == m_lastPosition && angles == m_lastEulerAngle && scale == m_lastScale)
            return;
        (m_lastPosition, m_lastEulerAngle, m_lastScale) = (position, angles, scale);
        UpdateCloudMatricesByPosition();
    }

    private void DrawClouds()
    {
        if (!cloudMesh || !cloudMaterial || m_arrMatrices == null || m_arrColorExposures == null)
            return;
        var way = m_DissloveDirection.Normalized;
        Shader.SetGlobalVector(dissloveDirection, new Vector4(way.x, way.y, way.z, 0));
        m_PropertyBlock ??= new MaterialBlock();
        for (var first = 0; first < m_arrMatrices.Length; first += Draw.MaxCopies)
        {
            var count = Math.Min(Draw.MaxCopies, m_arrMatrices.Length - first);
            var places = m_arrMatrices;
            if (count < m_arrMatrices.Length)
            {
                if (slice.Length == 0)
                    slice = new Matrix4x4[Draw.MaxCopies];
                m_arrMatrices.AsSpan(first, count).CopyTo(slice);
                places = slice;
            }
            m_PropertyBlock.SetVectors(cloudValues, m_arrColorExposures.AsSpan(first, count));
            Draw.Instanced(cloudMesh, 0, cloudMaterial, places, count, m_PropertyBlock, castShadows: false, receiveShadows: false);
        }
    }
}
