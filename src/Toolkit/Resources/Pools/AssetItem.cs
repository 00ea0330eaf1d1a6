using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

/// <summary>Marks an instance that came from a pool, and tells the pool when somebody destroys it.</summary>
public class AssetItem : Behaviour
{
    public string name = "";
    public int poolId;
    public int itemId;
    public bool shadowFlag;

    public void Reset()
    {
        poolId = 0;
        name = "";
    }

    protected override void OnDestroy()
    {
        GameObject.RemoveVisibleBackup();
        AssetPoolModule.assetPoolModule?.DeleteByOutSide(GameObject);
    }
}
