/*
 * Makes a numbered graph from each guide plan in the library and adds one asset that lists the
 * guides that succeeded. Run creates a writer per plan, because ports, variables and ids are
 * counted anew in each guide. Write registers the ids that authors chose, then builds the starts
 * and nodes, and Lead links each of them to what follows. Meanwhile arguments collect in ports and
 * conditional ways in operates, so both lists are complete only once the last node is made. A
 * ContentException gives up the guide at hand, while Fault records a problem and lets the work go
 * on.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using static Brimhold.Pack.PlainForm;
using static Brimhold.Pack.ValueMaker;

namespace Brimhold.Pack;

/// <summary>
/// Turns each <c>Name.guide.json</c> into a guide. Authors write what happens one after the other, by names; the program wants nodes of
/// several sorts that refer to each other, and to their variables, by numbers.
/// </summary>
internal sealed class GuideWriter
{
    /// <summary>
    /// All serves as both the name and the kind of the asset that lists the guides.
    /// </summary>
    private const string Ending = ".guide.json", All = "GuideDatas";

    /// <summary>Stands in an entry for what the program calls otherwise, or doesn't know.</summary>
    private static readonly string[] ownNames = ["id", "on", "wait", "do", "next", "ports"];

    /// <summary>
    /// Signs that authors write, with the number that goes into a condition's "type". The keys also
    /// make up the list in the error message for an unknown sign.
    /// </summary>
    private static readonly Dictionary<string, int> comparisons = new() { [">"] = 1, ["<"] = 2, [">="] = 3, ["<="] = 4, ["="] = 5, ["!="] = 6, ["&"] = 7 };

    private readonly ContentLibrary library;
    private readonly ClassCatalog? classes;
    private readonly ContentAsset plan;
    private readonly KnownNames assets;
    private readonly ValueChecker? checker;
    /// <summary>
    /// Only ever appended to: a port's number is its place in the list plus one, so removing or
    /// reordering ports would break each reference to them.
    /// </summary>
    private readonly List<ContentValue> ports = [], operates = [];
    /// <summary>
    /// From a name, with its $, to the number of its port; this is how several mentions in a guide
    /// come to share one port.
    /// </summary>
    private readonly Dictionary<string, int> variables = [];
    /// <summary>
    /// Ids taken so far, whether chosen by authors or made by NewId for starts, nodes and ways.
    /// Ports are numbered apart from these.
    /// </summary>
    private readonly HashSet<int> ids = [];
    private int lastId;

    private GuideWriter(ContentLibrary library, ClassCatalog? classes, KnownNames names, ContentAsset plan)
    {
        (this.library, this.classes, assets, this.plan) = (library, classes, names, plan);
        // The checker reports through this writer's Fault, so what it finds is recorded with this
        // guide's file. It is null exactly when classes is null, which the "checker!" calls below
        // rely on.
        checker = classes is null ? null : new ValueChecker(classes, names, Fault);
    }

    public static void Run(ContentLibrary library, ClassCatalog? classes)
    {
        var plans = library.Assets.FindAll(a => a.File.EndsWith(Ending, StringComparison.Ordinal));
        // Read once, before the loop changes the library, and shared by all guides; the texts that
        // the loop adds aren't in it.
        var known = new KnownNames(library);
        var names = new List<ContentValue>();
        // Ordinal order by path keeps the list of guides the same, however the library happens to
        // be sorted.
        foreach (var plan in plans.OrderBy(p => p.File, StringComparer.Ordinal))
        {
            // Taken out before it is read, so a plan that fails leaves neither itself nor a guide
            // in the library, only its fault.
            library.Assets.Remove(plan);
            try
            {
                var guide = new GuideWriter(library, classes, known, plan).Write(RecordOf(TextForm.ReadPlain(Encoding.UTF8.GetString(plan.Data.Span))));
                // "Intro.guide.json" gives "Intro", the name under which the list refers to the
                // guide.
                var name = Path.GetFileName(plan.File)[..^Ending.Length];
                library.Assets.Add(new ContentAsset { Name = name, Kind = AssetKinds.Text, File = plan.File, Data = Encoding.UTF8.GetBytes(Json(guide)) });
                names.Add(new AssetReference(name));
            }
            catch (ContentException e)
            {
                library.Faults.Add(new ContentFault(plan.File, e.Line, e.Message));
            }
        }
        // When no guide succeeded, there is no list at all rather than an empty one.
        if (names.Count > 0)
            library.Assets.Add(new ContentAsset { Name = All, Kind = All, File = plans[0].File, Record = Record(("datas", List(names))) });
    }

    /// <summary>
    /// To be called once per writer, since ports, ids and variables stay filled afterwards.
    /// </summary>
    private RecordValue Write(RecordValue guide)
    {
        CheckNames(library.Faults, plan, guide, "id", "tag", "once", "starts", "steps");
        var id = guide["id"] as IntegerValue ?? throw new ContentException("a guide needs an \"id\", by which it is started and known as done", guide.Line);
        var entries = ItemsOf(guide["steps"] ?? guide).ConvertAll(RecordOf);
        foreach (var entry in entries)
        {
            // All chosen ids must be registered before NewId is first called, or a made id could
            // take one of them. It also lets "next" point to a step further down. With the ids 1
            // and 3 chosen, NewId gives 2, then 4.
            if (entry["id"] is IntegerValue own && (own.Number <= 0 || !ids.Add((int)own.Number)))
                Fault(entry.Line, $"the id {own.Number} can't be used, or is used twice");
        }
        // Runs parallel to entries: the node's id, or 0 for an "if" entry, which makes no node of
        // its own but belongs to the node before it.
        var nodes = entries.ConvertAll(entry => entry["if"] is not null ? 0 : entry["id"] is IntegerValue own ? (int)own.Number : NewId());
        // Without "starts" the guide gets a single start that says nothing, which becomes type 0
        // with one empty port.
        var starts = guide["starts"] is { } given ? ItemsOf(given).ConvertAll(RecordOf) : [new RecordValue(null, [])];

        var triggers = starts.ConvertAll(start => Start(start, entries, nodes));
        List<ContentValue> steps = [], deeds = [];
        for (var i = 0; i < entries.Count; i++)
        {
            if (nodes[i] == 0)
                continue;
            // An entry without "wait" is read by its "do", so one that has neither fails in
            // KindOf, whose message then names all three choices.
            var isStep = entries[i]["wait"] is not null;
            var fields = Node(entries[i], nodes[i], isStep ? "wait" : "do", isStep ? GuideKind.Waits : GuideKind.Deeds, isStep ? "StepNode" : "ExcudeNode");
            // A node has no conditions of its own, unlike a start; i + 1 is where its branches
            // would begin.
            Lead(fields, nodes[i], [], entries, nodes, i + 1);
            (isStep ? steps : deeds).Add(new RecordValue(null, fields));
        }
        return Record(
            ("Guid", id),
            ("Tag", guide["tag"] ?? id),
            ("bRemoveOver", guide["once"] ?? new FlagValue(true)),
            ("vTriggers", List(triggers)),
            ("vExcudes", List(deeds)),
            ("vSteps", List(steps)),
            ("vOperates", List(operates)),
            ("vPorts", List(ports)));
    }

    /// <summary>What a start says of its arguments is what they must be.</summary>
    private ContentValue Start(RecordValue start, List<RecordValue> entries, List<int> nodes)
    {
        var id = NewId();
        var kind = start["on"] is null ? new GuideKind(0, "state") : KindOf(start, "on", GuideKind.Starts);
        var known = kind.Ports.Split(' ');
        var conditions = new List<ContentValue>();
        // A "ports" list replaces the named arguments and is taken in its own order.
        var expected = start["ports"] is { } own ? ItemsOf(own) : known.Select(name => start[name]);
        // Arguments that aren't given get a port too, so that the others keep their places. For
        // OpenUI with only "screen": "Bag" there are three ports, and one condition, on the first.
        var arguments = expected.Select(value => Argument(value, id, conditions)).ToList();
        var fields = new List<ContentField>
        {
            new("Guid", Whole(id)),
            new("type", Whole(kind.Type)),
            new("argvGuids", List(arguments)),
        };
        fields.AddRange(start.Fields.Where(f => !ownNames.Contains(f.Name) && !known.Contains(f.Name)));
        Check("TriggerNode", fields, known);
        Lead(fields, id, conditions, entries, nodes, 0);
        return new RecordValue(null, fields);
    }

    private ContentValue Argument(ContentValue? expected, int node, List<ContentValue> conditions)
    {
        // A variable receives whatever the start brings, so there is nothing to compare and no
        // condition.
        if (VariableOf(expected) is { } variable)
            return variable;
        var port = NewPort(null, null);
        if (expected is not null and not NullValue)
            conditions.Add(Condition(port, expected, node));
        return port;
    }

    private List<ContentField> Node(RecordValue entry, int id, string word, Dictionary<string, GuideKind> kinds, string type)
    {
        var kind = KindOf(entry, word, kinds);
        var named = new HashSet<string>();
        var places = kind.Ports.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var own = new List<ContentValue>();
        // The next place is passed along because a "?" depends on the setting after it.
        for (var i = 0; i < places.Length; i++)
            own.Add(Port(entry, places[i], i + 1 < places.Length ? places[i + 1] : "", named));
        // Free ports come after those of the kind. For a kind given by number, which has no named
        // places, they are the only ones.
        own.AddRange((entry["ports"] is { } free ? ItemsOf(free) : []).Select(value => VariableOf(value) ?? PortOf(value, "")));
        var fields = new List<ContentField>
        {
            new("Guid", Whole(id)),
            new("type", Whole(kind.Type)),
            new("argvGuids", List(own)),
        };
        // Polled kinds get this flag unless the author set it; in that case the author's value is
        // copied with the other fields below.
        if (kind.IsPolled && entry["bAutoSignCheck"] is null)
            fields.Add(new ContentField("bAutoSignCheck", new FlagValue(true)));
        if (entry["fAutoTime"] is not null && entry["bAutoNext"] is null)
            fields.Add(new ContentField("bAutoNext", new FlagValue(true)));
        // Whatever wasn't used up as a port or by this writer is passed on under the name the
        // author gave it.
        fields.AddRange(entry.Fields.Where(f => !ownNames.Contains(f.Name) && !named.Contains(f.Name)));
        Check(type, fields, named);
        return fields;
    }

    private ContentValue Port(RecordValue entry, string place, string next, HashSet<string> named)
    {
        // A default counts as set: in "? framesPerLetter=2" the port is always 1, while in "?
        // picture" it is 1 only if the entry has a picture.
        if (place == "?")
            return NewPort(Whole(Named(next) is var (setting, _, given) && (entry[setting[0]] ?? given) is not null ? 1 : 0), null);
        var (names, form, usual) = Named(place);
        named.UnionWith(names);
        if (names is [var name])
        {
            // Variables are left out, as their text isn't an asset's name. A missing asset is only
            // recorded, and the port is made all the same.
            if (name is "cutscene" or "picture" && entry[name] is TextValue { Text: not ['$', ..] } asset && assets.MissingAsset(asset.Text) is { } missing)
                Fault(asset.Line, missing);
            return VariableOf(entry[name]) ?? PortOf(entry[name] ?? usual, form);
        }
        // A port with both, a text and a number.
        return NewPort(entry[names[1]] ?? usual, entry[names[0]]);
    }

    private static (string[] Names, string Form, ContentValue? Usual) Named(string place)
    {
        // "speed:m=4" gives the name "speed", the form "m" and the number 4;
        // "hole:None|Box|Circel|Diamond=Box" gives the text "Box". Defaults are written as authors
        // would write them, since PortOf converts both alike.
        var (rest, usual) = place.Split('=') is [var before, var after] ? (before, after) : (place, null);
        var (names, form) = rest.Split(':') is [var all, var told] ? (all, told) : (rest, "");
        ContentValue? value = usual is null ? null : int.TryParse(usual, out var number) ? Whole(number) : new TextValue(usual);
        return (names.Split('/'), form, value);
    }

    private ContentValue PortOf(ContentValue? value, string form)
    {
        // The order matters: the special forms must come before the general cases for texts and
        // numbers, which would otherwise store the value unconverted.
        switch (form, value)
        {
            case (_, null or NullValue):
                return NewPort(null, null);
            case ("c", TextValue colour):
                return NewPort(Whole(ColourOf(colour)), null);
            case ("m", IntegerValue or RealValue):
                // Stored in thousandths, so a speed of 4 becomes 4000 and 0.25 becomes 250.
                return NewPort(Whole((int)Math.Round(NumberOf(value) * 1000)), null);
            case ("v", IntegerValue or RealValue):
                // One number scales both directions: 1.5 is 150 hundredths in each half, 150 *
                // 65536 + 150 = 9830550.
                return NewPort(Whole(Packed(NumberOf(value), NumberOf(value))), null);
            case ("v", RecordValue pair):
                // If x or y is missing, the pair itself goes to NumberOf, which throws with the
                // pair's line.
                return NewPort(Whole(Packed(NumberOf(pair["x"] ?? pair), NumberOf(pair["y"] ?? pair))), null);
            case ({ Length: > 1 }, TextValue word):
                // The word's position is its number, so "Box" in "None|Box|Circel|Diamond" is 1,
                // and reordering the words in GuideKind changes what is written. A whole number
                // instead of a word is taken as it is, in a case below.
                var place = Array.IndexOf(form.Split('|'), word.Text);
                return place >= 0 ? NewPort(Whole(place), null) : throw new ContentException($"\"{word.Text}\" isn't one of {form.Replace("|", ", ")}", word.Line);
            case (_, TextValue):
                return NewPort(null, value);
            case (_, IntegerValue or FlagValue):
                return NewPort(value, null);
            default:
                throw new ContentException("a whole number, a text or a flag was expected", value.Line);
        }
    }

    /// <summary>Says where a node leads: by the branches that follow it, and else to the next node.</summary>
    /// <param name="conditions">Must hold for all ways.</param>
    /// <param name="from">The entry after the node.</param>
    private void Lead(List<ContentField> fields, int node, List<ContentValue> conditions, List<RecordValue> entries, List<int> nodes, int from)
    {
        var ways = new List<ContentValue>();
        var at = from;
        // Takes all "if" entries directly after the node; at ends on the next real node or past
        // the last entry.
        for (; at < entries.Count && nodes[at] == 0; at++)
        {
            CheckNames(library.Faults, plan, entries[at], "if", "next");
            var tests = RecordOf(entries[at]["if"]!).Fields.Select(test => Condition(Variable(test.Name, test.Value.Line), test.Value, node));
            ways.Add(Way([.. conditions, .. tests], Goal(entries[at], entries[at].Line)));
        }
        // The node's own "next" wins over the order of entries; 0 means that the guide ends here.
        var next = from > 0 && entries[from - 1]["next"] is not null ? Goal(entries[from - 1], entries[from - 1].Line) : at < nodes.Count ? nodes[at] : 0;
        if (ways.Count == 0 && conditions.Count == 0)
        {
            fields.Add(new ContentField("nextGuid", Whole(next)));
            return;
        }
        // This way has only the shared conditions, so it also holds wherever a branch does and
        // therefore comes after the branches. When the end follows, it is left out.
        if (next != 0)
            ways.Add(Way(conditions, next));
        fields.Add(new ContentField("Ops", List(ways)));
    }

    private ContentValue Way(List<ContentValue> conditions, int next)
    {
        var id = Whole(NewId());
        operates.Add(Record(("Guid", id), ("Vars", List(conditions)), ("NextNode", Whole(next))));
        return id;
    }

    private int Goal(RecordValue entry, int line)
    {
        var goal = entry["next"] is IntegerValue number ? (int)number.Number : throw new ContentException("\"next\" is the id of a step, or 0 for the end", line);
        // 0 is no id but the end, so it isn't looked up.
        if (goal != 0 && !ids.Contains(goal))
            Fault(line, $"there is no step with the id {goal}");
        return goal;
    }

    /// <summary>A value must be equal; <c>{ "&gt;": 3 }</c> compares otherwise.</summary>
    private ContentValue Condition(ContentValue port, ContentValue expected, int node)
    {
        var sign = "=";
        // A record with a single field is split into sign and value: { ">=": 3 } becomes type 3
        // with the value 3, and a plain 3 becomes type 5.
        if (expected is RecordValue { Fields: [var comparison] })
            (sign, expected) = comparison;
        if (!comparisons.TryGetValue(sign, out var type) || expected is not (IntegerValue or TextValue))
            throw new ContentException($"a number or a text was expected, or one of {string.Join(' ', comparisons.Keys)} with it", expected.Line);
        return Record(
            ("type", Whole(type)),
            (expected is TextValue ? "strValue" : "value", expected),
            ("dummys", List([Record(("nodeGuid", Whole(node)), ("argvGuid", port))])));
    }

    private GuideKind KindOf(RecordValue entry, string word, Dictionary<string, GuideKind> kinds) => entry[word] switch
    {
        IntegerValue number => new GuideKind((int)number.Number, ""),
        TextValue name when kinds.TryGetValue(name.Text, out var kind) => kind,
        TextValue name => throw new ContentException($"\"{name.Text}\" isn't one of {string.Join(", ", kinds.Keys)}", name.Line),
        _ => throw new ContentException($"an entry has \"{(word == "do" ? "wait\", \"do\" or \"if" : word)}\"", entry.Line),
    };

    private ContentValue? VariableOf(ContentValue? value) => value is TextValue { Text: ['$', ..] } name ? Variable(name.Text, name.Line) : null;

    private ContentValue Variable(string name, int line)
    {
        if (name is not ['$', _, ..])
            throw new ContentException($"\"{name}\" isn't a variable: their names begin with $", line);
        if (!variables.TryGetValue(name, out var port))
        {
            NewPort(null, null);
            // The port just added is the last one, so the count is its number.
            variables[name] = port = ports.Count;
        }
        return Whole(port);
    }

    private IntegerValue NewPort(ContentValue? number, ContentValue? text)
    {
        var port = Whole(ports.Count + 1);
        var fields = new List<ContentField> { new("guid", port) };
        // Flags are stored as 1 or 0. With neither a number nor a text, the port has just its
        // guid, as for variables and arguments that aren't set.
        if (number is not null)
            fields.Add(new ContentField("value", number is FlagValue flag ? Whole(flag.Flag ? 1 : 0) : number));
        if (text is not null)
            fields.Add(new ContentField("strValue", text));
        if (classes?.Named("ArgvPort") is [var type, ..])
            checker!.RunPlain(type, fields);
        ports.Add(new RecordValue(null, fields));
        return port;
    }

    private int NewId()
    {
        // Add returns false for an id that is taken, so the loop skips those that authors chose.
        while (!ids.Add(++lastId))
        {
        }
        return lastId;
    }

    private static int ColourOf(TextValue colour)
    {
        if (colour.Text is not ['#', .. { Length: 6 or 8 } digits] || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits))
            throw new ContentException("a colour is written as #RRGGBB or #RRGGBBAA", colour.Line);
        // Alpha moves from the end to the front: #131B338C becomes 0x8C131B33, and #3A2A1C, which
        // has none, becomes the opaque 0xFF3A2A1C. The cast keeps the bits, so the result is
        // negative from alpha 80 upwards.
        return (int)(digits.Length == 6 ? bits | 0xFF000000 : bits >> 8 | bits << 24);
    }

    /// <summary>Hundredths, x in the upper half.</summary>
    private static int Packed(double x, double y) => (int)Math.Round(x * 100) << 16 | (int)Math.Round(y * 100) & 0xFFFF;

    private static double NumberOf(ContentValue value) => value switch
    {
        IntegerValue whole => whole.Number,
        RealValue real => real.Number,
        _ => throw new ContentException("a number was expected", value.Line),
    };

    /// <param name="ports">What else authors could write there.</param>
    private void Check(string type, List<ContentField> fields, IEnumerable<string> ports)
    {
        // Does nothing without a class catalog or when it has no class of that name.
        if (classes?.Named(type) is [var found, ..])
            checker!.RunPlain(found, fields, classes.StoredFields(found).Concat(ownNames).Concat(ports));
    }

    private void Fault(int line, string message) => library.Faults.Add(new ContentFault(plan.File, line, message));
}
