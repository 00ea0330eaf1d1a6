using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Media;
using Brimhold.Game.Tests.Startup;
using Brimhold.Toolkit.Media;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

public sealed class TheatreTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void TheTravellingPlayersFilmComesOnceAndStays()
    {
        var published = Path.Combine(sample.Published, "plays");
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("The castle theatre");
        Ask();
        stage.WaitFor(() => Told().StartsWith("They were held up"), "the answer that there is no film");
        Assert.Single(log.Errors);
        Ask();

        Directory.CreateDirectory(published);
        File.WriteAllText(published + "/ValleyDay.webm", "no film");
        Ask();
        stage.WaitFor(() => Told().StartsWith("They were held up"), "the answer that the film is damaged");
        Assert.Equal(2, log.Errors.Length);
        Ask();

        File.Copy(FilmTests.Film(), published + "/ValleyDay.webm", true);
        Ask();
        WaitForFilm();
        Ask();
        // What has come once needs no realm.
        Directory.Delete(published, true);
        Ask();
        WaitForFilm();
        stage.Touch(StartStage.Find("Back")!.Transform);
        stage.WaitForCity();
        Assert.Equal(0, GameObject.Find("VideoSystem")!.Transform.ChildCount);
        Assert.Equal(2, log.Errors.Length);

        void Ask()
        {
            GameObject.FindAll<UIDynamicImage>().Single(i => i.CurrentSprite == "SignStage").GetComponentInParent<Button>()!.Clicked.Raise();
            stage.Frame(2);
        }

        string Told() => StartStage.Find("Panel/Coming/Text") is { } text ? text.GetComponent<Text>()!.text : "";

        void WaitForFilm() => stage.WaitFor(() => GameObject.FindFirst<UIVideo>() is { Color.a: 1 }, "the film");
    }
}
