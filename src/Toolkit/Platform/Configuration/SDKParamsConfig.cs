using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Framework.Util;

namespace Plateform;

/// <summary>The editions of the game that the platform may know: one for each system and language.</summary>
public enum SDKParamsType
{
    Android_EN, IOS_EN,
    Android_CN, IOS_CN,
    Android_TW, IOS_TW,
    Android_DE, IOS_DE,
    Android_FR, IOS_FR,
    Android_RU, IOS_RU,
    Android_ES, IOS_ES,
    Android_VN, IOS_VN,
    Android_TH, IOS_TH,
    Android_JP, IOS_JP,
    Android_KR, IOS_KR,
    Android_ID, IOS_ID,
    Android_PT, IOS_PT,
    Android_IT, IOS_IT,
    Android_TR, IOS_TR,
    Android_ARB, IOS_ARB,
}

/// <summary>The ids under which the platform knows the game. Languages without an edition of their own play the English one.</summary>
public class SDKParamsConfig
{
    private static SDKParamsConfig? instance;

    private readonly Dictionary<SDKParamsType, string> SdkParams;

    private SDKParamsConfig() => SdkParams = Enumerable.Range(0, (int)SDKParamsType.IOS_TW + 1)
        .ToDictionary(type => (SDKParamsType)type, type => ClientSettings.Get($"GAME_ID_{((SDKParamsType)type).ToString().ToUpperInvariant()}"));

    public static SDKParamsConfig GetInstance() => instance ??= new SDKParamsConfig();

    public string GetSdkParams(SDKParamsType type) => SdkParams.TryGetValue(type, out var id) ? id
        : SdkParams[OperatingSystem.IsIOS() ? SDKParamsType.IOS_EN : SDKParamsType.Android_EN];

    public bool IsKnown(string gameId) => SdkParams.ContainsValue(gameId);
}
