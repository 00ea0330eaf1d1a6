using System;
using System.Collections;
using Brimhold.Engine;
using Quarn.Modular;

namespace Brimhold.Toolkit.Settings;

/// <summary>The root object of the running game, as the parts below it know it.</summary>
public interface IGameRoot
{
    /// <summary>null before the root object is there, and after its end.</summary>
    static IGameRoot? Running { get; internal set; }

    /// <summary>Whose updates others may join. null until the game is being built.</summary>
    Core? GameCore { get; }

    Routine StartRoutine(IEnumerator routine);

    void StopRoutine(Routine routine);

    /// <summary>Runs the action in one of the next frames, each frame one. Safe from any thread.</summary>
    void RunInMainThread(Action a);

    /// <summary>Lets queued actions run although the application is paused. Safe from any thread.</summary>
    void RunInMainThreadSendSdkCallBack();

    /// <summary>Builds the game core, once the content is up to date.</summary>
    void RunGame();

    /// <summary>Offers the player to repair what the game can't start without.</summary>
    void TellMissing(string file);

    /// <summary>On the launch screen.</summary>
    void ShowVersion(string version);

    /// <summary>The bar of the launch screen goes on by one unit.</summary>
    void AdvanceLaunchBar();

    void ReturnLoginScene();
}
