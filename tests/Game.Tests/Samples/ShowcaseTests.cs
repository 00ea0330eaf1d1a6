using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Samples;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>Scenes of the sample pack that show what the engine can do, each opened alone and without a menu.</summary>
public sealed class ShowcaseTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly LogLines log = new();
    private readonly Bundle content;

    public ShowcaseTests()
    {
        // Their components are found by name, which needs the game to be there.
        Assert.NotNull(typeof(WayFinder).Assembly);
        content = Assets.OpenLoose(Checkout.Content);
    }

    public void Dispose()
    {
        log.Dispose();
        stage.Dispose();
    }

    private T Open<T>(string scene) where T : class
    {
        SceneManager.Load(scene);
        stage.Frame(2);
        Assert.DoesNotContain(log.WithKinds, line => !line.StartsWith("Plain ")); // the first scene of a process also starts the platform
        return GameObject.FindFirst<T>()!;
    }

    [Fact]
    public void TheCameraGlidesToTheBorderAndNoFurther()
    {
        var view = Open<TouchCamera>("Border");
        var (low, high) = (view.BoundaryMin, view.BoundaryMax);
        var reached = new HashSet<float>();
        for (var frame = 0; frame < 1500; frame++)
        {
            stage.Frame();
            var centre = view.ViewBound()[5];
            Assert.InRange(centre.x, low.x - view.OverDrag.x, high.x + view.OverDrag.x);
            Assert.InRange(centre.y, low.y - view.OverDrag.y, high.y + view.OverDrag.y);
            if (!view.IsGliding)
                reached.UnionWith([MathF.Round(centre.x), MathF.Round(centre.y)]);
        }
        Assert.Superset(new HashSet<float> { low.x, high.x }, reached);
    }

    [Fact]
    public void ThePennantsHangClearOfTheHouses()
    {
        Open<TouchCamera>("Border");
        var pennants = GameObject.Find("Border")!.GetComponent<MeshFilter>()!.Mesh!;
        foreach (var building in new[] { "Castle", "Village" })
        {
            var bounds = GameObject.Find($"Land/{building}")!.GetComponent<Renderer>()!.Bounds;
            Assert.DoesNotContain(pennants.Positions.ToArray(), v => MathF.Abs(v.x - bounds.Center.x) < bounds.Extents.x && MathF.Abs(v.z - bounds.Center.z) < bounds.Extents.z);
        }
    }

    [Fact]
    public void AFigureGoesRoundTheWallsToWhereThePlayerTaps()
    {
        GameRandom.Seed(1); // now and then somebody of the crowd stands just there
        var finder = Open<WayFinder>("Market");
        var view = GameObject.FindFirst<TouchCamera>()!;
        var agent = finder.Agent!;
        var start = agent.Transform.Position;
        var goal = new Vector3(2, 0, 6);
        view.CenterOn(goal);
        InputQueue.ButtonDown(0, Screen.Width / 2f, Screen.Height / 2f);
        InputQueue.ButtonUp(0, Screen.Width / 2f, Screen.Height / 2f);
        stage.Frame(3);
        var straight = Vector3.Distance(start, goal);
        Assert.True(agent.IsPathComplete && agent.RemainingDistance > straight * 1.3f, $"{agent.RemainingDistance} instead of {straight}");

        for (var frame = 0; frame < 1500 && agent.HasPath; frame++)
            stage.Frame();
        Assert.True(Vector3.Distance(agent.Transform.Position, goal) < 0.5f);
        var people = GameObject.FindAll<NavAgent>();
        Assert.True(people.Length > 30 && people.All(p => p.IsOnMesh));
        Assert.DoesNotContain(log.WithKinds, line => !line.StartsWith("Plain "));
    }

    [Fact]
    public void AStoryPlaysPausesAndIsSkipped()
    {
        var director = Open<Director>("Story");
        EngineObject.Copy(content.Load<GameObject>("StoryPanel")!, new GameObject("Screen", typeof(RectTransform), typeof(Canvas)).Transform).Name = "Story's screen";
        stage.Frame();
        var ends = 0;
        director.Stopped += _ => ends++;
        var flag = GameObject.Find("Flag pole/Flag")!.Transform;
        stage.Frame(60);
        var time = director.Time;
        Assert.InRange(time, 0.9, 1.1);
        Press("Play");
        stage.Frame(60);
        Assert.Equal((DirectorState.Paused, 0), (director.State, ends));
        Assert.Equal(time, director.Time, 0.1);
        Press("Skip");
        stage.Frame(5);
        Assert.Equal((DirectorState.Stopped, 1), (director.State, ends));
        // What the story would have done has happened.
        Assert.True(flag.LocalPosition.y > 4);
        Press("Play");
        stage.Frame(5);
        Assert.Equal(DirectorState.Playing, director.State);
        Assert.True(flag.LocalPosition.y < 1);
        Assert.Empty(log.Lines);

        static void Press(string name) => EventKinds.Click.Send(GameObject.Find($"Story's screen/Panel/{name}"), new PointerEvent());
    }
}
