/*
 * Runs the Packer over small content folders and checks what it writes and which faults it
 * reports. The first tests read the packed bundles back: the asset map, the dependencies, the
 * bytes and the signature of the battle rules. The others compare the complete list of faults,
 * sorted on both sides, so neither a missing message nor an extra one passes, while the order of
 * discovery doesn't matter. Tests that expect faults about the classes of components or assets
 * give AppContext.BaseDirectory as the third argument.
 */
using System;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Formats.Bundles;
using Brimhold.Pack;
using Xunit;

namespace Brimhold.Engine.Tests.Assets;

public sealed class PackerTests : IDisposable
{
    private readonly ContentFolder content = new();
    /// <summary>
    /// Lies inside the content folder, so a later run finds earlier output beneath its input and
    /// must not take it for content.
    /// </summary>
    private readonly string output;

    /// <summary>
    /// Set here because a field initializer can't read another instance field; content exists by
    /// the time the body runs.
    /// </summary>
    public PackerTests() => output = content.Path + "/.packed";

    public void Dispose() => content.Dispose();

    [Fact]
    public void TheClientFindsEveryAssetAndWhatItsBundleNeeds()
    {
        using var stage = new Stage();
        // A folder's entry is either just a bundle name or an object with variant and pack.
        // Folders without an entry get a bundle of their own name in small letters, as Units
        // becomes units.bundle.
        content.Write("bundles.json", """
            { "config/log": "config/logconfig.bundle", "words/en": { "bundle": "words.bundle", "variant": "en", "pack": "localize-en" },
              "words/fr": { "bundle": "words.bundle", "variant": "fr", "pack": "localize-fr" } }
            """);
        content.Write("config/log/LogConfig.xml", "<log/>");
        content.Write("words/en/Hello.txt", "hello");
        content.Write("words/fr/Hello.txt", "bonjour");
        // Starts a chain over three bundles: Rules needs Door in town, and Door needs Hello in
        // words.
        content.Write("Units/Rules.data.json", """{ "type": "ContentRules", "fields": { "door": { "asset": "Door" } } }""");
        content.Write("town/Door.template.json", """
            { "objects": [ { "name": "Door", "components": [ { "type": "ContentWords", "fields": { "text": { "asset": "Hello" } } } ] } ] }
            """);
        content.Write("builtin/ORNSDK/conf.toml.txt", "a = 1");
        content.Write("builtin/GameGenParamConfig.data.json", """{ "type": "ContentRules" }""");

        content.Write("builtin/Launch.scene.json", """{ "objects": [ { "id": 1, "name": "Start", "components": [ { "type": "Transform" }, { "type": "ContentProbe" } ] } ] }""");

        var result = Packer.Run(content.Path, output, AppContext.BaseDirectory);

        Assert.Empty(result.Faults);
        var map = Open("config/resbundle.bundle").Load<TextAsset>("resBundle")!.Text.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        // A line holds name, bundle, name and pack. Hello stands there once although it has two
        // variants, with the pack of the first, and the assets under builtin don't appear.
        Assert.Equal(["Door|town.bundle|Door|", "Hello|words.bundle|Hello|localize-en", "LogConfig|config/logconfig.bundle|LogConfig|", "Rules|units.bundle|Rules|"], map.Order());
        var lists = Open("streamingassets.bundle");
        // The manifest is stored twice, as an asset and as JSON text, and both must say the same.
        foreach (var manifest in (BundleManifest[])[lists.Load<BundleManifest>("AssetBundleManifest")!, JsonMap.FromJson<BundleManifest>(lists.Load<TextAsset>("StreamingAssets")!.Text)])
        {
            Assert.Equal(["config/logconfig.bundle", "town.bundle", "units.bundle", "words.bundle.en", "words.bundle.fr"], manifest.AllBundles);
            // units.bundle names town directly and words only by way of town, so dependencies are
            // followed to the end. They are given without a variant, whereas AllBundles lists each
            // variant by itself.
            Assert.Equal(["town.bundle", "words.bundle"], manifest.DependenciesOf("units.bundle"));
            Assert.Empty(manifest.DependenciesOf("words.bundle.fr"));
        }
        Assert.Equal("bonjour", Open("words.bundle.fr").Load<TextAsset>("Hello")!.Text);

        // From here on the running engine reads the packed output; BuiltIn and the scene below
        // depend on it.
        Folders.Use(stage.DataFolder, output);
        Assert.Equal("a = 1", BuiltIn.Load<TextAsset>("ORNSDK/conf.toml")!.Text);
        Assert.Equal("conf.toml", Assert.Single(BuiltIn.LoadTexts("ORNSDK")).Name);
        Assert.NotNull(BuiltIn.Load<ContentRules>("GameGenParamConfig"));
        // Neither the path nor the type fits: the file lies under ORNSDK and is a text.
        Assert.Null(BuiltIn.Load<ContentRules>("conf.toml"));
        var launch = SceneManager.LoadAsync("Launch")!;
        // The load goes on over several steps of the stage, so the object may be looked for only
        // after IsDone.
        stage.Until(() => launch.IsDone);
        // The scene states no fields, so the probe wakes with its initial count of 1.
        Assert.Equal("awake after loaded with 1;", GameObject.Find("Start")!.GetComponent<ContentProbe>()!.Order);
    }

    [Fact]
    public void TheSameContentGivesTheSameBytesAndUnchangedContentIsLeftAlone()
    {
        content.Write("a/One.txt", string.Concat(Enumerable.Repeat("words ", 100)));
        content.Write("b/Two.template.json", """{ "objects": [ { "id": 1, "name": "Two", "components": [ { "type": "Transform", "fields": { "localScale": { "x": 2 } } } ] } ] }""");
        // Its reference leads nowhere, which gives the later runs a fault to repeat.
        content.Write("b/Lost.data.json", """{ "type": "ContentRules", "fields": { "door": { "asset": "Nowhere" } } }""");
        // Another path of another depth, so that bytes which depend on the place of the output
        // would differ.
        var elsewhere = Path.Combine(output, "other/again");
        var first = Packer.Run(content.Path, Path.Combine(output, "first"), null);
        Packer.Run(content.Path, elsewhere, null);

        var files = Directory.GetFiles(elsewhere, "*", SearchOption.AllDirectories);
        Assert.Equal(4, files.Length);
        foreach (var file in files)
            Assert.Equal(File.ReadAllBytes(file), File.ReadAllBytes(Path.Combine(output, "first", Path.GetRelativePath(elsewhere, file))));

        // Nothing has changed since the last run into this folder. Skipping the work must not hide
        // the faults, so they are the same as at first.
        var second = Packer.Run(content.Path, elsewhere, null);
        Assert.True(second.UpToDate && !first.UpToDate);
        Assert.Equal(first.Faults, second.Faults);

        // This was the only file of folder a, so its old bundle has to go as well.
        File.Delete(Path.Combine(content.Path, "a/One.txt"));
        Assert.False(Packer.Run(content.Path, elsewhere, null).UpToDate);
        Assert.False(File.Exists(Path.Combine(elsewhere, "Android/a.bundle")));
        // With the output gone there is nothing to be up to date with, and the next run has to
        // write everything again.
        Directory.Delete(elsewhere, true);
        content.Write("a/One.txt", "back");
        File.Delete(Path.Combine(content.Path, "b/Lost.data.json"));
        Assert.False(Packer.Run(content.Path, elsewhere, null).UpToDate);
        Assert.True(File.Exists(Path.Combine(elsewhere, "Android/a.bundle")));
    }

    [Fact]
    public void ChangedBattleRulesHaveAnotherSignatureUnlessItsAuthorGivesOne()
    {
        // The key "Heroes" is matched to config/Heroes.json; the signature depends on the files
        // named here.
        const string Settings = """{ "type": "BattleConfigPathCollect", "fields": { "ConfigFilePaths": { "_keys": ["Heroes"], "_values": ["heroes.json"] } } }""";
        content.Write("builtin/Battle.data.json", Settings);
        // The replacement puts a signature before the paths, which the packer must then leave as
        // it is.
        content.Write("builtin/Own.data.json", Settings.Replace("{ \"ConfigFilePaths", "{ \"ConfigSignature\": \"own\", \"ConfigFilePaths"));
        content.Write("config/Other.json", "[]");
        // Three changes in turn, each packed and read back. Select is lazy, so it is ToArray that
        // makes the runs happen, in this order.
        var signatures = new[] { ("Heroes", "[1]"), ("Other", "[1]"), ("Heroes", "[2]") }.Select(change =>
        {
            content.Write($"config/{change.Item1}.json", change.Item2);
            Packer.Run(content.Path, output, null);
            // Closed at the end of each round, before the next run writes the same file again.
            using var file = BundleFile.Open(output + "/builtin.bundle");
            Assert.Contains("own", Encoding.UTF8.GetString(file.Read(file.Entries.Single(e => e.Name == "Own"))));
            // The bytes of the whole entry are compared, not the signature alone.
            return Convert.ToHexString(file.Read(file.Entries.Single(e => e.Name == "Battle")));
        }).ToArray();
        // Other.json went from [] to [1] between these two, but the settings don't name it, so
        // nothing may change.
        Assert.Equal(signatures[0], signatures[1]);
        Assert.NotEqual(signatures[0], signatures[2]);
    }

    [Fact]
    public void FaultsAreToldWithTheirFileAndLine()
    {
        // The same name twice, in different folders and with different extensions, still clashes,
        // because assets are found by name alone.
        content.Write("a/Same.txt", "");
        content.Write("b/Same.bytes", "");
        content.Write("a/picture.png", ContentFolder.Png(1, 1));
        content.Write("a/Unit.template.json", """
            { "objects": [ { "id": 1, "name": "Unit", "components": [
              { "type": "Nobody" },
              { "type": "ContentProbe", "fields": {
                "count": 1.5,
                "wrong": 1,
                "ignored": 1,
                "mode": "Third",
                "data": { "asset": "picture" },
                "child": { "asset": "Nowhere" },
                "parts": [ { "$type": "ContentRules" }, { "label": "x" } ],
                "next": { "ref": 9 },
                "signs": { "_keys": ["a"], "_values": [{ "ref": 1 }] }, "tint": "#fff", "hidden": 2, "label": null } } ] } ] }
            """);

        var faults = Packer.Run(content.Path, output, AppContext.BaseDirectory).Faults;

        string[] expected =
        [
            "b/Same.bytes: \"Same\" is also the name of a/Same.txt",
            "a/Unit.template.json(9): there is no asset \"Nowhere\"",
            "a/Unit.template.json(2): there is no class Nobody that is a Component",
            "a/Unit.template.json(4): ContentProbe.count needs a whole number",
            "a/Unit.template.json(5): ContentProbe has no field \"wrong\"; there are child, count, data, hidden, label, mode, next, parts, signs, tint",
            "a/Unit.template.json(6): ContentProbe.ignored isn't stored: it must be public or marked as stored",
            "a/Unit.template.json(7): ContentProbe.mode: Mode has no member Third; there are First, Second",
            "a/Unit.template.json(8): ContentProbe.data needs an asset that is a ContentRules",
            "a/Unit.template.json(10): there is no class ContentRules that is a Brimhold.Engine.Tests.Assets.ContentProbe.Part",
            "a/Unit.template.json(10): Part has no field \"label\"; there is name",
            "a/Unit.template.json(11): nothing in this file has the id 9",
        ];
        Assert.Equal(expected.Order(), faults.Order());
    }

    /// <summary>What would only be missed in the running game.</summary>
    [Fact]
    public void MisspeltNamesAndScriptsThatCantBeReadAreTold()
    {
        // Doubles the only primitive, so the mesh has two parts and needs two materials.
        content.Write("a/Hall.gltf", ContentFolder.Triangle.Replace("{ \"attributes\": { \"POSITION\": 0 } }", "{ \"attributes\": { \"POSITION\": 0 } }, { \"attributes\": { \"POSITION\": 0 } }"));
        content.Write("a/mill.lua", "local a = 1\n\nif a do end");
        // The words after "require" in comments and inside the string don't count, and a name put
        // together at run time can't be checked. Only "mil" is reported, with the close name of a
        // real script.
        content.Write("a/miller.lua", """
            --[[ require "cart" ]] local name = "require 'oven'" -- require "sack"
            local grain = require("mill_" .. name)
            local mill, pb = require "mil", require("pb")
            """);
        // The folder a has no entry in bundles.json, so this scene lands in a bundle where the
        // game doesn't look. Mill below shows the right way.
        content.Write("a/Yard.scene.json", """{ "objects": [] }""");
        content.Write("bundles.json", """{ "mill": "scene/dynamicload/Mill.bundle" }""");
        content.Write("mill/Mill.scene.json", """{ "objects": [] }""");
        content.Write("mill/MillCellar.scene.json", """{ "objects": [] }"""); // scripts add it to the other
        // A byte order mark before the first word is no syntax error.
        content.Write("mill/marked.lua", "\uFEFFreturn 1");
        content.Write("a/Sack.data.json", """
            { "type": "SoundBank", "fields": {
              "events": []
              "switches": [] } }
            """);
        // Gives the one known sound event, against which the misspelt "Non" further down is held.
        content.Write("a/Bells.data.json", """{ "type": "SoundBank", "fields": { "events": [{ "name": "Noon" }] } }""");
        // 1e999 is beyond the range of a double and would be read as infinity.
        content.Write("a/Tale.guide.json", "\uFEFF" + """
            { "id": 1, "steps": [
              { "wait": 5001, "fAutoTime": 1e999 }] }
            """);
        // One material stands against the two parts of Hall. The other three faults are near
        // misses, each answered with the closest name and not the whole list.
        content.Write("a/Tower.template.json", """
            { "objects": [ { "name": "Tower", "components": [
              { "type": "MeshFilter", "fields": { "mesh": { "asset": "Hall" } } },
              { "type": "MeshRenderer", "fields": { "materials": [{ "builtin": "Lit/Colour" }] } },
              { "type": "AmbientSound", "fields": {
                "eventName": "Non",
                "fadOut": 3 } },
              { "type": "MeshFiltr" } ] } ] }
            """);
        string[] expected =
        [
            "a/mill.lua(3): 'then' expected near 'do'",
            "a/miller.lua(3): there is no script \"mil\"; there is mill",
            "a/Yard.scene.json: the game looks for this scene in another bundle: bundles.json needs \"a\": \"scene/dynamicload/Yard.bundle\"",
            "a/Tale.guide.json(2): a number without an end can't stand here",
            "a/Sack.data.json(3): a comma or a closing bracket is missing after fields.events",
            "a/Tower.template.json(3): the mesh \"Hall\" has 2 parts with a material each, but its MeshRenderer has only 1",
            "a/Tower.template.json(5): AmbientSound.eventName: there is no sound event \"Non\"; there is Noon",
            "a/Tower.template.json(6): AmbientSound has no field \"fadOut\"; there is fadeOut",
            "a/Tower.template.json(7): there is no class MeshFiltr that is a Component; there is MeshFilter",
        ];
        Assert.Equal(expected.Order(), Packer.Run(content.Path, output, AppContext.BaseDirectory).Faults.Order());
    }

    /// <summary>What the client's classes don't say: shaders, and names that one part of a file has from another.</summary>
    [Fact]
    public void NamesThatOnlyTheRunningGameWouldMissAreTold()
    {
        // "hal" is no folder, and "packs" is a misspelt setting; the entry for hall still gives
        // its bundle.
        content.Write("bundles.json", """
            { "hal": "hall.bundle",
              "hall": { "bundle": "hall.bundle", "packs": "later" } }
            """);
        content.Write("hall/Own.shader", "\uFEFF" + """
            #shader Hall/Own
            /* as in
            # Notes */
            #property _Tone color 1 1 1 1
            #pass UniversalForward
            #dept test always
            #include lighting
            #ifdef _GLOW
            uniform vec4 _Reach, _Depths[4];
            #endif
            """);
        // "_Tone", "_Reach" and "_Depths" are declared in the shader above; "_SunShadowMap" isn't
        // written there and must pass all the same.
        content.Write("hall/Wall.data.json", """
            { "type": "Material", "kind": 1, "fields": { "shader": "Hall/Own", "queue": 3000, "properties": {
              "_Tone": "red", "_Reach": 1, "_Depths": [1, 2], "_SunShadowMap": { "builtin": "White" },
              "_Ton": "red" } } }
            """);
        // "_MainTex_ST" passes; only "_Colr" is a fault.
        content.Write("hall/Roof.data.json", """
            { "type": "Material", "fields": { "shader": "Lit/Colour", "properties": { "_MainTex_ST": { "x": 2 },
              "_Colr": 1 } } }
            """);
        // Without a known shader there is nothing to hold "_Any" against, so only the shader's
        // name is reported, with both names that are equally close.
        content.Write("hall/Door.data.json", """{ "type": "Material", "fields": { "shader": "Lit/Color", "properties": { "_Any": 1 } } }""");
        content.Write("hall/Table.template.json", """
            { "objects": [ { "name": "Table", "components": [ { "type": "MeshRenderer", "fields": {
              "materials": [{ "builtin": "Lit/Coulour" }, { "builtin": "Hall/Own" }] } } ] } ] }
            """);
        // Names put together with ".." aren't checked, nor is their first piece taken for a name.
        // "Speed", the call in the comment and the one on UserDataManager raise nothing either,
        // which leaves "_Ton" and "_Cutof".
        content.Write("hall/lamps.lua", """
            local lamp, name = ..., "_Gl" .. "ow"
            lamp:SetColor("_Ton", 1) lamp:SetFloat("Speed", 2) lamp:SetFloat(name, 1) lamp:SetFloat("_Gl" .. "ow", 1)
            cs.Shader.SetGlobalFloat("_Cutof", lamp:GetFloat "_Reach") -- lamp:SetFloat("_None", 1)
            cs.UserDataManager.SetInt("_None", 1)
            """);
        // Conditions must name a parameter and transitions a state of the same file; both are a
        // letter off here.
        content.Write("hall/Moves.data.json", """
            { "type": "AnimatorController", "fields": { "parameters": [{ "name": "Pace", "kind": "Float" }], "layers": [
              { "states": [{ "name": "Rest" }, { "name": "Stride" }], "transitions": [
                { "to": "Rest", "conditions": [{ "parameter": "Pase" }] },
                { "from": "Strid", "to": "Rest" } ] } ] } }
            """);
        content.Write("hall/Small.png", ContentFolder.Png(2, 2));
        content.Write("hall/Wide.png", ContentFolder.Png(4, 2));
        // The first slice sets the size that the others are measured by.
        content.Write("hall/Tiles.data.json", """{ "type": "TextureArray", "fields": { "slices": [{ "asset": "Small" }, { "asset": "Wide" }] } }""");
        string[] expected =
        [
            "bundles.json(1): there is no folder \"hal\" with content; there is hall",
            "bundles.json(2): \"packs\" is unknown here; there can be bundle, variant, pack",
            "hall/Own.shader(6): no shader has a line \"#dept\"; there is depth",
            "hall/Wall.data.json(1): \"kind\" is unknown here; the asset's own values stand under \"fields\"",
            "hall/Wall.data.json(1): Material has no field \"queue\"; there is renderQueue",
            "hall/Wall.data.json(3): the shader \"Hall/Own\" has no property \"_Ton\"; there is _Tone",
            "hall/Roof.data.json(2): the shader \"Lit/Colour\" has no property \"_Colr\"; there is _Color",
            "hall/Door.data.json(1): there is no shader \"Lit/Color\"; there are Lit/Colour, Unlit/Color",
            "hall/Table.template.json(2): MeshRenderer.materials: there is no shader \"Lit/Coulour\"; there is Lit/Colour",
            "hall/lamps.lua(2): no shader has a property \"_Ton\"; there is _Tone",
            "hall/lamps.lua(3): no shader has a property \"_Cutof\"; there is _Cutoff",
            "hall/Moves.data.json(3): there is no parameter \"Pase\"; there is Pace",
            "hall/Moves.data.json(4): there is no state \"Strid\"; there is Stride",
            "hall/Tiles.data.json(1): \"Wide\" has 4 x 2 pixels, but \"Small\" 2 x 2",
        ];
        Assert.Equal(expected.Order(), Packer.Run(content.Path, output, AppContext.BaseDirectory).Faults.Order());
    }

    [Fact]
    public void MisspeltLooksAndPicturesAreTold()
    {
        // Four digits, a trailing space after "red" and a layer given as a number are all
        // accepted; five digits and "Bulding" aren't.
        content.Write("a/Sign.template.json", """
            { "objects": [
              { "id": 1, "name": "Sign", "layer": "Building", "components": [ { "type": "ContentProbe", "fields": { "tint": "#FFF8" } } ] },
              { "parent": 1, "name": "Post", "layer": 40, "components": [ { "type": "ContentProbe", "fields": { "tint": "red " } } ] },
              { "parent": 1, "name": "Board", "layer": "Bulding", "components": [ { "type": "ContentProbe", "fields": {
                "tint": "#FFFF8" } } ] } ] }
            """);
        content.Write("a/Wood.data.json", """{ "type": "Material", "fields": { "shader": "Lit/Colour", "properties": { "_Color": "gren" } } }""");
        // The message lists w, x, y and z, yet r and g are accepted too, as Leaf on the next line
        // shows.
        content.Write("a/Bark.data.json", """{ "type": "Material", "fields": { "shader": "Lit/Colour", "properties": { "_Color": { "red": 1 } } } }""");
        content.Write("a/Leaf.data.json", """{ "type": "Material", "fields": { "shader": "Lit/Colour", "properties": { "_Color": { "r": 0.2, "g": 1 } } } }""");
        content.Write("a/Icons.png", ContentFolder.Png(4, 2));
        // "CLAMP" passes in capitals. Left begins at -1 but still covers column 0, so it passes;
        // Right begins at 4, where a picture of 4 pixels has already ended.
        content.Write("a/Icons.import.json", """
            { "filtr": "linear", "wrap": "CLAMP",
              "mips": "no", "sprites": [
              { "name": "Left", "rect": { "x": -1, "y": 0, "width": 2, "height": 2 } },
              { "name": "Right", "rect": { "x": 4, "y": 0, "width": 2, "height": 2 } } ] }
            """);
        content.Write("a/Plain.png", ContentFolder.Png(1, 1));
        content.Write("a/Plain.import.json", "{ \"wrap\": \"clamp\"\n \"mips\": true }");
        content.Write("a/Bare.png", ContentFolder.Png(1, 1));
        content.Write("a/Bare.import.json", """{ "sprites": { "name": "Left" } }""");
        string[] expected =
        [
            "a/Sign.template.json(4): there is no layer \"Bulding\"; there is Building",
            "a/Sign.template.json(5): ContentProbe.tint: \"#FFFF8\" is no colour",
            "a/Wood.data.json(1): _Color: \"gren\" is no colour; there are green, grey",
            "a/Bark.data.json(1): Vector4 has no field \"red\"; there are w, x, y, z",
            "a/Bare.import.json(1): \"sprites\" needs a list",
            "a/Icons.import.json(1): \"filtr\" is no setting of a picture; there is filter",
            "a/Icons.import.json(2): Sampling.mips needs true or false",
            "a/Icons.import.json(4): \"Right\" lies outside its picture, which has 4 x 2 pixels",
            "a/Plain.import.json(2): a comma or a closing bracket is missing after wrap",
        ];
        Assert.Equal(expected.Order(), Packer.Run(content.Path, output, AppContext.BaseDirectory).Faults.Order());
    }

    /// <summary>In the game they have other names, and a fault only means that nobody fights.</summary>
    [Fact]
    public void FaultsInTheRulesOfTheFightAreToldByTheirAuthorsFiles()
    {
        // Each key is the name of a file in config/battleconfig, each value the path it has in the
        // game. People and Deeds are thus checked as heroes and skills.
        const string Settings = """
            { "type": "BattleConfigPathCollect", "fields": { "ConfigFilePaths": {
              "_keys": ["People", "Deeds", "Towers"],
              "_values": ["rules/heroes.json", "rules/skills.json", "own/towers.json"] } } }
            """;
        content.Write("builtin/Battle.data.json", Settings);
        // Isn't JSON at all, and still no fault: its path isn't under "rules".
        content.Write("config/battleconfig/Towers.json", "up to the game's own engine");
        // All of this can be read.
        content.Write("config/battleconfig/Deeds.json", "\uFEFF" + """[ { "Id": 1, "shape": "RAY", "range": "3", "burn": null, "stun": "" }, /* as in */ { "id": 2, "shape": 1 } ]""");
        content.Write("config/battleconfig/People.json", """[ { "id": 1, "attack": 1, "skills": [2] } ]""");
        // Without arguments it demands that there are no faults.
        Expect();

        content.Write("config/battleconfig/Deeds.json", """
            [ { "id": 1, "shape": "rai" },
              { "id": 12, "range": 1.5 } ]
            """);
        // Skills 1 and 12 have faults of their own but still count as present, so hero 2 is told
        // only about 13. Hero 3 gives a number where a list is needed.
        content.Write("config/battleconfig/People.json", """
            [ { "id": 1, "attack": 1,
                "helth": 90 },
              { "id": 2, "attack": 1, "skills": [13] },
              { "id": 3, "attack": 1, "skills": 12 } ]
            """);
        Expect(
            "config/battleconfig/Deeds.json(1): SkillRule.shape: SkillShape has no member rai; there is ray",
            "config/battleconfig/Deeds.json(2): SkillRule.range needs a whole number",
            "config/battleconfig/People.json(2): HeroRule has no field \"helth\"; there is health",
            "config/battleconfig/People.json(3): hero 2: there is no skill 13; there are 1, 12",
            "config/battleconfig/People.json(4): HeroRule.skills needs a list of whole numbers");

        // Where the skills can't be read, it isn't the heroes' fault.
        content.Write("config/battleconfig/Deeds.json", "[\n{ \"id\": 1 }\n{ \"id\": 2 } ]");
        content.Write("config/battleconfig/People.json", """[ { "id": 1, "attack": 1 } ]""");
        Expect("config/battleconfig/Deeds.json(3): a comma or a closing bracket is missing after [0]");

        // Deeds.json is still broken from the step before, but the settings no longer name it, so
        // only the wrong key is reported.
        content.Write("builtin/Battle.data.json", Settings.Replace("Deeds", "Deds"));
        Expect("builtin/Battle.data.json(2): there is no file \"Deds\" in config/battleconfig.bundle; there is Deeds");
        // The key is right again and the path wrong, so the skills are missing beside heroes.json.
        content.Write("builtin/Battle.data.json", Settings.Replace("skills.json", "skils.json"));
        Expect("builtin/Battle.data.json(1): \"rules\" needs both heroes.json and skills.json");

        // Packs again on each call, so it judges the files as they stand at that point of the
        // test.
        void Expect(params string[] faults) => Assert.Equal(faults.Order(), Packer.Run(content.Path, output, null).Faults.Order());
    }

    /// <summary>
    /// Bundles are written to the folder Android within the output; a variant is part of the file
    /// name, as in "words.bundle.fr".
    /// </summary>
    private Bundle Open(string name) => Bundle.Open(Path.Combine(output, "Android", name))!;
}

/// <summary>
/// Lets a template refer to a text, which makes the bundle of Door depend on the one with the
/// words.
/// </summary>
public sealed class ContentWords : Component
{
    public TextAsset? text;
}
