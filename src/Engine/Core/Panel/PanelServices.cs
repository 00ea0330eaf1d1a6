using System;

namespace Brimhold.Engine;

/// <summary>The services of the developers' panel. Each is a component of one root object and is made when it is first asked for.</summary>
public static class PanelServices
{
    private static GameObject? root;

    /// <summary>Outlasts the scenes until <see cref="Destroy"/>.</summary>
    public static GameObject Root
    {
        get
        {
            if (root)
                return root;
            root = new GameObject("Developer panel");
            SceneManager.KeepAcrossScenes(root);
            return root;
        }
    }

    public static bool AreRunning => root;

    /// <typeparam name="T"><see cref="ILuaService"/>, or the class of a service.</typeparam>
    public static T Get<T>() where T : class => Root.GetComponent<T>() ?? (T)(object)Root.AddComponent(ClassOf(typeof(T)));

    /// <summary>Ends all services and what they show.</summary>
    public static void Destroy()
    {
        EngineObject.DestroyNow(root);
        root = null;
    }

    private static Type ClassOf(Type service) => service == typeof(ILuaService) ? typeof(PanelEntries) : service;
}
