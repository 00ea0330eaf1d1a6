using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Framework.Tests.Util;

public class PathHelperTests
{
    [Theory]
    [InlineData(@"a\b/c/d/e", @"a\b", @"c\d", "e")]
    [InlineData("a//b", "a/", "b")]
    [InlineData("a", "a")]
    public void CombineChangesOnlyBackslashesOfFurtherParts(string joined, string path, params string[] parts) =>
        Assert.Equal(joined, PathHelper.Combine(path, parts));

    [Theory]
    [InlineData("a/b/c.txt", "a/b")]
    [InlineData(@"a\ b \c.txt", "a/ b")]
    [InlineData("/c.txt", "")]
    public void GetParentDirCutsAtTheLastSlash(string path, string parent) => Assert.Equal(parent, PathHelper.GetParentDir(path));

    [Fact]
    public void AssetPathsLieBelowTheApplication()
    {
        var full = Folders.ApplicationData + "/maps/a.bytes";
        Assert.Equal("Assets/maps/a.bytes", PathHelper.GetAssetPath(full));
        Assert.Equal(full, PathHelper.GetFullPath(@"C:\work\Assets\maps\x\..\a.bytes"));
        Assert.Equal(full, PathHelper.GetFullPath("maps/a.bytes"));
    }

    [Fact]
    public void GetEndDirectoriesListsLeavesAndSkipsHiddenFolders()
    {
        var root = Directory.CreateTempSubdirectory().FullName;
        try
        {
            foreach (var folder in new[] { "a/b", "a/.c", ".d/e", ".d/.f" })
                PathHelper.EnsuerFolder(Path.Combine(root, folder));
            Assert.Equal(["a/b"], Leaves(false));
            Assert.Equal([".d/e", "a/b"], Leaves(true)); // the flag reaches one level deep
        }
        finally
        {
            Directory.Delete(root, true);
        }

        IEnumerable<string> Leaves(bool hidden)
        {
            var list = new List<string>();
            PathHelper.GetEndDirectories(root, list, false, hidden);
            return list.Select(l => Path.GetRelativePath(root, l).Replace('\\', '/')).Order(StringComparer.Ordinal);
        }
    }
}
