namespace Quarn.Runtime;

/// <summary>How this client was built. It is the Android release, also where it runs on a desktop.</summary>
public static class MacroDefine
{
    public const string FINAL_RELEASE = "FINAL_RELEASE";
    public const string DEBUG = "USE_DEBUG";
    public const string CUSTOM_ASSERT = "CUSTOM_ASSERT";
    public const string USE_TIV = "USE_TIV";

    public const string EDITOR = "EDITOR";
    public const string EDITOR_WIN = "EDITOR_WIN";
    public const string EDITOR_OSX = "EDITOR_OSX";
    public const string STANDALONE = "STANDALONE";
    public const string STANDALONE_WIN = "STANDALONE_WIN";
    public const string STANDALONE_OSX = "STANDALONE_OSX";
    public const string ANDROID = "ANDROID";
    public const string IOS = "IOS";

    public static bool IsEditor => false;
    public static bool IsEditorWin => false;
    public static bool IsEditorOSX => false;
    public static bool IsStandalone => false;
    public static bool IsStandaloneWin => false;
    public static bool IsStandaloneOSX => false;
    public static bool IsAndroid => true;
    public static bool IsiOS => false;
    public static bool IsRelease => true;
    public static bool IsTivMode => true;
    public static bool IsToflerMode => false;
    public static bool IsTapTestMode => false;
}
