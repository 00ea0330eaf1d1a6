using System;
using System.IO;
using System.Linq;
using System.Text;

namespace Brimhold.Lands;

/// <summary>Writes a template for each model that the hex map shows, and the list by which cells name theirs.</summary>
internal static class Models
{
    /// <summary>Templates of the hex map are named after their models.</summary>
    public const string Prefix = "Hex";

    /// <summary>What grows and stands in the regions' files, each with the material that it wears.</summary>
    private static readonly (string Model, string Material)[] scenery =
    [
        ("OakForest", "WildsThings"), ("OakTrees", "WildsThings"), ("FirForest", "WildsThings"), ("FirTrees", "WildsThings"), ("SnowForest", "WildsThings"), ("SnowTrees", "WildsThings"),
        ("Ridge", "WildsRidges"), ("StoneBridge", "WildsThings"), ("RockSpring", "WildsThings"),
        ("Town1", "WildsThings"), ("Town2", "WildsThings"), ("Town3", "WildsThings"), ("Town4", "WildsThings"), ("Town5", "WildsThings"),
    ];

    public static short NumberOf(string model) => (short)Array.FindIndex(scenery, s => s.Model == model);

    public static void Write(string folder)
    {
        foreach (var (model, material) in scenery)
            WriteTemplate(folder, model, $$"""{ "type": "MeshRenderer", "fields": { "materials": [{ "asset": "{{material}}" }] } }""");
        // Snow lies on them where they stand in the snow.
        foreach (var model in CellThings.All)
        {
            WriteTemplate(folder, model, """
                { "id": 1, "type": "MeshRenderer" },
                      { "type": "LandFormMat", "fields": { "unionItems": [{ "assetName": "WildsThings", "meshRenderer": { "ref": 1 } }] } }
                """);
        }
        var list = new StringBuilder();
        foreach (var (model, number) in CellThings.All.Select((m, i) => (m, i + 1)))
            list.Append(number == 1 ? "" : ",\n").Append($$"""  { "id": {{number}}, "objectType": "Res", "assetInfo": "{{Prefix}}{{model}}" }""");
        File.WriteAllText(Path.Combine(folder, "config", "HexThings.data.json"),
            $$"""{ "type": "MapResData", "fields": { "NewIdx": {{CellThings.All.Length + 1}}, "m_Items": [{{"\n"}}{{list}} ] } }""");
    }

    private static void WriteTemplate(string folder, string model, string renderer) =>
        File.WriteAllText(Path.Combine(folder, $"{Prefix}{model}.template.json"), $$"""
            { "objects": [ { "name": "{{Prefix}}{{model}}", "components": [
              { "type": "Transform" },
              { "type": "MeshFilter", "fields": { "mesh": { "asset": "{{model}}" } } },
              {{renderer}} ] } ] }
            """);
}
