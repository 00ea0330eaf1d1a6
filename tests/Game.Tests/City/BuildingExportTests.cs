/*
 * Checks two helpers of CityBuildingExport: a name sorts by its leading digits, or last if it has
 * none or they overflow an int, and places are rounded to significant digits.
 */
using Brimhold.Game.City;
using Xunit;

namespace Brimhold.Game.Tests.City;

public sealed class BuildingExportTests
{
    [Theory]
    [InlineData("12a", 12)]
    [InlineData("a12", int.MaxValue)]
    [InlineData("99999999999", int.MaxValue)]
    [InlineData("", int.MaxValue)]
    public void BuildingsAreOrderedByTheNumberInTheirName(string name, int order) =>
        Assert.Equal(order, CityBuildingExport.GetSortOrderFromName(name));

    /// <summary>
    /// Halves go to the even digit: 2.5 becomes 2, but 3.5 becomes 4.
    /// </summary>
    [Theory]
    [InlineData(123.456f, 3, 123f)]
    [InlineData(0.0012345f, 3, 0.00123f)]
    [InlineData(2.5f, 1, 2f)]
    [InlineData(3.5f, 1, 4f)]
    [InlineData(0f, 1, 0f)]
    public void PlacesAreRounded(float value, int digits, float rounded) =>
        Assert.Equal(rounded, CityBuildingExport.RoundToSignificantDigits(value, digits));
}
