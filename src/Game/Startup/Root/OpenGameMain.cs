namespace Brimhold.Game.Startup;

/// <summary>The root object of the start scene.</summary>
public class OpenGameMain : GameMain
{
    protected override void OnInit()
    {
        base.OnInit();
        gameBuilder = new GameModuleBuilder();
    }

    public override void ReturnLoginScene() => GameHelper._ReturnLoginScene();
}
