/*
 * Converts an ApplicationConfig to and from a binary stream, and from XML. ToBytes builds a tree
 * of Item and Field for RecordStream to write; FromBytes decodes such a stream into ClassRecord
 * and copies the values by member name, without creating the classes that the stream names. Writer
 * and reader are tied only by these names, so a name changed on one side must change on the other.
 * The helpers Text, Flag, Number and FileOf exist once for binary records and once for XML
 * elements.
 */
using System;
using System.Collections.Generic;
using System.Formats.Nrbf;
using System.IO;
using System.Linq;
using System.Runtime.Serialization;
using System.Xml.Linq;
using Brimhold.Formats;
using Brimhold.Formats.Release;
using static Brimhold.Formats.Release.RecordStream;

namespace Quarn.Modular.Update;

// The forms in which the record travels and is stored.
public partial class ApplicationConfig
{
    /// <summary>
    /// Written along with the class names; FromBytes compares only the root's type name, without
    /// the library.
    /// </summary>
    private const string Library = "Assembly.Framework.Runtime, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
    /// <summary>
    /// Written, and compared with the root on reading; the two names below are only written.
    /// </summary>
    private const string ConfigType = "Quarn.Modular.Update.ApplicationConfig";
    private const string ModuleType = "Quarn.Modular.Update.ResModuleInfo";
    private const string FileType = "Quarn.Modular.Update.AssetItemInfo";

    /// <summary>A few bytes can announce billions of empty places.</summary>
    private const int MostPlaces = 100_000;

    /// <returns>null when the bytes hold no such record</returns>
    public static ApplicationConfig? FromBytes(byte[] bytes)
    {
        try
        {
            return NrbfDecoder.Decode(new MemoryStream(bytes)) is ClassRecord root && root.TypeName.FullName == ConfigType ? Read(root) : null;
        }
        catch (Exception e) when (e is SerializationException or IOException or ArgumentException or InvalidOperationException
            or InvalidCastException or NotSupportedException or FormatException or OverflowException)
        {
            // Damaged bytes and the overlong lists that Items refuses give the same null as a
            // record of another type.
            return null;
        }
    }

    /// <summary>
    /// Texts, numbers and flags convert implicitly to a Field with an empty type. The list must
    /// name its element type, because an empty list couldn't tell it.
    /// </summary>
    public byte[] ToBytes() => new RecordStream(Library).Write(new Item(ConfigType,
        ("appVersion", appVersion), ("appMinVersion", appMinVersion), ("appForceVersion", appForceVersion), ("resVersion", resVersion),
        ("resUrl", resUrl), ("updateDir", updateDir), ("submitStateVer", submitStateVer), ("jumpAppStore", jumpAppStore),
        ("openSubPack", openSubPack), ("startUpdatePackRes", startUpdatePackRes), ("appUrl", appUrl),
        ("resModuleList", new Field(resModuleList.ConvertAll(ToItem), ModuleType))));

    /// <returns>null when there is no such file, or no record in it</returns>
    public static ApplicationConfig? LoadConfigByPath(string path) => File.Exists(path) ? FromBytes(File.ReadAllBytes(path)) : null;

    /// <summary>Replaces the file as a whole.</summary>
    public static void SaveToFile(string path, ApplicationConfig config)
    {
        // Made before the file is touched, so a failure here leaves the old file as it was.
        var bytes = config.ToBytes();
        WholeFile.Write(path, bytes, bytes.Length);
    }

    /// <summary>Turns a record written as XML into the binary form, in place.</summary>
    public static void LoadTxtConfig2Bin(string path)
    {
        // The XML is read completely before the file is replaced. A second run on the same path
        // fails here, as the file is binary by then.
        var root = XElement.Load(path);
        // The comparison includes the namespace, so a root element that has one is refused too.
        if (root.Name != nameof(ApplicationConfig))
            throw new FormatException($"{path} holds no {nameof(ApplicationConfig)}");
        // The XML uses the names of the C# members, while the binary form puts an underscore
        // before those of a module. Elements that are missing give "", false, 0 or null.
        SaveToFile(path, new ApplicationConfig
        {
            appVersion = Text(root, "appVersion"),
            appMinVersion = Text(root, "appMinVersion"),
            appForceVersion = Text(root, "appForceVersion"),
            resVersion = Text(root, "resVersion"),
            resUrl = Text(root, "resUrl"),
            updateDir = Text(root, "updateDir"),
            submitStateVer = Text(root, "submitStateVer"),
            jumpAppStore = Flag(root, "jumpAppStore"),
            openSubPack = Flag(root, "openSubPack"),
            startUpdatePackRes = Flag(root, "startUpdatePackRes"),
            appUrl = Text(root, "appUrl"),
            resModuleList = [.. root.Elements("resModuleList").Elements("ResModuleInfo").Select(module => new ResModuleInfo
            {
                name = Text(module, "name"),
                type = Text(module, "type"),
                bUse = Flag(module, "bUse"),
                bBlock = Flag(module, "bBlock"),
                flag = Number(module, "flag"),
                bZip = Flag(module, "bZip"),
                assetItem = FileOf(module.Element("assetItem")),
                zipItem = FileOf(module.Element("zipItem")),
                zipUpdateItem = FileOf(module.Element("zipUpdateItem")),
            })],
        });
    }

    /// <summary>
    /// ReadModule asks for exactly these names, underscores included.
    /// </summary>
    private static Item ToItem(ResModuleInfo module) => new(ModuleType,
        ("_name", module.name), ("_type", module.type), ("_bUse", module.bUse), ("_bBlock", module.bBlock), ("_flag", module.flag),
        ("_bZip", module.bZip), ("_assetItem", ToField(module.assetItem)), ("_zipItem", ToField(module.zipItem)),
        ("_zipUpdateItem", ToField(module.zipUpdateItem)));

    /// <summary>
    /// A null file still gets its type: with an empty one, WriteHead would declare the field as a
    /// text instead of a class.
    /// </summary>
    private static Field ToField(AssetItemInfo? file) => new(file == null ? null : new Item(FileType,
        ("name", file.name), ("hash", file.hash), ("md5", file.md5), ("size", file.size), ("bZip", file.bZip), ("bAutoToLower", file.bAutoToLower)), FileType);

    /// <summary>
    /// Runs inside the try of FromBytes. The module list is built at once and not lazily, so faults
    /// in a module are caught there as well.
    /// </summary>
    private static ApplicationConfig Read(ClassRecord record) => new()
    {
        appVersion = Text(record, "appVersion"),
        appMinVersion = Text(record, "appMinVersion"),
        appForceVersion = Text(record, "appForceVersion"),
        resVersion = Text(record, "resVersion"),
        resUrl = Text(record, "resUrl"),
        updateDir = Text(record, "updateDir"),
        submitStateVer = Text(record, "submitStateVer"),
        jumpAppStore = Flag(record, "jumpAppStore"),
        openSubPack = Flag(record, "openSubPack"),
        startUpdatePackRes = Flag(record, "startUpdatePackRes"),
        appUrl = Text(record, "appUrl"),
        resModuleList = [.. Items(record, "resModuleList").Select(ReadModule)],
    };

    /// <summary>
    /// The type name of the record isn't checked; members it lacks get empty values.
    /// </summary>
    private static ResModuleInfo ReadModule(ClassRecord record) => new()
    {
        name = Text(record, "_name"),
        type = Text(record, "_type"),
        bUse = Flag(record, "_bUse"),
        bBlock = Flag(record, "_bBlock"),
        flag = Number(record, "_flag"),
        bZip = Flag(record, "_bZip"),
        assetItem = FileOf(record, "_assetItem"),
        zipItem = FileOf(record, "_zipItem"),
        zipUpdateItem = FileOf(record, "_zipUpdateItem"),
    };

    /// <summary>
    /// Gives null when the member is absent or stored as null, so a null written by ToField comes
    /// back as null. An absent bAutoToLower gives false, although a new AssetItemInfo starts with
    /// true.
    /// </summary>
    private static AssetItemInfo? FileOf(ClassRecord owner, string member) =>
        !owner.HasMember(member) || owner.GetClassRecord(member) is not { } record ? null : new AssetItemInfo
        {
            name = Text(record, "name"),
            hash = Text(record, "hash"),
            md5 = Text(record, "md5"),
            size = Number(record, "size"),
            bZip = Number(record, "bZip"),
            bAutoToLower = Flag(record, "bAutoToLower"),
        };

    /// <summary>
    /// Unpacks a serialized List: _items is its inner array, which can have more places than
    /// entries, and _size counts the entries. With 4 places and a _size of 3, Take keeps the first
    /// three, and OfType drops empty places among them.
    /// </summary>
    private static IEnumerable<ClassRecord> Items(ClassRecord owner, string member)
    {
        if (!owner.HasMember(member) || owner.GetClassRecord(member) is not { } list || list.GetArrayRecord("_items") is not SZArrayRecord<SerializationRecord> items)
            return [];
        // Must come before GetArray, which allocates all the announced places at once.
        if (items.Length > MostPlaces)
            throw new FormatException($"{items.Length} places are no list of modules");
        return items.GetArray().Take(Number(list, "_size")).OfType<ClassRecord>();
    }

    /// <summary>
    /// HasMember goes first because the getters throw for an unknown member. A text stored as null
    /// becomes "".
    /// </summary>
    private static string Text(ClassRecord record, string member) => record.HasMember(member) ? record.GetString(member) ?? "" : "";
    private static bool Flag(ClassRecord record, string member) => record.HasMember(member) && record.GetBoolean(member);
    private static int Number(ClassRecord record, string member) => record.HasMember(member) ? record.GetInt32(member) : 0;

    /// <summary>
    /// A missing or empty element gives null, as does one with plain text only; a single child
    /// element is enough for an entry.
    /// </summary>
    private static AssetItemInfo? FileOf(XElement? element) => element is not { HasElements: true } ? null : new AssetItemInfo
    {
        name = Text(element, "name"),
        hash = Text(element, "hash"),
        md5 = Text(element, "md5"),
        size = Number(element, "size"),
        bZip = Number(element, "bZip"),
        bAutoToLower = Flag(element, "bAutoToLower"),
    };

    /// <summary>
    /// Trimming removes the blanks and line breaks that indented XML can put around a text.
    /// </summary>
    private static string Text(XElement element, string name) => ((string?)element.Element(name) ?? "").Trim();
    /// <summary>
    /// Only a missing element gives false. An empty one, or text that is no boolean, throws a
    /// FormatException, and LoadTxtConfig2Bin ends before it writes.
    /// </summary>
    private static bool Flag(XElement element, string name) => (bool?)element.Element(name) ?? false;
    /// <summary>
    /// As with Flag, an element that is there must hold a valid number.
    /// </summary>
    private static int Number(XElement element, string name) => (int?)element.Element(name) ?? 0;
}
