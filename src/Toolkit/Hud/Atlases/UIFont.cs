using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>The font of a template, from which all texts over heads take their glyphs.</summary>
public class UIFont : Component
{
    public enum Alignment
    {
        Left = 0,
        Center = 1,
        Right = 2,
    }

    public enum SymbolStyle
    {
        None = 0,
        Uncolored = 1,
        Colored = 2,
    }

    public Material? mMat;
    public Rect mUVRect = new(0, 0, 1, 1);
    public int mSpacingX;
    public int mSpacingY;
    public UIFont? mReplacement;
    public float mPixelSize = 1;
    public Font? mDynamicFont;
    public int mDynamicFontSize = 16;
    public FontStyle mDynamicFontStyle;
    public float mDynamicFontOffset;
    public int mPMA = -1;
    public bool mSpriteSet;

    public Material? material
    {
        get
        {
            var last = Last;
            var own = last.mDynamicFont ? last.mDynamicFont.Material : null;
            if (!last.mMat)
                return own;
            if (own && own != last.mMat)
                last.mMat.SetTexture("_MainTex", own.GetTexture("_MainTex"));
            return last.mMat;
        }
    }

    public Font? dynamicFont => Last.mDynamicFont;

    public int size => Last is { mDynamicFont.IsDestroyed: false } last ? last.mDynamicFontSize : 0;

    /// <summary>The last one of those that stand in for each other.</summary>
    private UIFont Last
    {
        get
        {
            var last = this;
            // A ring of replacements would never end.
            for (var i = 0; i < 16 && last.mReplacement; i++)
                last = last.mReplacement;
            return last;
        }
    }

    public int GetFontHeight() => size + mSpacingY;

    /// <summary>Lets the font draw the characters that it has not drawn yet.</summary>
    public void PrepareQueryText(string text)
    {
        if (mDynamicFont)
            mDynamicFont.RequestCharacters(text, mDynamicFontSize, mDynamicFontStyle);
    }

    public bool GetCharacterInfo(char ch, out CharacterInfo glyph)
    {
        glyph = default;
        return mDynamicFont && mDynamicFont.TryGetCharacter(ch, out glyph, mDynamicFontSize, mDynamicFontStyle);
    }
}
