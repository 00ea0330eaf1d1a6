/*
 * Reads and writes the catalogue of sprites and atlases and gives its entries their numbers.
 * Serialize and SerializeToTxt fill or store the two dictionaries; after a read MakeSpriteAtlasID
 * has to follow, since it builds the number tables from them and finds each sprite's atlas number
 * by the atlas's name. ReadCatalogue does both steps for the binary form, InitCfg for the text.
 * The tables hold the same objects as the dictionaries, at the number less one, so entries added
 * to a dictionary are not found by number until the numbering runs again.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;

namespace Brimhold.Toolkit.Hud;

// The stored form of the catalogue: binary as it is shipped, or the same values as text. Both are read and written by one routine.
public partial class CAtlasMng
{
    /// <summary>
    /// Goes up when a field is added, and the new field needs a version check in both routines.
    /// Files from 1 on hold numbers, from 2 the shader name, from 3 the count of saves, from 4
    /// m_bCanLOD.
    /// </summary>
    private const byte FormatVersion = 4;

    // In the order of the file, which decides who keeps a doubled number.
    private Dictionary<string, UISpriteInfo> m_AllSprite = [];
    private Dictionary<string, UITexAtlas> m_TexAtlas = [];

    /// <summary>By number, from 1 at the front.</summary>
    private readonly CMyArray<UISpriteInfo?> m_SpritePtr = new();
    private readonly CMyArray<UITexAtlas?> m_AtlasPtr = new();

    /// <summary>How often the tool has saved the file.</summary>
    private int m_nFileVersion;

    public void Serialize(CSerialize ar)
    {
        // Writing stores this value; reading replaces it by the file's own, and the checks below
        // go by that.
        var version = FormatVersion;
        ar.ReadWriteValue(ref version);
        // The callbacks are static and can't capture the local, so they ask the archive for the
        // version.
        ar.SetVersion(version);
        if (version > 2)
            ar.ReadWriteValue(ref m_nFileVersion);
        ar.SerializeDictionary(ref m_AllSprite!, static (CSerialize ar, ref string key, ref UISpriteInfo sprite) =>
        {
            // The binary form carries no labels, so the order and types of these calls are the
            // format itself. Swapping two would misread existing files.
            ar.ReadWriteValue(ref key!);
            sprite ??= new UISpriteInfo();
            ar.ReadWriteValue(ref sprite.name!);
            ar.ReadWriteValue(ref sprite.outer);
            ar.ReadWriteValue(ref sprite.inner);
            ar.ReadWriteValue(ref sprite.rotated);
            ar.ReadWriteValue(ref sprite.paddingLeft);
            ar.ReadWriteValue(ref sprite.paddingRight);
            ar.ReadWriteValue(ref sprite.paddingTop);
            ar.ReadWriteValue(ref sprite.paddingBottom);
            ar.ReadWriteValue(ref sprite.m_szAtlasName!);
            // A sprite of version 0 ends here; reading on would eat into the next entry.
            // MakeSpriteAtlasID supplies both numbers afterwards.
            if (ar.GetVersion() < 1)
                return;
            ar.ReadWriteValue(ref sprite.m_nNameID);
            ar.ReadWriteValue(ref sprite.m_nAtlasID);
        });
        ar.SerializeDictionary(ref m_TexAtlas!, static (CSerialize ar, ref string key, ref UITexAtlas atlas) =>
        {
            ar.ReadWriteValue(ref key!);
            atlas ??= new UITexAtlas();
            ar.ReadWriteValue(ref atlas.m_szAtlasName!);
            ar.ReadWriteValue(ref atlas.m_szTexName!);
            // The enum travels as an int. When read, 0 means pixels and any other number texture
            // coordinates.
            var units = (int)atlas.m_Coordinates;
            ar.ReadWriteValue(ref units);
            atlas.m_Coordinates = units == 0 ? Coordinates.Pixels : Coordinates.TexCoords;
            ar.ReadWriteValue(ref atlas.m_PixelSize);
            ar.ReadWriteValue(ref atlas.m_nTexWidth);
            ar.ReadWriteValue(ref atlas.m_nTexHeight);
            if (ar.GetVersion() > 0)
                ar.ReadWriteValue(ref atlas.m_nAtlasID);
            if (ar.GetVersion() > 1)
                ar.ReadWriteValue(ref atlas.m_szShaderName!);
            if (ar.GetVersion() > 3)
                ar.ReadWriteValue(ref atlas.m_bCanLOD);
        });
    }

    /// <summary>
    /// Has to keep the fields and version checks of Serialize. The labels belong to the format and
    /// don't follow the field names throughout: m_bCanLOD is stored as "CanScale".
    /// </summary>
    public void SerializeToTxt(SerializeText ar)
    {
        var version = FormatVersion;
        ar.ReadWriteValue("Version", ref version);
        ar.SetVersion(version);
        if (version > 2)
            ar.ReadWriteValue("SaveCount", ref m_nFileVersion);
        ar.SerializeDictionary("AllSprite", ref m_AllSprite!, static (SerializeText ar, ref string key, ref UISpriteInfo sprite) =>
        {
            ar.ReadWriteValue("Sprite", ref key!);
            sprite ??= new UISpriteInfo();
            ar.ReadWriteValue("name", ref sprite.name!);
            ar.ReadWriteValue("outer", ref sprite.outer);
            ar.ReadWriteValue("inner", ref sprite.inner);
            ar.ReadWriteValue("rotated", ref sprite.rotated);
            ar.ReadWriteValue("paddingLeft", ref sprite.paddingLeft);
            ar.ReadWriteValue("paddingRight", ref sprite.paddingRight);
            ar.ReadWriteValue("paddingTop", ref sprite.paddingTop);
            ar.ReadWriteValue("paddingBottom", ref sprite.paddingBottom);
            ar.ReadWriteValue("AtlasName", ref sprite.m_szAtlasName!);
            if (ar.GetVersion() < 1)
                return;
            ar.ReadWriteValue("NameID", ref sprite.m_nNameID);
            ar.ReadWriteValue("AtlasID", ref sprite.m_nAtlasID);
        });
        ar.SerializeDictionary("AllAtlas", ref m_TexAtlas!, static (SerializeText ar, ref string key, ref UITexAtlas atlas) =>
        {
            ar.ReadWriteValue("Atlas", ref key!);
            atlas ??= new UITexAtlas();
            ar.ReadWriteValue("AtlasName", ref atlas.m_szAtlasName!);
            ar.ReadWriteValue("TexName", ref atlas.m_szTexName!);
            var units = (int)atlas.m_Coordinates;
            ar.ReadWriteValue("Coordinates", ref units);
            atlas.m_Coordinates = units == 0 ? Coordinates.Pixels : Coordinates.TexCoords;
            ar.ReadWriteValue("PixelSize", ref atlas.m_PixelSize);
            ar.ReadWriteValue("texWidth", ref atlas.m_nTexWidth);
            ar.ReadWriteValue("texHeight", ref atlas.m_nTexHeight);
            if (ar.GetVersion() > 0)
                ar.ReadWriteValue("AtlasID", ref atlas.m_nAtlasID);
            if (ar.GetVersion() > 1)
                ar.ReadWriteValue("ShaderName", ref atlas.m_szShaderName!);
            if (ar.GetVersion() > 3)
                ar.ReadWriteValue("CanScale", ref atlas.m_bCanLOD);
        });
    }

    /// <summary>
    /// Numbers sprites and atlases. Stored numbers stay, so that what was written against an older file still fits; new entries
    /// fill the gaps.
    /// </summary>
    /// <returns>whether anything got another number</returns>
    public bool MakeSpriteAtlasID()
    {
        // Number takes a filled slot for an owner, so entries of an earlier run must go first.
        m_AtlasPtr.Clear();
        m_AtlasPtr.reserve(m_TexAtlas.Count);
        // The limit lets stored atlas numbers run one past the count: with 3 atlases a stored 4
        // stays, while a 5 is replaced.
        var changed = Number(m_AtlasPtr, m_TexAtlas.Values, m_TexAtlas.Count + 1, static atlas => ref atlas.m_nAtlasID);
        // Atlases have their final numbers by now, so the stored atlas number of a sprite is
        // overwritten by a lookup of its atlas name; 0 if there is no such atlas.
        foreach (var sprite in m_AllSprite.Values)
            sprite.m_nAtlasID = AtlasNameToID(sprite.m_szAtlasName);
        m_SpritePtr.Clear();
        m_SpritePtr.reserve(m_AllSprite.Count);
        // Number stands to the left of the || because sprites must be numbered even when an atlas
        // has already changed.
        return Number(m_SpritePtr, m_AllSprite.Values, MostSprites, static sprite => ref sprite.m_nNameID) || changed;
    }

    /// <summary>
    /// Returns a reference, so that Number can both read and overwrite the number field of either
    /// class.
    /// </summary>
    private delegate ref int IdOf<T>(T entry);

    /// <summary>A damaged file must not make the table larger than memory.</summary>
    private const int MostSprites = 1 << 20;

    /// <summary>
    /// Works in two passes, so that a new entry can't take a number that a later one has stored.
    /// Stored numbers 1, 3, 3, 0 become 1, 3, 2, 4: the first 3 keeps its slot, the second fills
    /// the gap, and the last goes to the end.
    /// </summary>
    private static bool Number<T>(CMyArray<T?> table, IEnumerable<T> entries, int highest, IdOf<T> idOf) where T : class
    {
        var waiting = new List<T>();
        foreach (var entry in entries)
        {
            var id = idOf(entry);
            // A slot beyond the end of the table counts as free. The first entry to claim a number
            // keeps it.
            if (id >= 1 && id <= highest && (!table.IsValid(id - 1) || table[id - 1] is null))
                table.GrowSet(id - 1, entry);
            else
                waiting.Add(entry);
        }
        var free = 0;
        foreach (var entry in waiting)
        {
            // The search goes on from the last slot filled, since the ones before it are taken.
            free = table.FindNextNull(free);
            table.GrowSet(free++, entry);
            // After the increment, free is both the next index to search from and the number of
            // the slot just filled.
            idOf(entry) = free;
        }
        return waiting.Count > 0;
    }

    private void ReadCatalogue(EngineObject? asset)
    {
        // Also covers a null asset. The dictionaries stay as they were.
        if (asset is not TextAsset text)
        {
            EngineLog.Error($"The head-up display has no catalogue of sprites: the text {Catalogue} is missing");
            return;
        }
        Serialize(new CSerialize(SerializeType.read, text.Bytes, text.Bytes.Length));
        MakeSpriteAtlasID();
        // A stray is a sprite whose atlas name is empty or unknown, which the numbering has left
        // at 0. It is reported but stays in the catalogue.
        var strays = 0;
        foreach (var sprite in m_AllSprite.Values)
            strays += sprite.m_nAtlasID == 0 ? 1 : 0;
        if (strays > 0 || m_AllSprite.Count == 0)
            EngineLog.Error($"The catalogue {Catalogue} of the head-up display is damaged: {strays} of its {m_AllSprite.Count} sprites belong to no atlas");
    }
}
