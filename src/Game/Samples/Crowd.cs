/*
 * Start spreads walkers around the places and gives each its own Stroll routine, which repeats
 * without end: pick a random place, walk there, linger. Random speeds, first delays and offsets
 * keep the walkers from moving in step or heading for the same point.
 */
using System.Collections;
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>People who stroll from one place to another, linger there, and make way for each other.</summary>
public sealed class Crowd : Behaviour
{
    [Stored] private GameObject[] people = [];
    [Stored] private AnimatorController? moves;
    [Stored] private Vector3[] places = [];
    [Stored] private int count = 30;
    [Stored] private float nearPlace = 1.4f;

    protected override void Start()
    {
        if (people.Length == 0 || places.Length == 0 || moves == null)
            return;
        // People and places are dealt out in turn: with 3 people and 2 places, walker 4 gets
        // person 1 and place 0.
        for (var i = 0; i < count; i++)
        {
            var walker = Walker.Create(people[i % people.Length], moves, Transform, Near(places[i % places.Length]), GameRandom.Range(0f, 360f));
            walker.Agent.Speed *= GameRandom.Range(0.75f, 1.1f);
            walker.StartRoutine(Stroll(walker));
        }
    }

    private Vector3 Near(Vector3 place) => place + new Vector3(GameRandom.Range(-nearPlace, nearPlace), 0, GameRandom.Range(-nearPlace, nearPlace));

    private IEnumerator Stroll(Walker walker)
    {
        var agent = walker.Agent;
        yield return new WaitSeconds(GameRandom.Range(0f, 5f));
        while (true)
        {
            agent.SetGoal(Near(places[GameRandom.Range(0, places.Length)]));
            // Waits at least one frame, then through both the search for a path and the walk along
            // it.
            do
                yield return null;
            while (agent.IsPending || agent.HasPath);
            yield return new WaitSeconds(GameRandom.Range(1.5f, 7f));
        }
    }
}
