/*
 * Checks that content files turn into the same engine objects whichever way their bundle is
 * opened. A test writes files into its ContentFolder and then runs the same asserts on each bundle
 * that BothWays yields; the test of faulty files opens the folder loose only. At the end stand the
 * types that the JSON names: ContentProbe with its parts and table, and ContentRules. The copier
 * and packer tests use them too, and the packer tests spell out their field names in expected
 * messages, so a renamed or added field shows there as well.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests.Assets;

/// <summary>Authored files become the same objects, whether they are read as they are or from a packed bundle.</summary>
public sealed class ContentTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test and disposes it afterwards, so neither
    /// the stage nor the files pass from one test to the next.
    /// </summary>
    private readonly Stage stage = new();
    private readonly ContentFolder content = new();

    public void Dispose()
    {
        stage.Dispose();
        content.Dispose();
    }

    [Fact]
    public void ATemplateHasItsTreeItsFieldsAndItsReferences()
    {
        // Ids are shared by objects and components of the file: 1 and 4 are objects, 2 and 5
        // components. References may point forward, as "next" does to 5. "absent" names no field
        // and is passed over, and "signs" has one key as text and one as the number 45, the
        // character code of '-'.
        content.Write("ui/Door.template.json", """
            { "objects": [
              { "id": 1, "name": "Door", "layer": "Building", "tag": "MainCamera", "components": [
                { "type": "Transform", "fields": { "localPosition": { "x": 1, "y": 2, "z": 3 }, "localRotation": { "x": 0, "y": 90, "z": 0 } } },
                { "id": 2, "type": "ContentProbe", "enabled": false, "fields": {
                    "count": 5, "label": "Tor", "mode": "Second", "tint": "#FF0000", "next": { "ref": 5 }, "child": { "ref": 4 },
                    "data": { "asset": "Rules" }, "hidden": 8,
                    "signs": { "_keys": ["+", 45], "_values": [{ "ref": 4 }, { "ref": 1 }] }, "ignored": 3, "absent": { "x": [1, 2] },
                    "parts": [ { "name": "a" }, { "$type": "ContentProbe.Special", "name": "b", "extra": 2 } ] } },
                { "type": "NoSuchClass", "fields": { "x": { "ref": 1 } } } ] },
              { "id": 4, "parent": 1, "name": "Leaf", "active": false, "components": [
                { "type": "Transform" },
                { "id": 5, "type": "ContentProbe", "fields": { "next": { "ref": 1 } } } ] }
            ] }
            """);
        // Rules points to Door while Door points to Rules, so loading either one has to cope with
        // a circle.
        content.Write("rules/Rules.data.json", """{ "type": "ContentRules", "fields": { "limits": [1.5, 2], "door": { "asset": "Door" } } }""");

        foreach (var bundle in content.BothWays())
        {
            var door = bundle.Load<GameObject>("Door")!;
            var probe = door.GetComponent<ContentProbe>()!;
            var leaf = door.Transform.Find("Leaf")!;

            // Two components remain of the three that are written, Transform and ContentProbe,
            // because NoSuchClass is left out without spoiling the object.
            Assert.Equal(("Door", Layers.Building, "MainCamera", 2), (door.Name, door.Layer, door.Tag, door.GetComponents<Component>().Length));
            Assert.Equal(new Vector3(1, 2, 3), door.Transform.LocalPosition);
            Assert.Equal(90, door.Transform.LocalEulerAngles.y, 3);
            Assert.False(leaf.GameObject.ActiveSelf);
            // "hidden" arrives although its field is private, since that is marked as stored;
            // "ignored" keeps its initial 1 although the file says 3, since that is marked as not
            // stored.
            Assert.Equal((5, "Tor", ContentProbe.Mode.Second, Color.Red, 8, 1, false),
                (probe.count, probe.label, probe.mode, probe.tint, probe.Hidden, probe.ignored, probe.enabled));
            Assert.Same(leaf.GetComponent<ContentProbe>(), probe.next);
            Assert.Same(leaf.GameObject, probe.child);
            // A component may be meant by its object.
            Assert.Same(probe, leaf.GetComponent<ContentProbe>()!.next);
            Assert.Equal(["a", "b"], probe.parts.Select(p => p.name));
            Assert.Equal(2, Assert.IsType<ContentProbe.Special>(probe.parts[1]).extra);
            // Only AfterLoad sets this text, so it shows that the hook ran.
            Assert.Equal("loaded", probe.Hook);
            Assert.Same(leaf.GameObject, probe.signs['+']);
            Assert.Same(door, probe.signs['-']);

            var rules = Assert.IsType<ContentRules>(bundle.Load<DataAsset>("Rules"));
            // The reference and the load by name lead to one object, not to two equal ones.
            Assert.Same(rules, probe.data);
            Assert.Equal([1.5f, 2], rules.limits);
            Assert.Same(door, rules.door);
            // Rules was reached twice, through Door and by its own name, yet may be enabled only
            // once.
            Assert.Equal(1, rules.Enabled);
            // A second load gives the same object again; a name with the wrong type or in other
            // letter case gives null.
            Assert.Same(door, bundle.Load<GameObject>("Door"));
            Assert.Null(bundle.Load<TextAsset>("Door"));
            Assert.Null(bundle.Load<GameObject>("door"));
        }
    }

    [Fact]
    public void ATextureArrayIsMadeOfPicturesAndCanBeRead()
    {
        // The first two pictures agree in size and the third doesn't, which is what the log line
        // below is about.
        content.Write("a/First.png", ContentFolder.Png(2, 2));
        content.Write("a/Second.png", ContentFolder.Png(2, 2));
        content.Write("a/Wide.png", ContentFolder.Png(4, 2));
        content.Write("a/Cells.data.json", """
            { "type": "TextureArray", "fields": { "format": "Rg8", "filter": "Point",
              "slices": [{ "asset": "First" }, { "asset": "Second" }, { "asset": "Wide" }] } }
            """);
        content.Write("a/Ground.data.json", """{ "type": "Material", "fields": { "properties": { "_GridImage": { "asset": "Cells" } } } }""");
        foreach (var bundle in content.BothWays())
        {
            // Made anew in each round, so that Assert.Single counts the messages of one way of
            // loading and not of both.
            using var log = new LogLines();
            var cells = Assert.IsType<TextureArray>(bundle.Load<Material>("Ground")!.GetTexture("_GridImage"));
            Assert.Contains("\"Wide\" is 4 x 2", Assert.Single(log.Lines));
            // The count stays 3: the picture that doesn't fit keeps its place in the array, so the
            // numbers of the others don't shift.
            Assert.Equal((2, 2, 3, TextureFormat.Rg8, TextureFilter.Point), (cells.Width, cells.Height, cells.Count, cells.Format, cells.Filter));
            // Orange.
            Assert.Equal([255, 165, 255, 165, 255, 165, 255, 165], cells.GetSlice(1).ToArray());
            // The slice is taken from a copy of the array, so the copy must have brought its
            // pixels along.
            var copy = EngineObject.Copy(cells).CopySlice(1);
            copy.SetPixel(0, 0, Color.Green);
            // Rg8 has two bytes a pixel: the first is now green (0, 255), the second still orange
            // (255, 165). The last number belongs to slice 2, which "Wide" couldn't fill and which
            // therefore holds zeros.
            Assert.Equal((0, 255, 255, 165, 0), (copy.RawPixels[0], copy.RawPixels[1], copy.RawPixels[2], copy.RawPixels[3], cells.GetSlice(2)[0]));
            Assert.Equal(TextureFilter.Point, copy.Filter);
        }
    }

    [Fact]
    public void FilesKeepTheirBytesAndPicturesGiveTextureAndSprites()
    {
        // Only the last extension is cut off, so the asset is called "conf.toml". The byte order
        // mark at the start must not turn up in its Text.
        content.Write("a/conf.toml.txt", "\uFEFFzwölf");
        content.Write("a/data.bytes", new byte[] { 1, 0, 255 });
        content.Write("a/sheet.png", ContentFolder.Png(4, 2));
        // "border" states x alone, and the other three sides stay 0. "right" is wider than the
        // picture on purpose.
        content.Write("a/sheet.import.json", """
            { "filter": "point", "wrap": "repeat", "pixelsPerUnit": 2,
              "sprites": [ { "name": "left", "rect": { "x": 0, "y": 0, "width": 2, "height": 2 }, "border": { "x": 1 } },
                           { "name": "right", "rect": { "x": 2, "y": 0, "width": 9, "height": 2 }, "pivot": { "x": 0, "y": 1 } } ] }
            """);
        content.Write("a/plain.png", ContentFolder.Png(3, 3));

        foreach (var bundle in content.BothWays())
        {
            Assert.Equal("zwölf", bundle.Load<TextAsset>("conf.toml")!.Text);
            Assert.Equal([1, 0, 255], bundle.Load<TextAsset>("data")!.Bytes);
            // A picture's texture and sprite share one name; asked for without a closer type, the
            // name gives the texture.
            Assert.IsType<Texture2D>(bundle.Load<EngineObject>("plain"));
            // Without an import file the sprite covers the whole picture.
            Assert.Equal(new Rect(0, 0, 3, 3), bundle.Load<Sprite>("plain")!.Rect);
            var left = bundle.Load<Sprite>("left")!;
            var right = bundle.Load<Sprite>("right")!;
            Assert.Equal((TextureFilter.Point, TextureWrap.Repeat), (left.Texture.Filter, left.Texture.Wrap));
            Assert.Equal((2f, new Vector4(1, 0, 0, 0)), (left.PixelsPerUnit, left.Border));
            // The rectangle would run from 2 to 11 in a picture 4 pixels wide, so its width of 9
            // is cut to 2.
            Assert.Equal((new Rect(2, 0, 2, 2), new Vector2(0, 1)), (right.Rect, right.Pivot));
            Assert.Same(left.Texture, right.Texture);
        }
    }

    [Fact]
    public void AModelComesIntoTheEnginesSpace()
    {
        content.Write("a/Wedge.gltf", ContentFolder.Triangle);

        foreach (var bundle in content.BothWays())
        {
            var model = bundle.Load<GameObject>("Wedge")!;
            var node = model.Transform.Find("Node")!;
            var mesh = node.GetComponent<MeshFilter>()!.Mesh!;

            // The one name gives the object tree or its mesh, depending on the type asked for, and
            // the tree uses that very mesh.
            Assert.Same(mesh, bundle.Load<Mesh>("Wedge"));
            Assert.Equal(new Vector3(-5, 1, 2), node.LocalPosition);
            // (0,0,0), (1,0,0), (0,1,0) counter-clockwise as seen from +z becomes clockwise as seen from there in the mirror.
            var corners = mesh.GetTriangles().ToArray().Select(i => mesh.Positions[i]).ToArray();
            // The cross product of two edges turns round when the corners run the other way, so
            // this checks their order and not just their places.
            Assert.Equal(Vector3.Forward, Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]));
            Assert.Contains(new Vector3(-1, 0, 0), corners);
        }
    }

    [Fact]
    public void ASceneIsLoadedByNameOnceItsBundleIsOpen()
    {
        content.Write("town/Town.scene.json", """
            { "objects": [ { "id": 1, "name": "A", "components": [ { "type": "ContentProbe" } ] }, { "id": 2, "name": "B" }, { "parent": 2, "name": "C" } ] }
            """);
        // No bundle is open yet, so the scene must be unknown here for the later success to mean
        // anything.
        Assert.Null(SceneSource.Build("Town"));

        foreach (var bundle in content.BothWays())
        {
            // Only roots are given: C has a parent and is found beneath B.
            Assert.Equal(["A", "B"], SceneSource.Build("Town")!.Select(r => r.Name));
            // The same scene built in steps; the roots are read only once Stage.Wait has returned.
            var steps = SceneSource.Begin("Town")!;
            Stage.Wait(() => steps.Step(0));
            Assert.Equal(["A", "B"], steps.Roots.Select(r => r.Name));
            Assert.Equal("C", steps.Roots[1].Transform.GetChild(0).Name);
            // A scene isn't an asset, not even when the widest type is asked for.
            Assert.Null(bundle.Load<EngineObject>("Town"));
        }
        // With the end of the loop the last bundle is closed, and its scene goes with it.
        Assert.False(SceneSource.Has("Town"));
    }

    [Fact]
    public void FaultyFilesAreNamedAndTheRestCanBeUsed()
    {
        content.Write("a/Good.txt", "fine");
        content.Write("a/Broken.template.json", "{ \"objects\": [\n{ \"name\": 5 } ] }");
        content.Write("a/Typeless.data.json", "{ }");
        // Import settings without a picture of that name beside them.
        content.Write("a/Lost.import.json", "{ }");
        content.Write("a/Loose.template.json", """{ "objects": [ { "name": "Loose", "components": [ { "type": "ContentProbe", "fields": { "child": { "ref": 77 } } } ] } ] }""");
        content.Write("a/NoPicture.png", "not a picture");
        content.Write("a/Missing.data.json", """{ "type": "ContentRules", "fields": { "door": { "asset": "Nowhere" }, "limits": "many" } }""");
        using var log = new LogLines();

        // All the faults lie in one folder with a good file, and opening it must not throw.
        var bundle = Engine.Assets.OpenLoose(content.Path);
        Assert.Equal("fine", bundle.Load<TextAsset>("Good")!.Text);
        // An unknown id costs only the reference; the object itself is still made.
        Assert.NotNull(bundle.Load<GameObject>("Loose"));
        Assert.Null(bundle.Load<Texture2D>("NoPicture"));
        Assert.Null(bundle.Load<Sprite>("NoPicture"));
        // A text where a list belongs leaves the field as its initializer made it.
        Assert.Equal([0.5f], bundle.Load<ContentRules>("Missing")!.limits);

        // Each part must occur in some logged line; further lines don't fail the test.
        foreach (var part in (string[])["a/Broken.template.json(2): a text was expected", "a/Typeless.data.json: a \"type\"", "a/Lost.import.json:",
            "a/Loose.template.json(1): nothing in this file has the id 77", "\"NoPicture\" in ", "there is no GameObject \"Nowhere\"", "a list was expected and a text found"])
            Assert.Contains(log.Lines, l => l.Contains(part));
    }
}

/// <summary>A dictionary that is stored as two lists.</summary>
public abstract class StoredTable<TKey, TValue> : Dictionary<TKey, TValue>, IStoredHooks where TKey : notnull
{
    /// <summary>
    /// Filled only around saving and loading; at other times the dictionary itself holds the data.
    /// </summary>
    [Stored] private TKey[]? _keys;
    [Stored] private TValue[]? _values;

    /// <summary>
    /// Dictionary gives Keys and Values in matching order, so the same index in both arrays is one
    /// entry.
    /// </summary>
    public void BeforeSave() => (_keys, _values) = ([.. Keys], [.. Values]);

    /// <summary>
    /// Both arrays are dropped at the end, so that they don't keep a second, ageing copy of the
    /// entries.
    /// </summary>
    public void AfterLoad()
    {
        // Without stored keys the comparison with null is false and nothing happens. The indexer
        // lets the later of two equal keys win where Add would throw. There must be at least as
        // many values as keys.
        for (var i = 0; i < _keys?.Length; i++)
            this[_keys[i]] = _values![i];
        (_keys, _values) = (null, null);
    }
}

/// <summary>A component with every kind of field that content can state.</summary>
public sealed class ContentProbe : Behaviour, IStoredHooks
{
    public enum Mode
    {
        First,
        Second,
    }

    /// <summary>
    /// Closes the generic table with char keys, which content may write as a text of one character
    /// or as a number.
    /// </summary>
    public sealed class Signs : StoredTable<char, GameObject>;

    [Serializable]
    public class Part
    {
        public string name = "";
    }

    /// <summary>
    /// Reached from content by "$type": "ContentProbe.Special", in a list whose declared element is
    /// Part.
    /// </summary>
    public sealed class Special : Part
    {
        public int extra;
    }

    /// <summary>
    /// Starts at 1 and not 0, so that a value nobody stated can be told from one that was lost.
    /// </summary>
    public int count = 1;
    public string label = "";
    public Mode mode;
    public Color tint = Color.White;
    public ContentProbe? next;
    public GameObject? child;
    public ContentRules? data;
    public List<Part> parts = [];
    public Signs signs = [];
    [NotStored] public int ignored = 1;
    [Stored] private int hidden;

    public int Hidden => hidden;

    public string Hook { get; private set; } = "";

    /// <summary>
    /// Grows with each Awake, so an assert on the whole text checks at once that it ran, how often
    /// and in what state.
    /// </summary>
    public string Order { get; private set; } = "";

    public void BeforeSave() => Hook = "saved";

    public void AfterLoad() => Hook = "loaded";

    /// <summary>
    /// Records Hook and count as they are at this moment: "awake after loaded with 4;" proves that
    /// the fields and AfterLoad came first.
    /// </summary>
    protected internal override void Awake() => Order += $"awake after {Hook} with {count};";
}

/// <summary>
/// A data asset that can point back to an object, used for circles, for links between bundles and
/// for references that lead nowhere.
/// </summary>
public sealed class ContentRules : DataAsset
{
    public float[] limits = [0.5f];
    public GameObject? door;

    /// <summary>
    /// Counts the calls of OnEnable, so that a second one for the same asset is noticed.
    /// </summary>
    public int Enabled { get; private set; }

    protected internal override void OnEnable() => Enabled++;
}
