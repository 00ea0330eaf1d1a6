using System.IO;

namespace Brimhold.Engine;

/// <summary>The class under whose names the client looks for the one activity.</summary>
[JavaName(PlayerClass)]
[JavaName(GameClass)]
public static class GameActivity
{
    public const string PlayerClass = "game.brimhold.player.PlayerActivity";
    public const string GameClass = "game.brimhold.client.GameActivity";

    public static readonly Activity currentActivity = new();
}

/// <summary>What a phone's activity does for the client, as far as a desktop window can. There is no soft keyboard.</summary>
public sealed class Activity
{
    private readonly ActivityWindow window = new();
    private JavaProxy? onResult, onNewIntent, onPermissions;

    public void setActivityResultListener(JavaProxy? listener) => onResult = listener;
    public void setOnNewIntentResultListener(JavaProxy? listener) => onNewIntent = listener;
    public void setRequestPermissionResultListener(JavaProxy? listener) => onPermissions = listener;

    /// <summary>The window shows its first picture by itself.</summary>
    public void showSplash()
    {
    }

    public void hideSplash()
    {
    }

    public void runOnUiThread(JavaProxy task) => task.Invoke("run", []);

    public ActivityWindow getWindow() => window;

    public JavaFile getDir(string name, int mode)
    {
        var folder = $"{Folders.Data}/app_{Path.GetFileName(name)}";
        Directory.CreateDirectory(folder);
        return new JavaFile(folder);
    }

    /// <summary>For classes that let the player do something elsewhere: hands back what came of it.</summary>
    public void SendResult(int requestCode, int resultCode, object? intent) =>
        onResult?.InvokeLater("onActivityResult", requestCode, resultCode, intent);

    public void SendNewIntent(object? intent) => onNewIntent?.InvokeLater("onNewIntent", intent);

    public void SendPermissions(int requestCode, string[] permissions, int[] results) =>
        onPermissions?.InvokeLater("onRequestPermissionsResult", requestCode, permissions, results);
}

public sealed class ActivityWindow
{
    /// <summary>Full screen and "keep the screen on" are the window's own affair.</summary>
    public void setFlags(int flags, int mask)
    {
    }
}

[JavaName("java.io.File")]
[HiddenFromScripts]
public sealed class JavaFile(string path)
{
    public string getAbsolutePath() => Path.GetFullPath(path);
    public override string ToString() => path;
}
