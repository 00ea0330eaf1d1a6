using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets the scripts provide what rich texts name, and find touched links. There is one provider of each kind.</summary>
public static class RichTextHelper
{
    private static Func<int, string, Sprite?>? lastOnSpriteAsset;
    private static Func<int, string, Font?>? lastOnFontAsset;

    // They are functions of scripts that end.
    static RichTextHelper()
    {
        GameSession.Ended += ResetSpriteAssetRequest;
        GameSession.Ended += ResetFontAssetRequest;
    }

    /// <param name="request">Gets the hash of a name and the name.</param>
    public static void SetSpriteAssetRequest(Func<int, string, Sprite?> request)
    {
        ResetSpriteAssetRequest();
        lastOnSpriteAsset = request;
        RichTextAssets.SpriteRequested += request;
        // A text may have asked in vain before.
        RichTextAssets.ClearNames();
    }

    /// <inheritdoc cref="SetSpriteAssetRequest"/>
    public static void SetFontAssetRequest(Func<int, string, Font?> request)
    {
        ResetFontAssetRequest();
        lastOnFontAsset = request;
        RichTextAssets.FontRequested += request;
    }

    /// <summary>Names in texts are asked for anew afterwards.</summary>
    public static void ResetSpriteAssetRequest()
    {
        if (lastOnSpriteAsset == null)
            return;
        RichTextAssets.SpriteRequested -= lastOnSpriteAsset;
        RichTextAssets.ClearNames();
        lastOnSpriteAsset = null;
    }

    public static void ResetFontAssetRequest()
    {
        RichTextAssets.FontRequested -= lastOnFontAsset;
        lastOnFontAsset = null;
    }

    /// <summary>The link of a rich text under a point of the screen.</summary>
    public static TextLink? FindIntersectingLink(Transform transform, Vector2 position)
    {
        if (transform.GetComponent<RichText>() is not { } text)
            return null;
        var index = text.LinkAt(position, CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera));
        return index < 0 ? null : text.Links[index];
    }
}
