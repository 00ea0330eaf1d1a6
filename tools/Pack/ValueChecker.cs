/*
 * Checks the field names, value types and references of content against the class catalog, and
 * hands each mismatch with its line to the fault callback. Run first collects the ids of all
 * objects and components and only then checks fields, because a reference may point forwards.
 * RunPlain checks bare fields against a given class. Both go through CheckFields, CheckValue and
 * CheckClass, which call each other down through lists and nested records, while CheckReference
 * ends a branch. The ids and the plain mode are never reset, so an instance should serve one
 * asset.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>Compares one asset's values with the classes that they will fill.</summary>
internal sealed class ValueChecker(ClassCatalog classes, KnownNames names, Action<int, string> fault)
{
    private const string Engine = "Brimhold.Engine.";

    /// <summary>
    /// For these kinds ClassOf gives no class, so the fields of their records aren't compared with
    /// one.
    /// </summary>
    private static readonly string[] ownForms =
    [
        AssetKinds.Text, AssetKinds.Mesh, AssetKinds.Material, AssetKinds.Font, AssetKinds.Shader,
        AssetKinds.Sound, AssetKinds.Video,
    ];

    /// <summary>
    /// The full class name behind each id in the asset. It stays empty under RunPlain, where local
    /// references therefore pass unchecked.
    /// </summary>
    private readonly Dictionary<int, string> locals = [];
    /// <summary>
    /// Lifts the demand in CheckClass that a class or field be marked.
    /// </summary>
    private bool isPlain;

    public void Run(ContentAsset asset)
    {
        if (asset.Objects is null)
        {
            if (asset.Record is RecordValue record && ClassOf(asset.Kind) is { } type)
                CheckFields(type, record.Fields);
            if (asset.Kind == AssetKinds.Material)
                CheckProperties((asset.Record as RecordValue)?["properties"] as RecordValue);
            return;
        }
        if (asset.Kind == AssetKinds.Template && asset.Objects.Count(o => o.Parent is null) != 1)
            fault(0, "a template needs exactly one object without a parent");
        foreach (var item in asset.Objects)
        {
            // If an id occurs twice, the first entry stays.
            if (item.Id is { } id)
                locals.TryAdd(id, Engine + "GameObject");
            CheckLayer(item);
            foreach (var component in item.Components)
            {
                // A class that the catalog doesn't know gets no entry here; FindClass reports it
                // in the loop below.
                if (component.Id is { } own && classes.Named(component.Class) is [var known, ..])
                    locals.TryAdd(own, known.FullName);
            }
        }
        foreach (var component in asset.Objects.SelectMany(o => o.Components))
        {
            // FindClass has already reported the fault when it returns null, so the fields are
            // just skipped.
            if (FindClass(component.Class, "Component", component.Line) is { } type)
                CheckFields(type, component.Fields);
        }
    }

    /// <summary>
    /// Textures and sprites are checked against the classes of their settings; other kinds must
    /// themselves be names of engine object classes.
    /// </summary>
    private ClassInfo? ClassOf(string kind) => kind switch
    {
        AssetKinds.Texture => classes.Find(Engine + "PictureAsset.Sampling"),
        AssetKinds.Sprite => classes.Find(Engine + "PictureAsset.Cut"),
        _ => ownForms.Contains(kind) ? null : FindClass(kind, "EngineObject", 0),
    };

    /// <summary>What a property is follows from the names of its parts.</summary>
    private void CheckProperties(RecordValue? properties)
    {
        foreach (var (_, value) in properties?.Fields ?? [])
        {
            // The order decides: a record with both texture and r counts as a tiling value, and
            // one with neither, such as x and y, as a Vector4. Properties that aren't records have
            // no parts to check.
            if (value is RecordValue record
                && classes.Find(Engine + (record["texture"] is not null ? "MaterialAsset.TilingValue" : record["r"] is not null ? "Color" : "Vector4")) is { } type)
                CheckFields(type, record.Fields);
        }
    }

    /// <summary>For the program's own data, of which every public field is stored.</summary>
    /// <param name="known">What authors can write there, if that isn't just the class's fields.</param>
    public void RunPlain(ClassInfo type, List<ContentField> fields, IEnumerable<string>? known = null)
    {
        isPlain = true;
        CheckFields(type, fields, known);
    }

    /// <summary>
    /// Takes a short engine name such as Component or, recognised by its dot, a full name. Only
    /// classes that derive from the wanted one compete, so an unrelated class of the same name
    /// doesn't make the name ambiguous.
    /// </summary>
    private ClassInfo? FindClass(string name, string wanted, int line)
    {
        var fullName = wanted.Contains('.') ? wanted : Engine + wanted;
        var fitting = classes.Named(name).Where(c => classes.Is(c, fullName)).ToList();
        switch (fitting)
        {
            case []:
                fault(line, $"there is no class {name} that is a {wanted}{NearNames.After(name, classes.NamesOf(fullName), onlyAlike: true)}");
                return null;
            case [var one]:
                // The abstract class is still returned, so that faults in its fields show up in
                // the same run.
                if (one.IsAbstract)
                    fault(line, $"{name} is abstract: a subclass must be named");
                return one;
            default:
                fault(line, $"{name} may mean {string.Join(" or ", fitting.Select(c => c.FullName))}: the full name is needed");
                return null;
        }
    }

    /// <summary>Layers also have numbers.</summary>
    private void CheckLayer(ContentObject item)
    {
        // Only bare digits count as a number: 8 passes, while -1 is looked up as a name. An empty
        // layer is accepted, and without a Layers class there is nothing to compare with.
        if (item.Layer.Length > 0 && !int.TryParse(item.Layer, NumberStyles.None, CultureInfo.InvariantCulture, out _)
            && classes.Find(Engine + "Layers")?.Constants is { } layers && !layers.Contains(item.Layer))
            fault(item.Line, $"there is no layer \"{item.Layer}\"{NearNames.After(item.Layer, layers)}");
    }

    private void CheckFields(ClassInfo type, List<ContentField> fields, IEnumerable<string>? known = null)
    {
        foreach (var (name, value) in fields)
        {
            var field = classes.FindField(type, name);
            // The known names only feed the suggestion in the message; they don't make a field
            // valid.
            if (field is null)
                fault(value.Line, $"{type.Name} has no field \"{name}\"{NearNames.After(name, known ?? classes.StoredFields(type))}");
            else if (!field.IsStored)
                fault(value.Line, $"{type.Name}.{name} isn't stored: it must be public or marked as stored");
            else
                CheckValue($"{type.Name}.{name}", field.Type, field.IsMarked, value);
            // A text can have the right type and still name an asset or sound that doesn't exist.
            // Empty texts aren't looked up.
            if (value is TextValue { Text.Length: > 0 } text && Missing(field, text.Text) is { } missing)
                fault(value.Line, $"{type.Name}.{name}: {missing}");
        }
    }

    private string? Missing(ClassField? field, string name) =>
        field is { NamesAsset: true } ? names.MissingAsset(name) : field is { NamesSound: true } ? names.MissingSound(name) : null;

    private void CheckValue(string place, FieldType type, bool marked, ContentValue value)
    {
        // Null fits every type, and Unknown stands for a generic parameter whose real type can't
        // be told here.
        if (value is NullValue || type == FieldType.Unknown)
            return;
        if (type.Element is { } element)
        {
            // Items are checked with the element type, so lists in lists work too. They share the
            // field's place in messages, but each fault has the line of its item.
            if (value is ListValue list)
                list.Items.ForEach(item => CheckValue(place, element, marked, item));
            else
                Expected("a list");
            return;
        }
        switch (type.Name)
        {
            case "System.String":
                Expect(value is TextValue, "a text");
                break;
            case "System.Boolean":
                Expect(value is FlagValue or IntegerValue, "true or false");
                break;
            case "System.Char":
                Expect(value is TextValue or IntegerValue, "a character");
                break;
            case "System.Single" or "System.Double":
                Expect(value is IntegerValue or RealValue, "a number");
                break;
            case "System.SByte" or "System.Byte" or "System.Int16" or "System.UInt16" or "System.Int32" or "System.UInt32" or "System.Int64" or "System.UInt64":
                Expect(value is IntegerValue, "a whole number");
                break;
            default:
                // What isn't a basic type must be in the catalog. A type such as System.Int32[,],
                // as TypeReader names arrays of several dimensions, ends in the fault.
                if (classes.Find(type.Name) is { } known)
                    CheckClass(place, known, marked, value, Expect);
                else
                    fault(value.Line, $"{place} isn't stored: {type.Name} can't be");
                break;
        }

        void Expect(bool fits, string what)
        {
            if (!fits)
                Expected(what);
        }

        void Expected(string what) => fault(value.Line, $"{place} needs {what}");
    }

    /// <summary>
    /// The order of the tests matters: enums and engine objects are settled before the test for
    /// marks, which would otherwise reject references to engine classes.
    /// </summary>
    private void CheckClass(string place, ClassInfo type, bool marked, ContentValue value, Action<bool, string> expect)
    {
        if (type.IsEnum)
        {
            if (value is TextValue chosen)
            {
                // A text may combine members: "Left, Right" is tested as Left and as Right,
                // without regard to case. An empty part, as after a trailing comma, is a fault.
                foreach (var name in chosen.Text.Split(',', StringSplitOptions.TrimEntries).Where(n => !type.Constants.Contains(n, StringComparer.OrdinalIgnoreCase)))
                    fault(value.Line, $"{place}: {type.Name} has no member {name}{NearNames.After(name, type.Constants)}");
            }
            else
            {
                expect(value is IntegerValue, $"a member of {type.Name}");
            }
        }
        else if (classes.Is(type, Engine + "EngineObject"))
        {
            CheckReference(place, type, value, expect);
        }
        else if (value is TextValue color && type.FullName is Engine + "Color" or Engine + "Color32")
        {
            // Only text takes this way; a colour written as a record is checked by its fields
            // further down.
            if (ColorForm.Fault(color.Text) is { } wrong)
                fault(value.Line, $"{place}: {wrong}");
        }
        else if (!type.IsValueType && !marked && !isPlain && !classes.IsRecord(type))
        {
            fault(value.Line, $"{place} isn't stored: the class {type.Name} must be marked [Serializable], or the field [Stored]");
        }
        else if (value is RecordValue record)
        {
            // A record may name a subclass of the field's type, and then its fields are checked
            // against that subclass.
            var actual = record.Class is null ? type : FindClass(record.Class, type.FullName, value.Line);
            if (actual is not null)
                CheckFields(actual, record.Fields);
        }
        else
        {
            expect(false, $"a {type.Name}");
        }
    }

    /// <summary>An object stands for its components, and a component for its object.</summary>
    private void CheckReference(string place, ClassInfo wanted, ContentValue value, Action<bool, string> expect)
    {
        // True if the field can hold an object or component at all. For a field of another asset
        // class, such as a material, a known local reference never fits.
        var isObject = wanted.FullName is Engine + "GameObject" or Engine + "EngineObject" || classes.Is(wanted, Engine + "Component");
        switch (value)
        {
            case LocalReference local when locals.TryGetValue(local.Id, out var found):
                // An object fits any such field, and any component fits a field for an object.
                // Between components, the target must derive from the wanted class.
                var fits = classes.Find(found) is not { } type || found == Engine + "GameObject" || wanted.FullName == Engine + "GameObject" || classes.Is(type, wanted.FullName);
                expect(isObject && fits, $"a reference to a {wanted.Name}");
                break;
            case AssetReference asset when names.Assets.TryGetValue(asset.Name, out var named):
                // Several assets may share a name; one that fits is enough.
                expect(named.Exists(a => a.Kind == AssetKinds.Template ? isObject : IsKind(a.Kind, wanted)), $"an asset that is a {wanted.Name}");
                break;
            // A shader's name also stands for its plain material.
            case BuiltInReference builtIn when wanted.FullName is Engine + "Material" or Engine + "Shader" && !names.Assets.ContainsKey(builtIn.Path):
                if (names.Shaders?.MissingShader(builtIn.Path) is { } missing)
                    fault(value.Line, $"{place}: {missing}");
                break;
            // Must stay below the guarded cases: it lets through the references they didn't take,
            // such as a local id without an entry.
            case LocalReference or AssetReference or BuiltInReference:
                break;
            default:
                expect(false, "a reference");
                break;
        }
    }

    /// <summary>
    /// The kind is read as a class name, so a field of a base class also takes assets of a derived
    /// kind.
    /// </summary>
    private bool IsKind(string kind, ClassInfo wanted) => classes.Named(kind).Any(c => classes.Is(c, wanted.FullName));
}
