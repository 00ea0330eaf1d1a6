/*
 * Holds the head-up display's sprites, atlases and title fonts, and answers lookups by name or
 * number. InitCfg comes first: it reads the catalogue, has it numbered and creates the loader that
 * later fetches atlas pictures and fonts on demand. Lookups that find nothing give null or 0
 * instead of throwing, so they can be chained from sprite to atlas. DestroyAll empties everything
 * and drops the loader, after which InitCfg can run again.
 */
using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// The catalogue of all sprites, atlases and fonts of the head-up display. Others name them by numbers from 1, which hold until
/// <see cref="DestroyAll"/>; 0 means none.
/// </summary>
public partial class CAtlasMng
{
    public const string HUD_ATLAS_PATH = "/Res/HUD/HudAtlas/";
    public const string HudFontName = "HudFont_{0}";
    public const string hudDefineLuaFilePath = "/Scripts/ScriptLua/game/modules/Hud/HudDefineEx.txt";

    private const string Catalogue = "assets_all", NumberSprites = "HudNumberSpriteObj";

    /// <summary>
    /// Faults already logged, by their full text; emptied by DestroyAll, so that they are told anew
    /// after a reload.
    /// </summary>
    private readonly HashSet<string> told = [];
    private bool m_bInit;
    /// <summary>
    /// Fetches atlas pictures and fonts between InitCfg and DestroyAll. While it is null, pictures
    /// and fonts are not loaded.
    /// </summary>
    private ResourceLoader? m_loader;
    private CharIntDictionary? m_dictNumberSprites;

    /// <summary>Title fonts by their index.</summary>
    public Dictionary<int, UIFont> Fonts { get; } = [];

    public static CAtlasMng instance { get; } = new();

    /// <summary>Loads the catalogue. A second time does nothing.</summary>
    public void InitCfg()
    {
        if (m_bInit)
            return;
        // A loader for the two configuration assets alone, given back below. Both are loaded
        // synchronously, so their callbacks are through by then.
        var loader = ResourceLoader.Create();
        // With the asset database the text file is read straight from disk, and if it is missing
        // the catalogue stays empty without a message. The other modes load the binary asset, and
        // ReadCatalogue does the numbering.
        if (AssetBundleConfig.ResourceLoadMode != ResourceLoadMode.AssetDataBase)
            loader.LoadAsset(Catalogue, ReadCatalogue, ResourceLoadMethod.Sync);
        else if (File.Exists(GetAtlasCfgPath(true)))
        {
            SerializeToTxt(new SerializeText(SerializeType.read, GetAtlasCfgPath(true)));
            MakeSpriteAtlasID();
        }
        loader.LoadAsset(NumberSprites, asset =>
        {
            if (asset is HudNumberSpriteScriptableObject numbers)
                m_dictNumberSprites = numbers.numberSpirteDictionary;
        }, ResourceLoadMethod.Sync);
        ResourceLoader.Destroy(loader);
        // Set even if an asset was missing, so another try needs DestroyAll first.
        m_bInit = true;
        ResourceLoader.Destroy(m_loader);
        m_loader = ResourceLoader.Create();
    }

    /// <summary>Forgets all sprites, atlases and fonts.</summary>
    public void DestroyAll()
    {
        m_bInit = false;
        m_AllSprite.Clear();
        m_TexAtlas.Clear();
        m_SpritePtr.Clear();
        m_AtlasPtr.Clear();
        // The fonts are copies that outlive a change of scene, so they have to be destroyed here.
        // One that is already gone is skipped.
        foreach (var font in Fonts.Values)
        {
            if (font)
                EngineObject.Destroy(font.GameObject);
        }
        Fonts.Clear();
        told.Clear();
        ResourceLoader.Destroy(m_loader);
        m_loader = null;
    }

    public bool FindSpriteByName(string name) => GetSprite(name) is not null;

    public UISpriteInfo? GetSprite(string? name) => string.IsNullOrEmpty(name) ? null : m_AllSprite.GetValueOrDefault(name);

    /// <returns>0 when there is none of that name.</returns>
    public int SpriteNameToID(string? name)
    {
        if (GetSprite(name) is { } sprite)
            return sprite.m_nNameID;
        // An empty catalogue, as before InitCfg, would otherwise report every name asked for.
        if (m_AllSprite.Count > 0)
            MissingNames.Tell("sign", name);
        return 0;
    }

    public int GetSpriteAtlasID(string name) => GetSprite(name)?.m_nAtlasID ?? 0;

    public string? GetAtlasNameBySpriteName(string name) => GetSprite(name)?.m_szAtlasName;

    public UITexAtlas? GetAltasBySpriteName(string name) => GetAltas(GetSprite(name)?.m_szAtlasName);

    public UITexAtlas? GetAltas(string? name) => string.IsNullOrEmpty(name) ? null : m_TexAtlas.GetValueOrDefault(name);

    public int AtlasNameToID(string name) => GetAltas(name)?.m_nAtlasID ?? 0;

    /// <summary>
    /// Numbers start at 1 and slots at 0. The null check stays with the caller, because a gap
    /// between stored numbers leaves an empty slot.
    /// </summary>
    public UISpriteInfo? GetSpriteByID(int id) => m_SpritePtr.IsValid(id - 1) ? m_SpritePtr[id - 1] : null;

    /// <summary>For whoever is about to show it: one that is missing is told.</summary>
    public UISpriteInfo? GetSafeSpriteByID(int id)
    {
        var sprite = GetSpriteByID(id);
        // The number 0 means no sprite on purpose, and with an empty catalogue every number would
        // be missing; neither is told.
        if (sprite is null && id != 0 && m_AllSprite.Count > 0)
            TellOnce($"The head-up display should show the sprite {id}, which is in no atlas");
        return sprite;
    }

    public UITexAtlas? GetAtlasByID(int id) => m_AtlasPtr.IsValid(id - 1) ? m_AtlasPtr[id - 1] : null;

    /// <summary>
    /// Goes from sprite number to atlas number to atlas. An unknown sprite yields atlas number 0,
    /// which stands for none.
    /// </summary>
    public UITexAtlas? FastGetAtlasBySpriteID(int id) => GetAtlasByID(GetAtlasIDBySpriteID(id));

    public UITexAtlas? GetSafeAltasBySpriteID(int id) => FastGetAtlasBySpriteID(id);

    public int GetAtlasIDBySpriteID(int id) => GetSpriteByID(id)?.m_nAtlasID ?? 0;

    public int GetAtlasRefBySpriteID(int id) => FastGetAtlasBySpriteID(id)?.m_nRef ?? 0;

    /// <summary>
    /// Adds a half before the cast cuts off the fraction, which rounds to the nearest: 31.5 gives
    /// 32 and 31.4 gives 31.
    /// </summary>
    public int GetSpriteWidth(int id) => GetSpriteByID(id) is { } sprite ? (int)(sprite.outer.width + 0.5f) : 0;

    public int GetSpriteHeight(int id) => GetSpriteByID(id) is { } sprite ? (int)(sprite.outer.height + 0.5f) : 0;

    /// <param name="atlasName">Empty: the sprites of all atlases.</param>
    public List<UISpriteInfo> GetAllSprite(string atlasName)
    {
        // The list is new on each call, but its entries are the catalogue's own objects, so
        // changing one changes the catalogue.
        var found = new List<UISpriteInfo>();
        foreach (var sprite in m_AllSprite.Values)
        {
            if (string.IsNullOrEmpty(atlasName) || sprite.m_szAtlasName == atlasName)
                found.Add(sprite);
        }
        return found;
    }

    /// <returns>The sprite that numbers over heads draw a character with.</returns>
    public int GetNumberSpriteID(char ch) => m_dictNumberSprites?.GetValueOrDefault(ch) ?? 0;

    internal void SetNumberSprites(CharIntDictionary sprites) => m_dictNumberSprites = sprites;

    /// <summary>Loads an atlas's picture and tells whether that has worked; also false when it is there already.</summary>
    public void LoadAtlas(int atlasId, Action<bool>? callback)
    {
        // False may thus mean unknown, nameless or already loaded. Whoever needs to tell them
        // apart has to look at m_MainTex.
        if (GetAtlasByID(atlasId) is not { } atlas || atlas.m_MainTex || atlas.m_szAtlasName.Length == 0)
            callback?.Invoke(false);
        else
            LoadTexture(atlas, callback);
    }

    public void LoadAtlasByName(string atlasName)
    {
        if (GetAltas(atlasName) is { } atlas && !atlas.m_MainTex)
            LoadTexture(atlas, null);
    }

    public UIFont? GetHUDTitleFont(int index)
    {
        // A font that was destroyed elsewhere is still in the dictionary but tests as false, and
        // is then loaded again.
        if (Fonts.TryGetValue(index, out var known) && known)
            return known;
        if (m_loader is null)
            return null;
        var font = LoadFont(m_loader, index);
        // A missing font is not remembered, so each call tries to load it again; only the message
        // comes once.
        if (font == null)
            TellOnce($"The font {index} of the head-up display is missing: its texts stay empty");
        else
            Fonts[index] = font;
        return font;
    }

    /// <summary>
    /// Makes a copy of the template, so that changes to the font object leave the asset alone. The
    /// local is filled by the callback, which works only because the load is synchronous.
    /// </summary>
    private static UIFont? LoadFont(ResourceLoader loader, int index)
    {
        UIFont? font = null;
        loader.LoadAsset(string.Format(null, HudFontName, index), asset =>
        {
            if (asset is not GameObject template || !template)
                return;
            var made = EngineObject.Copy(template);
            made.DontDestroyOnLoad();
            font = made.GetComponent<UIFont>();
            // A template without a UIFont is of no use, and its copy would otherwise stay through
            // every change of scene.
            if (font == null)
                EngineObject.Destroy(made);
        }, ResourceLoadMethod.Sync);
        return font;
    }

    public string GetAtlasCfgPath(bool bLoadFromTxt) => Folders.ApplicationData + HUD_ATLAS_PATH + Catalogue + (bLoadFromTxt ? ".txt" : ".bytes");

    public string GetHudDefineLuaFilePath() => Folders.ApplicationData + hudDefineLuaFilePath;

    public virtual bool IsEditorMode() => false;

    /// <summary>
    /// This base version ignores its arguments and reads no picture; a derived class can supply
    /// real pixels.
    /// </summary>
    public virtual Color GetAtlasPixelBilinear(int atlasId, float u, float v) => Color.White;

    /// <summary>What is missing is asked for again and again.</summary>
    internal void TellOnce(string fault)
    {
        // Add returns false for a text it already holds. Texts that differ in a number count as
        // separate faults.
        if (told.Add(fault))
            EngineLog.Error(fault);
    }

    /// <summary>
    /// Calls back on each path, with true only if a picture is there. After a failure m_MainTex
    /// stays empty, so the next request tries again.
    /// </summary>
    private void LoadTexture(UITexAtlas atlas, Action<bool>? callback)
    {
        if (m_loader is null)
        {
            callback?.Invoke(false);
            return;
        }
        m_loader.LoadAsset(atlas.m_szAtlasName, asset =>
        {
            // An asset of another type becomes null here and is treated like a missing one.
            atlas.m_MainTex = asset as Texture;
            if (!atlas.m_MainTex)
                TellOnce($"The atlas {atlas.m_szAtlasName} of the head-up display has no picture");
            callback?.Invoke(atlas.m_MainTex);
        }, ResourceLoadMethod.Sync, resType: typeof(Texture));
    }
}
