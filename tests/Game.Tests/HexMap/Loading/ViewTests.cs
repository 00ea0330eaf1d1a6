using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using HexTiles;
using Xunit;
using CullMode = HexTiles.CullMode;

namespace Brimhold.Game.Tests.HexMap;

public sealed class ViewTests : IDisposable
{
    private readonly MapStage stage = new MapStage().Show();

    private static MapTrapezoidManager View => MapTrapezoidManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AViewToTheHorizonEndsWhereTheCamerasSightDoes()
    {
        stage.Camera.Far = 300;
        stage.Camera.Transform.Rotation = Quaternion.Euler(5, 0, 0); // the upper corners see the sky
        Assert.True(View.UpdateCameraView(false));
        var camera = stage.Camera.Transform.Position;
        Assert.All([View.pointOnMap_lt, View.pointOnMap_rt, View.pointOnMap_c, View.pointOnMap_lb], point =>
        {
            Assert.Equal(0, point.y, 3);
            Assert.InRange(Vector3.Distance(point, camera), 0, 310);
            Assert.True(point.z > camera.z);
        });
        Assert.True(View.pointOnMap_lt.x < camera.x && camera.x < View.pointOnMap_rt.x);
        Assert.False(View.GetPointOnMapByViewPort(out var sky, stage.Camera, new Vector3(0, 1, 0)));
        Assert.Equal(default, sky);
    }

    [Fact]
    public void SmallMovesAddUpUntilTheViewIsMeasuredAnew()
    {
        View.UpdateCameraView(true);
        var place = stage.Camera.Transform;
        for (var i = 0; i < 2; i++)
        {
            place.Position += new Vector3(4, 0, 0);
            Assert.False(View.UpdateCameraView(false));
        }
        place.Position += new Vector3(1, 0, 0);
        Assert.True(View.UpdateCameraView(false));
        place.Rotation = Quaternion.Euler(80, 0, 0);
        Assert.True(View.UpdateCameraView(false));
        Assert.False(View.UpdateCameraView(false));
        var right = View.pointOnMap_rt.x;
        stage.Camera.Aspect *= 2; // as when the window is maximised
        Assert.True(View.UpdateCameraView(false));
        Assert.True(View.pointOnMap_rt.x > right + 10);
        Assert.False(View.UpdateCameraView(false));
    }

    [Fact]
    public void ACameraThatAScriptHasSwitchedOffStaysOff()
    {
        View.UpdateCameraView(true);
        CameraMgr.Instance.SwitchCameraStack(E_Camera_Type.TYPE_CAMERA_UI, false);
        Assert.False(stage.Camera.enabled);
        stage.Camera.Aspect *= 2;
        Assert.False(View.UpdateCameraView(false));
        stage.Camera.Transform.Position += new Vector3(20, 0, 0); // it was still gliding
        Assert.True(View.UpdateCameraView(false));
        Assert.False(stage.Camera.enabled);
    }

    [Theory, InlineData(CullMode.Rect, true), InlineData(CullMode.Trapezoid, false)]
    public void WhatIsSeenIsARectangleOrWhatTheCameraReallySees(CullMode mode, bool isCornerSeen)
    {
        stage.Camera.Transform.Rotation = Quaternion.Euler(50, 0, 0); // sees a narrow strip below, a wide one above
        View.UpdateCameraView(true);
        View.ViewCullMode = mode;
        var (lower, upper) = (View.pointOnMap_lb, View.pointOnMap_lt);
        Assert.True(upper.x < lower.x - 20);
        Assert.Equal(isCornerSeen, View.Overlaps(new Rect(upper.x, lower.z, 2, 2)));
        Assert.True(View.Overlaps(new Rect(View.pointOnMap_c.x, View.pointOnMap_c.z, 1, 1)));
        Assert.True(View.Overlaps(new Rect(-1000, -1000, 3000, 3000)));
        Assert.True(View.Overlaps(new Rect(lower.x - 30, lower.z, 100, 1)));
        Assert.False(View.Overlaps(new Rect(lower.x, upper.z + 20, 10, 10)));
        Assert.True(View.PointInView(View.pointOnMap_c));
        Assert.False(View.PointInView(new Vector3(upper.x, 0, lower.z)));
        Assert.True(View.InView(stage.Map.QuantizeVector3ToHexCoords(upper), 0));
        Assert.False(View.InView(View.HexCoordsOnMap_c + new HexCoords(View.EyeHexRange + 2, 0), 1));
    }
}
