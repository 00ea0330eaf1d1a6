/*
 * Checks how user settings are named, stored and read back through the static UserDataManager. The
 * _UserData methods put the current player's prefix before the key, while the plain ones use the
 * key as given, which lets the tests look at the raw entries. The prefix is static and would leak
 * into other tests, so Dispose clears it. Key names spelled out here are the stored format;
 * changing them orphans saved values.
 */
using System;
using Brimhold.Engine;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class UserDataTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        UserDataManager.ClearUserkeyFix();
        stage.Dispose();
    }

    [Fact]
    public void EachPlayerHasHisOwnValuesAndTheyOutliveTheRun()
    {
        UserDataManager.SetInt_UserData("lang", 1);
        Assert.Equal(1, UserDataManager.GetInt("lang"));
        UserDataManager.SetUserkeyFix("10.0.0.1", "42", "7");
        // With the prefix set, the key is 42_7_lang, which has no value yet, so the default 5
        // comes back instead of the 1 stored under lang.
        Assert.Equal(5, UserDataManager.GetInt_UserData("lang", 5));
        UserDataManager.SetInt_UserData("lang", 2);
        stage.Host.Dispose();

        // A second host on the same data folder plays the next run; the prefix outlives the first
        // host because it is static.
        using var next = new EngineHost(new HostOptions { Graphics = false, DataFolder = stage.DataFolder });
        Assert.Equal((1, 2, 2), (UserDataManager.GetInt("lang"), UserDataManager.GetInt("42_7_lang"), UserDataManager.GetInt_UserData("lang")));
    }

    [Theory]
    [InlineData("true", true)]
    [InlineData(" True ", true)]
    [InlineData("FALSE", false)]
    [InlineData("yes", false)]
    [InlineData("", false)]
    public void ASwitchReadsTheWordTrueInAnyForm(string stored, bool expected)
    {
        UserDataManager.SetString("on", stored);
        // No prefix is set in this test, so both kinds of method meet at the same key.
        Assert.Equal(expected, UserDataManager.GetBool_UserData("on"));
        UserDataManager.SetBool_UserData("on", expected);
        Assert.Equal(expected.ToString(), UserDataManager.GetString("on"));
    }

    /// <summary>Stored files hold these forms, odd ones too.</summary>
    [Fact]
    public void ArraysAndVectorsAreSpreadOverEntries()
    {
        // An array that was never stored reads as one default element, unlike a stored empty one,
        // which reads as empty.
        Assert.Equal([0], UserDataManager.GetIntArray_UserData("a"));
        UserDataManager.SetIntArray_UserData("a", []);
        Assert.Empty(UserDataManager.GetIntArray_UserData("a"));
        UserDataManager.SetIntArray_UserData("a", [1, 2, 3]);
        UserDataManager.SetIntArray_UserData("a", [9]);
        Assert.Equal([9], UserDataManager.GetIntArray_UserData("a"));
        // The bare key holds the count and numbered keys hold the elements. Saving a shorter array
        // leaves the old tail behind: entry 2 is still 3, but the count of 1 hides it.
        Assert.Equal((1, 3), (UserDataManager.GetInt("aIntArray"), UserDataManager.GetInt("aIntArray2")));
        UserDataManager.DeleteIntArray_UserData("a");
        Assert.Equal([0], UserDataManager.GetIntArray_UserData("a"));
        // Deleting an array leaves its count key in place, whereas a deleted vector below loses
        // its X entry.
        Assert.True(UserDataManager.HasKey("aIntArray"));

        Assert.Equal([null], UserDataManager.GetStringArray_UserData("s"));
        UserDataManager.SetStringArray_UserData("s", ["x", "y"]);
        UserDataManager.DeleteKey("sStringArray1");
        // A missing element reads as empty text and doesn't shorten the array.
        Assert.Equal(["x", ""], UserDataManager.GetStringArray_UserData("s"));
        UserDataManager.SetFloatArray_UserData("f", [0.5f]);
        Assert.Equal(0.5f, UserDataManager.GetFloat("fFloatArray0"));

        UserDataManager.SetQuaternion_UserData("q", new Quaternion(1, 2, 3, 4));
        UserDataManager.DeleteKey("qQuaternionZ");
        // Each component has its own entry, so a lost Z becomes 0 and the others survive.
        Assert.Equal(new Quaternion(1, 2, 0, 4), UserDataManager.GetQuaternion_UserData("q"));
        UserDataManager.SetVector3_UserData("v", new Vector3(1, 2, 3));
        Assert.Equal(3, UserDataManager.GetFloat("vVector3Z"));
        UserDataManager.DeleteVector3_UserData("v");
        Assert.False(UserDataManager.HasKey("vVector3X"));
    }
}
