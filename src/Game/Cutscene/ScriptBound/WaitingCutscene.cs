namespace Brimhold.Game.Cutscene;

/// <summary>
/// A cutscene for which scripts have something to do. By the time they answer it may have ended, and play something else: then, and for
/// a second answer, nothing happens.
/// </summary>
internal sealed class WaitingCutscene(CutsceneInstance? instance)
{
    private readonly int guid = instance?.GetGUID() ?? 0;
    private bool isAnswered;

    public void Resume()
    {
        if (Take())
            instance!.Resume();
    }

    public void SetTime(float seconds)
    {
        if (Take())
            instance!.SetTime(seconds);
    }

    private bool Take()
    {
        var wasWaiting = !isAnswered && guid != 0 && instance!.GetGUID() == guid;
        isAnswered = true;
        return wasWaiting;
    }
}
