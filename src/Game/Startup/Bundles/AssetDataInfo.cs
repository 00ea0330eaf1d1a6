namespace Brimhold.Game.Startup;

/// <summary>One line of the asset map.</summary>
public class AssetDataInfo
{
    /// <summary>By which callers ask for the asset.</summary>
    public string name = "";

    /// <summary>The bundle that has it.</summary>
    public string assetbundle = "";
    public string assetName = "";

    /// <summary>The resource pack that brings it.</summary>
    public string packName = "";
}
