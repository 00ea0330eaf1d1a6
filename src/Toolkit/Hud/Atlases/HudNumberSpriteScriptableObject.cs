using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Hud;

/// <summary>The sprites that numbers over heads are drawn with, by character.</summary>
public class HudNumberSpriteScriptableObject : DataAsset
{
    public CharIntDictionary numberSpirteDictionary = [];
}
