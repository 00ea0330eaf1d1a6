using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Brimhold.Game.Startup;

/// <summary>Reads the texts of the start screens, which come in one variant for each language.</summary>
internal static class LocalizedText
{
    /// <summary>
    /// In the language whose pack is enabled, else in that of the first start, else in English. While the files of a new language are still
    /// to come, in that which the client was delivered with.
    /// </summary>
    /// <returns>null when there is no such text.</returns>
    public static string? Load(ResourceLoader loader, string name, IAssetLocalHelper assets, IResPackService packs)
    {
        if (!assets.CheckAssetRes(name, out var info) || info == null)
            return null;
        var pack = packs.GetEnableResPackNameByType(UpdateConfig.RES_PACK_LOCALIZE_MODULE_NAME);
        if (pack.Length == 0)
            pack = UserDataManager.GetString(UpdateScene.DefaultLangCodeKey);
        if (pack.Length == 0)
            pack = Global.LuaLangCodeDict[LangType.EN];
        packs.EnableResPack(pack);
        var usual = GameHelper.GameGenParam?.initLocalizeVariant;
        var variant = pack.Split('-') is [_, var second, ..] ? second : usual;
        return Read(loader, name, $"{info.assetbundle}.{variant}") ?? (usual is null || usual == variant ? null : Read(loader, name, $"{info.assetbundle}.{usual}"));
    }

    private static string? Read(ResourceLoader loader, string name, string bundleName)
    {
        string? text = null;
        loader.LoadAssetbundle(bundleName, bundle => text = (bundle?.LoadAssetSync(name, typeof(TextAsset)) as TextAsset)?.Text, ResourceLoadMethod.Sync);
        loader.UnLoadAssetbundle(bundleName);
        return text;
    }
}
