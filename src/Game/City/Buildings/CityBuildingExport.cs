/*
 * Turns the direct children of an object that carry a CityBuildingEntity into plain records of
 * name, rounded local position and sort number. GetChildBuildingsInfo filters and orders them; the
 * static helpers read numbers from names and round, and keep no state.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Game.City;

[Serializable]
public class BuildingInfo
{
    public string nodeName = "";
    public string prefabName = "";
    public Vector3 localPosition;
    public int sortOrder;
}

[Serializable]
public class NPCPointInfo
{
    public string npcName = "";
    public Vector3 position;
    public Vector3 forward;
}

/// <summary>Lists the buildings right below an object, for tables that are made from scenes.</summary>
public class CityBuildingExport : Behaviour
{
    private const int PlaceDigits = 3;

    public bool includeHeader;
    public string separator = "\t";
    public bool onlyNumericNodes = true;
    public bool sortByNodeName = true;
    public List<BuildingInfo> exportedBuildings = [];

    /// <param name="onlyNumeric">Only those whose name is a number.</param>
    /// <param name="sorted">By the number that a name begins with, then by name.</param>
    public List<BuildingInfo> GetChildBuildingsInfo(bool onlyNumeric, bool sorted)
    {
        var found = new List<BuildingInfo>();
        foreach (var child in Transform)
        {
            // Grandchildren aren't visited, and a child without the building component is left out
            // whatever its name.
            if ((onlyNumeric && !IsNumericNodeName(child.Name)) || !child.GameObject.GetComponent<CityBuildingEntity>())
                continue;
            found.Add(new BuildingInfo
            {
                nodeName = child.Name,
                prefabName = child.Name,
                localPosition = Vector3RoundToSignificantDigits(child.LocalPosition, PlaceDigits),
                sortOrder = GetSortOrderFromName(child.Name),
            });
        }
        // Numbers are compared as numbers, so "2" comes before "10"; names without one come last.
        return sorted ? [.. found.OrderBy(b => b.sortOrder).ThenBy(b => b.nodeName, StringComparer.CurrentCulture)] : found;
    }

    /// <summary>
    /// The check for empty is needed because All is true for an empty string. "-1" and "1.5" don't
    /// count as numbers.
    /// </summary>
    public static bool IsNumericNodeName(string? name) => !string.IsNullOrEmpty(name) && name.All(char.IsAsciiDigit);

    /// <returns><see cref="int.MaxValue"/> for a name that begins with no number or too large a one.</returns>
    public static int GetSortOrderFromName(string? name)
    {
        // "12_a" is cut to "12" and gives 12. "abc" is cut to nothing, and null is an empty span;
        // neither can be parsed.
        var text = name.AsSpan();
        var end = text.IndexOfAnyExceptInRange('0', '9');
        return int.TryParse(end < 0 ? text : text[..end], NumberStyles.None, CultureInfo.InvariantCulture, out var order) ? order : int.MaxValue;
    }

    public static float RoundToSignificantDigits(float value, int significantDigits)
    {
        // Zero has no logarithm to scale by.
        if (value == 0)
            return 0;
        // Moves the wanted digits before the decimal point. With 3 digits, 0.012345 has scale
        // 10000, becomes 123 and returns as 0.0123; 12345 has scale 0.01 and returns as 12300.
        var scale = Math.Pow(10, significantDigits - Math.Floor(Math.Log10(Math.Abs(value))) - 1);
        return (float)(Math.Round(value * scale) / scale);
    }

    /// <summary>
    /// Each axis is rounded by its own size, so a large x can lose its fraction while a small z
    /// keeps several decimals.
    /// </summary>
    public static Vector3 Vector3RoundToSignificantDigits(Vector3 value, int significantDigits) => new(
        RoundToSignificantDigits(value.x, significantDigits),
        RoundToSignificantDigits(value.y, significantDigits),
        RoundToSignificantDigits(value.z, significantDigits));
}
