using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Runtime;

namespace Quarn.Modular.UI;

/// <summary>The root canvas of the interface, which all screens lie under.</summary>
public class UIRoot : MonoSingleton<UIRoot>
{
    private const string TivUiPath = "GameApp/UICamera/UINewRoot/TivUI";
    private const int TivUiOrder = 30000;

    /// <summary>The screen's shape that the interface is drawn for: width by height.</summary>
    public static float targetAspect => 0.5625f;

    private Transform? _tivTr;

    /// <summary>The layer with the platform's own panels, above everything of the game.</summary>
    public Transform GetTivUI()
    {
        if (_tivTr == null)
            _tivTr = (GameObject.Find(TivUiPath) is { } present ? present : GameHelper.CreateUILayerRoot("TivUI", TivUiOrder)).Transform;
        return _tivTr;
    }

    /// <summary>Lets a picture cover the screen.</summary>
    public static void UpdateBackgroundSize(RawImage? image)
    {
    }
}

/// <inheritdoc/>
public class OpenUIRoot : UIRoot;
