/*
 * Turns content folders into a list of assets and a list of faults. Read drives it in a fixed
 * order: the plans first, then the buffer files that belong to glTF models, then the files in
 * parallel, and last the links from materials to shaders, which need the finished asset list.
 * Import picks the reader by a file's ending, and Try turns reading errors into faults so that one
 * bad file doesn't stop the others. The parallel step only reads the shared fields, so they must
 * be filled before it starts.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using System.Threading.Tasks;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Release;

namespace Brimhold.Formats.Content;

/// <summary>
/// A content folder as authors keep it, read into assets. Faulty files are left out and reported; the rest is complete.
/// The order follows the files' paths, whatever the file system says.
/// </summary>
public sealed class ContentLibrary
{
    private const string ImportEnding = ".import.json";

    /// <summary>
    /// In order of precedence: PathOf takes the first one that has the file.
    /// </summary>
    private readonly string[] roots;
    private readonly string[] files;
    /// <summary>
    /// The same paths as in files, for quick lookup. The comparison is exact, upper and lower case
    /// included.
    /// </summary>
    private readonly HashSet<string> present;
    /// <summary>
    /// Filled before the parallel step and only read during it, which is why it needs no lock.
    /// </summary>
    private readonly HashSet<string> modelBuffers = [];

    private ContentLibrary(string[] roots)
    {
        this.roots = roots;
        // Each folder's list is sorted by itself, so the joined list must be sorted again. Folders
        // with "b.png" and with "a.png", "b.png" give "a.png", "b.png".
        files = [.. roots.SelectMany(ListFiles).Distinct().Order(StringComparer.Ordinal)];
        present = [.. files];
    }

    public List<ContentAsset> Assets { get; } = [];

    /// <summary>
    /// Faults of the two plans come first, then those of the files in path order.
    /// </summary>
    public List<ContentFault> Faults { get; } = [];

    public BundlePlan Plan { get; } = new();

    /// <summary>null when the folder says nothing about versions and updates.</summary>
    public ReleasePlan? Release { get; private set; }

    /// <param name="folders">Count as one. Where several have a file of the same path, the first one's is taken.</param>
    /// <exception cref="DirectoryNotFoundException">There is no such folder.</exception>
    public static ContentLibrary Read(params string[] folders)
    {
        var library = new ContentLibrary(folders);
        library.ReadPlans();
        library.FindModelBuffers();
        // One slot for each file, written by one thread alone. Joining the slots by index
        // afterwards keeps the path order, whichever thread ends first.
        var read = new (IReadOnlyList<ContentAsset> Assets, List<ContentFault> Faults)[library.files.Length];
        Parallel.For(0, read.Length, i => read[i] = library.ReadFile(library.files[i]));
        foreach (var (assets, faults) in read)
        {
            library.Assets.AddRange(assets);
            library.Faults.AddRange(faults);
        }
        // Must follow the joining: a material's file may come before that of its shader.
        library.LinkShaders();
        return library;
    }

    /// <summary>All files that count as content, relative to the folder and in order.</summary>
    public static IEnumerable<string> ListFiles(string folder) =>
        new DirectoryInfo(folder).EnumerateFiles("*", SearchOption.AllDirectories)
            .Select(f => Path.GetRelativePath(folder, f.FullName).Replace('\\', '/'))
            .Where(f => !f.Split('/').Any(part => part.StartsWith('.')) && !f.EndsWith(".md", StringComparison.OrdinalIgnoreCase))
            .Order(StringComparer.Ordinal);

    private void ReadPlans()
    {
        if (present.Contains(BundlePlan.FileName))
            Try(BundlePlan.FileName, Faults, () =>
            {
                Plan.Read(Bytes(BundlePlan.FileName), files, (line, message) => Faults.Add(new ContentFault(BundlePlan.FileName, line, message)));
            });
        // When reading fails, Release stays null and the fault tells why.
        if (present.Contains(ReleasePlan.FileName))
            Try(ReleasePlan.FileName, Faults, () => Release = ReleasePlan.Read(Bytes(ReleasePlan.FileName)));
    }

    /// <summary>
    /// Must run before the files are read, or a model's buffers would become Text assets too. Only
    /// ".gltf" is searched.
    /// </summary>
    private void FindModelBuffers()
    {
        foreach (var file in files.Where(f => f.EndsWith(".gltf", StringComparison.OrdinalIgnoreCase)))
        {
            try
            {
                // The names in a model are URIs relative to it, while the set holds content paths.
                // In a folder "models", "my%20mesh.bin" becomes "models/my mesh.bin".
                if (TextForm.ReadValue(Bytes(file)) is RecordValue model)
                    modelBuffers.UnionWith(ModelImport.Buffers(model).Select(b => Join(BundlePlan.Above(file), Uri.UnescapeDataString(b))));
            }
            catch (ContentException)
            {
                // Reading the model itself will tell.
            }
        }
    }

    private (IReadOnlyList<ContentAsset>, List<ContentFault>) ReadFile(string file)
    {
        var faults = new List<ContentFault>();
        IReadOnlyList<ContentAsset> assets = [];
        // The spread runs lazy importers to their end inside Try, where their exceptions are
        // caught. If one throws midway, assets stays empty, but faults reported until then are
        // kept.
        Try(file, faults, () => assets = [.. Import(file, faults)]);
        return (assets, faults);
    }

    private static void Try(string file, List<ContentFault> faults, Action read)
    {
        try
        {
            read();
        }
        catch (ContentException e)
        {
            faults.Add(new ContentFault(file, e.Line, e.Message));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            faults.Add(new ContentFault(file, 0, e.Message));
        }
    }

    private IEnumerable<ContentAsset> Import(string file, List<ContentFault> faults)
    {
        // The plans have been read by now, and buffers are loaded along with their model.
        if (file is BundlePlan.FileName or ReleasePlan.FileName || modelBuffers.Contains(file))
            return [];
        // Only for comparing endings. Names are cut from file itself and so keep their case.
        var lower = file.ToLowerInvariant();
        if (lower.EndsWith(ImportEnding, StringComparison.Ordinal))
        {
            // Settings make no asset of their own, as they are read with their picture.
            // "ui/icon.import.json" needs something like "ui/icon.png" in the list.
            if (!Array.Exists(files, f => IsImage(f) && WithoutEnding(f) == file[..^ImportEnding.Length]))
                Fault(0, "there is no picture of this name beside it");
            return [];
        }
        // The double endings must be tested before the switch below, which sees only ".json" and
        // would make them Text.
        if (Ending(".scene.json") is { } scene)
            return [Objects(scene, AssetKinds.Scene)];
        if (Ending(".template.json") is { } template)
            return [Objects(template, AssetKinds.Template)];
        if (Ending(".data.json") is { } data)
            return [Data(data)];
        var name = NameOf(WithoutEnding(file));
        if (IsImage(file))
        {
            var settings = WithoutEnding(file) + ImportEnding;
            // Faults in the settings are reported under the settings file, since their line
            // numbers belong to it.
            return ImageImport.Read(name, file, Bytes(file), settings, ImageSettings(settings, faults), (line, message) => faults.Add(new ContentFault(settings, line, message)));
        }
        // The flag is true for formats that are packed already. Unknown endings become Text, and
        // so does ".mp3", which is not a Sound here.
        return Path.GetExtension(lower) switch
        {
            ".gltf" or ".glb" => ModelImport.Read(name, PathOf(file), file),
            ".ttf" or ".otf" or ".ttc" => [Raw(AssetKinds.Font, compressed: false)],
            ".shader" or ".glsl" => [ReadShader(file)],
            ".wav" => [Raw(AssetKinds.Sound, compressed: false)],
            ".ogg" => [Raw(AssetKinds.Sound, compressed: true)],
            ".mp4" or ".webm" => [Raw(AssetKinds.Video, compressed: true)],
            ".mp3" or ".zip" => [Raw(AssetKinds.Text, compressed: true)],
            _ => [Raw(AssetKinds.Text, compressed: false)],
        };

        void Fault(int line, string message) => faults.Add(new ContentFault(file, line, message));

        // The asset's name when the file has this ending, else null, so that a caller can test and
        // take it in one step.
        string? Ending(string ending) =>
            lower.EndsWith(ending, StringComparison.Ordinal) ? NameOf(file[..^ending.Length]) : null;

        ContentAsset Raw(string kind, bool compressed) =>
            new() { Name = name, Kind = kind, File = file, Data = Bytes(file), Compressed = compressed };

        ContentAsset Objects(string own, string kind) =>
            new() { Name = own, Kind = kind, File = file, Objects = TextForm.ReadObjects(Bytes(file)) };

        ContentAsset Data(string own)
        {
            // The text of "type" becomes the asset's kind, so it can't be left out.
            if (TextForm.ReadValue(Bytes(file)) is not RecordValue record || record["type"] is not TextValue type)
                throw new ContentException("a \"type\" and \"fields\" were expected");
            // Find gives an empty struct when nothing is found; its null Name fails the pattern.
            // Only the first unknown field is reported, and the asset is still made.
            if (record.Fields.Find(f => f.Name is not ("type" or "fields")) is { Name: { } other, Value: var value })
                Fault(value.Line, $"\"{other}\" is unknown here; the asset's own values stand under \"fields\"");
            // Missing "fields" count as an empty record.
            var fields = record["fields"] as RecordValue ?? new RecordValue(null, []);
            return new ContentAsset { Name = own, Kind = type.Text, File = file, Record = fields };
        }
    }

    /// <summary>Shaders are known by the name in their text, which programs and materials use, not by that of their file.</summary>
    private ContentAsset ReadShader(string file)
    {
        var bytes = Bytes(file);
        // The mark is cut from the bytes themselves, so the asset's data begins with the shader's
        // text as well.
        if (bytes.AsSpan().StartsWith("\uFEFF"u8)) // by which editors mark UTF-8
            bytes = bytes[3..];
        foreach (var line in Encoding.UTF8.GetString(bytes).AsSpan().EnumerateLines())
        {
            // The first such line counts. "  #shader Lit/Colour " gives "Lit/Colour"; the 8 is the
            // length of "#shader " with its blank.
            if (line.TrimStart().StartsWith("#shader "))
                return new ContentAsset { Name = line.TrimStart()[8..].Trim().ToString(), Kind = AssetKinds.Shader, File = file, Data = bytes };
        }
        throw new ContentException("a line \"#shader\" with the shader's name was expected");
    }

    /// <summary>A material names its shader as programs do. Where that is one of the content, its bundle must be open for the material.</summary>
    private void LinkShaders()
    {
        var shaders = Assets.Where(a => a.Kind == AssetKinds.Shader).Select(a => a.Name).ToHashSet();
        foreach (var material in Assets.Where(a => a.Kind == AssetKinds.Material))
        {
            var fields = ((RecordValue)material.Record!).Fields;
            // A name that no shader of the content has stays plain text.
            var shader = fields.FindIndex(f => f.Name == "shader" && f.Value is TextValue name && shaders.Contains(name.Text));
            // Replaced in the record's own list, so the asset changes with it. The line is carried
            // over for later messages.
            if (shader >= 0)
                fields[shader] = new ContentField("shader", new AssetReference(((TextValue)fields[shader].Value).Text) { Line = fields[shader].Value.Line });
        }
    }

    /// <returns>null when the picture has none, or none that can be read: it is then used as if it had none.</returns>
    private RecordValue? ImageSettings(string file, List<ContentFault> faults)
    {
        RecordValue? settings = null;
        // Anything but a record is thrown as a fault, which Try records, and settings stays null.
        if (present.Contains(file))
            Try(file, faults, () => settings = TextForm.ReadValue(Bytes(file)) as RecordValue ?? throw new ContentException("{ was expected"));
        return settings;
    }

    /// <summary>Assets are found by their bare name; what comes with the program by its path.</summary>
    private static string NameOf(string path) =>
        path.StartsWith(BundlePlan.BuiltInFolder + "/", StringComparison.Ordinal)
            ? path[(BundlePlan.BuiltInFolder.Length + 1)..]
            : path[(path.LastIndexOf('/') + 1)..];

    /// <summary>
    /// Cuts the last ending only: "a.b.png" gives "a.b". A dot in a folder's name or at the start
    /// of a file's name is no ending, so "v1.2/readme" and "ui/.x" stay whole.
    /// </summary>
    private static string WithoutEnding(string file) =>
        file.LastIndexOf('.') is var dot && dot > file.LastIndexOf('/') + 1 ? file[..dot] : file;

    private static bool IsImage(string file) =>
        Path.GetExtension(file).ToLowerInvariant() is ".png" or ".jpg" or ".jpeg" or ".webp";

    /// <summary>
    /// Without a folder there must be no leading "/", or the path would not match those in files.
    /// </summary>
    private static string Join(string folder, string file) => folder.Length == 0 ? file : $"{folder}/{file}";

    private byte[] Bytes(string file) => File.ReadAllBytes(PathOf(file));

    /// <summary>
    /// A single folder needs no search. With several, each is asked in turn, so the first one's
    /// file wins.
    /// </summary>
    private string PathOf(string file) =>
        roots.Length == 1 ? Path.Combine(roots[0], file) : roots.Select(r => Path.Combine(r, file)).FirstOrDefault(File.Exists) ?? file;
}
