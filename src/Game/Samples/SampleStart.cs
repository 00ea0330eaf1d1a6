using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Opens the sample's bundles, puts its screen up and loads the valley.</summary>
public sealed class SampleStart : Behaviour
{
    [Stored] private string[] bundles = ["ui.bundle", "valley.bundle"];
    [Stored] private string scene = "Valley";
    [Stored] private string screen = "ValleyScreen";

    protected override void Start()
    {
        GameObject? template = null;
        foreach (var name in bundles)
        {
            // A missing one has been logged; the rest still shows.
            if (Bundle.Open($"{Folders.PackagedContent}/Android/{name}") is { } bundle)
                template ??= bundle.Load<GameObject>(screen);
        }
        SceneManager.Load(scene);
        if (template == null)
            return;
        if (EventSystem.Current == null)
            new GameObject("Events").AddComponent<EventSystem>();
        EngineObject.Copy(template);
    }
}
