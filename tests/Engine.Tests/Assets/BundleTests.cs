/*
 * Packs small content folders into bundle files, opens them and checks what loading, closing and
 * damage lead to. Every test has its own stage and folder, made with the instance and removed by
 * Dispose. Work in the background moves on with the frames of the stage, so tests wait for it with
 * stage.Until. LogLines collects what is told about broken files.
 */
using System;
using System.IO;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests.Assets;

public sealed class BundleTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly ContentFolder content = new();

    public void Dispose()
    {
        stage.Dispose();
        content.Dispose();
    }

    [Fact]
    public void ABackgroundOpenEndsInALaterFrameOrWhenItsBundleIsAskedFor()
    {
        content.Write("a/One.txt", "1");
        var path = content.Pack();
        // Puts three other bytes in front of the bundle, so the second file opens only if the
        // offset of 3 is used.
        File.WriteAllBytes(path + 2, [7, 7, 7, .. File.ReadAllBytes(path)]);
        var calls = 0;

        var patient = Bundle.OpenAsync(path);
        // The amounts tell the callers apart: 1 for the patient opening, 10 for the hasty one, and
        // 100 if the patient one ends without a bundle.
        patient.completed += o => calls += ((BundleOperation)o).Bundle is not null ? 1 : 100;
        var hasty = Bundle.OpenAsync(path + 2, 3);
        hasty.completed += _ => calls += 10;
        // Asking for the bundle finishes the opening on the spot, callback included. The sum of
        // exactly 10 below shows that the patient one has not been called yet.
        Assert.Equal("1", hasty.Bundle!.Load<TextAsset>("One")!.Text);
        Assert.True(hasty.IsDone);
        Assert.Equal(10, calls);
        stage.Until(() => calls == 11);
    }

    [Fact]
    public void ABackgroundLoadBringsAllThatTheAssetUsesFromOtherOpenBundles()
    {
        content.Write("a/Rules.data.json", """{ "type": "ContentRules", "fields": { "door": { "asset": "Door" } } }""");
        using var other = new ContentFolder();
        other.Write("b/Door.template.json", """{ "objects": [ { "name": "Door" } ] }""");
        var rules = Bundle.Open(content.Pack())!;
        var doors = Bundle.Open(other.Pack())!;

        var load = rules.LoadAsync<ContentRules>("Rules");
        // The name exists but holds another type. The load still finishes, with null as its asset.
        var missing = rules.LoadAsync<TextAsset>("Rules");
        var all = rules.LoadAllAsync();
        Assert.False(load.IsDone || missing.IsDone);
        // Reading the asset early gives null and does not force the load to its end, unlike the
        // bundle of an opening.
        Assert.Null(load.Asset);
        stage.Until(() => load.IsDone && missing.IsDone && all.IsDone);
        Assert.Null(missing.Asset);
        // The reference leads into the other open bundle and to the very object that bundle hands
        // out itself, not to a second copy.
        Assert.Same(doors.Load<GameObject>("Door"), ((ContentRules)load.Asset!).door);
        Assert.Same(load.Asset, Assert.Single(all.All));
    }

    [Fact]
    public void ClosingEndsTheLoadedObjectsOrLeavesThem()
    {
        content.Write("a/One.txt", "1");
        content.Write("a/Two.txt", "2");
        var path = content.Pack();
        var bundle = Bundle.Open(path)!;
        Assert.Equal(["One", "Two"], bundle.AssetNames);
        Assert.Equal("One", bundle.MainAsset!.Name);
        TextAsset one = bundle.Load<TextAsset>("One")!, two = bundle.Load<TextAsset>("Two")!;

        bundle.Release(one);
        // The variable still holds a reference. The comparison is true because the released object
        // counts as null, and the next load makes it anew.
        Assert.True(one == null);
        Assert.Equal("1", bundle.Load<TextAsset>("One")!.Text);
        bundle.Unload(withObjects: false);
        Assert.True(two != null);

        bundle = Bundle.Open(path)!;
        var again = bundle.Load<TextAsset>("Two")!;
        // The object left over from the first opening is not taken up again: a newly opened bundle
        // loads its own.
        Assert.NotSame(two, again);
        var late = bundle.LoadAsync<TextAsset>("One");
        bundle.Unload(withObjects: true);
        Assert.True(again == null && bundle == null);
        // Closing the bundle while a load is under way lets that load finish with null, so whoever
        // waits for it is not left waiting.
        stage.Until(() => late.IsDone);
        Assert.Null(late.Asset);
    }

    [Fact]
    public void AssetsThatNameEachOtherInACircleLoadComplete()
    {
        content.Write("a/One.template.json", """
            { "objects": [ { "name": "One", "components": [ { "type": "Transform" }, { "type": "ContentProbe", "fields": { "count": 2, "child": { "asset": "Two" } } } ] } ] }
            """);
        content.Write("a/Two.template.json", """
            { "objects": [ { "name": "Two", "components": [ { "type": "Transform" }, { "type": "ContentProbe", "fields": { "next": { "asset": "One" } } } ] } ] }
            """);
        var one = Engine.Assets.OpenLoose(content.Path).Load<GameObject>("One")!;
        var two = one.GetComponent<ContentProbe>()!.child!;
        // Two refers to the component of One while One itself is still being loaded. It must get
        // that same component, not one from a second loading.
        Assert.Same(one.GetComponent<ContentProbe>(), two.GetComponent<ContentProbe>()!.next);
    }

    /// <summary>Whatever is cut off or changed: one line that names the file, and no exception.</summary>
    [Fact]
    public void DamageIsToldAndDoesNoHarm()
    {
        content.Write("a/Unit.template.json", """
            { "objects": [ { "id": 1, "name": "Unit", "components": [ { "type": "Transform" }, { "type": "ContentProbe", "fields": { "count": 2, "parts": [ { "name": "x" } ] } } ] } ] }
            """);
        content.Write("a/Text.txt", string.Concat(Enumerable.Repeat("many words ", 200)));
        var whole = File.ReadAllBytes(content.Pack());
        var path = Path.Combine(content.Path, ".bad");
        // The fixed seed makes each run damage the same places, so a failing round can be
        // repeated.
        var random = new Random(5);

        for (var round = 0; round < 400; round++)
        {
            // Works on a copy, as whole must stay intact for later rounds. Even rounds cut the
            // file at a random length, possibly 0, and odd ones flip a single bit.
            var bytes = whole.ToArray();
            if (round % 2 == 0)
                bytes = bytes[..random.Next(bytes.Length)];
            else
                bytes[random.Next(bytes.Length)] ^= (byte)(1 << random.Next(8));
            File.WriteAllBytes(path, bytes);

            using var log = new LogLines();
            var bundle = Bundle.Open(path);
            // Counts the assets that were lost: both if the bundle does not open, otherwise each
            // one that loads as null.
            var lost = bundle is null ? 2 : (bundle.Load<GameObject>("Unit") is null ? 1 : 0) + (bundle.Load<TextAsset>("Text") is null ? 1 : 0);
            bundle?.Unload(true);
            // Two bytes of the head are spare; all others are needed and checked.
            var spare = bytes.Length == whole.Length && (bytes[6], bytes[7]) != (whole[6], whole[7]);
            // An asset may be lost only when needed bytes were hit, and must be lost then. The
            // length is compared first, since a file cut to under eight bytes has no byte 7 to
            // look at.
            Assert.Equal(spare, lost == 0);
            if (!spare)
                Assert.Contains(path, Assert.Single(log.Lines));
        }
        using var end = new LogLines();
        // A file that does not exist is treated like a damaged one: null and one line with its
        // path.
        Assert.Null(Bundle.Open(path + "gone"));
        Assert.Contains(path + "gone", Assert.Single(end.Lines));
    }
}
