namespace ORN.Core.Components;

public class DataCenterComponent
{
    public ORNConfiguration Configuration { get; } = new();
}

/// <summary>What the SDK was set up with.</summary>
public class ORNConfiguration
{
    public string GameId { get; set; } = "";

    /// <summary>Keeps open panels when the game hands over another root for them.</summary>
    public bool DisableCleanSDKPanel { get; set; }
}
