/*
 * Checks UIWrapper, through which scripts reach an element whatever parts it has. Make creates an
 * element with the given parts and puts the wrapper on last. The tests cover three things: the
 * flags and scale that decide whether the element is seen, the values that come back when a part
 * is missing, and the passing on of texts, colours and greyness to the part that is there.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIWrapperTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    private UIWrapper Make(params Type[] parts)
    {
        var element = UiStage.Add<RectTransform>(stage.Canvas, "Element", 0, 0, 200, 40).GameObject;
        foreach (var part in parts)
            element.AddComponent(part);
        return element.AddComponent<UIWrapper>();
    }

    [Fact]
    public void AnElementIsShownWhenAllAgree()
    {
        var element = Make();
        element.SetActiveByGuideUnlock(false);
        element.SetActive(true);
        element.SetActiveBySystemUnlock(true);
        // The guide still refuses, so the consent of the other two isn't enough.
        Assert.False(element.activeSelf);
        element.SystemUnlockFlag = false; // counts from the next call on
        // The flag is back to true before any call has looked at it, so the short refusal has no
        // effect.
        element.SystemUnlockFlag = true;
        element.SetActiveByGuideUnlock(true);
        Assert.True(element.activeSelf);

        element.Transform.LocalScale = new Vector3(2, 2, 2);
        element.CustomSetVisible(false);
        // The second call finds the scale at zero already. It must not remember that zero, or
        // showing the element would no longer bring back the 2.
        element.CustomSetVisible(false);
        Assert.Equal((true, Vector3.Zero), (element.activeSelf, element.Transform.LocalScale));
        element.CustomSetVisible(true);
        Assert.Equal(new Vector3(2, 2, 2), element.Transform.LocalScale);

        // One party hides by scale, another one agrees last.
        element.SetActiveByGuideUnlock(false);
        // Asking for visibility while the guide refuses sets the scale to zero. The guide's
        // consent then has to restore both the active state and the remembered scale.
        element.CustomSetVisible(true);
        Assert.Equal(Vector3.Zero, element.Transform.LocalScale);
        element.SetActiveByGuideUnlock(true);
        Assert.Equal((true, new Vector3(2, 2, 2)), (element.activeSelf, element.Transform.LocalScale));
    }

    [Fact]
    public void WhatIsMissingReadsAsAPlainValue()
    {
        var bare = Make();
        // With no text or picture to take them, these values are dropped without an exception, and
        // reading gives fixed defaults.
        bare.text = bare.CurrentSprite = bare.CurrentTexture = "x";
        bare.color = Color.Red;
        bare._loadAsync = bare.AutoSetNativeSize = bare.raycastTarget = true;
        bare.fillAmount = 1;
        bare.SetGray();
        Assert.Equal(("", "", "", Color.Black, false, false), (bare.text, bare.CurrentSprite, bare.CurrentTexture, bare.color, bare._loadAsync, bare.IsGray()));
        Assert.Equal((6, 513, 1, 1024), ((int)bare.alignment, (int)bare.tmpAlignment, (int)bare.horizontalAlignment, (int)bare.verticalAlignment));

        // Parts may come later, and others may take their place.
        var first = bare.GameObject.AddComponent<UIDynamicImage>();
        // The wrapper was there before the image, so parts are looked up when asked for and not
        // only at the start.
        Assert.Same(first, bare.Image);
        EngineObject.DestroyNow(first);
        // A destroyed part must read as null and not linger as a dead reference.
        Assert.Null(bare.Image);
    }

    [Fact]
    public void TextsAndPicturesAreReachedAlike()
    {
        var label = Make(typeof(LocalizationText));
        label.text = "Hello";
        // The kind tells the wrapper which part the colour belongs to.
        label.TypeEnum = UIWrapperDefine.ObjTypeDefine.Text;
        label.color = Color.Red;
        label.alignment = TextAnchor.MiddleCenter;
        Assert.Equal(("Hello", Color.Red, TextAnchor.MiddleCenter), (label.Text!.text, label.Text.Color, label.Text.Alignment));
        label.SetTextWithEllipsis("Fits");
        Assert.Equal("Fits", label.text);
        label.SetTextWithEllipsis("This is far too long for a label of two hundred units and two lines of letters");
        Assert.EndsWith("…", label.text);
        // The margin of 2 leaves room for line spacing, while three lines must still be higher
        // than two single ones.
        Assert.True(label.GetPreferredHeight("one\ntwo\nthree") > label.GetPreferredHeight("one") * 2);

        var rich = Make(typeof(RichText));
        rich.verticalAlignment = RichTextAlignment.Bottom;
        rich.horizontalAlignment = RichTextAlignment.Center;
        // Both halves share one value, so setting the horizontal one must keep the vertical one
        // set before.
        Assert.Equal(RichTextAlignment.Bottom | RichTextAlignment.Center, rich.RichText!.Alignment);

        var picture = Make(typeof(UIDynamicRawImage));
        picture.SetGray();
        Assert.True(picture.IsGray());
        picture.SetGrayEx(false);
        Assert.False(picture.IsGray());
        picture.SetSingleColor("#00FF00");
        // Text that is no colour is ignored, and the green from the line above stays.
        picture.SetSingleColor("no colour");
        picture.TypeEnum = UIWrapperDefine.ObjTypeDefine.RawImage;
        Assert.Equal(Color.Green, picture.color);
    }
}
