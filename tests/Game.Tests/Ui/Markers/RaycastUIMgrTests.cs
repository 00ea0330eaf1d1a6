/*
 * Checks the search for a screen place that no UI element covers, from the request to the answer a
 * script hears. CalNotOverlayUIPos takes a kind and a point; the answer comes some frames later as
 * a Lua event, whose handler calls back into C# and adds to found. Tests therefore run frames
 * after each request before they read found.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class RaycastUIMgrTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly LuaHost host = new();

    /// <summary>What the scripts were told: the kind of point, and the place on the screen.</summary>
    private readonly List<(int Kind, Vector2 Place)> found = [];
    /// <summary>
    /// Called from inside an answer, so that a test can begin a search while the manager is still
    /// telling the last one.
    /// </summary>
    private Action<int>? heard;

    public RaycastUIMgrTests()
    {
        // A point of its world is one of the screen.
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize) = (true, Screen.Height / 2f);
        // The camera shows exactly the height of the screen and stands over its middle, so world x
        // and y equal pixels.
        camera.Transform.Position = new Vector3(Screen.Width / 2f, Screen.Height / 2f, -10);
        GameConfig.Instance.uiCamera = camera;
        stage.Canvas.GameObject.Name = "MainPanel";
        host.Set("found", (Action<Vector3, int, Vector3>)((place, kind, _) =>
        {
            found.Add((kind, new Vector2(MathF.Round(place.x), MathF.Round(place.y))));
            heard?.Invoke(kind);
        }));
        // The event takes a Lua function, so a small one passes its arguments on to the C#
        // delegate.
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_NotOverlayUIPos, (LuaFunction)host.Run("return function(...) found(...) end", "test")[0]!);
        stage.Frame();
    }

    public void Dispose()
    {
        // The registered function belongs to the Lua host, so the events are cleared before the
        // host is disposed.
        LuaEventMgr.Instance.Destroy();
        host.Dispose();
        stage.Dispose();
    }

    [Fact]
    public void TheNearestFreePlaceIsFoundForEachKindOfPoint()
    {
        UiStage.Add<Image>(stage.Canvas, "panel", 250, 500, 200, 200);
        stage.Frame();
        var search = RaycastUIMgr.Instance;
        // The point is the centre of a panel from (250, 500) to (450, 700), so this search takes
        // longer than the second one, whose point is free.
        search.CalNotOverlayUIPos(1, new Vector3(350, 600, 0));
        search.CalNotOverlayUIPos(2, new Vector3(0, 900, 0));
        stage.Frame(2);
        // Free at once, but for the margin of the screen.
        Assert.Equal([(2, new Vector2(60, 900))], found);

        stage.Frame(80);
        Assert.Equal(2, found.Count);
        var (kind, place) = found[1];
        Assert.Equal(1, kind);
        Assert.False(search.IsPosOverlayUI(place));
        // The nearest edge of the panel is 100 pixels from its centre, so no free place can be
        // closer.
        Assert.InRange(Vector2.Distance(place, new Vector2(350, 600)), 100, 260);

        search.CalNotOverlayUIPos(1, new Vector3(350, 600, 0));
        stage.Frame(80);
        // Asking again for the same kind and point brings no second answer.
        Assert.Equal(2, found.Count);
        search.CalNotOverlayUIPos(1, new Vector3(100, 1270, 0));
        stage.Frame(2);
        // At the top the margin is 120 pixels, 1280 - 120 = 1160, while at the left side it was
        // 60.
        Assert.Equal((1, new Vector2(100, 1160)), found[2]);
    }

    [Fact]
    public void AnAnswerMayBeginAnotherSearch()
    {
        UiStage.Add<Image>(stage.Canvas, "panel", 250, 500, 200, 200);
        stage.Frame();
        var search = RaycastUIMgr.Instance;
        search.CalNotOverlayUIPos(1, new Vector3(100, 900, 0));
        stage.Frame(2);
        heard = kind =>
        {
            // Only kind 2 starts a new search; otherwise the answer of kind 1 would start one as
            // well.
            if (kind == 2)
                search.CalNotOverlayUIPos(1, new Vector3(350, 600, 0));
        };
        search.CalNotOverlayUIPos(2, new Vector3(200, 900, 0));
        stage.Frame(80);
        Assert.Equal([1, 2, 1], found.ConvertAll(f => f.Kind));
        Assert.InRange(Vector2.Distance(found[2].Place, new Vector2(350, 600)), 100, 260);
    }

    [Fact]
    public void NothingIsToldWhereEverythingIsCovered()
    {
        UiStage.Add<Image>(stage.Canvas, "panel", 0, 0, 720, 1280);
        stage.Frame();
        RaycastUIMgr.Instance.CalNotOverlayUIPos(1, new Vector3(350, 600, 0));
        // Longer than the 80 frames within which the other tests get their answers.
        stage.Frame(100);
        Assert.Empty(found);
    }
}
