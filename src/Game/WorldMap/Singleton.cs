namespace OpenScripts.GameApp.LODMap.Tools;

/// <summary>The one object of a class, made when it is first asked for. Nothing initialises or ends it.</summary>
public class Singleton<T> where T : class, new()
{
    private static T? _Instance;

    public static T GetInstance() => _Instance ??= new T();
}
