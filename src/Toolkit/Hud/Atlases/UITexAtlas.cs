using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>What the rectangles of an atlas's sprites are measured in.</summary>
public enum Coordinates
{
    /// <summary>From the upper left corner of the picture.</summary>
    Pixels = 0,
    TexCoords = 1,
}

/// <summary>One picture that holds many sprites. The picture itself is loaded when something shows it.</summary>
public class UITexAtlas
{
    private readonly HashSet<HUDMesh> waiting = [];

    /// <summary>Also the name of the picture's asset.</summary>
    public string m_szAtlasName = "Input name";
    public string m_szTexName = "";
    public string m_szShaderName = "";
    /// <summary>It may come with a download, long after the first sign that shows it.</summary>
    public Texture? m_MainTex
    {
        get;
        set
        {
            field = value;
            if (!value)
                return;
            foreach (var mesh in waiting)
            {
                // It may show another atlas by now.
                if (mesh.AtlasID == m_nAtlasID)
                    mesh.ShowTexture(value);
            }
            waiting.Clear();
        }
    }

    /// <summary>From 1 once the catalogue has numbered it.</summary>
    public int m_nAtlasID;
    public Coordinates m_Coordinates;
    public int m_PixelSize = 1;
    public int m_PMA = -1;
    public int m_nTexWidth = 1;
    public int m_nTexHeight = 1;
    public bool m_bCanLOD;
    public int m_nRef;

    public Texture? mainTexture => m_MainTex;

    /// <summary>The mesh gets the picture as soon as it is there.</summary>
    internal void Await(HUDMesh mesh) => waiting.Add(mesh);

    public int texWidth => m_nTexWidth;

    public int texHeight => m_nTexHeight;

    public Coordinates coordinates
    {
        get => m_Coordinates;
        set => m_Coordinates = value;
    }

    public int pixelSize
    {
        get => m_PixelSize;
        set => m_PixelSize = value;
    }

    public bool premultipliedAlpha => false;

    public bool IsCanLOD() => m_bCanLOD;

    public void SetLODFlag(bool bCanLOD) => m_bCanLOD = bCanLOD;

    public void SetTextureSizeByTexture(Texture? texture) =>
        (m_nTexWidth, m_nTexHeight) = texture ? (texture.Width, texture.Height) : (1, 1);

    public void SetTextureSizeByMaterial(Material? material)
    {
        SetTextureSizeByTexture(material ? material.GetTexture("_MainTex") : null);
        if (material && material.Shader is { } shader)
            m_szShaderName = shader.Name;
    }

    public void CopyFromSetting(UITexAtlas other) =>
        (m_Coordinates, m_PixelSize, m_PMA) = (other.m_Coordinates, other.m_PixelSize, other.m_PMA);

    public void AdjustAtlas(UITexAtlas other)
    {
        (m_szAtlasName, m_szTexName, m_szShaderName) = (other.m_szAtlasName, other.m_szTexName, other.m_szShaderName);
        (m_PixelSize, m_nAtlasID, m_Coordinates) = (other.m_PixelSize, other.m_nAtlasID, other.m_Coordinates);
        (m_nTexWidth, m_nTexHeight, m_bCanLOD) = (other.m_nTexWidth, other.m_nTexHeight, other.m_bCanLOD);
    }
}
