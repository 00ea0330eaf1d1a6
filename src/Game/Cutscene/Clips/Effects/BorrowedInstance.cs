using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// One object that a driver has asked the game for. It may come late, when nobody waits for it any more or something else has been asked
/// for: then it goes back.
/// </summary>
internal sealed class BorrowedInstance
{
    private CutsceneManager? lender;
    private string name = "";
    private int request;
    private Vector3 ownScale;
    private Quaternion ownRotation;

    /// <summary>null until it has come.</summary>
    public GameObject? Object { get; private set; }

    public Transform? Transform => Object ? Object.Transform : null;

    /// <summary>Gives back what is still there.</summary>
    /// <param name="prefab">Empty for nothing.</param>
    /// <param name="onSpawned">The object stands freely in the scene by then, and has just begun.</param>
    public void Ask(ACutsceneDriver driver, string? prefab, bool bAsync, Action? onSpawned = null)
    {
        GiveBack();
        if (string.IsNullOrEmpty(prefab) || driver.GetCutscene()?.GetCutsceneManager() is not { } manager)
            return;
        (lender, name) = (manager, prefab);
        var asked = request;
        manager.SpawnInstance(prefab, spawned =>
        {
            if (!spawned)
                return;
            if (asked != request)
            {
                manager.DespawnInstance(spawned, prefab);
                return;
            }
            Object = spawned;
            (ownScale, ownRotation) = (spawned.Transform.LocalScale, spawned.Transform.LocalRotation);
            spawned.Transform.SetParent(null, false);
            Restart();
            onSpawned?.Invoke();
        }, bAsync);
    }

    public void GiveBack()
    {
        request++;
        var (manager, given) = (lender, Object);
        (lender, Object) = (null, null);
        if (!given)
            return;
        // The next one to show it wants it as it was made.
        (given.Transform.LocalScale, given.Transform.LocalRotation) = (ownScale, ownRotation);
        manager?.DespawnInstance(given, name);
    }

    /// <summary>Lets effects begin anew. One that was lent before may have run out long ago, and still be active.</summary>
    public void Restart()
    {
        // It goes with whom it hangs on.
        if (!Object)
            return;
        Object.SetActive(false);
        Object.SetActive(true);
    }

    /// <summary>Puts it below a slot, or freely into the scene.</summary>
    /// <param name="angles">Degrees, like the place as seen from the slot.</param>
    public void Place(Transform? slot, Vector3 position, Vector3 angles, Vector3 scale)
    {
        if (Transform is not { } placed)
            return;
        placed.SetParent(slot ? slot : null, false);
        placed.LocalPosition = position;
        placed.LocalRotation = Quaternion.Euler(angles);
        placed.LocalScale = scale;
    }
}
