using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>The screen between launch and game: starts the platform, brings client and content up to date and hands over to the game.</summary>
public partial class UpdateScene : Behaviour
{
    public const string DefaultLangCodeKey = "DefaultLangCode";


    /// <summary>The stored number 1 lets the version check look for releases under test.</summary>
    internal const string DebugModeKey = "ResUpdateModel";

    private static UpdateScene? m_instance;

    /// <summary>The live scene.</summary>
    public static UpdateScene? Instance => m_instance;

    public static bool IsCreated() => m_instance != null;

    /// <param name="bUpdate">false starts the game with the content that is there.</param>
    public void StartGame(bool bUpdate)
    {
    }

    /// <summary>Takes the device's language on the first start, if there are texts in it.</summary>
    public static void setDefaultLang()
    {
    }
}

/// <inheritdoc/>
public class OpenUpdateScene : UpdateScene;
