using System.Globalization;
using System.IO;
using System.Linq;
using System.Text;

namespace Brimhold.Lands;

/// <summary>Writes for the scripts what has a name: <c>require "land"</c>.</summary>
internal static class PlaceNames
{
    /// <summary>Only rivers with more tiles have their names on the map.</summary>
    private const int LongRiver = 120;

    public static readonly (Name Name, string Color)[] Alliances =
    [
        (new("The Beacon League", "烽火同盟", "สหพันธ์ประภา"), "#3F6CA8"),
        (new("The House of the Stag", "雄鹿家族", "ตระกูลกวาง"), "#C8463C"),
        (new("The Free Harbours", "自由港", "เมืองท่าเสรี"), "#E8B95A"),
    ];

    public static void Write(Land land, string folder)
    {
        var text = new StringBuilder();
        text.Append("""
            -- Cities and villages by their group's id on the world map; x and y are the cell on both maps.
            -- Provinces by the id of their area there: the city's group, and the alliance, 0 for none. Rivers where their names may stand, longest first.
            local function place(x, y, kind, level, province, en, cn, th)
                return { x = x, y = y, kind = kind, level = level, province = province, name = { en = en, cn = cn, th = th } }
            end
            local land = { places = {}, provinces = {}, alliances = {}, rivers = {} }
            local p, a = land.places, land.provinces

            """);
        for (var i = 0; i < land.Places.Count; i++)
        {
            var place = land.Places[i];
            if (place.Name.English is null)
                continue;
            var kind = place.Kind.ToString().ToLowerInvariant();
            text.Append(CultureInfo.InvariantCulture, $"p[{i}]=place({place.X},{place.Y},\"{kind}\",{place.Level},{land.ProvinceOf[place.Tile]},{Words(place.Name)})\n");
        }
        for (var i = 1; i < land.Provinces.Count; i++)
            text.Append(CultureInfo.InvariantCulture, $"a[{i}]={{city={land.Provinces[i].City},alliance={land.Provinces[i].Alliance}}}\n");
        foreach (var (name, color) in Alliances)
            text.Append($"land.alliances[#land.alliances+1]={{name={{en=\"{name.English}\",cn=\"{name.Chinese}\",th=\"{name.Thai}\"}},color=\"{color}\"}}\n");
        foreach (var river in land.Rivers.Where(r => r.Tiles.Length > LongRiver).OrderByDescending(r => r.Tiles.Length))
        {
            var middle = river.Tiles[river.Tiles.Length * 2 / 3];
            text.Append($"land.rivers[#land.rivers+1]={{x={middle % Land.Size},y={middle / Land.Size},name={{en=\"{river.Name.English}\",cn=\"{river.Name.Chinese}\",th=\"{river.Name.Thai}\"}}}}\n");
        }
        text.Append("return land\n");
        File.WriteAllText(Path.Combine(folder, "land.lua"), text.ToString());
    }

    private static string Words(Name name) => $"\"{name.English}\",\"{name.Chinese}\",\"{name.Thai}\"";
}
