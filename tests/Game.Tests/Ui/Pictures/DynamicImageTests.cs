/*
 * Checks images that load their pictures by name: what they show before, during and after loading,
 * when callbacks come, and how many holds they keep on each picture. The stage lists the held
 * pictures with their counts, so nearly every test ends by comparing that list and thereby finds a
 * picture held twice or not let go. Loading is either immediate or spread over frames, as
 * _loadAsync says, and in the second case the tests run frames until the picture or its callback
 * has arrived.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.UI;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class DynamicImageTests : IDisposable
{
    private readonly PictureStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// An inactive element can be given its settings and its picture's name before it wakes.
    /// </summary>
    private static T Make<T>(bool active = true) where T : Graphic
    {
        var made = new GameObject("Sign", typeof(RectTransform));
        made.SetActive(active);
        return made.AddComponent<T>();
    }

    [Fact]
    public void ANameGivenEarlyIsShownFirst()
    {
        var image = Make<UIDynamicImage>(false);
        image._loadAsync = false;
        image.AutoSetNativeSize = true;
        image.CurrentSprite = "B";
        image.CurrentSprite = "A";
        // While the element is inactive the names are only remembered. Nothing is loaded for B,
        // which is replaced before it is ever shown.
        Assert.Equal("", stage.Held());
        image.GameObject.SetActive(true);
        Assert.Equal(("A", "A", new Vector2(20, 10)), (image.CurrentSprite, image.Sprite!.Name, image.RectTransform.SizeDelta));

        // An empty name both clears the picture and gives back the hold on it.
        image.CurrentSprite = "";
        Assert.Null(image.Sprite);
        Assert.Equal("", stage.Held());
    }

    [Fact]
    public void AnEmptiedPictureShowsItsTemplatesWhenItIsShownAgain()
    {
        var image = Make<UIDynamicImage>(false);
        image._loadAsync = false;
        // The name given before the first showing serves as the template, to which the element
        // returns later when it has no other name.
        image.CurrentSprite = "A";
        image.GameObject.SetActive(true);
        image.CurrentSprite = "B";
        image.CurrentSprite = "";
        image.GameObject.SetActive(false);
        image.GameObject.SetActive(true);
        // The count of 1 shows that A is held once after its return, and that B was let go.
        Assert.Equal(("A", "sprite: A, 1"), (image.Sprite?.Name, stage.Held()));
    }

    [Fact]
    public void TheDefaultShowsUntilThePictureIsThere()
    {
        var image = Make<UIDynamicImage>();
        var finished = new List<string?>();
        image.CurrentSprite = "A";
        image.OnLoadSpriteFinish(_ => finished.Add("replaced"));
        // There is one place for a callback, so this one replaces the one before.
        image.OnLoadSpriteFinish(sprite => finished.Add(sprite?.Name));
        image.CurrentSprite = "C"; // A was still on its way
        Assert.Equal("DynamicDefault", image.Sprite!.Name);
        stage.Until(() => finished.Count > 0);
        // A's load may still end after C's. The extra frames give it time to do harm, by a second
        // callback or by taking C's place.
        stage.Frame(10);
        Assert.Equal(["C"], finished);
        Assert.Equal(("C", "sprite: C, 1"), (image.Sprite.Name, stage.Held()));

        // The picture is already there, so the callback comes within the call.
        image.OnLoadSpriteFinish(sprite => finished.Add(sprite?.Name));
        Assert.Equal(["C", "C"], finished);
        EngineObject.DestroyNow(image.GameObject);
        Assert.Equal("", stage.Held());
    }

    [Fact]
    public void ACallbackWaitsForAPictureThatSomebodyElseIsLoading()
    {
        var (first, second) = (Make<UIDynamicImage>(), Make<UIDynamicImage>());
        // This image wants its picture at once, but the first one has already started to load A in
        // the background.
        second._loadAsync = false;
        var finished = new List<string?>();
        first.CurrentSprite = "A";
        second.CurrentSprite = "A";
        second.OnLoadSpriteFinish(sprite => finished.Add(sprite?.Name));
        stage.Until(() => finished.Count > 0);
        Assert.Equal("A", finished[0]);
        second.CurrentSprite = "B";
        // Nobody else is loading B, so it is there at once and the callback is answered without a
        // frame between.
        second.OnLoadSpriteFinish(sprite => finished.Add(sprite?.Name));
        Assert.Equal(["A", "B"], finished);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AMissingPictureIsToldOnceAndTheNextOneIsShown(bool isAsync)
    {
        using var log = new LogLines();
        var image = Make<UIDynamicRawImage>();
        var finished = 0;
        image._loadAsync = isAsync;
        image.CurrentTexture = "Nothing";
        image.OnLoadTextureFinish(_ => finished++);
        stage.Until(() => finished == 1);
        // A missing name is taken back to empty. The default that was put up for the wait stays,
        // while an image that loads at once never showed it and has no texture.
        Assert.Equal(("", isAsync ? "DynamicDefault" : null), (image.CurrentTexture, image.Texture?.Name));
        Assert.Equal(["There is no picture \"Nothing\" for \"Sign\""], log.Lines);

        image.CurrentTexture = "A";
        stage.Until(() => image.Texture?.Name == "A");
        // Only A is listed, so the failed load has left no hold behind.
        Assert.Equal("texture: A, 1", stage.Held());
    }

    [Fact]
    public void AListenerMayChangeTheNextImage()
    {
        var (first, second) = (Make<UIDynamicImage>(), Make<UIDynamicImage>());
        first.CurrentSprite = second.CurrentSprite = "A";
        // The callback changes the second image while both have asked for the same picture, so the
        // loader must bear a change to its users in the middle of telling them.
        first.OnLoadSpriteFinish(_ => second.CurrentSprite = "B");
        stage.Until(() => second.Sprite!.Name == "B");
        // A few more frames make sure that a late A doesn't replace B in the second image.
        stage.Frame(5);
        Assert.Equal(("A", "B"), (first.Sprite!.Name, second.Sprite!.Name));
        Assert.Equal("sprite: A, 1, sprite: B, 1", stage.Held());
    }

    [Fact]
    public void CopiesHoldTheirPicturesForThemselves()
    {
        var (image, plain) = (Make<UIDynamicImage>(), Make<BaseImage>());
        image._loadAsync = plain._loadAsync = false;
        image.CurrentSprite = plain.CurrentSprite = "A";
        var (copy, plainCopy) = (EngineObject.Copy(image), EngineObject.Copy(plain));
        EngineObject.DestroyNow(image.GameObject);
        EngineObject.DestroyNow(plain.GameObject);
        // Five frames of a second each give the stage time to drop what nobody holds any more. The
        // two holds left belong to the copies, as both originals are gone.
        stage.Frame(5, 1);
        Assert.Equal(("A", "A", "sprite: A, 2"), (copy.Sprite!.Name, plainCopy.sprite!.Name, stage.Held()));
        Assert.True(stage.IsOpen(PictureStage.Signs));
    }

    [Fact]
    public void ABackgroundFitsEachNewPicture()
    {
        var root = new GameObject("Root", typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler)).AddComponent<UIRoot>();
        stage.Frame();
        var image = Make<UIDynamicRawImage>(false);
        image.GameObject.AddComponent<BgAutoFit>();
        image.Transform.SetParent(root.Transform, false);
        image.GameObject.SetActive(true);
        var screen = root.Canvas.RectTransform.Rect;
        // The numbers are width over height, 20 / 10 for A. The height of the screen is kept and
        // the width follows from the shape, so the second round shows that the fit is done anew
        // for each picture.
        foreach (var (name, shape) in new[] { ("A", 2f), ("B", 1f) })
        {
            image.CurrentTexture = name;
            stage.Until(() => image.Texture?.Name == name);
            Assert.Equal(new Vector2(screen.height * shape, screen.height), image.RectTransform.Rect.Size);
        }
    }

    [Fact]
    public void APlainImageAsksAgainOnlyForWhatItDoesNotShow()
    {
        var image = Make<BaseImage>();
        image._loadAsync = false;
        image.CurrentSprite = "A";
        image.CurrentSprite = "A";
        Assert.Equal((20f, 10f, "sprite: A, 1"), (image.PreferredWidth, image.PreferredHeight, stage.Held()));
        // The picture is taken away behind the name's back. Asking for the same name must then
        // load it again, and the count must still be 1.
        image.sprite = null;
        image.CurrentSprite = "A";
        Assert.Equal(("A", "sprite: A, 1"), (image.sprite!.Name, stage.Held()));
    }
}
