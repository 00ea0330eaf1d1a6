using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>One text that floats over a unit and fades.</summary>
public class HudNumberEntity
{
    private static readonly Color32 white = new(255, 255, 255);

    private int _mnWidth, _mnHeight;

    /// <summary>What it follows.</summary>
    public Transform? MTf;

    /// <summary>In the list of the living or of the free.</summary>
    public HudNumberEntity? MpNext;

    /// <summary>Of its letters.</summary>
    internal UIFont? Font;
    public int MnType;

    /// <summary>Where the camera was at the start.</summary>
    public Vector3 MvCamInitPos;
    public Vector3 MvPos;

    /// <summary>How far it has moved, in pixels.</summary>
    public Vector2 MvMove;
    public float MfAniScale = 1, MfScale = 4, MfAlpha = 1;
    public readonly BetterList<HUDVertex> MaSprite = new();
    private readonly HUDAnchor anchor = new();
    private byte alpha;

    /// <summary>After each sprite and each letter.</summary>
    public int MnSpriteGap, MnCharGap;

    /// <summary>Of the next letter, if it is a mark that gets out of the way of others.</summary>
    internal Vector2 MarkShift;
    public double MfStartTime;
    public bool MbStop;
    public int MLayer;

    /// <summary>It moves to the other side.</summary>
    public bool MbLeft;

    public void Reset()
    {
        MTf = null;
        MvCamInitPos = MvPos = default;
        MvMove = MarkShift = default;
        MfAniScale = MfAlpha = 1;
        MfScale = 4;
        ReleaseVertex();
        _mnWidth = _mnHeight = MnSpriteGap = MLayer = 0;
        MbStop = MbLeft = false;
    }

    public void ReleaseVertex()
    {
        for (var i = MaSprite.size - 1; i >= 0; i--)
            HUDVertex.Drop(MaSprite.buffer![i]);
        MaSprite.ClearAnSetNull();
        anchor.ForgetMeshes();
    }

    /// <summary>Shows it as the animation has left it.</summary>
    /// <param name="isNew">Its letters have colours of their own still.</param>
    internal void Apply(bool isNew)
    {
        anchor.WorldPos = MvPos;
        anchor.Move = MvMove;
        anchor.Scale = MfAniScale * MfScale;
        anchor.TellMeshes();
        var wanted = (byte)Math.Clamp((int)(MfAlpha * 255 + 0.5f), 0, 255);
        if (wanted == alpha && !isNew)
            return;
        alpha = wanted;
        foreach (var picture in MaSprite.buffer.AsSpan(0, MaSprite.size))
        {
            picture.SetAlpha(alpha);
            picture.hudMesh?.VertexDirty();
        }
    }

    /// <returns>whether it has another place now</returns>
    public bool UpdateScreenPos(in HudAnimAttibute attrib)
    {
        // A pool has it, and may lend it to somebody elsewhere.
        if (MTf is { GameObject.ActiveInHierarchy: false })
            MTf = null;
        if (attrib.ScreenAlign || !MTf || HUDMesh.GetHUDMainCamera() is not { } camera)
            return false;
        const float still = 0.00001f;
        var place = MTf.Position;
        if ((place - MvPos).SqrLength <= still && (camera.Transform.Position - MvCamInitPos).SqrLength <= still)
            return false;
        MvPos = place;
        return true;
    }

    public void CaleCameraScale(Vector3 vCameraPos)
    {
        var settings = HudSetting.Instance;
        var t = Math.Clamp(
            (Vector3.Distance(MvPos, vCameraPos) - settings.CameraNearDist) / (settings.CameraFarDist - settings.CameraNearDist), 0, 1);
        MfScale = 1 / (t * settings.m_fNumberScaleMin + (1 - t) * settings.m_fNumberScaleMax);
    }

    public void PushSprite(int nSpriteID) => PushSprite(nSpriteID, white, white);

    /// <summary>A sprite that doesn't exist leaves no gap either.</summary>
    public void PushSprite(int nSpriteID, Color32 clrUp, Color32 clrtDown)
    {
        if (CAtlasMng.instance.GetSafeSpriteByID(nSpriteID) is null)
            return;
        var picture = HUDVertex.QueryVertex(anchor);
        picture.SpriteID = nSpriteID;
        picture.clrLU = picture.clrRU = clrUp;
        picture.clrLD = picture.clrRD = clrtDown;
        picture.InitSprite(0, 0, false);
        picture.Offset = new Vector2(_mnWidth, picture.height * 0.5f);
        Add(picture);
        _mnWidth += picture.width + MnSpriteGap;
    }

    public void PushChar(
        in CharacterInfo tempCharInfo, char ch, int y, Color32 clrLeftUp, Color32 clrLeftDown, Color32 clrRightUp, Color32 clrRightDown)
    {
        var letter = AddLetter(tempCharInfo, ch, new Vector2(_mnWidth, y));
        (letter.clrLU, letter.clrLD, letter.clrRD, letter.clrRU) = (clrLeftUp, clrLeftDown, clrRightDown, clrRightUp);
        _mnWidth += letter.width + MnCharGap;
    }

    /// <summary>A copy behind the next letter.</summary>
    public void PushShadow(in CharacterInfo tempCharInfo, char ch, int y, Color32 clrShadow, float fMoveX, float fMoveY) =>
        AddLetter(tempCharInfo, ch, new Vector2(_mnWidth + fMoveX, y + fMoveY)).SetColor(clrShadow);

    /// <summary>The letters have moved within the font's picture.</summary>
    internal void RebuildLetters()
    {
        foreach (var picture in MaSprite.buffer.AsSpan(0, MaSprite.size))
        {
            if (picture.ch != 0 && Font && Font.GetCharacterInfo(picture.ch, out var glyph))
                picture.RebuildCharUV(glyph);
            picture.hudMesh?.VertexDirty();
        }
    }

    /// <summary>To the left, and to the middle of the height.</summary>
    public void MoveAll(float fMoveX)
    {
        foreach (var picture in MaSprite.buffer.AsSpan(0, MaSprite.size))
            picture.Offset -= new Vector2(fMoveX, (picture.height - _mnHeight) * 0.5f);
    }

    public void MakeLeft() => Align(HUDAlignType.align_left);

    public void MakeCenter() => Align(HUDAlignType.align_center);

    public void MakeRight() => Align(HUDAlignType.align_right);

    internal void Align(HUDAlignType side)
    {
        _mnWidth -= MnSpriteGap;
        MoveAll(side switch { HUDAlignType.align_center => _mnWidth * 0.5f, HUDAlignType.align_right => _mnWidth, _ => 0 });
    }

    private HUDVertex AddLetter(in CharacterInfo info, char ch, Vector2 offset)
    {
        var letter = HUDVertex.QueryVertex(anchor);
        letter.ch = ch;
        letter.Offset = offset + MarkShift;
        letter.InitChar(info);
        Add(letter);
        return letter;
    }

    private void Add(HUDVertex picture)
    {
        MaSprite.Add(picture);
        _mnHeight = Math.Max(_mnHeight, picture.height);
    }
}
