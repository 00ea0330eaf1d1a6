/*
 * Draws a picture of the atlas as up to nine quads of a single instance. SetSprite is the way in:
 * it remembers the sprite and, once the component is initialised, lets the image type choose
 * between Show, Fill and Slice. Each of them takes the emptied snippet from Begin, places quads
 * around the image's middle with SetQuad, and ends with SetAmount and WriteParamData, because the
 * setters change only the snippet's copy. Size, fill settings and expansions are read during that
 * layout, so a change to them shows with the next one.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

public enum ImageType
{
    Simple = 0,
    Sliced = 1,
    Filled = 2,
}

public enum FillMethod
{
    Horizontal = 0,
    Vertical = 1,
}

/// <summary>
/// Fill multiplies by these values, so the low end must stay 0 and the high end 1, just as in
/// OriginVertical.
/// </summary>
public enum OriginHorizontal
{
    Left = 0,
    Right = 1,
}

public enum OriginVertical
{
    Bottom = 0,
    Top = 1,
}

/// <summary>A further picture that goes with a simple one.</summary>
[Serializable]
public class SpriteExpansion
{
    [NotStored] public HudImage? hudimage;
    public Sprite? sprite;

    /// <summary>Its middle, from the middle of the image.</summary>
    public Vector2 position;

    public Vector2 size = new(100, 100);
}

/// <summary>A picture of the canvas's atlas: as it is, as a frame whose border keeps its width, or partly filled.</summary>
[Serializable]
public class HudImage : HudComponent
{
    public Sprite? m_Sprite;
    public Vector2 m_Size = new(100, 100);
    public ImageType m_ImageType;
    public FillMethod m_FillMethod;

    /// <summary>The end that stays: <see cref="OriginHorizontal"/> or <see cref="OriginVertical"/>.</summary>
    public int m_FillOrigin;

    /// <summary>
    /// Share of the size that Fill keeps along its axis: 1 leaves the whole quad, 0 leaves it
    /// without extent.
    /// </summary>
    public float m_FillAmount = 1;
    public List<SpriteExpansion> m_SpriteExpansion = [];
    private Sprite? wanted;

    public HudImage() => m_HudType = HudType.Image;

    /// <summary>Shows another picture than the authored one. One that the atlas doesn't have changes nothing.</summary>
    public void SetSprite(Sprite? sprite)
    {
        if (!sprite)
            return;
        // Kept before the check below, so that a sprite set too early is still drawn by OnAwake in
        // place of m_Sprite.
        wanted = sprite;
        if (!isinit)
            return;
        if (atlasMapping is not { } mapping)
        {
            HudRendererCenter.Tell($"The pictures of the label {parent!.Name} can't be drawn: it names no atlas mapping");
            return;
        }
        switch (m_ImageType)
        {
            // A sliced sprite without a border has no frame to keep, so it falls through to Show.
            case ImageType.Sliced when sprite.Border != default:
                Slice(mapping, sprite);
                break;
            case ImageType.Filled:
                Fill(mapping, sprite);
                break;
            default:
                Show(mapping, sprite);
                break;
        }
    }

    public void SetNativeSize()
    {
        if (!m_Sprite)
            return;
        m_Size = new Vector2(m_Sprite.Rect.width, m_Sprite.Rect.height);
        SetSprite(m_Sprite);
    }

    protected override void OnAwake() => SetSprite(wanted ? wanted : m_Sprite);

    private void Show(AtlasMapping mapping, Sprite sprite)
    {
        // The lookup comes before Begin, so an unknown sprite leaves the quads of the former one
        // untouched.
        if (Find(mapping, sprite) is not { } info)
            return;
        var snippet = Begin();
        SetQuad(snippet, 0, info, m_Size / -2, m_Size);
        var quad = 1;
        for (var i = 0; i < Math.Min(m_SpriteExpansion.Count, quadCount - 1); i++)
        {
            var more = m_SpriteExpansion[i];
            more.hudimage = this;
            // The quad number grows only when a picture is found, so the quads stay packed, while
            // an entry without one still counts towards the loop's limit.
            if (more.sprite && Find(mapping, more.sprite) is { } found)
                SetQuad(snippet, quad++, found, more.position - more.size / 2, more.size);
        }
        snippet.SetAmount(1, 0, 0);
        snippet.WriteParamData();
    }

    private void Fill(AtlasMapping mapping, Sprite sprite)
    {
        if (Find(mapping, sprite) is not { } info)
            return;
        var snippet = Begin();
        Vector2 place = m_Size / -2, size = m_Size;
        if (m_FillMethod == FillMethod.Horizontal)
        {
            // With a width of 100, an amount of 0.25 and origin 1, the place moves from -50 to 25
            // and the width becomes 25, so the right edge stays at 50. With origin 0 the left edge
            // stays at -50.
            place.x += size.x * (1 - m_FillAmount) * m_FillOrigin;
            size.x *= m_FillAmount;
        }
        else
        {
            place.y += size.y * (1 - m_FillAmount) * m_FillOrigin;
            size.y *= m_FillAmount;
        }
        SetQuad(snippet, 0, info, place, size);
        snippet.SetAmount(m_FillAmount, m_FillOrigin, (int)m_FillMethod);
        snippet.WriteParamData();
    }

    /// <summary>Columns from the left, each from below.</summary>
    private void Slice(AtlasMapping mapping, Sprite sprite)
    {
        var snippet = Begin();
        var border = sprite.Border;
        // Must come before the edges are computed: borders wider than the image would make them
        // cross and give the middle quads a negative size.
        Narrow(ref border.x, ref border.z, m_Size.x);
        Narrow(ref border.y, ref border.w, m_Size.y);
        ReadOnlySpan<float> xs = [0, border.x, m_Size.x - border.z, m_Size.x], ys = [0, border.y, m_Size.y - border.w, m_Size.y];
        var isKnown = false;
        for (var i = 0; i < quadCount; i++)
        {
            // Part 5 gives column 1 and row 2, the top of the middle column; the parts' names in
            // the mapping must be numbered in this order.
            int x = i / 3, y = i % 3;
            if (mapping.GetSpriteInfo($"{sprite.Name}_{i}") is not { } info)
                continue;
            isKnown = true;
            SetQuad(snippet, i, info, new Vector2(xs[x], ys[y]) - m_Size / 2, new Vector2(xs[x + 1] - xs[x], ys[y + 1] - ys[y]));
        }
        if (!isKnown)
            HudRendererCenter.Tell($"The atlas mapping {mapping.Name} has no parts of the frame {sprite.Name}");
        snippet.SetAmount(1, 0, 0);
        snippet.WriteParamData();

        static void Narrow(ref float low, ref float high, float room)
        {
            // The sum is taken before either side changes, so both shrink by the same factor: 30
            // and 30 in a room of 40 become 20 and 20. A sum of zero returns early, as it can't be
            // divided by.
            var both = low + high;
            if (both <= room || both == 0)
                return;
            low *= room / both;
            high *= room / both;
        }
    }

    /// <summary>
    /// Clears the places and sizes in the copy, as a layout with fewer quads would otherwise keep
    /// some of the last one. Nothing reaches the batch until the caller writes it.
    /// </summary>
    private HudDataSnippet Begin()
    {
        ResizeDataSnippet(1);
        var snippet = GetDataSnippet(0)!;
        snippet.ResetNineParam();
        return snippet;
    }

    private static SpriteInfo? Find(AtlasMapping mapping, Sprite sprite)
    {
        var info = mapping.GetSpriteInfo(sprite.Name);
        if (info is null)
            HudRendererCenter.Tell($"The atlas mapping {mapping.Name} has no picture {sprite.Name}");
        return info;
    }

    private static void SetQuad(HudDataSnippet snippet, int quad, SpriteInfo info, Vector2 place, Vector2 size)
    {
        snippet.SetSpriteId(quad, info.index);
        snippet.SetSpritePositon(quad, place);
        snippet.SetSpriteSize(quad, size);
    }
}
