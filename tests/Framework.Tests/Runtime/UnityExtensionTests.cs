/*
 * Exercises the extension methods for objects, transforms, UI elements, text, materials and
 * toggles against a live engine stage. Each test builds a small object tree, calls the extensions
 * and compares the resulting scale, path, size or text. Expected numbers follow from the sizes and
 * scales set a few lines earlier, so changing a setup value means working them out again. Dispose
 * clears the singletons before the stage they were used on.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Quarn.Runtime;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class UnityExtensionTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        SingletonManager.Instance.Dispose();
        stage.Dispose();
    }

    private static GameObject Child(GameObject parent, string name, params Type[] components)
    {
        var child = new GameObject(name, components);
        child.Transform.SetParent(parent.Transform, false);
        return child;
    }

    [Fact]
    public void HidingByScaleKeepsTheScaleAndTheObjectRunning()
    {
        var shown = new GameObject();
        shown.Transform.LocalScale = new Vector3(2, 2, 2);
        shown.CustomSetVisible(false);
        // Hiding twice must not store the zero scale as the one to restore, or the object would
        // stay invisible when shown.
        shown.CustomSetVisible(false);
        // Hiding by scale leaves the object active, so ActiveSelf alone can't tell whether it is
        // shown.
        Assert.Equal((true, false), (shown.ActiveSelf, shown.IsCustomActiveSelf()));
        // A copy of a hidden object comes out at its full scale.
        Assert.Equal(new Vector3(2, 2, 2), shown.InstantiateEx(null)!.Transform.LocalScale);
        shown.Transform.CustomSetVisible(true);
        Assert.Equal(new Vector3(2, 2, 2), shown.Transform.LocalScale);

        var flat = new GameObject();
        flat.SetActiveByScale(false);
        flat.CustomSetActive(false);
        flat.CustomSetVisible(false);
        // One call to show undoes all three ways of hiding used above, for the scale as well as
        // the active flag.
        flat.CustomSetVisible(true);
        Assert.Equal(Vector3.One, flat.Transform.LocalScale);
        Assert.True(flat.IsCustomActiveSelf());

        // On a destroyed object the setters must pass without throwing, although the variable
        // still holds a reference; copying it gives null.
        EngineObject.DestroyNow(flat);
        flat.CustomSetActive(true);
        flat.CustomSetVisible(true);
        Assert.True(flat.IsNull());
        Assert.Null(flat.InstantiateEx(null));
    }

    [Fact]
    public void ObjectsAreFoundCopiedAndMoved()
    {
        var root = new GameObject("Root");
        var panel = Child(root, "Panel", typeof(Canvas));
        var icon = Child(panel, "Icon", typeof(Canvas));
        Assert.Equal("/Root/Panel/Icon", icon.Transform.GetPath());
        Assert.Same(icon.Transform, root.Transform.GetNodeFromChildrenByName("Icon"));
        icon.CustomSetActive(false);
        // The search by name skips inactive children, while Find with a path still reaches them.
        Assert.Null(root.Transform.GetNodeFromChildrenByName("Icon"));
        Assert.Same(icon.Transform, root.Find("Panel/Icon"));

        // Only the object's own component is left out, and only when it has one.
        Assert.Equal([icon], panel.GetComponentsInRealChildren<Canvas>(true).Select(c => c.GameObject));
        // Root has no Canvas, so nothing may be dropped here; leaving out the first result blindly
        // would lose panel.
        Assert.Equal([panel, icon], root.GetComponentsInRealChildren<Canvas>(true).Select(c => c.GameObject));
        Assert.Equal([panel], icon.GetComponentsInRealParent<Canvas>(true).Select(c => c.GameObject));
        Assert.Empty(root.GetComponentsInRealParent<Canvas>());

        var copy = icon.InstantiateEx(root)!;
        // The copy keeps the plain name and is active, although its source was switched off above.
        Assert.Equal(("Icon", true, "/Root/Icon"), (copy.Name, copy.ActiveSelf, copy.Transform.GetPath()));
        Assert.Same(copy.GetCanvasOrAdd(), copy.GetComponent<Canvas>());
        // The source was created with a Canvas alone, so the raycaster was added along the way.
        Assert.NotNull(copy.GetComponent<GraphicRaycaster>());
        root.SetLayerRecursively(Layers.UI);
        // Icon sits two levels below root, which shows that the layer goes deeper than the direct
        // children.
        Assert.Equal(Layers.UI, icon.Layer);

        var stone = new GameObject();
        stone.Transform.LocalScale = new Vector3(3, 3, 3);
        stone.Transform.SetParentEX(root.Transform);
        // The new parent resets the local scale from 3 to 1; SetParentEX doesn't carry the old
        // scale over.
        Assert.Equal((root.Transform, Vector3.One), (stone.Transform.Parent!, stone.Transform.LocalScale));
    }

    [Fact]
    public void ElementsOfTheUiKeepOrFillTheirPlaces()
    {
        var canvas = new GameObject("Canvas", typeof(RectTransform));
        var parent = (RectTransform)canvas.Transform;
        parent.SizeDelta = new Vector2(300, 300);
        var other = (RectTransform)Child(canvas, "Other", typeof(RectTransform)).Transform;
        other.SizeDelta = new Vector2(50, 80);
        var rect = (RectTransform)Child(canvas, "Element", typeof(RectTransform)).Transform;
        (rect.SizeDelta, rect.Pivot, rect.AnchoredPosition) = (new Vector2(100, 50), new Vector2(0, 1), new Vector2(7, 9));
        var bounds = rect.GetBounds();
        // The pivot (0, 1) is the top left corner, placed at (7, 9). The element spans x from 7 to
        // 107 and y from -41 to 9, so its centre is (57, -16).
        Assert.Equal((new Vector3(57, -16, 0), new Vector3(100, 50, 0)), (bounds.Center, bounds.Size));

        rect.SetParentEX(other);
        // Size and anchored position survive the move, even though the new parent is smaller than
        // the element.
        Assert.Equal((new Vector2(100, 50), new Vector2(7, 9)), (rect.SizeDelta, rect.AnchoredPosition));
        rect.SetParentEX(parent);
        rect.RelativeParentSizeScaling();
        // The parent allows a factor of 3 in width and 6 in height. The smaller one wins, so 100 x
        // 50 becomes 300 x 150 and keeps its proportions.
        Assert.Equal(new Vector2(300, 150), rect.SizeDelta);
        rect.NormalizeMax();
        // NormalizeMax gives up the proportions and fills the parent on both axes.
        Assert.Equal(new Vector2(300, 300), rect.Rect.Size);
    }

    [Fact]
    public void ALongTextEndsInAnEllipsis()
    {
        var label = new GameObject("Label", typeof(RectTransform)).AddComponent<Text>();
        label.RectTransform.SizeDelta = new Vector2(120, 30);
        label.SetTextWithEllipsis("short");
        Assert.Equal("short", label.text);
        var line = "a text that is far too long for its label";
        label.SetTextWithEllipsis(line);
        Assert.EndsWith("…", label.text);
        // The ellipsis is a single char, so dropping the last one leaves what was kept, which must
        // be an unchanged beginning of the line.
        Assert.StartsWith(label.text[..^1], line);
        // The line has 41 characters, so this accepts 5 to 36 and doesn't pin the exact cut.
        Assert.InRange(label.text.Length, 5, line.Length - 5);
        Assert.True(label.GetPreferredHeight(line) > label.GetPreferredHeight("short"));

        // Each emoji takes two chars. A cut between them would leave half a pair before the
        // ellipsis and fail the pattern.
        label.SetTextWithEllipsis(string.Concat(Enumerable.Repeat("🐉", 30)));
        Assert.Matches("^(🐉)+…$", label.text);
    }

    /// <summary>
    /// A tag still open at the cut is closed after the ellipsis, while a pair that ended earlier
    /// gets no second closing tag. In the last row the lone &lt; and the &lt;b&gt; without an end
    /// count as plain text, so no slash may appear in the result.
    /// </summary>
    [Theory]
    [InlineData("<color=#ff0000>a text that is far too long</color> for its label", "^<color=#ff0000>a text[a-z ]*…</color>$")]
    [InlineData("a <b>text <color=red>that</color> is far too long for its</b> label", "^a <b>text <color=red>that</color>[a-z ]*…</b>$")]
    [InlineData("a text <color=#ff0000>that is far too long for its</color> label", "^a text <color=#ff0000>[a-z ]*…</color>$")]
    [InlineData("1 < 2 and <b> is no tag, nor is this one here", "^1 < 2 and[^/]*…$")]
    public void ATextThatIsCutShowsNoTags(string text, string shown)
    {
        var label = new GameObject("Label", typeof(RectTransform)).AddComponent<Text>();
        // Seven widths move the cut to different places, and the pattern has to hold for each of
        // them.
        for (var width = 100; width <= 130; width += 5)
        {
            label.RectTransform.SizeDelta = new Vector2(width, 30);
            label.SetTextWithEllipsis(text);
            Assert.Matches(shown, label.text);
        }
    }

    [Fact]
    public void WhatIsHiddenInATemplateCanBeShownInItsCopies()
    {
        var row = new GameObject("Row");
        var badge = new GameObject("Badge");
        // The badge lies two levels below the copied object, so its stored scale has to be found
        // for a nested child, not just for the root of the copy.
        badge.Transform.SetParent(new GameObject("Corner").Transform);
        badge.Transform.Parent!.SetParent(row.Transform);
        badge.Transform.LocalScale = new Vector3(2, 2, 2);
        badge.CustomSetVisible(false);
        var copy = row.InstantiateEx(null)!.Transform.Find("Corner/Badge");
        copy.CustomSetVisible(true);
        // Showing the copy must not touch the template, whose badge stays at scale zero.
        Assert.Equal((new Vector3(2, 2, 2), Vector3.Zero), (copy!.LocalScale, badge.Transform.LocalScale));
        badge.RemoveVisibleBackup();
    }

    [Fact]
    public void AnImageTurnsGreyAndBack()
    {
        var image = new GameObject("Image", typeof(RectTransform)).AddComponent<Image>();
        var button = image.GameObject.AddComponent<Button>();
        button.TargetGraphic = image;
        // Greying the button reaches the image through TargetGraphic; the image is never addressed
        // directly.
        button.SetGray(true);
        Assert.True(image.IsGray());
        // The grey material is the manager's shared instance, not a copy made for this image.
        Assert.Same(MaterialMgr.Instance.GetUIGrayMaterial(), image.Material);
        Assert.Equal("UI/Image Gray", image.Material.Shader!.Name);
        image.SetNormal();
        Assert.False(image.IsGray());
        Assert.Equal("UI/Pure Color", MaterialMgr.Instance.GetSingleColorMaterial().Shader!.Name);
    }

    [Fact]
    public void RemovingAListenerTellsTheOthersOnceMore()
    {
        var toggle = new GameObject("Toggle", typeof(RectTransform)).AddComponent<Toggle>();
        var calls = new List<string>();
        // A named local function, because removal needs a delegate equal to the one that was
        // added.
        void Leaver(bool on) => calls.Add($"leaver {on}");
        toggle.AddListener(Leaver);
        toggle.AddListener(on => calls.Add($"{on}"));
        toggle.IsOn = true;
        toggle.RemoveListener(Leaver);
        // The last entry comes from RemoveListener: the listener that remains is called again with
        // the current value, though the toggle didn't change.
        Assert.Equal(["leaver True", "True", "True"], calls);
    }

    /// <summary>
    /// The points are exactly 3 apart, so the first row shows that the limit itself counts as in
    /// range.
    /// </summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(2.9f, false)]
    public void DistancesAndTextsAreCompared(float range, bool expected)
    {
        Assert.Equal(expected, Vector3.Zero.DistanceInRange(new Vector3(0, 0, 3), range));
        Assert.Equal(expected, Quarn.Runtime.Util.UnityExtension.DistanceInRange(1, 1, 1, 4, range));
        // MatchValue gives the first match, and an empty string both for an empty pattern and for
        // no match.
        Assert.Equal(("b12", "", ""), ("ab12c".MatchValue(@"b\d+"), "ab".MatchValue(""), "ab".MatchValue("x")));
        Assert.Equal("1-2", "{0}-{1}".FormatEx(1, 2));
        Assert.Equal(0, new Dictionary<string, int>().GetValue("missing"));
    }
}
