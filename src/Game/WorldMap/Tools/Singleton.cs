namespace OpenScripts.GameApp.LODMap.Tools;

/// <summary>The one object of a class, made when it is first asked for. Nothing initialises or ends it. Main thread only.</summary>
public class Singleton<T> where T : class, new()
{
    private static T? _Instance;

    public static T GetInstance() => _Instance ??= new T();

    /// <summary>The next caller gets a new object; holders of the old one keep it.</summary>
    public static void Release() => _Instance = null;
}
