using Quarn.Base;

namespace Quarn.Modular.Scene;

/// <summary>The logic of one loaded scene.</summary>
public interface IScene : IStructure, IUpdate, IRunable
{
    string SceneName { get; set; }
}

/// <summary>Makes the logic object for a scene. One must be bound in the repository before the scene module is injected.</summary>
public interface ISceneFactory
{
    /// <returns>null for a scene without logic of its own.</returns>
    IScene? Create(string sceneName);
}

public interface ISceneService
{
    /// <summary>Loads a scene in the background in place of all others.</summary>
    void LoadScene(string sceneName);

    /// <summary>Loads a scene at once beside those that are there.</summary>
    void AddScene(string sceneName);
}
