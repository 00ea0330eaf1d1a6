using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Plateform;

/// <summary>The game's fonts for the SDK's panels. A text keeps its own where there is none by that name.</summary>
[HiddenFromScripts]
public class DemoFontProvider : IORNFontInfoProvider
{
    public string? GetFontPath(string? lang, string uiElementName, string uiModuleType)
    {
        if (DemoConfig.useDefaultFont || lang is "ru" or "uk")
            return null;
        return "Fonts/" + DemoConfig.uiInjectMode switch
        {
            UIInjectionMode.InScene => "SIMKAI",
            UIInjectionMode.Resource => "HWLS",
            UIInjectionMode.AssetBundle => "SIMYOU",
            _ => "",
        };
    }
}
