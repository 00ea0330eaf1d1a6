using Brimhold.Engine;
using Quarn.Runtime;

namespace Quarn.Modular.UI;

/// <summary>The stage for models that are shown in the interface. So far only its camera.</summary>
public class UI3DRoot : MonoSingleton<UI3DRoot>
{
    [Stored] private Camera? _UI3DCamera;

    public Camera? GetUI3DCamera => _UI3DCamera;
}
