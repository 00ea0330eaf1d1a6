using System;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Resources;

/// <summary>One asset, or all of a bundle, that the engine loads in the background.</summary>
public class AssetRequest : IClear
{
    /// <summary>Of the record when the load began: it has another one by the time it serves another bundle.</summary>
    public int ticket;
    public string name = "";
    public AssetOperation? request;
    public Action<string, EngineObject?, int>? callBack;
    public Action<EngineObject[]?, int>? callBackEx;
    private bool bCallFunc;

    public static AssetRequest Create() => ClassPoolMgr.AutoCreate<AssetRequest>();

    /// <summary>A request that has not answered yet answers null.</summary>
    public static void Destroy(AssetRequest request)
    {
        // By itself, because pools that were reset meanwhile take nothing back and clear nothing.
        request.Clear();
        ClassPoolMgr.Recycle(request);
    }

    /// <summary>Delivers the result as soon as it is there.</summary>
    public bool IsDone()
    {
        if (request is { IsDone: false })
            return false;
        bCallFunc = true;
        callBack?.Invoke(name, request?.Asset, ticket);
        callBackEx?.Invoke(request?.All, ticket);
        return true;
    }

    public void Clear()
    {
        var (one, all) = bCallFunc ? default : (callBack, callBackEx);
        var (wanted, began) = (name, ticket);
        ticket = 0;
        name = "";
        request = null;
        callBack = null;
        callBackEx = null;
        bCallFunc = false;
        one?.Invoke(wanted, null, began);
        all?.Invoke(null, began);
    }
}
