using Quarn.Runtime;

namespace Plateform;

/// <summary>Keeps the platform's object alive and starts the platform on it.</summary>
public class PlateformMangaer : MonoSingleton<PlateformMangaer>
{
    /// <summary>Once only: loads the platform's configuration, signs the player in and raises game message 3.</summary>
    public void StartSDKInit()
    {
        if (GetComponent<TivLoginBehaviour>() == null)
            GameObject.AddComponent<TivLoginBehaviour>();
    }

    /// <summary>Signs in anew.</summary>
    public void ReInitTivSDK()
    {
        if (GetComponent<TivLoginBehaviour>() is { } running)
            running.SignIn();
        else
            StartSDKInit();
    }

    protected override void OnInit()
    {
        base.OnInit();
        Log.Info("Init Platform Begin");
    }
}
