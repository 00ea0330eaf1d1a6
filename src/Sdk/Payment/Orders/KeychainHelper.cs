using ORN.Base.Foundation.Platform;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

public interface IKeychainHelper
{
    void Add(string key, string value);
    void Delete(string key);
    string Read(string key);
}

/// <summary>Texts that outlive the program. A value that is missing is also looked for under the key's old form.</summary>
public static class KeychainHelper
{
    private static readonly IKeychainHelper? keychain = ORNPlatformActivator.SelectInstance<IKeychainHelper>(
        new KeychainHelperOther(), new KeychainHelperIOS(), new KeychainHelperOther(), new KeychainHelperOther(), new KeychainHelperOther());

    public static void Add(string key, string value) => keychain?.Add(key, value);

    public static void Delete(string key)
    {
        keychain?.Delete(key);
        keychain?.Delete(LocalStorage.ConversionKey(key));
    }

    /// <returns>empty text for none</returns>
    public static string Read(string key) => keychain?.Read(key) is { Length: > 0 } value ? value : keychain?.Read(LocalStorage.ConversionKey(key)) ?? "";
}

public sealed class KeychainHelperOther : IKeychainHelper
{
    public void Add(string key, string value) => LocalStorage.WriteString(key, value);
    public void Delete(string key) => LocalStorage.DeleteKey(key);
    public string Read(string key) => LocalStorage.ReadString(key);
}

/// <summary>Keeps nothing.</summary>
public sealed class KeychainHelperIOS : IKeychainHelper
{
    private const string TAG = "KeychainHelperIOS";

    public void Add(string key, string value) => UniformLogger.Debug(TAG, "Add " + key);
    public void Delete(string key) => UniformLogger.Debug(TAG, "Delete " + key);

    public string Read(string key)
    {
        UniformLogger.Debug(TAG, "Read " + key);
        return "";
    }
}
