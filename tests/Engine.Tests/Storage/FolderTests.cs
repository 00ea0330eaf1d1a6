/*
 * Checks that the static folder properties and the preferences follow the Stage that is currently
 * open, and that paths into an installed package are translated to the packaged content.
 */
using System.IO;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class FolderTests
{
    [Fact]
    public void FoldersFollowTheHostsOptionsAndEachHasItsOwnPreferences()
    {
        string kept;
        using (var stage = new Stage())
        {
            Assert.StartsWith(stage.DataFolder, Folders.PersistentData);
            Assert.True(Directory.Exists(Folders.PersistentData) && Directory.Exists(Folders.TemporaryCache));
            Assert.False(Folders.PersistentData.EndsWith('/') || Folders.ApplicationData.EndsWith('/'));
            Preferences.SetInt("played", 3);
            kept = SystemInfo.DeviceId;
            Assert.Equal(kept, SystemInfo.DeviceId);
        }
        using (new Stage())
        {
            // The second stage has a data folder of its own, so the stored 3 is unknown and the
            // given default of -1 comes back.
            Assert.Equal(-1, Preferences.GetInt("played", -1));
            Assert.NotEqual(kept, SystemInfo.DeviceId);
        }
    }

    [Fact]
    public void PathsIntoTheInstalledPackageLeadToThePackagedContent()
    {
        string app = Folders.ApplicationData, content = Folders.PackagedContent;
        Assert.Equal($"{content}/config/a.bundle", Folders.Resolve($"{app}!assets/config/a.bundle"));
        Assert.Equal($"{content}/a.bundle", Folders.Resolve($"jar:file://{app}!/assets/a.bundle"));
        // This path and the next stay as they are: the marker has to follow the package path
        // directly, and assets has to be the whole name of the folder.
        Assert.Equal($"{app}/a!assets/b", Folders.Resolve($"{app}/a!assets/b"));
        Assert.Equal($"{app}!assetsx/b", Folders.Resolve($"{app}!assetsx/b"));
    }
}
