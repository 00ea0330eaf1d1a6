using System.Collections.Generic;
using System.IO;
using Xunit;

namespace Brimhold.Engine.Tests;

public class InputScriptTests
{
    [Fact]
    public void AScriptActsAtItsTimesAndTellsWhichLinesMakeNoSense()
    {
        using var stage = new Stage();
        var path = Path.Combine(stage.DataFolder, "script.txt");
        File.WriteAllText(path, """
            # a comment
            0.1 tap 300 400
            0.3 drag 10 20 110 20 0.2   # slowly
            0.6 text a # b
            0.6 key Control+V
            soon tap 1 2
            1 tap 5
            1 tap 5 five
            1 jump 5 5
            1 key Escpae
            1 drag 0 0 1 1 -3
            """);
        using var log = new LogLines();
        Assert.True(InputScript.Play(path));
        var errors = log.Errors;

        var seen = new List<string>();
        for (var frame = 1; frame <= 40; frame++)
        {
            stage.Frame(1, 0.02f);
            if (Input.ButtonPressed(0) || Input.ButtonReleased(0))
                seen.Add($"{(Input.ButtonPressed(0) ? "down" : "up")} {Input.Pointer.x} {Screen.Height - Input.Pointer.y}");
            foreach (var key in Input.KeyEvents)
                seen.Add(key.Key == KeyCode.None ? $"'{key.Character}'" : $"{key.Modifiers} {key.Key}");
        }

        Assert.Equal(["down 300 400", "up 300 400", "down 10 20", "up 110 20", "'a'", "' '", "'#'", "' '", "'b'", "Control V"], seen);
        Assert.Equal(6, errors.Length);
        for (var line = 6; line <= 11; line++)
            Assert.StartsWith($"{path}:{line}: ", errors[line - 6]);
    }

    [Fact]
    public void APartIsTouchedOnceItStandsStillWithNothingOverIt()
    {
        using var stage = new UiStage(400, 400);
        var path = Path.Combine(stage.Stage.DataFolder, "script.txt");
        File.WriteAllText(path, "0 touch Sheet/Yes");
        var sheet = UiStage.Add<RectTransform>(stage.Canvas, "Sheet", 0, 0, 200, 200);
        var yes = UiStage.Add<Image>(sheet, "Yes", 20, 20, 60, 40);
        var curtain = UiStage.Add<Image>(stage.Canvas, "Curtain", 0, 0, 400, 400);
        Assert.True(InputScript.Play(path));

        var touches = new List<Vector2>();
        void Wait(float seconds, float speed)
        {
            for (var passed = 0f; passed < seconds; passed += 0.02f)
            {
                sheet.AnchoredPosition += new Vector2(speed * 0.02f, 0);
                stage.Frame(1, 0.02f);
                if (Input.ButtonPressed(0))
                    touches.Add(Input.Pointer);
            }
        }

        using var log = new LogLines();
        Wait(6, 0);
        Assert.Contains("\"Sheet/Yes\"", Assert.Single(log.Lines));
        curtain.GameObject.SetActive(false);
        sheet.AnchoredPosition = default;
        Wait(0.5f, 200);
        Assert.Empty(touches);
        Wait(0.5f, 0);
        Assert.Equal(RectTools.WorldToScreen(null, yes.RectTransform.TransformPoint(yes.RectTransform.Rect.Center)), Assert.Single(touches));
    }

    [Theory]
    [InlineData(0.02f)]
    [InlineData(0.2f)] // a busy machine, where one touch takes as long as it takes to aim the next
    public void ATouchAwaitsWhatTheLastOneHasDone(float frame)
    {
        using var stage = new UiStage(400, 400);
        var path = Path.Combine(stage.Stage.DataFolder, "script.txt");
        File.WriteAllText(path, "0 touch Ask\n0 touch Ask");
        var ask = UiStage.Add<Image>(stage.Canvas, "Ask", 20, 20, 60, 40).GameObject.AddComponent<Button>();
        var answer = UiStage.Add<Image>(stage.Canvas, "Answer", 0, 0, 400, 400).GameObject;
        answer.SetActive(false);
        var asked = 0;
        ask.Clicked.Add(() =>
        {
            asked++;
            answer.SetActive(true);
        });
        Assert.True(InputScript.Play(path));

        using var log = new LogLines();
        stage.Frame((int)(2 / frame), frame);
        Assert.Equal((1, "Touches Ask"), (asked, Assert.Single(log.Lines)));
        answer.SetActive(false);
        stage.Frame((int)(2 / frame), frame);
        Assert.Equal(2, asked);
    }
}
