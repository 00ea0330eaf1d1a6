namespace Brimhold.Toolkit.Hud;

// The names by which content finds the settings.

public class OpenHudCommonSetting : HudCommonSetting;

public class OpenHudFloatSetting : HudFloatSetting;

public class OpenHudTitleSetting : HudTitleSetting;

public class OpenHudNumberSpriteScriptableObject : HudNumberSpriteScriptableObject;

public class OpenUIFont : UIFont;
