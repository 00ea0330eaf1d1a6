/*
 * Gives the mesh its material and texture: those of an atlas when its number isn't 0, otherwise
 * those of the font. The setters make a material if there is none and then look for the texture.
 * An atlas that has none yet is asked to load, with the mesh handed to it as waiting.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

// What the mesh is drawn with. Pictures of atlases and fonts may come later than the mesh.
public partial class HUDMesh
{
    private static readonly int mainTexture = Shader.PropertyId("_MainTex"), reverseY = Shader.PropertyId("_ReverseY");

    public void SetAtlasID(int nAtlasID)
    {
        mAtlasID = nAtlasID;
        // A material made earlier is kept, along with its shader, so the setter that comes first
        // decides until Release.
        if (!m_mat)
            m_mat = HudMaterials.Make("UIHUDSprite");
        QueryTexture();
    }

    /// <param name="stencilComp">Counts only when the material is made.</param>
    public virtual void SetAtlasIDForMapHud(int nAtlasID, int stencilComp)
    {
        mAtlasID = nAtlasID;
        if (!m_mat)
        {
            m_mat = HudMaterials.Make("UIMapHUDSprite");
            m_mat.SetInt("_StencilComp", stencilComp);
        }
        QueryTexture();
    }

    /// <summary>Shows letters of this font from now on.</summary>
    public void SetFont(UIFont? font)
    {
        mFont = font;
        TakeFontTexture();
    }

    public void QueryTexture()
    {
        if (mAtlasID == 0)
            return;
        // Keeps Append from asking again with each picture that is pushed.
        m_bQueryTexture = true;
        OnLoadHudAtlas();
    }

    public void OnLoadHudAtlas()
    {
        if (mAtlasID == 0)
        {
            TakeFontTexture();
            return;
        }
        var atlases = CAtlasMng.instance;
        if (atlases.GetAtlasByID(mAtlasID) is not { } atlas)
            return;
        // Until the atlas has its texture, the material stays as it is.
        if (!atlas.mainTexture)
        {
            atlas.Await(this);
            atlases.LoadAtlas(mAtlasID, null);
        }
        else if (m_mat && !ReferenceEquals(m_mat.GetTexture(mainTexture), atlas.mainTexture))
            ShowTexture(atlas.mainTexture);
    }

    /// <summary>Which way the screen's rows run.</summary>
    public static float GetReserveY() => 1;

    internal void ShowTexture(Texture texture)
    {
        if (!m_mat)
            return;
        m_mat.SetTexture(mainTexture, texture);
        m_mat.SetFloat(reverseY, GetReserveY());
    }

    private void TakeFontTexture()
    {
        if (!m_mat)
            m_mat = HudMaterials.Make("UIHUDFront");
        // Without a font, its material or a texture in that, nothing changes. A texture that is
        // already shown is left alone, and so are its offset and scale.
        if (!mFont || mFont.material is not { } source || source.GetTexture(mainTexture) is not { } texture
            || ReferenceEquals(m_mat.GetTexture(mainTexture), texture))
            return;
        ShowTexture(texture);
        m_mat.SetTextureOffset("_MainTex", source.GetTextureOffset("_MainTex"));
        m_mat.SetTextureScale("_MainTex", source.GetTextureScale("_MainTex"));
    }
}
