using System.Collections.Generic;
using System.Globalization;

namespace Brimhold.Toolkit.Hud;

/// <summary>A frame of a small animation.</summary>
public struct UISpriteGifFrame
{
    public float m_fNextGapTime;
    public int m_nOffsetX, m_nOffsetY, m_nScaleWidth, m_nScaleHeight;
    public int m_nChangeSpriteID;
    public string? m_SpriteName;

    /// <summary>Looked up at the first use. What isn't found then stays 0.</summary>
    public int m_nSpriteID
    {
        get
        {
            if (m_nChangeSpriteID != 0 || m_SpriteName is null)
                return m_nChangeSpriteID;
            m_nChangeSpriteID = CAtlasMng.instance.SpriteNameToID(m_SpriteName);
            if (m_nChangeSpriteID == 0)
                m_nChangeSpriteID = IntParse(m_SpriteName);
            m_SpriteName = null;
            return m_nChangeSpriteID;
        }
    }

    public static int IntParse(string? text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;
}

/// <summary>A small animation of sprites that can stand in a text.</summary>
public class UISpriteGif
{
    public int m_nID, m_nWidth, m_nHeight;
    public UISpriteGifFrame[] m_FrameInfo = [];
}

/// <summary>Knows the small animations by their numbers. The scripts bring them with <see cref="SetSpriteCfgConfig"/>.</summary>
public class UISpriteGifManager
{
    private readonly Dictionary<int, UISpriteGif> m_SpriteGif = [];
    private int m_nMaxID;

    public static UISpriteGifManager Instance { get; } = new();

    /// <summary>Takes the place of all animations there are.</summary>
    public void SetSpriteCfgConfig(UISpriteGifConfig? config)
    {
        m_SpriteGif.Clear();
        if (config is null)
            return;
        foreach (var stored in config.gifList)
        {
            var frames = new UISpriteGifFrame[stored.frame.Count];
            for (var i = 0; i < frames.Length; i++)
            {
                var frame = stored.frame[i];
                frames[i] = new UISpriteGifFrame
                {
                    m_fNextGapTime = frame.fNextGapTime,
                    m_SpriteName = frame.SpriteName,
                    m_nOffsetX = frame.OffsetX,
                    m_nOffsetY = frame.OffsetY,
                    m_nScaleWidth = frame.ScaleWidth,
                    m_nScaleHeight = frame.ScaleHeight,
                };
            }
            m_SpriteGif[stored.ID] = new UISpriteGif { m_nID = stored.ID, m_nWidth = stored.Width, m_nHeight = stored.Height, m_FrameInfo = frames };
            if (m_nMaxID < stored.ID)
                m_nMaxID = stored.ID;
        }
    }

    /// <returns>The highest number there has ever been.</returns>
    public int GetMaxGifID() => m_nMaxID;

    public bool IsValidGif(int id) => m_SpriteGif.ContainsKey(id);

    public UISpriteGif? GetSpriteGif(int id) => m_SpriteGif.GetValueOrDefault(id);

    public int GetSpriteGifWidth(int id) => GetSpriteGif(id)?.m_nWidth ?? 0;

    public int GetSpriteGifHeight(int id) => GetSpriteGif(id)?.m_nHeight ?? 0;

    public void LoadXmlEditorMode()
    {
    }
}
