using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;
using Xunit;

namespace Brimhold.Game.Tests.Render;

/// <summary>Shakes and cinematic moves, and what they leave behind.</summary>
public sealed class CameraMoveTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        CinematicCameraMgr.Instance.Destroy();
        CameraMgr.Instance.Destroy();
        RenderPipelineMgr.Instance.Destroy();
        stage.Dispose();
    }

    [Fact]
    public void AShakeFadesAwayAndLeavesTheObjectWhereItWas()
    {
        var (shake, place) = Shake(new Vector3(3, 1, 0));
        var highest = new List<float>();
        for (var cycle = 0; cycle < 6; cycle++)
        {
            // A quarter of a cycle is its highest place.
            stage.Frame(1, 0.05f);
            highest.Add(place.LocalPosition.y - 1);
            stage.Frame(3, 0.05f);
        }
        Assert.Equal([0.5f, 0.4167f, 0.3333f, 0.25f, 0.1667f, 0.0833f], highest, (a, b) => MathF.Abs(a - b) < 0.001f);
        stage.Frame(2, 0.01f);
        Assert.Equal((new Vector3(3, 1, 0), false), (place.LocalPosition, shake.enabled));

        foreach (var (wanted, cycles) in new[] { (2.5f, 2), (3.5f, 4) })
        {
            shake.fCycleCount = wanted;
            shake.Restart();
            Assert.Equal(cycles, shake.cycleCount);
            shake.cycleTime = 0.01f;
            // One frame is longer than all cycles.
            stage.Frame(1, 0.1f);
            Assert.Equal(new Vector3(3, 1, 0), place.LocalPosition);
        }
    }

    [Fact]
    public void AShakeThatIsOverNoLongerOwnsTheCamera()
    {
        var (shake, place) = Shake(default);
        shake.autoDisable = false;
        stage.Frame(1, 0.05f);
        place.LocalPosition = new Vector3(9, 9, 9);
        shake.Restart();
        Assert.Equal(default, place.LocalPosition); // it was still shaking
        stage.Frame(20, 0.1f);
        place.LocalPosition = new Vector3(8, 0, 0);
        shake.Restart();
        stage.Frame(1, 0.05f);
        Assert.Equal(8, place.LocalPosition.x);
        stage.Frame(20, 0.1f);
        place.LocalPosition = new Vector3(0, 0, 7);
        shake.enabled = false;
        Assert.Equal(new Vector3(0, 0, 7), place.LocalPosition);
    }

    /// <summary>Its clip lets the strength fade to nothing before the last cycle is over.</summary>
    [Fact]
    public void AShakeWhoseStrengthFadesByAClipEndsWhereItBegan()
    {
        var (shake, place) = Shake(new Vector3(3, 1, 0));
        stage.Frame(1, 0.05f);
        Assert.NotEqual(1, place.LocalPosition.y);
        shake.positionShake = default;
        stage.Frame(30, 0.05f);
        Assert.Equal((new Vector3(3, 1, 0), false), (place.LocalPosition, shake.enabled));
    }

    [Fact]
    public void AShakeOfAHiddenObjectWaitsUntilItIsShown()
    {
        var hidden = new GameObject("Camera");
        hidden.SetActive(false);
        var shake = hidden.AddComponent<OpenShakeCamera>();
        shake.positionShake = new Vector3(0, 0.5f, 0);
        shake.Restart();
        hidden.SetActive(true);
        stage.Frame(1, 0.05f);
        Assert.NotEqual(0, hidden.Transform.LocalPosition.y);
    }

    [Fact]
    public void ATourTakesTheCameraAlongAndGivesItBack()
    {
        var camera = new GameObject("MainCamera").AddComponent<Camera>();
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = camera;
        var cinema = CinematicCameraMgr.Instance;
        Assert.Null(cinema.GetVirturalCamera("CinematicRoot/Tour/View"));
        var tour = MakeTour();
        cinema.AddCameraBrain();
        cinema.AddCameraBrain();
        cinema.SetVirtualCameraFollowTarget("CinematicRoot/Tour/View", "CinematicRoot/Tour/Cart");
        cinema.SetDollyCartSpeed("CinematicRoot/Tour/Cart", 4);
        stage.Frame(1, 0.25f);
        Assert.Equal((1f, 30f, false), (MathF.Round(camera.Transform.Position.x, 2), camera.FieldOfView, cinema.IsDollyCartFinish("CinematicRoot/Tour/Cart")));
        stage.Frame(20, 0.25f);
        Assert.Equal((10f, true), (MathF.Round(camera.Transform.Position.x, 2), cinema.IsDollyCartFinish("CinematicRoot/Tour/Cart")));

        // Loaded again, the tour is another one.
        EngineObject.DestroyNow(tour);
        Assert.False(cinema.IsDollyCartFinish("CinematicRoot/Tour/Cart"));
        MakeTour();
        cinema.SetDollyCartPosition("CinematicRoot/Tour/Cart", 12);
        Assert.True(cinema.IsDollyCartFinish("CinematicRoot/Tour/Cart"));

        cinema.RemoveCameraBrain();
        camera.Transform.Position = new Vector3(0, 50, 0);
        stage.Frame();
        Assert.Equal((new Vector3(0, 50, 0), 60f), (camera.Transform.Position, camera.FieldOfView));
    }

    private static (ShakeCamera, Transform) Shake(Vector3 place)
    {
        var shaken = new GameObject("Camera");
        shaken.Transform.LocalPosition = place;
        var shake = shaken.AddComponent<OpenShakeCamera>();
        shake.enabled = false;
        shake.positionShake = new Vector3(0, 0.5f, 0);
        shake.enabled = true;
        return (shake, shaken.Transform);
    }

    private static GameObject MakeTour()
    {
        var tour = new GameObject("Tour");
        tour.Transform.SetParent(GameObject.Find("CinematicRoot")!.Transform, false);
        var view = Part("View").AddComponent<VirtualCamera>();
        view.FieldOfView = 30;
        var cart = Part("Cart").AddComponent<DollyCart>();
        cart.Path = Part("Way").AddComponent<SmoothPath>();
        cart.Path.Points = [new(0, 0, 0), new(2, 0, 0), new(10, 0, 0)];
        return tour;

        GameObject Part(string name)
        {
            var part = new GameObject(name);
            part.Transform.SetParent(tour.Transform, false);
            return part;
        }
    }
}
