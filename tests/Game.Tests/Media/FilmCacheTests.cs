using System.IO;
using System.Linq;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Media;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Media;

public class FilmCacheTests
{
    [Fact]
    public void AFilmOfTheContentIsCopiedOnceForEachVersion()
    {
        using var stage = new BundleStage();
        using var log = new LogLines();
        var bytes = File.ReadAllBytes(FilmTests.Film());
        stage.Content.Write("films/intro.webm", bytes);
        stage.Start();
        var folder = VideoController.GetVideoCachePath;
        Directory.CreateDirectory(folder);
        foreach (var other in (string[])["intro_1.mp4", "intro_long_1.mp4", "intro_2.txt", "introduction_1.mp4"])
            File.WriteAllText($"{folder}/{other}", other);

        Assert.Equal("videocache/intro_.mp4", VideoController.PrepareForPlayWithName("intro"));
        Assert.Equal(bytes, File.ReadAllBytes(folder + "/intro_.mp4"));
        Assert.Equal(["intro_.mp4", "intro_2.txt", "intro_long_1.mp4", "introduction_1.mp4"], Directory.GetFiles(folder).Select(Path.GetFileName).Order());

        // What is there is taken as it is.
        File.WriteAllText(folder + "/intro_.mp4", "kept");
        VideoController.PrepareForPlayWithName("intro");
        Assert.Equal("kept", File.ReadAllText(folder + "/intro_.mp4"));
        Assert.Equal("nothing", VideoController.PrepareForPlayWithName("nothing"));
        Assert.Empty(log.Errors);
    }
}
