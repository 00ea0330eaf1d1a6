using System;
using System.Linq;
using Brimhold.Engine.Tests.Rendering;
using SDL;
using Xunit;
using static SDL.SDL3;

namespace Brimhold.Engine.Tests;

/// <summary>What the window system tells, from its own queue of events to the game.</summary>
public sealed unsafe class WindowTests
{
    public WindowTests() => EventProbe.Calls.Clear();

    [Fact]
    public void WhatIsHeldWhenAnotherWindowGetsTheFocusEndsWithoutClickOrDrop()
    {
        using var ui = new UiStage(400, 300);
        UiStage.Add<Image>(ui.Canvas, "list", 0, 0, 200, 300).GameObject.AddComponent<DragProbe>();
        UiStage.Add<Image>(ui.Canvas, "bin", 200, 0, 200, 300).GameObject.AddComponent<EventProbe>();
        ui.Frame();

        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 50);
        ui.Frame();
        Assert.Contains("list down", EventProbe.Take());
        FocusGoes();
        ui.Frame();
        Assert.Equal("list up", EventProbe.Take());

        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 50);
        ui.Frame();
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_MOTION, 250);
        ui.Frame();
        EventProbe.Take();
        FocusGoes();
        // The release may still come, or go to the other window.
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, 250);
        Mouse(SDL_EventType.SDL_EVENT_MOUSE_MOTION, 100);
        ui.Frame(3);
        Assert.Equal("list up, list end, bin exit, list enter", EventProbe.Take());

        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 1, 50);
        Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 2, 250);
        ui.Frame();
        FocusGoes();
        ui.Frame();
        Assert.Equal([TouchPhase.Cancelled, TouchPhase.Cancelled], new[] { Input.Touch(0).Phase, Input.Touch(1).Phase });
        ui.Frame();
        Assert.False(Input.ButtonHeld(0) || Input.TouchCount > 0);
        Assert.DoesNotContain("click", EventProbe.Take());

        // What an input script holds is none of the window's.
        InputQueue.ButtonDown(0, 50, 50);
        ui.Frame();
        FocusGoes();
        ui.Frame();
        Assert.True(Input.ButtonHeld(0));
    }

    [Fact]
    public void TheKeysForFullScreenAreTheWindowsOwn()
    {
        using var stage = new Stage(64, 64);
        Key(SDL_Keycode.SDLK_F11);
        Key(SDL_Keycode.SDLK_RETURN, SDL_Keymod.SDL_KMOD_LALT);
        Key(SDL_Keycode.SDLK_RETURN, isRepeated: true);
        stage.Frame();
        Assert.Equal([], Input.KeyEvents.ToArray());
        Key(SDL_Keycode.SDLK_RETURN);
        Key(SDL_Keycode.SDLK_RETURN, isRepeated: true);
        Key(SDL_Keycode.SDLK_F12);
        stage.Frame();
        Assert.Equal([KeyCode.Return, KeyCode.Return, KeyCode.F12], Input.KeyEvents.ToArray().Select(key => key.Key));

        Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 50);
        stage.Frame();
        Assert.True(Input.ButtonHeld(0) && !FillsScreen());
        Key(SDL_Keycode.SDLK_F11);
        stage.Frame();
        // The pointer is elsewhere in the larger window, but hasn't dragged anything there.
        Assert.True(!Input.ButtonHeld(0) && FillsScreen());
        Key(SDL_Keycode.SDLK_UNKNOWN);
        stage.Frame(60);
        Assert.True(FillsScreen());
        Key(SDL_Keycode.SDLK_F11);
        stage.Frame();
        Assert.False(FillsScreen());
        // Whoever presses it twice at once gets there and back, but each step has its time.
        Key(SDL_Keycode.SDLK_F11);
        stage.Frame();
        Assert.False(FillsScreen());
        stage.Frame(60);
        Assert.True(FillsScreen());

        static bool FillsScreen() => (SDL_GetWindowFlags(SDL_GetWindows(null)[0]) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
    }

    [Fact]
    public void WhatAnInputMethodWorksOnStaysWithItsField()
    {
        using var ui = new UiStage(400, 300);
        foreach (var y in new[] { 0, 100 })
            UiStage.Place(WidgetFactory.InputField(ui.Canvas.Transform), ui.Canvas.Transform, 0, y, 400, 60);
        ui.Frame();
        // Into the other field, and out of both.
        foreach (var y in new[] { 130, 250 })
        {
            ui.Tap(50, 30);
            InputQueue.Composition("ni");
            ui.Frame();
            Assert.Equal("ni", Input.Composition);
            ui.Tap(50, y);
            Assert.Equal("", Input.Composition);
        }
    }

    [Fact]
    public void TheWindowComesBackInTheSizeThatThePlayerHasGivenIt()
    {
        using var stage = new Stage();
        var size = new KeptSize(false);
        // How it was opened isn't his choice.
        size.Follow(573, 1020, false, 0);
        size.Follow(573, 1020, false, 1);
        Assert.Equal((0, 0, false), KeptSize.Read());

        // The size of the whole display comes a moment before the word that the window is maximised.
        size.Follow(1920, 1059, false, 2);
        size.Follow(1920, 1059, true, 2.1);
        size.Follow(1920, 1059, true, 3);
        Assert.Equal((0, 0, true), KeptSize.Read());
        size.Follow(573, 1020, false, 4);
        size.Follow(800, 700, false, 4.1);
        size.Follow(800, 700, false, 4.2, isLast: true);
        Assert.Equal((800, 700, false), KeptSize.Read());

        // Full screen is kept beside it. A window that was opened plain for once says nothing of it.
        size.FollowFull(true);
        new KeptSize(false).FollowFull(false);
        Assert.Equal(((800, 700, false), true), (KeptSize.Read(), KeptSize.ReadFull()));
        new KeptSize(true).FollowFull(false);
        Assert.False(KeptSize.ReadFull());
    }

    [Fact]
    public void AWindowThatNobodySeesIsNotDrawnButPicturesForOthersAre()
    {
        using var stage = new Stage(20, 20);
        var window = Scenery.FlatCamera(20);
        var other = Scenery.FlatCamera(20);
        other.TargetTexture = new RenderTarget(20, 20);
        (window.Background, other.Background) = (Color.Red, Color.Red);
        stage.Frame();
        (window.Background, other.Background) = (Color.Green, Color.Green);
        RenderSystem.IsWindowUnseen = true;
        RenderSystem.RenderFrame();
        Assert.Equal((Scenery.Red, Scenery.Green), (stage.Picture()[10, 10], other.TargetTexture.ReadPixels()[0]));
        stage.Frame();
        Assert.Equal(Scenery.Green, stage.Picture()[10, 10]);
    }

    private static void FocusGoes() => Tell(new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST });

    private static void Mouse(SDL_EventType what, float x)
    {
        var told = new SDL_Event { type = (uint)what };
        if (what == SDL_EventType.SDL_EVENT_MOUSE_MOTION)
            (told.motion.x, told.motion.y) = (x, 50);
        else
            (told.button.x, told.button.y, told.button.button) = (x, 50, 1);
        Tell(told);
    }

    private static void Finger(SDL_EventType what, int id, float x)
    {
        var told = new SDL_Event { type = (uint)what };
        (told.tfinger.fingerID, told.tfinger.x, told.tfinger.y) = ((SDL_FingerID)id, x / Screen.Width, 0.5f);
        Tell(told);
    }

    private static void Key(SDL_Keycode key, SDL_Keymod held = 0, bool isRepeated = false)
    {
        var told = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_KEY_DOWN };
        (told.key.key, told.key.mod, told.key.repeat) = (key, held, isRepeated);
        Tell(told);
    }

    private static void Tell(SDL_Event what) => Assert.True(SDL_PushEvent(&what));
}
