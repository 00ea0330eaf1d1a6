/*
 * Draws a short string, such as a number, with one atlas picture per character, all in one
 * instance. The num and fontSize setters and OnAwake lead to SetNum, which lays the pictures out
 * from left to right and then lets SetAlignment shift each one by the total width. Only then is
 * the snippet written to the batch.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

public enum HorizontalAlignment
{
    Left = 0,
    Middle = 1,
    Right = 2,
}

/// <summary>Up to nine characters drawn as pictures of the atlas, each named by its character. Others take no room.</summary>
[Serializable]
public class HudNum : HudComponent
{
    public string m_Num = "1000";

    /// <summary>Stretches the pictures.</summary>
    public float m_FontSize = 1;

    public HorizontalAlignment m_Alignment = HorizontalAlignment.Middle;

    public HudNum() => m_HudType = HudType.Num;

    public string num
    {
        get => m_Num;
        set
        {
            // An equal string needs no new layout; fontSize has no such check and always lays out
            // again.
            if (m_Num == value)
                return;
            m_Num = value;
            SetNum(value);
        }
    }

    public float fontSize
    {
        get => m_FontSize;
        set
        {
            m_FontSize = value;
            SetNum(m_Num);
        }
    }

    public void SetNum(string? num)
    {
        if (!isinit || atlasMapping is not { } mapping)
            return;
        if (string.IsNullOrEmpty(num))
        {
            ResizeDataSnippet(0);
            return;
        }
        ResizeDataSnippet(1);
        var snippet = GetDataSnippet(0)!;
        snippet.ResetNineParam();
        var pen = 0.001f;
        var placed = 0;
        // The limit counts pictures found, not characters read, so unknown characters use up
        // neither a quad nor width.
        foreach (var character in num)
        {
            if (placed == quadCount)
                break;
            if (mapping.GetSpriteInfo(character.ToString()) is not { } info)
                continue;
            var size = new Vector2(info.size.x, info.size.y) * m_FontSize;
            snippet.SetSpriteId(placed, info.index);
            snippet.SetSpritePositon(placed, new Vector2(pen, -size.y / 2));
            snippet.SetSpriteSize(placed, size);
            pen += size.x;
            placed++;
        }
        // A second pass is needed because the full width is known only now. Three pictures of
        // width 10 start near 0, 10 and 20; Middle moves them by about 15 to -15, -5 and 5.
        for (var quad = 0; quad < placed; quad++)
            SetAlignment(pen, snippet, quad);
        snippet.WriteParamData();
    }

    public void SetAlignment(float lenght, HudDataSnippet snippet, int index)
    {
        var place = snippet.GetSpritePosition(index);
        place.x -= m_Alignment switch
        {
            HorizontalAlignment.Right => lenght,
            HorizontalAlignment.Middle => lenght / 2,
            _ => 0,
        };
        snippet.SetSpritePositon(index, place);
    }

    protected override void OnAwake()
    {
        // Reported here because SetNum returns silently without a mapping.
        if (atlasMapping is null)
            HudRendererCenter.Tell($"The numbers of the label {parent!.Name} can't be drawn: it names no atlas mapping");
        SetNum(m_Num);
    }
}
