using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>A sprite's place in its atlas, in the atlas's units.</summary>
public class UISpriteInfo
{
    public string name = "Unnamed sprite";
    public Rect outer = new(0, 0, 1, 1);

    /// <summary>The part that stretches when the sprite frames something larger.</summary>
    public Rect inner = new(0, 0, 1, 1);

    public bool rotated;
    public float paddingLeft, paddingRight, paddingTop, paddingBottom;

    /// <summary>From 1 once the catalogue has numbered it.</summary>
    public int m_nNameID;

    /// <summary>0 when there is no atlas of the name.</summary>
    public int m_nAtlasID;
    public string m_szAtlasName = "";

    public bool hasPadding => paddingLeft != 0 || paddingRight != 0 || paddingTop != 0 || paddingBottom != 0;

    public UISpriteInfo Clone()
    {
        var copy = new UISpriteInfo();
        copy.Copy(this);
        return copy;
    }

    public void Copy(UISpriteInfo src)
    {
        (name, outer, inner, rotated) = (src.name, src.outer, src.inner, src.rotated);
        (paddingLeft, paddingRight, paddingTop, paddingBottom) = (src.paddingLeft, src.paddingRight, src.paddingTop, src.paddingBottom);
        (m_nNameID, m_nAtlasID, m_szAtlasName) = (src.m_nNameID, src.m_nAtlasID, src.m_szAtlasName);
    }
}

/// <summary>Names a sprite of the head-up display.</summary>
public class MyUISpritePreView : Component
{
    public string spritename = "";

    public string name
    {
        get => spritename;
        set => spritename = value;
    }

    public bool isValid => spritename.Length > 0;
}
