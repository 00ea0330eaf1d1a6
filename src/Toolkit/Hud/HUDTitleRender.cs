using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.Hud;

/// <summary>Draws the titles over heads and houses. There are none yet, so no click meets one.</summary>
public class HUDTitleRender : TSingleton<HUDTitleRender>
{
    /// <returns>Whether a title at that point took the click.</returns>
    public bool CheckAndRunHudClick(Vector2 screenPosition) => false;
}
