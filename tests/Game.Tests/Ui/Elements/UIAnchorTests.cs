/*
 * Checks where UIAnchorHelper puts a tip beside another element. Each test sets up the two
 * rectangles on a fresh stage, lets Place run the helper and compares the tip's position, rounded
 * and written as text, with the expected one. Positions are measured from the middle of the root,
 * so they can be worked out from half sizes. The last test asks CorrectAlignment directly, with
 * plain bounds and no stage objects.
 */
using System;
using Brimhold.Engine;
using Xunit;
using static Brimhold.Toolkit.Ui.UIAnchorHelper;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A tip of 100 x 50 beside an element of 200 x 80 in the middle of the screen, unless said otherwise.</summary>
public sealed class UIAnchorTests : IDisposable
{
    private readonly RootStage stage = new();
    private readonly RectTransform tip;
    private readonly RectTransform element;

    public UIAnchorTests()
    {
        tip = Add("Tip", 100, 50);
        element = Add("Element", 200, 80);
    }

    public void Dispose() => stage.Dispose();

    private RectTransform Add(string name, float width, float height)
    {
        var rect = (RectTransform)new GameObject(name, typeof(RectTransform)).Transform;
        rect.SetParent(stage.Root.Transform, false);
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }

    private string Place(Alignment alignment, AlignmentMirror mirror = AlignmentMirror.None, bool ignoreChild = false)
    {
        // The helper returns the alignment it ended up with. Each placement made through here must
        // keep the one asked for, even where the tip is pushed back onto the screen.
        Assert.Equal(alignment, AnchorToCorrect(tip, element, stage.Root.Transform, alignment, mirror, default, ignoreChild));
        var at = tip.AnchoredPosition;
        // Adding 0 turns a negative zero into a plain one, which would otherwise be written as
        // "-0" and fail the comparison.
        return FormattableString.Invariant($"{MathF.Round(at.x, 1) + 0f} {MathF.Round(at.y, 1) + 0f}");
    }

    /// <summary>
    /// The numbers are sums of half sizes: beside the element x is 100 + 50 = 150, above it y is 40
    /// + 25 = 65. A mirror subtracts on its axis instead: 100 - 50 = 50 or 40 - 25 = 15.
    /// </summary>
    [Theory]
    [InlineData(Alignment.TopLeft, AlignmentMirror.None, "-150 65")]
    [InlineData(Alignment.TopCenter, AlignmentMirror.None, "0 65")]
    [InlineData(Alignment.MiddleRight, AlignmentMirror.None, "150 0")]
    [InlineData(Alignment.MiddleCenter, AlignmentMirror.None, "0 0")]
    [InlineData(Alignment.BottomRight, AlignmentMirror.None, "150 -65")]
    [InlineData(Alignment.TopLeft, AlignmentMirror.Mirror_X, "-50 65")] // left edges in line
    [InlineData(Alignment.BottomRight, AlignmentMirror.Mirror_Y, "150 15")] // top edges in line
    [InlineData(Alignment.TopCenter, AlignmentMirror.Mirror_Y, "0 65")] // only corners have a mirror
    public void ATipTouchesItsElement(Alignment alignment, AlignmentMirror mirror, string expected)
    {
        Assert.Equal(expected, Place(alignment, mirror));
        // With its pivot in the lower left corner, the tip's position names that corner. Adding
        // half its size, 50 and 25, gives the centre again, which must not have moved.
        tip.Pivot = Vector2.Zero;
        Place(alignment, mirror);
        Assert.Equal(expected, FormattableString.Invariant($"{MathF.Round(tip.AnchoredPosition.x + 50)} {MathF.Round(tip.AnchoredPosition.y + 25)}"));
    }

    [Fact]
    public void WhatHangsOutOfATipCountsUnlessLeftOut()
    {
        var arrow = Add("Arrow", 20, 20);
        arrow.SetParent(tip, false);
        arrow.AnchoredPosition = new Vector2(0, -35); // reaches 20 below the tip
        // The arrow makes the measured height 70 instead of 50, so y is 40 + 35 = 75.
        Assert.Equal("0 75", Place(Alignment.TopCenter));
        Assert.Equal("0 65", Place(Alignment.TopCenter, ignoreChild: true));
    }

    [Theory]
    [InlineData(270, 480)]
    [InlineData(320, 180)] // the sides are masked
    public void ATipStaysOnTheScreen(int width, int height)
    {
        stage.Resize(width, height);
        element.AnchoredPosition = new Vector2(440, 920); // touches the upper right corner
        // Unhindered, x would be 440 + 150 = 590. The tip is held at 470, where its right edge is
        // at 520, 20 short of the element's edge at 540; y stays 920 - 65 = 855.
        Assert.Equal("470 855", Place(Alignment.BottomRight));
        element.AnchoredPosition = new Vector2(-440, -920);
        Assert.Equal("-470 -855", Place(Alignment.TopLeft));
        Place(Alignment.MiddleCenter);
        var before = tip.AnchoredPosition;
        // A tip anchored to itself or to nothing stays where it is.
        AnchorTo(tip, tip, stage.Root.Transform, Alignment.TopLeft, AlignmentMirror.None, default, false);
        AnchorTo(tip, null, stage.Root.Transform, Alignment.TopLeft, AlignmentMirror.None, default, false);
        Assert.Equal(before, tip.AnchoredPosition);
    }

    /// <summary>Scripts do that for screens which use the whole of a wide window.</summary>
    [Fact]
    public void WithoutMasksATipUsesTheWholeWindow()
    {
        stage.Resize(320, 180);
        stage.Root.SetSafeAreaMaskVisible(false);
        var edge = ((RectTransform)stage.Root.Transform).Rect.XMax;
        // Here the tip ends 100 before the window's edge and needs no push. The next element is
        // 200 further right, so the tip is held at edge - 70, again with 20 to spare.
        element.AnchoredPosition = new Vector2(edge - 300, 920);
        Assert.Equal($"{MathF.Round(edge - 150, 1)} 855", Place(Alignment.BottomRight).Replace(',', '.'));
        element.AnchoredPosition = new Vector2(edge - 100, 0);
        Assert.Equal($"{MathF.Round(edge - 70, 1)} 0", Place(Alignment.MiddleRight).Replace(',', '.'));
        stage.Root.SetSafeAreaMaskVisible(true);
        Assert.Equal("470 0", Place(Alignment.MiddleRight));
    }

    [Theory]
    [InlineData(Alignment.TopRight, -100, -100, Alignment.TopRight, true)]
    [InlineData(Alignment.TopRight, -100, 0, Alignment.TopRight, false)]
    [InlineData(Alignment.MiddleLeft, -100, 0, Alignment.MiddleRight, false)]
    [InlineData(Alignment.MiddleRight, 100, 0, Alignment.MiddleLeft, false)]
    [InlineData(Alignment.TopCenter, 0, 100, Alignment.BottomCenter, true)]
    [InlineData(Alignment.TopCenter, 0, 0, Alignment.TopCenter, false)]
    public void AnotherSideIsFoundForWhatSticksOut(Alignment wanted, float x, float y, Alignment better, bool corrected)
    {
        // Bounds of 20 around a point on the border stick out by 10. Sticking out at the side
        // towards which the tip was aligned flips it to the other side. The flag is set in the two
        // rows that cross the upper or lower border, not where only a side is crossed.
        var found = CorrectAlignment(new Bounds(new Vector3(x, y, 0), new Vector3(20, 20, 0)), new Rect(-100, -100, 200, 200), wanted, out var correct);
        Assert.Equal((better, corrected), (found, correct));
    }
}
