/*
 * Rewrites cutscene plans, in which authors name classes and fields, as assets whose whole content
 * is one JSON text. Run takes each plan out of the library and gives it a writer of its own, which
 * goes down from the parts through their groups and tracks to the entries. An entry's type name
 * finds its class, which decides the numbers written and which fields move into the common record.
 * A ContentException gives up the one plan and becomes a fault; what the checks report is only
 * added to the faults, and the cutscene is written all the same.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Formats.Content;
using static Brimhold.Pack.PlainForm;
using static Brimhold.Pack.ValueMaker;

namespace Brimhold.Pack;

/// <summary>
/// Turns <c>Name.cutscene.json</c> into the cutscene <c>Name</c>. Authors write who does what and when, by the names of the program's
/// classes; the program wants numbers, tracks, and texts within texts.
/// </summary>
/// <param name="actors">The numbers of all binders in scenes and templates.</param>
internal sealed class CutsceneWriter(ContentLibrary library, ClassCatalog classes, KnownNames names, ContentAsset plan, HashSet<long> actors)
{
    private const string Ending = ".cutscene.json";
    /// <summary>
    /// Written as the type of an entry, beside the typeId that tells its class.
    /// </summary>
    private const int Clip = 1, Event = 2;

    /// <summary>What all entries have stands in a field of its own, but authors write it beside the rest.</summary>
    private const string Common = "baseProp";

    /// <summary>
    /// Reports against the plan, since the finished asset holds only text without lines an author
    /// could look up.
    /// </summary>
    private readonly ValueChecker checker = new(classes, names, (line, message) => library.Faults.Add(new ContentFault(plan.File, line, message)));

    /// <param name="classes">null when the program isn't built: cutscenes are then left out.</param>
    public static void Run(ContentLibrary library, ClassCatalog? classes)
    {
        var names = new KnownNames(library);
        // Gathered once for all plans, from every component field called bindId that holds a whole
        // number.
        var actors = library.Assets.SelectMany(a => a.Objects ?? []).SelectMany(o => o.Components).SelectMany(c => c.Fields)
            .Where(f => f.Name == "bindId").Select(f => f.Value).OfType<IntegerValue>().Select(n => n.Number).ToHashSet();
        // FindAll gives a list of its own, so plans can be removed and cutscenes added while the
        // loop runs.
        foreach (var plan in library.Assets.FindAll(a => a.File.EndsWith(Ending, StringComparison.Ordinal)))
        {
            library.Assets.Remove(plan);
            try
            {
                // Thrown within the try, so that each plan gets its fault and a library without
                // cutscenes gets none.
                if (classes is null)
                    throw new ContentException("a cutscene can only be packed when the program is built");
                new CutsceneWriter(library, classes, names, plan, actors).Write(Path.GetFileName(plan.File)[..^Ending.Length]);
            }
            catch (ContentException e)
            {
                library.Faults.Add(new ContentFault(plan.File, e.Line, e.Message));
            }
        }
    }

    private void Write(string name)
    {
        var whole = RecordOf(TextForm.ReadPlain(Encoding.UTF8.GetString(plan.Data.Span)));
        var several = whole["parts"];
        if (several is not null)
            CheckNames(library.Faults, plan, whole, "parts", "agentTree");
        // One alone stands beside the logic.
        var parts = several is not null ? ItemsOf(several) : [whole with { Fields = whole.Fields.FindAll(f => f.Name != "agentTree") }];
        // A part without a name or id gets the cutscene's name and its place in the list, counted
        // from 1.
        var fields = new List<ContentField>
        {
            new("vCutscenes", List(parts.Select((part, i) => Record(("cutSceneData", Part(RecordOf(part), name, i + 1)))))),
        };
        // The logic belongs to the whole cutscene, not to a part. It is checked only if the
        // program has the class AgentTreeData, but written either way.
        if (whole["agentTree"] is { } logic)
        {
            if (classes.Named("AgentTreeData") is [var type, ..])
                checker.RunPlain(type, RecordOf(logic).Fields);
            fields.Add(new("agentTree", logic));
        }
        // Comes after all that can throw, so a plan that is given up leaves no half-made asset.
        library.Assets.Add(new ContentAsset
        {
            Name = name,
            Kind = "CutsceneObject",
            File = plan.File,
            Record = Record(("cutsceneDataJson", new TextValue(Json(new RecordValue(null, fields))))),
        });
    }

    private RecordValue Part(RecordValue part, string name, int id)
    {
        CheckNames(library.Faults, plan, part, "name", "id", "groups");
        return Record(
            ("name", part["name"] ?? new TextValue(name)),
            ("id", part["id"] ?? Whole(id)),
            ("groups", List(ItemsOf(part["groups"] ?? part).Select((group, i) => Group(RecordOf(group), i + 1)))));
    }

    /// <summary>Each kind has a track of its own, for clips of one kind blend into each other and take over from each other.</summary>
    private RecordValue Group(RecordValue group, int id)
    {
        // A binderId of 0 or -1 needs no binder, and a missing one is written as 0. Any other
        // number must be the bindId of some component.
        CheckNames(library.Faults, plan, group, "name", "id", "binderId", "entries");
        if (group["binderId"] is IntegerValue { Number: not (0 or -1) } actor && !actors.Contains(actor.Number))
            library.Faults.Add(new ContentFault(plan.File, actor.Line, $"no CutsceneObjectBinder has the bindId {actor.Number}{NearNames.After($"{actor.Number}", actors.Select(a => $"{a}"))}"));
        // Tracks come in the order in which their types first appear, and entries keep their order
        // within them: types A, B, A give track A with the first and third entry and track B with
        // the second.
        var tracks = ItemsOf(group["entries"] ?? group).Select(RecordOf).GroupBy(entry => TextOf(entry, "type"));
        return Record(
            ("name", group["name"] ?? new TextValue("")),
            ("id", group["id"] ?? Whole(id)),
            ("binderId", group["binderId"] ?? Whole(0)),
            ("tracks", List(tracks.Select(track => Record(("trackName", new TextValue(track.Key)), ("datas", List(track.Select(Entry))))))));
    }

    private RecordValue Entry(RecordValue entry)
    {
        // Several classes may share the name; the first that can be an entry is taken.
        var name = TextOf(entry, "type");
        var type = classes.Named(name).FirstOrDefault(IsEntry)
            ?? throw new ContentException($"there is no clip or event {name}{NearNames.After(name, classes.All.Where(IsEntry).Select(c => c.Name))}", entry.Line);
        // The class of the common record is the declared type of the baseProp field, which IsEntry
        // has made sure of.
        var common = classes.Find(classes.FindField(type, Common)!.Type.Name)!;
        List<ContentField> own = [], shared = [], arguments = [];
        // The type has done its work in finding the class and goes out as typeId, so it is no
        // field of the content.
        foreach (var field in entry.Fields.Where(f => f.Name != "type"))
        {
            // A name that both classes have belongs to the entry's own class. One that neither has
            // stays there too, so that the checker gets to see it.
            var isShared = classes.FindField(type, field.Name) is null && classes.FindField(common, field.Name) is not null;
            if (field is { Name: "inputVariables" or "outputVariables", Value: ListValue values })
                arguments.Add(new ContentField(field.Name, Record(("serializeData", new TextValue(Json(Record(("items", List(values.Items.Select(Argument))))))))));
            else
                (isShared ? shared : own).Add(field);
        }
        // Must be in place before the check, which then sees the fields nested as the program
        // stores them.
        own.Insert(0, new ContentField(Common, new RecordValue(null, shared)));
        // Variables are left out here, for they are already texts in a record. The names passed
        // along are those an author can write, so without baseProp.
        checker.RunPlain(type, own, classes.StoredFields(type).Concat(classes.StoredFields(common)).Where(f => f != Common));
        // The content is a text within the cutscene's text, so its JSON is escaped once more when
        // Write turns the whole into JSON.
        return Record(
            ("type", Whole(common.Name == "BaseClipProp" ? Clip : Event)),
            ("typeId", Whole(type.TypeId!.Value)),
            ("content", new TextValue(Json(new RecordValue(null, [.. own, .. arguments])))));
    }

    /// <summary>
    /// Entry relies on this for the typeId and the baseProp field, which it uses without asking
    /// again.
    /// </summary>
    private bool IsEntry(ClassInfo type) => !type.IsAbstract && type.TypeId is not null && classes.FindField(type, Common) is not null;

    /// <summary>Kinds of values as the program numbers them, each written as a text.</summary>
    private static RecordValue Argument(ContentValue value)
    {
        // The order matters: a record that begins with id would otherwise pass for a vector if it
        // had two to four fields. A vector's kind is its number of fields plus 3, so x 1, y 2.5, z
        // 3 gives kind 6 and the text 1|2.5|3. The invariant culture keeps the point in 2.5
        // whatever the machine's language.
        var (kind, text) = value switch
        {
            IntegerValue whole => (1, whole.Number.ToString(CultureInfo.InvariantCulture)),
            RealValue real => (2, real.Number.ToString(CultureInfo.InvariantCulture)),
            TextValue words => (3, words.Text),
            FlagValue flag => (4, flag.Flag ? "true" : "false"),
            RecordValue { Fields: [{ Name: "id" }, ..] } id => (8, Json(id)),
            RecordValue { Fields.Count: >= 2 and <= 4 } vector => (vector.Fields.Count + 3, string.Join('|', vector.Fields.Select(f => Argument(f.Value)["value"]).Cast<TextValue>().Select(t => t.Text))),
            _ => throw new ContentException("an argument is a number, a text, a flag, a vector or an object's id", value.Line),
        };
        return Record(("type", Whole(kind)), ("value", new TextValue(text)));
    }

    /// <summary>
    /// A value that isn't a text counts as missing too, but an empty text passes.
    /// </summary>
    private static string TextOf(RecordValue record, string name) =>
        (record[name] as TextValue)?.Text ?? throw new ContentException($"\"{name}\" is missing", record.Line);
}
