/*
 * Checks what EngineObject.Copy does with a tree of objects and with a loaded template. References
 * within the tree must lead to the copies and others stay as they are, and Awake must not run
 * before the fields are in place. ContentProbe serves as witness, as its Order text records when
 * it woke and with which count.
 */
using Xunit;

namespace Brimhold.Engine.Tests.Assets;

public sealed class ObjectCopierTests
{
    [Fact]
    public void ReferencesInsideTheTreePointToTheCopiesAndOthersStay()
    {
        using var stage = new Stage();
        var outside = new GameObject("outside");
        var root = new GameObject("root", typeof(ContentProbe)) { Layer = Layers.UI, Tag = "t" };
        var leaf = new GameObject("leaf", typeof(ContentProbe));
        leaf.Transform.SetParent(root.Transform);
        leaf.Transform.LocalPosition = Vector3.Up;
        // Inactive, so the copied leaf must not wake either; its empty Order is checked at the
        // end.
        leaf.SetActive(false);
        var probe = root.GetComponent<ContentProbe>()!;
        (probe.next, probe.child, probe.count, probe.ignored) = (leaf.GetComponent<ContentProbe>(), outside, 4, 9);
        probe.parts.Add(new ContentProbe.Special { name = "s", extra = 3 });
        leaf.GetComponent<ContentProbe>()!.child = root;
        // Here the reference sits in a dictionary, so it passes through the table's two stored
        // arrays.
        probe.signs.Add('r', root);

        var parent = new GameObject("parent").Transform;
        parent.Position = new Vector3(5, 0, 0);
        var copy = EngineObject.Copy(root, parent);
        var made = copy.GetComponent<ContentProbe>()!;
        var madeLeaf = copy.Transform.GetChild(0).GameObject;

        Assert.Equal(("root(Clone)", "leaf", Layers.UI, "t"), (copy.Name, madeLeaf.Name, copy.Layer, copy.Tag));
        // The parent's (5, 0, 0) plus the leaf's own step up gives (5, 1, 0).
        Assert.Equal(new Vector3(5, 1, 0), madeLeaf.Transform.Position);
        Assert.Same(madeLeaf.GetComponent<ContentProbe>(), made.next);
        Assert.Same(outside, made.child);
        Assert.Same(copy, made.next!.child);
        // The 9 in "ignored" isn't carried over: the copy has the initial 1.
        Assert.Equal((4, 1), (made.count, made.ignored));
        Assert.NotSame(probe.parts[0], made.parts[0]);
        Assert.Same(copy, made.signs['r']);
        Assert.Equal(3, Assert.IsType<ContentProbe.Special>(made.parts[0]).extra);
        Assert.Equal("awake after loaded with 4;", made.Order);
        Assert.Equal("", made.next.Order);
    }

    [Fact]
    public void ATemplateStaysUnbornAndItsChangesShowInLaterCopies()
    {
        using var stage = new Stage();
        using var content = new ContentFolder();
        content.Write("a/Unit.template.json", """
            { "objects": [ { "id": 1, "name": "Unit", "components": [ { "type": "Transform" }, { "type": "ContentProbe", "fields": { "count": 2 } } ] } ] }
            """);
        var template = Engine.Assets.OpenLoose(content.Path).Load<GameObject>("Unit")!;
        var probe = template.GetComponent<ContentProbe>()!;

        var first = EngineObject.Copy(template).GetComponent<ContentProbe>()!;
        probe.count = 3;
        // The template is switched off after the first copy, so the second is born inactive and
        // wakes only when it is switched on.
        template.SetActive(false);
        var second = EngineObject.Copy(template);

        // The template's own Order is empty: it never woke, though a copy of it did. The first
        // copy keeps the 2 it was made with.
        Assert.Equal(("", "awake after loaded with 2;"), (probe.Order, first.Order));
        Assert.False(second.ActiveSelf);
        Assert.Equal("", second.GetComponent<ContentProbe>()!.Order);
        second.SetActive(true);
        Assert.Equal("awake after loaded with 3;", second.GetComponent<ContentProbe>()!.Order);
    }
}
