using System;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Log;

namespace ORN.Modules.AppConf.Internal.Wrapper;

/// <summary>Reads the part of a configuration that is only for the SDK, and enciphered. It holds secrets: no log may show it.</summary>
public interface IAppConfHelper
{
    string ParseMetaDataFromAppConf(ORNJObject appConf);
    string ParseMetaDataFromCiphertext(string metaString);
}

/// <summary>All operations give empty text for what can't be read.</summary>
public static class AppConfHelper
{
    private static readonly IAppConfHelper? helper = ORNPlatformActivator.SelectInstance<IAppConfHelper>(
        new AppConfHelperAndroid(), new AppConfHelperIOS(), new AppConfHelperWindows(), new AppConfHelperEditor(), new AppConfHelperEditor());

    /// <param name="appConf">The whole document.</param>
    /// <returns>JSON text</returns>
    public static string ParseMetaDataFromAppConf(ORNJObject appConf) => helper?.ParseMetaDataFromAppConf(appConf) ?? "";

    /// <inheritdoc cref="ParseMetaDataFromAppConf"/>
    public static string ParseMetaDataFromCiphertext(string metaString) => helper?.ParseMetaDataFromCiphertext(metaString) ?? "";
}

public sealed class AppConfHelperAndroid : IAppConfHelper
{
    public string ParseMetaDataFromAppConf(ORNJObject appConf) => ParseMetaDataFromCiphertext(appConf.GetValue("_", "") ?? "");

    public string ParseMetaDataFromCiphertext(string metaString)
    {
        try
        {
            using var decryptUtils = new JavaClass("com.orn.wrapper.sdk.service.request.ORNServerListDecryptUtilsWrapper");
            return decryptUtils.CallStatic<string?>("decrypt", metaString) ?? "";
        }
        catch (Exception e)
        {
            UniformLogger.Warn("ORNAppConfHelper", e.Message, e);
            return "";
        }
    }
}

public sealed class AppConfHelperIOS : IAppConfHelper
{
    public string ParseMetaDataFromAppConf(ORNJObject appConf) => "";
    public string ParseMetaDataFromCiphertext(string metaString) => "";
}

public sealed class AppConfHelperWindows : IAppConfHelper
{
    public string ParseMetaDataFromAppConf(ORNJObject appConf) => "";
    public string ParseMetaDataFromCiphertext(string metaString) => "";
}

/// <summary>The server sends it in the clear when it is asked to.</summary>
public sealed class AppConfHelperEditor : IAppConfHelper
{
    public string ParseMetaDataFromAppConf(ORNJObject appConf) => ParseMetaDataFromCiphertext(appConf["_"].ToString() ?? "");

    public string ParseMetaDataFromCiphertext(string metaString)
    {
        try
        {
            return JsonText.ParseObject(metaString).ToString(Newtonsoft.Json.Formatting.None);
        }
        catch (Exception e)
        {
            UniformLogger.Warn("AppConfHelperEditor", e.Message, e);
            return "";
        }
    }
}
