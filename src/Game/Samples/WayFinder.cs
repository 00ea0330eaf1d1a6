/*
 * Start makes the figure, and both taps and the tour send it off through GoTo, which also plants
 * the flag. LateUpdate watches the agent: under way it redraws the line, and at rest it clears
 * line and flag and counts the time until the next stop of the tour. GoTo and LateUpdate share one
 * NavPath, which each search fills anew, so its corners hold only until the next search.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>
/// A figure that goes where the player taps, round whatever stands in its way. A flag marks the goal and a line the way that is
/// left. While nobody taps it makes a tour of its own.
/// </summary>
public sealed class WayFinder : Behaviour
{
    private const float Patience = 6;

    [Stored] private GameObject? model;
    [Stored] private GameObject? flag;
    [Stored] private AnimatorController? moves;
    [Stored] private TouchInput? touch;
    [Stored] private TouchCamera? view;
    [Stored] private LineRenderer? line;
    [Stored] private Vector3[] tour = [];

    private readonly NavPath way = new();
    private Vector3[] points = [];
    private Walker? figure;
    private GameObject? mark;
    /// <summary>
    /// Begins one second short of Patience, so the first walk starts soon after the scene does.
    /// </summary>
    private float idle = Patience - 1;
    private int next;

    public NavAgent? Agent => figure?.Agent;

    protected override void Start()
    {
        // Without these figure stays null, and LateUpdate and GoTo then do nothing.
        if (model == null || moves == null || tour.Length == 0)
            return;
        figure = Walker.Create(model, moves, Transform, tour[0], 0);
        // Walker's Awake has already set the speed to 1.75, so this gives about 2.19; Walker
        // quickens the clip by the same ratio.
        figure.Agent.Speed *= 1.25f;
        figure.GameObject.AddComponent<Footsteps>();
        if (flag != null)
            mark = Copy(flag, Transform);
        mark?.SetActive(false);
        touch?.Clicked.Add(GoToClick);
    }

    protected override void LateUpdate()
    {
        if (figure is not { Agent: var agent } || line == null)
            return;
        // A path still being worked out is not an arrival; without IsPending the flag could vanish
        // right after a tap.
        if (!agent.IsPending && !agent.HasPath)
        {
            line.PointCount = 0;
            if (mark is { ActiveSelf: true })
            {
                // Hiding the flag also makes the wave happen once per arrival, since the next
                // frame finds it inactive.
                mark.SetActive(false);
                figure.Animator.SetTrigger("Wave");
            }
            // With three stops the order is 1, 2, 0, as the figure already stands at 0. The count
            // is reset only once the agent is under way, so a refused goal leads to the next stop
            // in the following frame.
            if ((idle += Time.DeltaTime) > Patience)
                GoTo(tour[++next % tour.Length]);
            return;
        }
        idle = 0;
        // Searched again in each frame from where the figure is now, so the line shortens as it
        // walks.
        if (Navigation.FindPath(agent.Transform.Position, agent.Goal, way))
            Draw();
    }

    private void GoToClick(TouchClick click)
    {
        if (view != null)
            GoTo(view.GroundPoint(click.Position));
    }

    private void GoTo(Vector3 place)
    {
        // SetGoal stands before the test of mark, so the figure walks even when there is no flag.
        if (figure == null || !figure.Agent.SetGoal(place) || mark == null)
            return;
        // The flag stands where the way really ends.
        mark.Transform.Position = Navigation.FindPath(figure.Transform.Position, place, way) ? way.Corners[^1] : place;
        mark.SetActive(true);
    }

    private void Draw()
    {
        // The array is kept while the number of corners stays the same; its length must match,
        // because SetPoints gets the whole of it.
        if (points.Length != way.Corners.Count)
            points = new Vector3[way.Corners.Count];
        for (var i = 0; i < points.Length; i++)
            points[i] = way.Corners[i] + new Vector3(0, 0.07f, 0);
        line!.SetPoints(points);
    }
}
