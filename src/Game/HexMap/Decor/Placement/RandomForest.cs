using System.Collections;
using System.Collections.Generic;
using System.Diagnostics;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>The channel of the ground's splat map that tells where plants grow; A is what the three others leave.</summary>
public enum E_ForestLayer
{
    R = 0,
    G = 1,
    B = 2,
    A = 3,
}

public enum E_ForestType
{
    Plane = 0,
    Model = 1,
}

/// <summary>
/// Scatters copies of one plant over the ground that it is attached to, and draws them without an object for each. An authoring
/// tool starts it; nothing is stored.
/// </summary>
public class RandomForest : Behaviour
{
    /// <summary>The most that one draw takes.</summary>
    public const int InstanceMax = Draw.MaxCopies;

    /// <summary>Seconds of work after which the next frame gets its turn.</summary>
    private const double LongestStep = 0.033;

    private const string MarkerName = "GrassCt";

    private static readonly int splatTexture = Shader.PropertyId("_SplatTex");
    private static readonly int copyValues = Shader.PropertyId("VTFSkinning_Frame_LeftFrame_RightFrame_Percent");

    /// <summary>How strong the channel must be, 0 to 1.</summary>
    public float Threshold = 0.5f;

    /// <summary>The part of the possible places that gets a plant.</summary>
    public float Intensity = 0.1f;

    /// <summary>From one possible place to the next, in world units.</summary>
    public float Interval = 2;

    public E_ForestLayer forestLayer = E_ForestLayer.R;
    public E_ForestType forestType = E_ForestType.Plane;

    /// <summary>The plant. Without it, the scene's own model of the type is used.</summary>
    public GameObject? forestObject;

    public Vector3 forestScale = new(40, 30, 1);

    private readonly List<Vector3> positionList = [], finalPosList = [];
    private readonly List<GrassGpuSkinData> gpuSkinDatas = [];

    /// <summary>Up to <see cref="InstanceMax"/> plants.</summary>
    private sealed class GrassGpuSkinData(Mesh mesh, Material mat)
    {
        public readonly Mesh Mesh = mesh;
        public readonly Material Material = mat;
        public readonly Matrix4x4[] Transforms = new Matrix4x4[InstanceMax];

        /// <summary>For each plant its direction to the right on the ground (x, y), and a phase of its own (w), for shaders that let it sway.</summary>
        public readonly Vector4[] RightDirPosDelay = new Vector4[InstanceMax];

        public readonly MaterialBlock Block = new();
        public int Count;
    }

    /// <summary>Places a new forest. It takes some frames, and the old one stands until then.</summary>
    public void GenerateForest()
    {
        if (!forestObject)
            forestObject = GameObject.Find(forestType == E_ForestType.Model ? "InstanceGrass_Model" : "InstanceGrass_Plane");
        if (!forestObject)
            return;
        StopAllRoutines();
        StartRoutine(FindPlaces());
    }

    /// <summary>Places a new forest just there.</summary>
    public void GenerateForest(List<Vector3> posList)
    {
        Clear(false);
        Plant(posList);
    }

    /// <summary>Removes the forest, and the markers that a tool has left in the scene.</summary>
    /// <param name="bIsGenerate">Places a new one then.</param>
    public void Clear(bool bIsGenerate)
    {
        gpuSkinDatas.Clear();
        StopAllRoutines();
        StartRoutine(RemoveMarkers(bIsGenerate));
    }

    protected override void Update()
    {
        foreach (var batch in gpuSkinDatas)
            Draw.Instanced(batch.Mesh, 0, batch.Material, batch.Transforms, batch.Count, batch.Block, receiveShadows: false);
    }

    private IEnumerator FindPlaces()
    {
        positionList.Clear();
        finalPosList.Clear();
        if (GetComponent<Renderer>() is not { } ground || ground.SharedMaterial?.GetTexture(splatTexture) is not Texture2D splat)
            yield break;
        var pixels = splat.GetPixels32();
        var (width, height) = (splat.Width, splat.Height);
        var size = ground.Bounds.Extents * 2;
        var origin = Transform.Position - new Vector3(size.x / 2, 0, size.z / 2);
        float stepX = width * Interval / size.x, stepZ = height * Interval / size.z;
        if (!(stepX > 0 && stepZ > 0))
            yield break;

        var clock = Stopwatch.StartNew();
        for (float j = 0; j < height; j += stepZ)
        {
            for (float i = 0; i < width; i += stepX)
            {
                if (Weight(pixels[(int)i + width * (int)j]) >= Threshold)
                    positionList.Add(origin + new Vector3(i * size.x / width, 0, j * size.z / height));
            }
            if (clock.Elapsed.TotalSeconds <= LongestStep)
                continue;
            yield return WaitFrameEnd.Shared;
            clock.Restart();
        }
        for (var count = (int)(Intensity * positionList.Count); count > 0; count--)
        {
            var chosen = GameRandom.Range(0, positionList.Count);
            finalPosList.Add(positionList[chosen]);
            positionList[chosen] = positionList[^1];
            positionList.RemoveAt(positionList.Count - 1);
        }
        Plant(finalPosList);
    }

    private float Weight(Color32 texel) => forestLayer switch
    {
        E_ForestLayer.R => texel.r / 255f,
        E_ForestLayer.G => texel.g / 255f,
        E_ForestLayer.B => texel.b / 255f,
        _ => 1 - (texel.r + texel.g + texel.b) / 255f,
    };

    /// <summary>The plants look away from where the camera is now.</summary>
    private void Plant(List<Vector3> places)
    {
        gpuSkinDatas.Clear();
        if (!GameObject.Find(MarkerName) || !forestObject || Camera.Main is not { } camera
            || forestObject.GetComponentInChildren<Renderer>()?.SharedMaterial is not { } material
            || forestObject.GetComponentInChildren<MeshFilter>()?.Mesh is not { } mesh)
            return;
        var scale = forestObject.Transform.LocalScale;
        foreach (var place in places)
        {
            if (gpuSkinDatas.Count == 0 || gpuSkinDatas[^1].Count == InstanceMax)
                gpuSkinDatas.Add(new GrassGpuSkinData(mesh, material));
            var batch = gpuSkinDatas[^1];
            var away = place - camera.Transform.Position;
            var right = Vector3.Cross(away, Vector3.Up).Normalized;
            batch.Transforms[batch.Count] = Matrix4x4.TRS(place, Quaternion.LookRotation(away), scale);
            batch.RightDirPosDelay[batch.Count++] = new Vector4(right.x, right.z, 0, GameRandom.Range(0f, 10f));
        }
        foreach (var batch in gpuSkinDatas)
            batch.Block.SetVectors(copyValues, batch.RightDirPosDelay);
    }

    private IEnumerator RemoveMarkers(bool thenGenerate)
    {
        var clock = Stopwatch.StartNew();
        var markers = GameObject.Find(MarkerName);
        for (var i = markers ? markers.Transform.ChildCount - 1 : -1; i >= 0 && markers; i--)
        {
            Destroy(markers.Transform.GetChild(i).GameObject);
            if (clock.Elapsed.TotalSeconds <= LongestStep)
                continue;
            yield return WaitFrameEnd.Shared;
            clock.Restart();
        }
        if (thenGenerate)
            GenerateForest();
    }
}
