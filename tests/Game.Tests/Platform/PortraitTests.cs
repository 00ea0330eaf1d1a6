using System.IO;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm.Services;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>What the publisher's services mean to a player of the sample, whose scripts call them.</summary>
public sealed class PortraitTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void LettersAreMarkedUntilTheyAreRead()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.WaitFor(() => StartStage.Find("Bar/Portrait/Letters"), "the mark");
        StartStage.Click("Bar/Portrait");
        StartStage.Click("Desk");
        stage.WaitFor(() => StartStage.Find("ORNCommonBrower.Panel.Close"), "the letters");
        stage.Frame(30);
        StartStage.Click("ORNCommonBrower.Panel.Close");
        stage.WaitFor(() => !StartStage.Find("Bar/Portrait/Letters") && !StartStage.Find("Desk/Letters"), "the end of the mark");
    }

    [Fact]
    public void APlayerKeepsThePortraitThatHeHasCutOut()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        StartStage.Click("Bar/Portrait");
        StartStage.Click("Panel/Portrait");
        stage.WaitFor(() => StartStage.Find("Cell(Clone)"), "the pictures");
        StartStage.Click("Cell(Clone)");
        stage.WaitFor(() => StartStage.Find("ORNImageCropper.CropButton"), "the cropper");
        stage.Frame(2);
        // It doesn't come at first. What the realm tells next is reason to try again.
        stage.Server.Services.SetNext("/pictures", new ServiceAnswer(503, "closed"));
        StartStage.Click("ORNImageCropper.CropButton");
        stage.WaitFor(() =>
        {
            ScriptLuaModule.LuaModule!.Env!.Run("local player = require 'player' player.show(player.get())", "test");
            return HasPicture("Bar") && HasPicture("Panel");
        }, "the portrait in both places");
        IGameRoot.Running!.ReturnLoginScene();
        stage.Frame();
        stage.WaitFor(() => !StartStage.Find("Bar/Portrait/Round"), "the end of the game");
        stage.Enter();
        stage.WaitFor(() => StartStage.Find("Bar/Portrait/Round"), "the portrait from the realm");

        // The place that loads it for all others goes before it has come.
        var picture = new Texture2D(40, 40).EncodePng();
        File.WriteAllBytes($"{stage.Server.Options.DataFolder}/pictures/other", picture);
        var late = new TaskCompletionSource();
        stage.Server.Services.SetNext("/pictures", new ServiceAnswer(200, "", "image/png") { Bytes = picture, After = late.Task });
        var scripts = ScriptLuaModule.LuaModule!.Env!;
        var bar = StartStage.Find("Bar/Portrait")!;
        var row = EngineObject.Copy(bar, bar.Transform.Parent);
        (scripts.Globals["row"], scripts.Globals["bar"]) = (row.Transform, bar.Transform);
        scripts.Run($"for _, frame in ipairs {{ row, bar }} do require('portrait').show(frame, {{ id = 'other', key = '{PictureStore.KeyOf("other")}' }}) end", "test");
        stage.WaitFor(() => !stage.Server.Services.HasNext("/pictures"), "the request");
        EngineObject.DestroyNow(row);
        late.SetResult();
        stage.WaitFor(() => bar.Transform.Find("Round/Picture")!.GetComponent<Image>()!.Sprite?.Texture.Width == 40, "the other portrait");
    }

    private static bool HasPicture(string place) => StartStage.Find(place + "/Portrait/Round/Picture")?.GetComponent<Image>()?.Sprite != null;
}
