using System.Collections.Generic;

namespace Plateform;

/// <summary>The ids under which the platform knows the game: one for each system and language of its own edition.</summary>
public class SDKParamsConfig
{
    private static SDKParamsConfig? instance;

    // Even numbers are those of Android.
    private readonly Dictionary<int, string> SdkParams = new()
    {
        [0] = "10010010010",
        [1] = "10010010011",
        [2] = "10010010020",
        [3] = "10010010021",
        [4] = "10010010030",
        [5] = "10010010031",
    };

    public static SDKParamsConfig GetInstance() => instance ??= new SDKParamsConfig();

    /// <summary>Languages without an edition play the English one.</summary>
    public string GetSdkParams(int type) => SdkParams.GetValueOrDefault(type, SdkParams[0]);
}
