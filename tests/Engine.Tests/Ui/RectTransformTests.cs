/*
 * Checks the arithmetic that ties a RectTransform's anchors, offsets, pivot, size and position
 * together, and when components hear of a new size. Each test opens a Stage, takes the 400 x 200
 * rectangle from Parent and hangs children into it with UiBuilder. Places are compared either as
 * properties of the child or through In, which measures from the parent's lower left corner. The
 * parent's pivot is off centre, so mixing up pivot and corner shows as a wrong number.
 */
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests.Ui;

public class RectTransformTests
{
    /// <summary>A parent of 400 x 200 whose pivot isn't in the middle.</summary>
    private static RectTransform Parent()
    {
        // With this pivot the parent's local space runs from -100 to 300 across and from -100 to
        // 100 upwards. The expected local positions below rest on these bounds.
        var parent = (RectTransform)new GameObject("Parent", typeof(RectTransform)).Transform;
        parent.Pivot = new Vector2(0.25f, 0.5f);
        parent.SizeDelta = new Vector2(400, 200);
        return parent;
    }

    /// <summary>
    /// The anchors span x 200 to 400 and y 0 to 200 of the parent. The offsets move the edges in to
    /// 210, 370, 20 and 160, which gives 160 x 140. SizeDelta is the difference of the offsets: -30
    /// - 10 = -40 and -40 - 20 = -60. The pivot is the upper left corner at (210, 160) and the
    /// anchor point for it is (200, 200), hence the anchored position (10, -40).
    /// </summary>
    [Fact]
    public void EveryViewTellsTheSamePlace()
    {
        using var stage = new Stage();
        var parent = Parent();
        var rect = UiBuilder.Rect(parent);
        rect.AnchorMin = new Vector2(0.5f, 0);
        rect.AnchorMax = new Vector2(1, 1);
        rect.Pivot = new Vector2(0, 1);
        rect.OffsetMin = new Vector2(10, 20);
        rect.OffsetMax = new Vector2(-30, -40);

        Assert.Equal(new Rect(210, 20, 160, 140), rect.In(parent));
        Assert.Equal(new Rect(0, -140, 160, 140), rect.Rect);
        Assert.Equal(new Vector2(-40, -60), rect.SizeDelta);
        Assert.Equal(new Vector2(10, -40), rect.AnchoredPosition);
        // The parent's pivot is 100 units from its left edge and in the middle of its height.
        Assert.Equal(new Vector3(110, 60, 0), rect.LocalPosition);
        Assert.Equal(new Vector2(10, 20), rect.OffsetMin);
        Assert.Equal(new Vector2(-30, -40), rect.OffsetMax);
    }

    [Fact]
    public void TheLastSetterWins()
    {
        using var stage = new Stage();
        var parent = Parent();
        var rect = UiBuilder.Rect(parent);
        // Both anchors sit in the parent's lower left corner, which is (-100, -100) in local
        // space. Local position (0, 0) is therefore the anchored position (100, 100).
        rect.AnchorMin = rect.AnchorMax = Vector2.Zero;

        rect.AnchoredPosition = new Vector2(50, 60);
        rect.LocalPosition = new Vector3(0, 0, 7);
        Assert.Equal(new Vector2(100, 100), rect.AnchoredPosition);
        Assert.Equal(7, rect.AnchoredPosition3D.z);

        rect.LocalPosition = new Vector3(1, 2, 3);
        // Setting the two-dimensional anchored position replaces x and y and leaves the depth of 3
        // from the line before.
        rect.AnchoredPosition = new Vector2(50, 60);
        Assert.Equal(new Vector3(-50, -40, 3), rect.LocalPosition);

        // The anchored position is kept when the anchors move, and so the place changes.
        rect.AnchorMin = rect.AnchorMax = Vector2.One;
        Assert.Equal(new Vector2(50, 60), rect.AnchoredPosition);
        Assert.Equal(new Vector3(350, 160, 3), rect.LocalPosition);
    }

    /// <summary>
    /// The middle rectangle stretches over the whole parent, and the corner hangs at its upper
    /// right with the default size of 100 and a centred pivot. Its lower left is thus 400 - 50 and
    /// 200 - 50, and after the change 600 - 50 and 300 - 50, without anything being set on either
    /// child.
    /// </summary>
    [Fact]
    public void ChildrenFollowTheSizeOfWhatIsAbove()
    {
        using var stage = new Stage();
        var parent = Parent();
        var middle = UiBuilder.Rect(parent);
        middle.AnchorMin = Vector2.Zero;
        middle.AnchorMax = Vector2.One;
        middle.SizeDelta = Vector2.Zero;
        var corner = UiBuilder.Rect(middle);
        corner.AnchorMin = corner.AnchorMax = Vector2.One;
        Assert.Equal(new Rect(350, 150, 100, 100), corner.In(parent));

        parent.SizeDelta = new Vector2(600, 300);
        Assert.Equal(new Vector2(600, 300), middle.Rect.Size);
        Assert.Equal(new Rect(550, 250, 100, 100), corner.In(parent));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ANewParentKeepsThePlaceInTheWorldOrTheAnchoredOne(bool keepWorld)
    {
        using var stage = new Stage();
        var first = Parent();
        var second = Parent();
        // The second parent differs in both size and place, so that keeping the world position and
        // keeping the anchored one lead to different results.
        second.SizeDelta = new Vector2(1000, 1000);
        second.Position = new Vector3(5000, 0, 0);
        var rect = UiBuilder.Rect(first);
        rect.AnchorMin = rect.AnchorMax = Vector2.One;
        rect.AnchoredPosition = new Vector2(-20, -30);
        var position = rect.Position;

        rect.SetParent(second, keepWorld);

        if (keepWorld)
            Assert.Equal(position, rect.Position);
        else
            Assert.Equal(new Vector2(-20, -30), rect.AnchoredPosition);
        // The anchors coincide, so the parent's size has no part in the child's, whichever way it
        // is moved.
        Assert.Equal(new Vector2(100, 100), rect.Rect.Size);
    }

    [Theory]
    [InlineData(RectEdge.Left, 10, 75, 50, 50)]
    [InlineData(RectEdge.Right, 340, 75, 50, 50)]
    [InlineData(RectEdge.Top, 175, 140, 50, 50)]
    [InlineData(RectEdge.Bottom, 175, 10, 50, 50)]
    public void ItCanBeTiedToAnEdge(RectEdge edge, float x, float y, float width, float height)
    {
        using var stage = new Stage();
        var parent = Parent();
        var rect = UiBuilder.Rect(parent);
        rect.Pivot = new Vector2(0.3f, 0.8f);
        // These two calls centre the square: (400 - 50) / 2 = 175 and (200 - 50) / 2 = 75. The
        // third call must change its own axis and leave the other, for example x = 400 - 10 - 50 =
        // 340 for the right edge with y still 75. The odd pivot shows that the distance counts
        // from the edge of the rectangle.
        rect.PlaceByEdge(RectEdge.Left, 175, 50);
        rect.PlaceByEdge(RectEdge.Bottom, 75, 50);
        rect.PlaceByEdge(edge, 10, 50);
        var place = rect.In(parent);
        // Compared with a tolerance, as the way through pivots of 0.3 and 0.8 leaves rounding
        // errors.
        Assert.True(Vector2.Distance(new Vector2(x, y), place.Position) < 0.001f, $"{place}");
        Assert.True(Vector2.Distance(new Vector2(width, height), place.Size) < 0.001f, $"{place}");
    }

    /// <summary>
    /// Notes its own size at the time of each call, so a test sees both how often it was told and
    /// whether the size was already the final one.
    /// </summary>
    private class Listener : Behaviour
    {
        public readonly List<Vector2> Sizes = [];

        protected internal override void OnRectChanged() => Sizes.Add(((RectTransform)Transform).Rect.Size);
    }

    [Fact]
    public void ComponentsHearOfANewSizeOncePerFrame()
    {
        using var stage = new Stage();
        var parent = Parent();
        var rect = UiBuilder.Rect(parent);
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.SizeDelta = Vector2.Zero;
        var listener = rect.GameObject.AddComponent<Listener>();
        stage.Frame();
        // Drops what was told on coming to life, so that the list holds just the changes below.
        listener.Sizes.Clear();

        // Three frames follow: two changes in one frame give one call with the last size, a mere
        // move gives none, and a size that is back at its old value by the end of the frame gives
        // none either.
        parent.SizeDelta = new Vector2(500, 200);
        parent.SizeDelta = new Vector2(600, 200);
        stage.Frame();
        parent.AnchoredPosition = new Vector2(1, 1);
        stage.Frame();
        parent.SizeDelta = new Vector2(300, 200);
        parent.SizeDelta = new Vector2(600, 200);
        stage.Frame();
        Assert.Equal([new Vector2(600, 200)], listener.Sizes);

        // What changes while the object is asleep is told when it wakes up.
        rect.GameObject.SetActive(false);
        parent.SizeDelta = new Vector2(700, 200);
        stage.Frame();
        rect.GameObject.SetActive(true);
        stage.Frame();
        Assert.Equal([new Vector2(600, 200), new Vector2(700, 200)], listener.Sizes);
    }
}
