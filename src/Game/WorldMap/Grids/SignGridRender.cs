using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Hud;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Signs that stand on tiles and face the screen, below all titles: the player's own and those of the guild, at most one of each on a
/// tile. Changes are seen after <see cref="RebuildMesh"/>.
/// </summary>
public class SignGridRender
{
    /// <summary>By <see cref="TileGrid.KeyOf"/>.</summary>
    private readonly Dictionary<long, HUDVertex> _dicSelf = [], _dicGuild = [];
    private HUDRender? _meshRender;
    private int _atlasID;

    static SignGridRender() => GameSession.Ending += Instance.Clear;

    public static SignGridRender Instance { get; } = new();

    /// <summary>Takes away the signs that are still there.</summary>
    public void Init(int atlasID)
    {
        Clear();
        (_atlasID, _meshRender) = (atlasID, new HUDRender());
        HUDTitleRender.Instance.SetSignGridRender(_meshRender);
    }

    /// <summary>A tile that has the same sign keeps it as it stands.</summary>
    public void AddSign(int q, int r, int spriteId, bool isSelf, float offsetX, float offsetY, float offsetZ, float scale)
    {
        if (_meshRender == null)
            return;
        var signs = isSelf ? _dicSelf : _dicGuild;
        var key = TileGrid.KeyOf(q, r);
        if (signs.TryGetValue(key, out var before))
        {
            if (before.SpriteID == spriteId)
                return;
            RemoveSign(q, r, isSelf);
        }
        var sign = HUDVertex.QueryVertex();
        sign.hudMesh = _meshRender.QueryMesh(_atlasID, 0);
        sign.WorldPos = TileGrid.PlaceOf(q, r) + new Vector3(offsetX, offsetY, offsetZ);
        sign.SpriteID = spriteId;
        sign.InitSprite(0, 0, true);
        sign.Scale = scale;
        sign.hudMesh.PushHUDVertex(sign);
        signs.Add(key, sign);
    }

    public void RemoveSign(int q, int r, bool isSelf)
    {
        if ((isSelf ? _dicSelf : _dicGuild).Remove(TileGrid.KeyOf(q, r), out var sign))
            HUDVertex.Drop(sign);
    }

    public void ClearSign(int q, int r)
    {
        RemoveSign(q, r, true);
        RemoveSign(q, r, false);
    }

    public void RebuildMesh()
    {
        if (_meshRender == null)
            return;
        _meshRender.FillMesh();
        HUDTitleRender.Instance.FillMeshRender();
    }

    public void Clear()
    {
        if (_meshRender == null)
            return;
        foreach (var signs in new[] { _dicSelf, _dicGuild })
        {
            foreach (var sign in signs.Values)
                HUDVertex.Drop(sign);
            signs.Clear();
        }
        HUDTitleRender.Instance.SetSignGridRender(null);
        _meshRender.Release();
        _meshRender = null;
    }
}

/// <summary>The signs as scripts reach them.</summary>
public static class SignGridMgr
{
    /// <inheritdoc cref="SignGridRender.Init"/>
    public static void Init(int atlasID) => SignGridRender.Instance.Init(atlasID);

    public static void Clear() => SignGridRender.Instance.Clear();

    /// <inheritdoc cref="SignGridRender.AddSign"/>
    public static void AddSign(int q, int r, int spriteId, bool isSelf, float offsetX, float offsetY, float offsetZ, float scale) =>
        SignGridRender.Instance.AddSign(q, r, spriteId, isSelf, offsetX, offsetY, offsetZ, scale);

    public static void RemoveSign(int q, int r, bool isSelf) => SignGridRender.Instance.RemoveSign(q, r, isSelf);

    public static void ClearSign(int q, int r) => SignGridRender.Instance.ClearSign(q, r);

    /// <summary>Shows what was changed.</summary>
    public static void RebuildMesh() => SignGridRender.Instance.RebuildMesh();
}
