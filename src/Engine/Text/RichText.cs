using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A part of a rich text that can be touched. Start and length count characters of the text as it was set.</summary>
public readonly record struct TextLink(string Id, int Start, int Length);

/// <summary>Where a rich text stands: one horizontal and one vertical value together.</summary>
[Flags]
public enum RichTextAlignment
{
    Left = 1,
    Center = 2,
    Right = 4,
    Top = 256,
    Middle = 512,
    Bottom = 1024,
}

/// <summary>A label with links, inline sprites and a colour for each corner of its glyphs.</summary>
public class RichText : TextGraphic
{
    [Stored] private RichTextAlignment alignment = RichTextAlignment.Left | RichTextAlignment.Top;
    [Stored] private bool useGradient;
    [Stored] private Color topLeft = Color.White;
    [Stored] private Color topRight = Color.White;
    [Stored] private Color bottomLeft = Color.White;
    [Stored] private Color bottomRight = Color.White;

    /// <summary>Raised after a rich text has built a new mesh.</summary>
    public static event Action<RichText>? Rebuilt;

    public RichTextAlignment Alignment { get => alignment; set => Set(ref alignment, value); }

    /// <summary>Multiplies each glyph with the colours of <see cref="SetGradient"/>.</summary>
    public bool UseGradient
    {
        get => useGradient;
        set
        {
            useGradient = value;
            MarkVerticesDirty();
        }
    }

    /// <summary>The links of the text as it was last drawn.</summary>
    public IReadOnlyList<TextLink> Links => Generator.Links;

    public void SetGradient(Color topLeft, Color topRight, Color bottomLeft, Color bottomRight)
    {
        this.topLeft = topLeft;
        this.topRight = topRight;
        this.bottomLeft = bottomLeft;
        this.bottomRight = bottomRight;
        UseGradient = true;
    }

    /// <returns>The index of the link under a point of the screen, or -1.</returns>
    public int LinkAt(Vector2 screenPoint, Camera? camera) =>
        RectTools.ScreenToLocal(RectTransform, screenPoint, camera, out var local) ? Generator.LinkAt(local) : -1;

    public override TextSettings GetSettings() => base.GetSettings() with { Anchor = Anchor, Tags = TextTags.Rich };

    protected override void BuildMesh(MeshBuilder builder)
    {
        base.BuildMesh(builder);
        if (useGradient)
            ApplyGradient(builder.Vertices);
        Rebuilt?.Invoke(this);
    }

    /// <summary>Where two values of one direction are set, the outer one counts.</summary>
    private TextAnchor Anchor
    {
        get
        {
            var column = alignment.HasFlag(RichTextAlignment.Right) ? 2 : alignment.HasFlag(RichTextAlignment.Left) ? 0 : 1;
            var row = alignment.HasFlag(RichTextAlignment.Bottom) ? 2 : alignment.HasFlag(RichTextAlignment.Top) ? 0 : 1;
            return (TextAnchor)(row * 3 + column);
        }
    }

    private void ApplyGradient(Span<UiVertex> vertices)
    {
        for (var i = 0; i + 3 < vertices.Length; i += 4)
        {
            vertices[i].Color = (Color)vertices[i].Color * bottomLeft;
            vertices[i + 1].Color = (Color)vertices[i + 1].Color * topLeft;
            vertices[i + 2].Color = (Color)vertices[i + 2].Color * topRight;
            vertices[i + 3].Color = (Color)vertices[i + 3].Color * bottomRight;
        }
    }
}
