using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>The SDK's texts in the player's language.</summary>
public interface II18NCompatProxy
{
    string? GetString(string key);

    /// <returns>a code such as <c>en</c> or <c>ar</c></returns>
    string? CurrentLanguage();
}

public interface IErrorDialogUtils
{
    void ShowErrorDialog(ORNSimpleErrorDialogProvider provider);
    void ShowErrorDialog(string? title, string? message, string? errorCode, bool hideCloseButton);
    void RemoveAllErrorDialog();
}

public interface ILoadingDialogUtils
{
    void ShowDialog();
    void HideDialog();
}

/// <summary>Loads fonts, pictures and animations for the panels.</summary>
public interface IORNAssetLoader
{
    T? LoadAsset<T>(string assetRelativePath) where T : EngineObject;
}

/// <summary>Finds a panel's template.</summary>
public interface IPrefabLoader
{
    /// <returns>a copy below the parent, or null</returns>
    GameObject? LoadPrefab(GameObject parentNode, string prefabRelativePath);
}

/// <summary>Decides which texts get a font of their own.</summary>
public interface IORNFontInfoProvider
{
    /// <returns>null leaves the text its font</returns>
    string? GetFontPath(string? lang, string uiElementName, string uiModuleType);
}

/// <summary>Turns the texts and fields of a panel round for languages that run to the left, and back.</summary>
public interface IORNNativeTextConverter
{
    void ConvertChildrenToRtL(GameObject root);
    void ConvertChildrenToLtR(GameObject root);
}
