using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;

namespace HexTiles;

/// <summary>A composite whose parts follow the landform that it stands on. Parts with a <see cref="LandFormMat"/> are dressed for it, too.</summary>
public class LandFormUnionPrefab : UnionPrefab
{
    public void ChangeLandFormType(int type) => ChangeUnionKey(LandFormTypeToKey(type));

    /// <summary>Composites take key 0 for no change.</summary>
    public static int LandFormTypeToKey(int type) => type + 1;

    public static int KeyToLandFormType(int key) => key - 1;

    protected override void OnLoadFinish(GameObject go)
    {
        base.OnLoadFinish(go);
        if (go)
            go.GetComponent<LandFormMat>()?.ChangeUnionKey(KeyToLandFormType(ActiveKey));
    }

    protected override void OnUnload(GameObject go) => go.GetComponent<LandFormMat>()?.Clear();
}

public enum WM_LOD_LEVEL
{
    WM_LOD_InCity = 1,
    WM_LOD_Normal = 2,
}

/// <summary>A composite whose parts follow the map's level of detail.</summary>
public class LODUnionController : UnionPrefab
{
    public void ChangeLODLevel(WM_LOD_LEVEL lodLevel) => ChangeUnionKey((int)lodLevel);
}
