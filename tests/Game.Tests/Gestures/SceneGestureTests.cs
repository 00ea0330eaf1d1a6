using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using GameApp.Battle;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Gestures;

/// <summary>
/// A camera looks straight down on the ground from a height at which a pixel is a hundredth of a unit. The screen's centre is the origin;
/// x runs to the right and z up.
/// </summary>
public sealed class SceneGestureTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly List<string> heard = [];
    private readonly SceneGestureManager scene;

    public SceneGestureTests()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 50, 0);
        camera.Transform.LookAt(Vector3.Zero, Vector3.Forward);
        camera.Orthographic = true;
        camera.OrthographicSize = Screen.Height / 200f;
        GameConfig.Instance.worldCamera = camera;
        AddBox("Ground", Layers.Default, Vector3.Zero, new Vector3(1, 0.1f, 1));

        var input = InputDispatcher.Instance;
        scene = input.SceneGesture;
        scene.onDownAction += data => heard.Add($"down {Show(data)}");
        scene.onUpAction += data => heard.Add($"click {Show(data)}");
        scene.onDragAction += (phase, way, at) => heard.Add($"drag{phase} {Show(way.x)},{Show(way.y)} at {Show(at.x)},{Show(at.z)}");
        scene.onPinchAction += (phase, delta) => heard.Add($"pinch{phase} {Show(delta)}");
        input.UIGesture.onPinchAction += (phase, delta) => heard.Add($"ui{phase} {Show(delta)}");
        stage.Frame();
    }

    public void Dispose() => stage.Dispose();

    private static string Show(float value) => (MathF.Round(value, 2) + 0f).ToString("0.##", System.Globalization.CultureInfo.InvariantCulture);

    private static string Show(InputClickData data) => $"{data.objId}/{(ObjectType)data.objType} at {Show(data.pos.x)},{Show(data.pos.y)},{Show(data.pos.z)}";

    private static GameObject AddBox(string name, int layer, Vector3 position, Vector3 size)
    {
        var made = new GameObject(name) { Layer = layer };
        made.Transform.Position = position;
        made.AddComponent<BoxCollider>().Size = size;
        return made;
    }

    private static void Place(float x, float y, out float screenX, out float screenY) =>
        (screenX, screenY) = (Screen.Width / 2f + x, Screen.Height / 2f + y);

    private void Down(long finger, float x, float y)
    {
        Place(x, y, out var sx, out var sy);
        InputQueue.TouchBegan(finger, sx, sy);
        stage.Frame();
    }

    private void Move(long finger, float x, float y)
    {
        Place(x, y, out var sx, out var sy);
        InputQueue.TouchMoved(finger, sx, sy);
        stage.Frame();
    }

    private void Up(long finger, float x, float y)
    {
        Place(x, y, out var sx, out var sy);
        InputQueue.TouchEnded(finger, sx, sy);
        stage.Frame(2);
    }

    private void Tap(float x, float y)
    {
        Down(1, x, y);
        Up(1, x, y);
    }

    private string Take()
    {
        var text = string.Join(" | ", heard);
        heard.Clear();
        return text;
    }

    [Fact]
    public void ASignOverAUnitTakesTheClickFromWhatStandsBehindIt()
    {
        var clicks = 0;
        Place(10, 10, out var x, out var y);
        var sign = HUDTitleRender.Instance.RegisterHudClickItem(new Vector2(x, y), new Vector2(20, 10), () => clicks++);
        Down(1, 15, 15);
        Up(1, 15, 15);
        Assert.Equal((1, 1), (clicks, heard.Count));
        HUDTitleRender.Instance.UnRegisterHudClickItem(sign);
        Down(1, 15, 15);
        Up(1, 15, 15);
        Assert.Equal((1, 3), (clicks, heard.Count));
    }

    [Fact]
    public void AClickPicksTroopsThenObjectsThenTheGround()
    {
        Tap(10, 20);
        Assert.Equal("down 0/Map at 0.1,0,0.2 | click 0/Map at 0.1,0,0.2", Take());
        Tap(90, 0);
        Assert.Equal("", Take());

        // The nearest object above the collider with a number counts.
        var castle = AddBox("Castle", Layers.Building, new Vector3(0, 1, 0), Vector3.One * 0.2f);
        var keep = new GameObject("Keep").AddComponent<SceneObject>();
        (keep.m_id, keep.m_type) = (12, (byte)ObjectType.EarthCastle);
        castle.AddComponent<SceneObject>();
        castle.Transform.SetParent(keep.Transform);
        Tap(0, 0);
        Assert.EndsWith("click 12/EarthCastle at 0,1.1,0", Take());

        var fighter = castle.AddComponent<BattleRoleEntity>();
        castle.SetActive(true); // a fighter's view begins hidden
        fighter.ChangeId(7);
        fighter.SetCanClick(true);
        Tap(0, 0);
        Assert.EndsWith("click 7/BattleRole at 0,1.1,0", Take());

        // A troop is picked even from below a house.
        var troop = AddBox("Troop", Layers.Player, new Vector3(0, 0.5f, 0), Vector3.One * 0.2f).AddComponent<OpenTroopEntity>();
        (troop.objId, troop.objType) = (99, (byte)ObjectType.EarthTroop);
        Tap(0, 0);
        Assert.EndsWith("click 99/EarthTroop at 0,0.6,0", Take());
    }

    [Fact]
    public void ADragIsMeasuredFromItsStartAndIsNoClick()
    {
        Down(1, 0, 0);
        Take();
        Move(1, 20, 0);
        Move(1, 20, 30);
        Up(1, 20, 30);
        Assert.Equal("drag1 0,0 at 0,0 | drag2 0.2,0 at 0.2,0 | drag2 0.2,0.3 at 0.2,0.3 | drag3 20,30 at 0.2,0.3", Take());

        // One that begins where there is nothing moves nothing, and clicks nothing where it ends.
        Down(1, 150, 0);
        Move(1, 0, 0);
        Up(1, 0, 0);
        Assert.Equal("", Take());

        // Nor does it when something has come to where it began.
        Down(1, 150, 0);
        Move(1, 190, 0);
        AddBox("Castle", Layers.Building, new Vector3(1.5f, 0, 0), Vector3.One * 0.2f);
        Move(1, 150, 0);
        Up(1, 150, 0);
        Assert.Equal("", Take());
        Tap(150, 0);
        Assert.Contains("click", Take());
    }

    [Fact]
    public void TwoFingersSideBySideClickNothing()
    {
        Down(1, -10, 0);
        Down(2, 10, 0);
        Take();
        for (var i = 0; i < 2; i++)
        {
            Place(i * 20 - 10, 30, out var x, out var y);
            InputQueue.TouchMoved(i + 1, x, y);
        }
        stage.Frame();
        Up(2, 10, 30);
        Up(1, -10, 30);
        Assert.Equal("", Take());
    }

    [Fact]
    public void APinchIsScaledAndNeitherADragNorAClick()
    {
        Down(1, -10, 0);
        Down(2, 10, 0);
        Take();
        Move(2, 30, 0);
        Move(2, 40, 0);
        Up(2, 40, 0);
        Up(1, -10, 0);
        Assert.Equal("pinch1 0 | pinch2 0.6 | pinch2 0.3 | pinch3 0", Take());

        // Nor do two fingers click, or the wheel, that began where there is nothing.
        Down(1, 110, 0);
        Down(2, 150, 0);
        Move(1, 0, 0);
        Move(2, 30, 0);
        Up(2, 30, 0);
        Up(1, 0, 0);
        // One may take hold anew and rest.
        Down(1, 110, 0);
        Down(2, 150, 0);
        Move(2, 170, 0);
        Up(2, 170, 0);
        Down(2, 0, 0);
        Move(1, 130, 0);
        Up(1, 130, 0);
        Up(2, 0, 0);
        Place(54, 0, out var x, out var y);
        InputQueue.PointerMoved(x, y);
        InputQueue.Wheel(0, 1);
        stage.Frame();
        InputQueue.PointerMoved(x - 8, y); // as little as a click may
        stage.Frame(3, 0.2f);
        Assert.DoesNotContain("click", Take());
        Tap(0, 0);
        Assert.EndsWith("click 0/Map at 0,0,0", Take());
    }

    [Fact]
    public void FingersOnTheInterfaceNeverReachTheScene()
    {
        // Covers the right half.
        UiStage.Add<Image>(stage.Canvas, "Panel", Screen.Width / 2f, 0, Screen.Width / 2f, Screen.Height);
        stage.Frame();

        Tap(10, 0);
        Down(1, 10, 0);
        Move(1, -40, 0);
        Up(1, -40, 0);
        Assert.Equal("", Take());
        Down(1, 10, 0);
        Down(2, 30, 0);
        Move(2, 60, 0);
        Up(2, 60, 0);
        Up(1, 10, 0);
        Assert.Equal("ui1 0 | ui2 30 | ui3 0", Take());

        InputDispatcher.Instance.EnableUI = false;
        Tap(10, 0);
        Assert.EndsWith("click 0/Map at 0.1,0,0", Take());
        InputDispatcher.Instance.EnableScene = false;
        Tap(10, 0);
        InputDispatcher.Instance.EnableScene = true;
        InputDispatcher.Instance.EnableGesture(false);
        Tap(10, 0);
        Assert.Equal("", Take());
    }

    /// <summary>One thumb moves the map while the other one presses a button.</summary>
    [Fact]
    public void WhatTheSceneBeganItAlsoEnds()
    {
        UiStage.Add<Image>(stage.Canvas, "Panel", Screen.Width / 2f + 20, 0, Screen.Width / 2f, Screen.Height);
        stage.Frame();
        Down(1, 0, 0);
        Move(1, -20, 0);
        Take();
        Down(2, 40, 0);
        Up(2, 40, 0);
        Up(1, -20, 0);
        Assert.Equal("drag3 -20,0 at -0.2,0", Take());
        Tap(0, 0);
        Assert.EndsWith("click 0/Map at 0,0,0", Take());

        Down(1, -10, 0);
        Down(2, 10, 0);
        Move(2, 18, 30);
        Up(2, 18, 30);
        Take();
        Down(2, 40, 0);
        Up(2, 40, 0);
        Up(1, -10, 0);
        Assert.Equal("ui3 0 | pinch3 0", Take());
        Down(1, 0, 0);
        Move(1, 0, 20);
        Assert.Contains("drag1", Take());
    }

    [Fact]
    public void AFingerThatCameDownOnAButtonClicksNothingBehindIt()
    {
        UiStage.Add<Image>(stage.Canvas, "Panel", Screen.Width / 2f + 20, 0, Screen.Width / 2f, Screen.Height);
        stage.Frame();
        Down(1, 40, 0);
        Down(2, 0, 0);
        Up(2, 0, 0);
        Take();
        Up(1, 40, 0);
        Assert.Equal("", Take());
        Tap(0, 0);
        Assert.EndsWith("click 0/Map at 0,0,0", Take());
    }

    [Fact]
    public void LettingGoAfterADragIsNoClickWhateverCameBetween()
    {
        Down(1, 0, 0);
        Move(1, 20, 0);
        InputQueue.Wheel(0, 1);
        stage.Frame(3, 0.2f);
        Take();
        Up(1, 20, 0);
        Assert.DoesNotContain("click", Take());

        // Another finger comes down on the ground, wherever the drag began.
        foreach (var start in (int[])[0, 120])
        {
            Down(1, start, 0);
            Move(1, start + 20, 0);
            Down(2, 30, 0);
            Up(2, 30, 0);
            Up(1, start + 20, 0);
            Assert.DoesNotContain("click", Take());
        }

        // The player is called to another window while he presses.
        Down(1, 0, 0);
        InputQueue.TouchCancelled(1, Screen.Width / 2f, Screen.Height / 2f);
        stage.Frame(2);
        Assert.DoesNotContain("click", Take());
        Tap(0, 0);
        Assert.EndsWith("click 0/Map at 0,0,0", Take());
    }

    /// <summary>A tablet with a mouse: the hand that holds its button brushes the screen.</summary>
    [Fact]
    public void ATouchEndsWhatTheMouseDoesAndLaterTapsClick()
    {
        Place(0, 0, out var x, out var y);
        InputQueue.ButtonDown(0, x, y);
        stage.Frame();
        InputQueue.PointerMoved(x + 20, y);
        stage.Frame();
        Take();
        Down(1, 50, 0);
        Assert.Equal("down 0/Map at 0.5,0,0 | drag3 20,0 at 0.2,0", Take());
        Up(1, 50, 0);
        InputQueue.ButtonUp(0, x, y);
        stage.Frame(2);

        Down(1, 0, 0);
        Move(1, 20, 0);
        Up(1, 20, 0);
        Assert.DoesNotContain("click", Take());
        Tap(0, 0);
        Assert.EndsWith("click 0/Map at 0,0,0", Take());
    }

    /// <summary>A script that opens a window in the middle of a gesture switches off the scene, or all of it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SwitchedOffInTheMiddleTheSceneStillGetsTheEndAndTheNextClick(bool onlyTheScene)
    {
        void Switch(bool on)
        {
            if (onlyTheScene)
                InputDispatcher.Instance.EnableScene = on;
            else
                InputDispatcher.Instance.EnableGesture(on);
        }

        Down(1, 0, 0);
        Move(1, 20, 0);
        Take();
        Switch(false);
        Up(1, 20, 0);
        Switch(true);
        Assert.Equal("drag3 20,0 at 0.2,0", Take());
        Tap(0, 0);
        Assert.EndsWith("click 0/Map at 0,0,0", Take());

        Down(1, -10, 0);
        Down(2, 10, 0);
        Move(2, 40, 0);
        Take();
        Switch(false);
        Up(2, 40, 0);
        Up(1, -10, 0);
        Switch(true);
        Assert.Equal("pinch3 0", Take());
        Tap(0, 0);
        Assert.EndsWith("click 0/Map at 0,0,0", Take());
    }

    [Fact]
    public void ScriptsPickAndClickByPoints()
    {
        Place(10, 20, out var x, out var y);
        var point = new Vector2(x, y);
        Assert.Equal("0/Map at 0.1,0,0.2", Show(scene.ClickMapByScreenPos(point, 1000)));
        Assert.Equal("down 0/Map at 0.1,0,0.2 | click 0/Map at 0.1,0,0.2", Take());
        Assert.Equal("0/None at 0,0,0", Show(scene.ClickMapByScreenPos(point, 10)));
        Assert.Equal("0/Map at 0.1,0,0.2", Show(scene.GetMapWorldPosInfo(point)));
        Assert.True(scene.ScreenToWorldPoint(point, out var ground));
        Assert.Equal("0.1 0 0.2", $"{Show(ground.x)} {Show(ground.y)} {Show(ground.z)}");

        // With the interface's 3D scene chosen, its camera and its layer count.
        var other = new GameObject("Stage").AddComponent<Camera>();
        GameConfig.Instance.ui3DCamera = other;
        other.Transform.Position = new Vector3(0, 0, -100);
        var doll = AddBox("Doll", Layers.UI3D, new Vector3(0, 0, -90), Vector3.One).AddComponent<OpenTroopEntity>();
        doll.objId = 3;
        Place(0, 0, out x, out y);
        scene.SetSceneGestureMainCamera(E_Camera_Def.UI3DCamera);
        Assert.Equal(3, scene.Get3DWorldPosInfo(new Vector2(x, y), 1000).objId);
        scene.SetSceneGestureMainCamera(E_Camera_Def.SceneCamera);
        Assert.Equal(0, scene.Get3DWorldPosInfo(new Vector2(x, y), 1000).objId);
    }

    [Fact]
    public void KeysMoveAsTheCameraLooks()
    {
        var directions = new List<Vector3>();
        scene.onMoveAction += directions.Add;
        GameConfig.Instance.worldCamera!.Transform.EulerAngles = new Vector3(50, 90, 0);
        scene.SynSceneCameraProperty();

        InputDispatcher.Instance.RunKeyInputStep(Vector3.Forward);

        Assert.True(Vector3.Right == directions.Single());
    }
}
