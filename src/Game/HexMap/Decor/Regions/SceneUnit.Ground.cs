/*
 * Copies the ground's material settings to units that need them, then loads the ground's textures
 * by path so that the unit holds them itself. ApplyTerrainMaterial is tried when the object is
 * built and again from SceneRegion.MapUpdate until ground and materials are found. Textures arrive
 * later and are kept in borrowed; when the unit is cleared, GiveBackTextures returns them, and the
 * raised use marks those still under way as late.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace HexTiles;

// Water and banks take over the look of the ground that they lie in, so that no border shows.
public partial class SceneUnit
{
    private static readonly int[] vectors = Ids("_SunDirection", "_Layer0_ST", "_Layer1_ST", "_Layer2_ST", "_Layer3_ST");
    private static readonly int[] numbers = Ids("_BumpScale", "_BumpScale0", "_BumpScale1", "_BumpScale2", "_BumpScale3", "_NormalTilingFar");
    /// <summary>
    /// The order counts: ApplyTerrainMaterial pairs these with the node's paths by index.
    /// </summary>
    private static readonly int[] textures = Ids("_BaseMapLayer", "_NormalMapRoughnessAOLayer", "_NormalRGTex", "_SplatTex");
    private static readonly int terrainBlock = Shader.PropertyId("_TerrainBlockST");

    /// <summary>The ground may end before the unit does, so the unit counts as a user of its textures.</summary>
    private readonly List<(string Path, Texture Texture, bool OfMap)> borrowed = [];

    private bool _bNeedTerrainMaterial;

    /// <summary>Whether it still waits for the ground under it.</summary>
    public bool NeedMapUpdate => _bNeedTerrainMaterial;

    public void ApplyTerrainMaterial()
    {
        if (!_bNeedTerrainMaterial || !ins)
            return;
        // While any of these is missing the flag stays set, so a later MapUpdate tries again.
        if (_sceneRegionLayer.worldMap.GetTerrainNode(Center) is not { ins: { } ground } node
            || ground.GetComponent<MeshRenderer>()?.SharedMaterial is not { } from
            || ins.Transform.Find(SplineManager.InnerName)?.GetComponent<MeshRenderer>()?.SharedMaterial is not { } to)
            return;
        _bNeedTerrainMaterial = false;
        foreach (var id in vectors)
            to.SetVector(id, from.GetVector(id));
        foreach (var id in numbers)
            to.SetFloat(id, from.GetFloat(id));
        // The ground's own textures serve until the borrowed ones arrive, and stay if a load
        // brings none.
        foreach (var id in textures)
            to.SetTexture(id, from.GetTexture(id));
        var size = CommonDefine.MapConfig.TerrainSize;
        to.SetVector(terrainBlock, new Vector4(size, size));

        Borrow(node.m_TerrainAlbedoArrayPath, to, textures[0]);
        Borrow(node.m_TerrainNormalRoughnessAOArrayPath, to, textures[1]);
        Borrow(node.m_NormalRGTexPath, to, textures[2]);
        Borrow(node.m_SplatTexturePath, to, textures[3], ofMap: true);
    }

    private void Borrow(string path, Material to, int property, bool ofMap = false)
    {
        if (string.IsNullOrEmpty(path))
            return;
        // If this is 3 and the unit is cleared before the texture comes, use is 4 and Arrived
        // gives the texture back.
        var asked = use;
        if (ofMap)
            ResLoadManager.Instance.LoadMapTextureAtPath(path, Arrived, ResourceLoadMethod.ASync, typeof(Texture));
        else
            ResLoadManager.Instance.LoadAssetAtPath<Texture>(path, Arrived, ResourceLoadMethod.ASync);

        void Arrived(EngineObject? asset)
        {
            if (asset is not Texture texture)
                return;
            if (asked != use)
            {
                // The material may belong to another unit by now, so it isn't touched.
                GiveBack(path, texture, ofMap);
                return;
            }
            // The flag is kept because GiveBack must choose the unload call that matches the load.
            borrowed.Add((path, texture, ofMap));
            to.SetTexture(property, texture); // another copy when the ground has gone meanwhile
        }
    }

    private void GiveBackTextures()
    {
        foreach (var (path, texture, ofMap) in borrowed)
            GiveBack(path, texture, ofMap);
        // Otherwise the pooled unit's next Clear would give the same textures back twice.
        borrowed.Clear();
    }

    private static void GiveBack(string path, Texture texture, bool ofMap)
    {
        if (ofMap)
            ResLoadManager.Instance.UnLoadTexturedAsset(path, texture);
        else
            ResLoadManager.Instance.UnLoadCommonAsset(path, texture);
    }

    private static int[] Ids(params string[] names) => System.Array.ConvertAll(names, Shader.PropertyId);
}
