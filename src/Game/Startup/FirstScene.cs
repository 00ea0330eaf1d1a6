namespace Brimhold.Game.Startup;

/// <summary>Where the game begins: the scene of the packaged content that holds its root object.</summary>
public static class FirstScene
{
    public static string Name => "Launch";
}
