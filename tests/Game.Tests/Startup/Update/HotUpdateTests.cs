/*
 * Takes a packed client through two updates on an UpdateStage: the first finds nothing to load,
 * the second must download and install a changed and a new bundle while the untouched one stays
 * readable.
 */
using System.Collections.Generic;
using Brimhold.Game.Startup;
using Xunit;
using static Brimhold.Game.Startup.UpdateEventType;

namespace Brimhold.Game.Tests.Startup;

public class HotUpdateTests
{
    [Fact]
    public void ChangedContentIsDownloadedAndUsed()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one", ["b/Two.txt"] = "two" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Update());
        Assert.Equal([APP_VER_CHECK_BEGIN, APP_VER_CHECK_FINISH, ASSET_CHECK_FINISH], stage.Steps);

        stage.Write(new() { ["a/One.txt"] = "new one", ["c/Three.txt"] = "three" });
        stage.Release();
        // Update appends to this list, so the first run's steps must go before the second run is
        // compared.
        stage.Steps.Clear();
        Assert.Equal(ASSET_CHECK_FINISH, stage.Update());

        Assert.Equal([APP_VER_CHECK_BEGIN, APP_VER_CHECK_FINISH, ASSET_CHECK_BEGIN, ASSET_CHECK_RESINFO, ASSET_NEED_UPDATE, ASSET_DOWNLOAD, ASSET_INSTALL, ASSET_CHECK_FINISH], stage.Steps);
        Assert.Equal(("new one", "two", "three"), (stage.Read("a.bundle", "One"), stage.Read("b.bundle", "Two"), stage.Read("c.bundle", "Three")));
    }
}
