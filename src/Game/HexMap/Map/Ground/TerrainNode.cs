/*
 * Loads one ground square step by step and builds its object from the results. SetActive(true)
 * requests the file, OnFile parses it and requests the textures, and the last answer to be counted
 * triggers Build and ApplyData. Every request carries the ticket of its time, and UnLoad raises
 * the ticket, so answers that come too late are handed back instead of being used. Nodes are
 * pooled: get them with Create, which sets place and parent before anything is loaded, and return
 * them with Destroy.
 */
using System.IO;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>
/// One square piece of the map's ground. Its file names four textures; it shows itself when all of them are there or known to be
/// missing. The map's loading waits for that.
/// </summary>
public class TerrainNode : IInit, IClear
{
    /// <summary>Seconds for which a piece that has left the view is still drawn.</summary>
    private const float FarewellTime = 0.5f;

    private static readonly int splatTex = Shader.PropertyId("_SplatTex"), NormalRGTex = Shader.PropertyId("_NormalRGTex");
    private static readonly int baseMapLayer = Shader.PropertyId("_BaseMapLayer"), surfaceLayer = Shader.PropertyId("_NormalMapRoughnessAOLayer");

    /// <summary>In the order of <see cref="Slot"/>.</summary>
    private readonly GroundTexture[] textures = new GroundTexture[4];

    private TerrainFile? param;
    private Transform? root;
    private Mesh? mesh;
    /// <summary>
    /// Announced with the request and settled by the answer or by UnLoad, whichever comes first;
    /// left open, it would keep the map's loading waiting.
    /// </summary>
    private MapLoadStepProof? m_assetProof;
    /// <summary>
    /// Remembered because GetAssetPath depends on the current map and Idx, while the asset must be
    /// given back under the path it was loaded with.
    /// </summary>
    private string m_AssetPath = "";
    private EngineObject? m_Asset;
    private bool _bActive;
    /// <summary>
    /// Texture answers still to come, counting empty names and failed loads as answers too.
    /// </summary>
    private int missingTextures;

    /// <summary>Counts what was begun: an answer to something earlier is given back.</summary>
    private int ticket;

    /// <summary>
    /// The values are indexes into textures, and UnLoad runs from the first to the last, so a new
    /// slot needs a longer array and a look at that loop.
    /// </summary>
    private enum Slot
    {
        Albedo,
        Surface,
        Splat,
        Normal,
    }

    private struct GroundTexture
    {
        public string Path;
        public Texture? Texture;
        public MapLoadStepProof? Proof;
    }

    /// <summary>The piece's place, counted from 0.</summary>
    public Vector2Int Idx { get; set; }

    /// <summary>What is drawn; null until all is there.</summary>
    public GameObject? ins { get; private set; }

    /// <summary>null until it is there.</summary>
    public TerrainFile? Param => param;

    // The textures' names, for those who borrow them, too. Empty until the file is there.

    public string m_TerrainAlbedoArrayPath => param?.TerrainAlbedoArrayPath ?? "";
    public string m_TerrainNormalRoughnessAOArrayPath => param?.TerrainNormalRoughnessAOArrayPath ?? "";
    public string m_SplatTexturePath => param?.SplatTexturePath ?? "";
    public string m_NormalRGTexPath => param?.NormalRGTexPath ?? "";

    /// <summary>
    /// A piece whose file is missing or unreadable has no param, so this stays true for it.
    /// </summary>
    public bool IsLoading => param is null || missingTextures > 0;

    public static TerrainNode Create(int x, int y, Transform transform)
    {
        var node = ClassPoolMgr.AutoCreate<TerrainNode>();
        node.Init();
        (node.Idx, node.root) = (new Vector2Int(x, y), transform);
        return node;
    }

    public static void Destroy(TerrainNode? node)
    {
        if (node is not null)
            ClassPoolMgr.Recycle(node);
    }

    public void Init() => Clear();

    /// <summary>
    /// The ticket is raised and not reset, so an answer meant for an earlier use of this pooled
    /// node can't match a later one.
    /// </summary>
    public void Clear()
    {
        (_bActive, root) = (false, null);
        UnLoad();
    }

    /// <summary>Loads it when it is shown for the first time.</summary>
    public void SetActive(bool bActive)
    {
        if (bActive == _bActive)
            return;
        // Set before Load, because Load can reach ApplyData, which reads it.
        _bActive = bActive;
        if (bActive)
            Load();
        // While loading is under way there is no object yet; ApplyData passes the flag on once it
        // has been built.
        ins.CustomSetActive(bActive);
    }

    /// <summary>Files count from 1.</summary>
    public string GetAssetPath() => CommonDefine.PathConfig.GetTerrainDataCfg(WorldMapDesc.MapID ?? "", Idx.x + 1, Idx.y + 1);

    /// <summary>Puts it in its place below its parent.</summary>
    public void ApplyData()
    {
        if (!ins)
            return;
        var size = CommonDefine.MapConfig.TerrainSize;
        ins.Transform.SetParent(root, false);
        // The mesh is laid out around its own middle, so the object goes to the square's centre:
        // Idx (2, 0) with size 100 gives (250, 0, 50).
        ins.Transform.LocalPosition = new Vector3((Idx.x + 0.5f) * size, 0, (Idx.y + 0.5f) * size);
        ins.CustomSetActive(_bActive);
    }

    private void Load()
    {
        if (ins)
        {
            ApplyData();
            return;
        }
        // The callback captures this number, and OnFile compares it with the ticket of the moment
        // it runs.
        var current = ++ticket;
        var path = m_AssetPath = GetAssetPath();
        MapLoadStepProof.Announce(ref m_assetProof, LoadStepType.Terrain, path);
        ResLoadManager.Instance.LoadMapAssetAtPath(path, asset => OnFile(path, asset, current), ResourceLoadMethod.ASync, typeof(TextAsset));
    }

    private void OnFile(string path, EngineObject? asset, int asked)
    {
        // The piece was unloaded or asked for anew meanwhile. This asset isn't in m_Asset, so
        // UnLoad wouldn't return it and it has to be given back here.
        if (asked != ticket)
        {
            ResLoadManager.Instance.UnLoadConfigAsset(path, asset);
            return;
        }
        MapLoadStepProof.Settle(ref m_assetProof);
        // Kept before its type and content are checked, so that UnLoad also returns an asset that
        // turns out to be unusable.
        m_Asset = asset;
        if (asset is not TextAsset file)
            return;
        try
        {
            param = TerrainFile.Read(file.Bytes);
        }
        catch (IOException e)
        {
            Log.Error("The ground's file {0} can't be read: {1}", path, e.Message);
            return;
        }
        LoadTextures(param);
    }

    private void LoadTextures(TerrainFile file)
    {
        // Must be set before the first Load: an empty name is counted at once and would otherwise
        // finish the piece early.
        missingTextures = textures.Length;
        Load(Slot.Albedo, file.TerrainAlbedoArrayPath);
        Load(Slot.Surface, file.TerrainNormalRoughnessAOArrayPath);
        Load(Slot.Splat, file.SplatTexturePath);
        Load(Slot.Normal, file.NormalRGTexPath);
    }

    private void Load(Slot slot, string path)
    {
        // UnLoad needs the path to give the texture back.
        textures[(int)slot].Path = path;
        if (path.Length == 0)
        {
            OneThere();
            return;
        }
        MapLoadStepProof.Announce(ref textures[(int)slot].Proof, LoadStepType.Terrain, path);
        var (current, loader) = (ticket, ResLoadManager.Instance);
        // The way of loading decides the way of returning: GiveBack treats Splat apart from the
        // others, so both must change together.
        switch (slot)
        {
            case Slot.Splat:
                loader.LoadMapTextureAtPath(path, asset => OnTexture(slot, path, asset, current), ResourceLoadMethod.ASync, typeof(Texture2D));
                break;
            case Slot.Normal:
                loader.LoadAssetAtPath<Texture2D>(path, texture => OnTexture(slot, path, texture, current), ResourceLoadMethod.ASync);
                break;
            default:
                loader.LoadAssetAtPath<TextureArray>(path, texture => OnTexture(slot, path, texture, current), ResourceLoadMethod.ASync);
                break;
        }
    }

    private void OnTexture(Slot slot, string path, EngineObject? arrived, int asked)
    {
        if (asked != ticket)
        {
            GiveBack(slot, path, arrived);
            return;
        }
        // A reference into the array; with a plain copy of the struct the texture and the settled
        // proof would be lost.
        ref var place = ref textures[(int)slot];
        MapLoadStepProof.Settle(ref place.Proof);
        // Null when loading failed. The slot still counts as answered, so the piece is built
        // without that texture.
        place.Texture = arrived as Texture;
        OneThere();
    }

    private static void GiveBack(Slot slot, string path, EngineObject? texture)
    {
        if (texture == null)
            return;
        if (slot == Slot.Splat)
            ResLoadManager.Instance.UnLoadTexturedAsset(path, texture);
        else
            ResLoadManager.Instance.UnLoadCommonAsset(path, texture);
    }

    private void OneThere()
    {
        // With two empty names the count goes from 4 to 2 during LoadTextures, and the second
        // arrival brings it to 0 and builds the piece.
        if (--missingTextures > 0)
            return;
        // param is set here, since textures are only requested after the file was read and
        // outdated answers don't get this far.
        Build(param!);
        ApplyData();
    }

    private void Build(TerrainFile file)
    {
        mesh = file.CreateMesh();
        ins = new GameObject($"{file.chunkName}({Idx.x + 1},{Idx.y + 1})");
        ins.AddComponent<MeshFilter>().Mesh = mesh;
        ins.AddComponent<MeshCollider>().Mesh = mesh;
        var renderer = ins.AddComponent<MeshRenderer>();
        (renderer.CastShadows, renderer.ReceiveShadows) = (false, false);
        renderer.SharedMaterial = HexTileMap.TerrainDebug;
        if (renderer.Material is { } material)
            Paint(material, file);
    }

    private void Paint(Material material, TerrainFile file)
    {
        // Clamping keeps samples at the piece's edge from blending in the opposite edge of the
        // texture.
        if (textures[(int)Slot.Splat].Texture is { } splat)
            splat.Wrap = TextureWrap.Clamp;
        material.SetTexture(splatTex, textures[(int)Slot.Splat].Texture);
        material.SetTexture(NormalRGTex, textures[(int)Slot.Normal].Texture);
        material.SetTexture(baseMapLayer, textures[(int)Slot.Albedo].Texture);
        material.SetTexture(surfaceLayer, textures[(int)Slot.Surface].Texture);
        file.Paint(material);
    }

    private void UnLoad()
    {
        // Comes first, so that answers still on their way are recognised as outdated.
        ticket++;
        MapLoadStepProof.Settle(ref m_assetProof);
        EngineObject.Destroy(ins, FarewellTime);
        // Lasts as long as the object that draws it. The fields are cleared at once, so the node
        // can be used again while the old piece is still on screen.
        EngineObject.Destroy(mesh, FarewellTime);
        (ins, mesh, param) = (null, null, null);
        if (m_Asset != null)
            ResLoadManager.Instance.UnLoadConfigAsset(m_AssetPath, m_Asset);
        (m_Asset, m_AssetPath) = (null, "");
        for (var slot = Slot.Albedo; slot <= Slot.Normal; slot++)
        {
            ref var place = ref textures[(int)slot];
            MapLoadStepProof.Settle(ref place.Proof);
            // On a node that has loaded nothing Path and Texture are null; GiveBack then returns
            // before it uses the path.
            GiveBack(slot, place.Path, place.Texture);
            place = default;
        }
    }
}
