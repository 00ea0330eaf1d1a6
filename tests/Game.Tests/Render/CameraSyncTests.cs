using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Xunit;

namespace Brimhold.Game.Tests.Render;

public class CameraSyncTests
{
    [Fact]
    public void TheSecondCameraTakesWhatChangesOnTheFirst()
    {
        using var stage = new Stage();
        var (main, second) = (new GameObject("main").AddComponent<Camera>(), new GameObject("second").AddComponent<Camera>());
        var made = new GameObject("sync");
        made.SetActive(false);
        var sync = made.AddComponent<CameraSync>();
        (sync.mainCamera, sync.subCamera) = (main, second);
        (main.FieldOfView, main.Near, main.Far) = (31, 2, 70);
        made.SetActive(true);
        Assert.Equal((31, 2, 70, true), (second.FieldOfView, second.Near, second.Far, second.enabled));

        second.Far = 500; // its own until the other one's changes
        (main.FieldOfView, main.enabled) = (42, false);
        stage.Frame(11);
        Assert.Equal((42, 2, 500, false), (second.FieldOfView, second.Near, second.Far, second.enabled));
        made.SetActive(false);
        Assert.Equal(70, second.Far);
        EngineObject.DestroyNow(main.GameObject);
        made.SetActive(true);
        stage.Frame(3);
        Assert.Equal(42, second.FieldOfView);
    }
}
