using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

// New numbers: the text becomes pictures, which are then lined up.
public partial class HudNumberRender
{
    /// <summary>The screen that places on the screen are meant for.</summary>
    private const float ReferenceWidth = 1624, ReferenceHeight = 750;

    /// <summary>Digits drawn as sprites have room around them and stand closer together.</summary>
    private const int NumberGap = -15;

    /// <summary>Letters of the font.</summary>
    /// <param name="tf">What it follows; without it, it stays at the place.</param>
    /// <param name="headHudId">A sprite before or behind the text.</param>
    /// <param name="font">0: that of the kind of text.</param>
    public void AddFloatText(
        Transform? tf, Vector3 pos, int nType, string? text, bool isShowHead, bool isHeadLeft, int headHudId, int font, int layer, bool bLeft) =>
        Add(tf, pos, nType, text, isShowHead ? headHudId : 0, isHeadLeft, font, layer, bLeft, asSprites: false);

    /// <summary>Each character is a sprite.</summary>
    /// <inheritdoc cref="AddFloatText"/>
    public void AddNumberFloatText(
        Transform? tf, Vector3 pos, int nType, string? text, bool isShowHead, bool isHeadLeft, int headHudId, int font, int layer, bool bLeft) =>
        Add(tf, pos, nType, text, isShowHead ? headHudId : 0, isHeadLeft, font, layer, bLeft, asSprites: true);

    private void Add(Transform? tf, Vector3 pos, int nType, string? text, int head, bool isHeadLeft, int font, int layer, bool bLeft, bool asSprites)
    {
        if (IsHidden || string.IsNullOrEmpty(text))
            return;
        if (tf)
            pos = tf.Position;
        if (!HudSetting.Instance.numberAttibuteDict.TryGetValue(nType, out var look) || HUDMesh.GetHUDMainCamera() is not { } camera)
            return;
        FrameUpdateManager.AddLateUpdate(null, 0, update);
        _mBMeshDirty = true;
        var number = QueryHudNumber(nType);
        number.Reset();
        number.MnSpriteGap = asSprites ? NumberGap : look.SpriteGap;
        number.MnCharGap = look.textAttr.CharGap;
        number.MfStartTime = Time.GameTime;
        number.MTf = tf;
        number.MvPos = look.ScreenAlign ? PlaceOnScreen(camera, pos, look) : pos;
        number.MvCamInitPos = camera.Transform.Position;
        number.MLayer = layer;
        number.MbLeft = bLeft;

        var letters = CAtlasMng.instance.GetHUDTitleFont(font >= 1 ? font : look.hudFontIndex);
        number.Font = letters;
        var parser = HUDTextParse.Instance;
        parser.ParseText(text);
        if (!asSprites && letters)
        {
            letters.PrepareQueryText(parser.m_szText);
            parser.PlaceMarks(letters);
        }
        if (head > 0 && isHeadLeft)
            number.PushSprite(head, parser.m_topColor, parser.m_richColor);
        Push(number, parser, letters, look.textAttr, asSprites);
        if (head > 0 && !isHeadLeft)
            number.PushSprite(head, parser.m_topColor, parser.m_richColor);
        number.Align(look.AlignType);
        OnPush(number);
        PlayAnimation(number, true);
    }

    private static void Push(HudNumberEntity number, HUDTextParse parser, UIFont? font, in HudTitleAttribute look, bool asSprites)
    {
        var colors = new CornerColors(look, parser);
        foreach (ref readonly var unit in parser.m_Sprites.AsSpan(0, parser.m_SpriteCount))
        {
            if (unit.CharType == UIFontUnitType.UnitType_Icon)
                number.PushSprite(unit.SpriteID);
            else if (unit.bChar && asSprites)
                number.PushSprite(CAtlasMng.instance.GetNumberSpriteID(unit.ch), parser.m_topColor, parser.m_richColor);
            else if (unit.bChar && font && font.GetCharacterInfo(unit.ch, out var glyph))
            {
                var y = (int)look.FontOffsetY + (HUDVertex.GetCharHeight(glyph) - look.Height) / 2;
                number.MarkShift = unit.Shift;
                foreach (var (moveX, moveY) in TextShadow.Of(look))
                    number.PushShadow(glyph, unit.ch, y, look.clrShadow, moveX, moveY);
                var own = colors.Of(unit);
                number.PushChar(glyph, unit.ch, y, own.LeftUp, own.LeftDown, own.RightUp, own.RightDown);
            }
        }
    }

    /// <summary>The point of the world that lies at a fixed place of the screen, as far away as the unit is.</summary>
    private static Vector3 PlaceOnScreen(Camera camera, Vector3 pos, in HudAnimAttibute look)
    {
        float width = Screen.Width, offset = width / ReferenceWidth * look.OffsetX;
        var x = look.ScreenAlignType switch
        {
            HUDAlignType.align_left => offset,
            HUDAlignType.align_right => width - offset,
            _ => width / 2 + offset,
        };
        return camera.ScreenToWorld(new Vector3(x, Screen.Height / ReferenceHeight * look.OffsetY, camera.WorldToScreen(pos).z));
    }
}
