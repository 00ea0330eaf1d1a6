/*
 * Checks that PreferenceFile keeps its values from one instance to the next on the same path,
 * where each instance stands for a run of the program. Changes have to be in the file without Save
 * or Dispose, so a test can simply open a second instance and compare. Other tests damage the
 * bytes between two runs or make the path unusable for a while. LogLines collects the errors,
 * whose number matters as much as the values.
 */
using System;
using System.IO;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class PreferenceTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-preferences-").FullName;
    private readonly LogLines log = new();

    private string FilePath => Path.Combine(folder, "preferences");

    public void Dispose()
    {
        log.Dispose();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void ValuesAreThereForANextRunThatFollowsAKill()
    {
        // Never closed, never saved: as if the process had been killed.
        var first = new PreferenceFile(FilePath);
        first.Set("int", -7);
        first.Set("float", 0.1f);
        first.Set("text", "old");
        // Replaces a value and holds half a surrogate pair, which UTF-8 cannot express: a plain
        // conversion would turn it into a replacement character. The next text has only characters
        // below 256.
        first.Set("text", "Größe \uD800 名");
        first.Set("latin", "Größe");
        first.Set("empty", "");
        first.Set("gone", 1);
        first.Delete("gone");

        using var second = new PreferenceFile(FilePath);
        Assert.Equal(-7, second.GetInt("int"));
        Assert.Equal(0.1f, second.GetFloat("float"));
        Assert.Equal("Größe \uD800 名", second.GetText("text"));
        Assert.Equal("Größe", second.GetText("latin"));
        Assert.Equal("", second.GetText("empty"));
        Assert.False(second.Has("gone"));
        // Asking for another type gives null and converts nothing: -7 does not become "-7".
        Assert.Null(second.GetText("int"));
        Assert.Null(second.GetInt("float"));

        second.DeleteAll();
        second.Set("new", 1);
        using var third = new PreferenceFile(FilePath);
        Assert.False(third.Has("int"));
        Assert.Equal(1, third.GetInt("new"));
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void LargeValuesThatChangeOftenDoNotFillTheDisk()
    {
        var big = new PreferenceFile(FilePath);
        string text = new('x', 300_000);
        // If each round stayed in the file, it would grow to 200 × 300,000 characters, about 60
        // MB.
        for (var i = 0; i < 200; i++)
        {
            big.Set("cache", text + i);
            big.Set("small", i);
            big.Save();
        }
        big.Delete("small");
        big.Dispose();
        using (var next = new PreferenceFile(FilePath))
        {
            Assert.Equal(text + 199, next.GetText("cache"));
            Assert.False(next.Has("small"));
            next.Set("last", 1);
        }
        // One copy of the text must be there, and at one byte per character there is room for two,
        // but not for the 200 that were written.
        Assert.InRange(new FileInfo(FilePath).Length, 300_000, 700_000);
        using var last = new PreferenceFile(FilePath);
        Assert.Equal((text + 199, 1), (last.GetText("cache"), last.GetInt("last")));
    }

    [Theory]
    [InlineData("cut")]
    [InlineData("bit")]
    [InlineData("foreign")]
    public void ADamagedFileIsSetAsideAndWhatCanBeReadIsKept(string damage)
    {
        using (var first = new PreferenceFile(FilePath))
        {
            first.Set("a", 1);
            // b is written last, so damage near the end of the file hits it and leaves a readable.
            first.Set("b", "text that gets hurt");
        }
        var bytes = File.ReadAllBytes(FilePath);
        switch (damage)
        {
            case "cut": bytes = bytes[..^3]; break;
            case "bit": bytes[^5] ^= 4; break;
            case "foreign": bytes = "something else altogether"u8.ToArray(); break;
        }
        File.WriteAllBytes(FilePath, bytes);

        using (var second = new PreferenceFile(FilePath))
        {
            // A foreign file has nothing to recover, while the other two still yield what stands
            // before the damage.
            Assert.Equal(damage == "foreign" ? null : 1, second.GetInt("a"));
            Assert.False(second.Has("b"));
            second.Set("c", 3);
        }
        Assert.Single(log.Errors);
        Assert.Equal(bytes, File.ReadAllBytes(FilePath + ".damaged"));
        using var third = new PreferenceFile(FilePath);
        Assert.Equal(3, third.GetInt("c"));
        // Opening once more adds no error, so the second run has left a sound file behind.
        Assert.Single(log.Errors);
    }

    [Fact]
    public void ADamagedFileStaysUntilWhatItHoldsIsStoredAgain()
    {
        using (var first = new PreferenceFile(FilePath))
            first.Set("a", 1);
        File.AppendAllText(FilePath, "half a record");
        // So deep that the system takes the copy that is set aside, but not the new file, whose name is longer.
        const int LongestPath = 4095;
        var deep = folder;
        // Each folder name has at most 200 characters, as file systems limit single names too. The
        // last one is cut to fit, so that deep normally ends at 4083 characters: "/p.damaged" adds
        // 10 and stays within 4095.
        while (deep.Length < LongestPath - 12)
            deep += "/" + new string('d', Math.Clamp(LongestPath - 13 - deep.Length, 1, 200));
        Directory.CreateDirectory(deep);
        File.Move(FilePath, deep + "/p");
        new PreferenceFile(deep + "/p").Dispose();
        Assert.True(File.Exists(deep + "/p.damaged"));
        // Back at a path of normal length, the file must still hold a, although the run in between
        // could not write a replacement.
        File.Move(deep + "/p", FilePath);
        using var next = new PreferenceFile(FilePath);
        Assert.Equal(1, next.GetInt("a"));
    }

    [Fact]
    public void ADiskThatTakesNothingIsToldOnceAndMadeUpForLater()
    {
        var blocked = Path.Combine(folder, "later");
        File.WriteAllText(blocked, "a file where the folder should be");
        var preferences = new PreferenceFile(Path.Combine(blocked, "preferences"));
        preferences.Set("a", 1);
        preferences.Set("b", 2);
        preferences.Save();
        Assert.Equal(2, preferences.GetInt("b"));
        // Two calls of Set and one of Save could not reach the disk, yet one error is logged. The
        // values are still served from memory.
        Assert.Single(log.Errors);

        File.Delete(blocked);
        // With the obstacle gone, closing makes the folder and writes what was held back.
        preferences.Dispose();
        using var next = new PreferenceFile(Path.Combine(blocked, "preferences"));
        Assert.Equal((1, 2), (next.GetInt("a"), next.GetInt("b")));
    }
}
