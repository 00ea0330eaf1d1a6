using Quarn.Runtime;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// Ends with the game's session: on the way back to the login scene nothing may stay of the titles, and of what hid them, since the
/// scripts that would take it away have gone.
/// </summary>
internal sealed class HudSession : TSingleton<HudSession>
{
    protected override void OnDispose()
    {
        HUDUtility.HudDestroy();
        HUDTitleRender.Instance.Forget();
        HUDTalkRender.Instance.Forget();
        HudNumberRender.Instance.Forget();
    }
}
