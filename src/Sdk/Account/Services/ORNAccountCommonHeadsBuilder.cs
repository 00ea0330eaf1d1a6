using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Core;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Makes the signed headers with which the web pages of the publisher's own accounts know the game.</summary>
/// <param name="secretKey">Signs, and is never sent or logged.</param>
public sealed class ORNAccountCommonHeadsBuilder(string gameId, string secretKey, string apiVersion, string udid, string uiid, string familyAlias)
{
    private const string TAG = "DefaultCommonHeads";

    public Dictionary<string, string> Build(string path, Dictionary<string, string> queries) => Build(path, queries, null);

    /// <param name="path">What follows after a question mark isn't signed: that is what <paramref name="queries"/> are for.</param>
    /// <param name="customHeaders">Signed, too.</param>
    public Dictionary<string, string> Build(string path, Dictionary<string, string> queries, Dictionary<string, string>? customHeaders)
    {
        var headers = new Dictionary<string, string>(customHeaders ?? [])
        {
            ["x-orn-game-id"] = gameId,
            ["x-orn-nonce"] = ORNSDKContext.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture),
            ["x-orn-udid"] = udid,
            ["x-orn-uiid"] = uiid,
        };
        headers["x-orn-sign"] = Sign(path.Split('\\', '?')[0], headers, queries);
        headers["x-orn-ver"] = apiVersion;
        headers["x-orn-family"] = familyAlias;
        return headers;
    }

    private string Sign(string resource, Dictionary<string, string> headers, Dictionary<string, string> queries)
    {
        var signed = new Dictionary<string, string>(headers);
        if (resource.Length > 0)
            signed["resource"] = resource;
        foreach ((var key, var value) in queries)
            signed[key] = value;
        var keys = signed.Keys.ToArray();
        Sort(keys);
        var text = string.Join('&', keys.Select(key => $"{key}={signed[key]}"));
        UniformLogger.Debug(TAG, "BuildOrderSignDatas :" + LogMask.Address(text));
        return MD5Helper.GetMd5String(text + secretKey);
    }

    /// <summary>
    /// The service sorts in the same way: by the characters that both keys have. Where one key begins the other, they stay as they came,
    /// which is no order that a library's sort could keep.
    /// </summary>
    private static void Sort(string[] keys)
    {
        for (var end = keys.Length - 1; end > 0; end--)
        {
            for (var i = 0; i < end; i++)
            {
                var length = Math.Min(keys[i].Length, keys[i + 1].Length);
                if (string.CompareOrdinal(keys[i], 0, keys[i + 1], 0, length) > 0)
                    (keys[i], keys[i + 1]) = (keys[i + 1], keys[i]);
            }
        }
    }
}
