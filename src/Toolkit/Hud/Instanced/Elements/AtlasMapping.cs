using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Hud;

/// <summary>A picture of an atlas by the number that labels name it with, and its size in pixels.</summary>
[Serializable]
public class SpriteInfo
{
    public int index;
    public Vector2Int size;
}

/// <summary>
/// The pictures of an atlas by name, and the texture by which the labels' shader finds them by number. The asset tools write it; a
/// picture with a border is there as nine more, named by its own name, "_" and 0 to 8.
/// </summary>
public class AtlasMapping : DataAsset
{
    public SpriteAtlas? m_SpriteAtlas;
    public int m_Width, m_Height;
    public int m_AtlasMappingWidth, m_AtlasMappingHeight;

    /// <summary>For editors only.</summary>
    public bool isGenAtlasMapping;

    [Stored] private SerializableDictionary<string, SpriteInfo> nameToSpriteInfo = [];

    /// <summary>Where each picture lies in the atlas, by number: left, bottom, width and height in pixels.</summary>
    [Stored] private Vector4[] places = [];

    private Texture2D? m_AtlasMappingTex, m_AtlasTex;

    public int width => m_Width;

    public int height => m_Height;

    public Texture2D? atlasMappingTex => m_AtlasMappingTex;

    public int atlasMappingWidth => m_AtlasMappingWidth;

    public int atlasMappingHeight => m_AtlasMappingHeight;

    public Texture2D? atlasTex
    {
        get
        {
            if (m_AtlasTex || !m_SpriteAtlas)
                return m_AtlasTex;
            foreach (var name in nameToSpriteInfo.Keys)
            {
                if (m_SpriteAtlas.Find(name) is { } sprite)
                    return m_AtlasTex = sprite.Texture;
            }
            return null;
        }
    }

    /// <returns>null when the atlas has no picture of that name</returns>
    public SpriteInfo? GetSpriteInfo(string name) => nameToSpriteInfo.GetValueOrDefault(name);

    public void GenAtlasMappingInfo()
    {
        // The asset tools have done it.
    }

    protected override void OnEnable()
    {
        if (places.Length == 0 || places.Length > m_AtlasMappingWidth * m_AtlasMappingHeight)
        {
            EngineLog.Error($"The atlas mapping {Name} is damaged: {places.Length} pictures don't fit into {m_AtlasMappingWidth} x {m_AtlasMappingHeight}");
            return;
        }
        var pixels = new Half[m_AtlasMappingWidth * m_AtlasMappingHeight * 4];
        for (var i = 0; i < places.Length; i++)
        {
            for (var part = 0; part < 4; part++)
                pixels[i * 4 + part] = (Half)places[i][part];
        }
        m_AtlasMappingTex = new Texture2D(m_AtlasMappingWidth, m_AtlasMappingHeight, TextureFormat.RgbaHalf) { Name = Name, Filter = TextureFilter.Point };
        m_AtlasMappingTex.SetBlock(0, 0, m_AtlasMappingWidth, m_AtlasMappingHeight, MemoryMarshal.AsBytes(pixels.AsSpan()));
        m_AtlasMappingTex.Apply();
    }

    protected override void OnRelease() => DestroyNow(m_AtlasMappingTex);
}
