namespace Brimhold.Engine;

/// <summary>
/// Small values that outlive the program, by name: whole numbers, floats and texts.
/// A value is safe as soon as it is set. A missing entry and one of another kind read as the default.
/// </summary>
public static class Preferences
{
    private static PreferenceFile? file;

    private static PreferenceFile File => file ??= new PreferenceFile(Folders.Data + "/preferences");

    public static bool Has(string key) => File.Has(key);

    /// <summary>The names of all entries as they are now.</summary>
    public static string[] Keys() => File.Keys();

    public static int GetInt(string key, int defaultValue = 0) => File.GetInt(key) ?? defaultValue;
    public static float GetFloat(string key, float defaultValue = 0) => File.GetFloat(key) ?? defaultValue;
    public static string GetString(string key, string defaultValue = "") => File.GetText(key) ?? defaultValue;

    public static void SetInt(string key, int value) => File.Set(key, value);
    public static void SetFloat(string key, float value) => File.Set(key, value);
    public static void SetString(string key, string? value) => File.Set(key, value ?? "");

    public static void Delete(string key) => File.Delete(key);
    public static void DeleteAll() => File.DeleteAll();

    /// <summary>Asks the system to bring what was set onto the disk soon, against a loss of power. Costs the caller nothing.</summary>
    public static void Save() => File.Save();

    internal static void Close()
    {
        file?.Dispose();
        file = null;
    }
}
