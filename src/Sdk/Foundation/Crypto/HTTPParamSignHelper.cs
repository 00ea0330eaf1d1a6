using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Framework.Collections;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.Helper;

/// <summary>Signs the parameters of a request: joined in the order of their names, for the signature that a subclass makes.</summary>
public abstract class HTTPParamSignHelper
{
    private const string TAG = "HTTPParamSignHelper";

    protected abstract string Sign(string raw);

    public string SignByOrderAsc(IReadOnlyDictionary<string, string?> @params, bool isEncode)
    {
        if (@params.Count == 0)
            throw new ArgumentException("There is no parameter to sign", nameof(@params));
        KeyValuePair<string, string?>[] pairs = [.. @params];
        ExchangeSort.SortInFullPasses<KeyValuePair<string, string?>>(pairs, (a, b) => Compare(a.Key, b.Key));
        if (UniformLogger.IsEnable())
            UniformLogger.Debug(TAG, "RAW:" + string.Join('&', pairs.Select(pair => $"{pair.Key}={LogMask.Value(pair.Key, pair.Value)}")));
        return Sign(string.Join('&', pairs.Select(pair => $"{pair.Key}={(isEncode ? URLEncodeHelper.EscapeData(pair.Value, true) : pair.Value)}")));
    }

    /// <summary>Only as far as the shorter name goes: of two names that begin alike, the one that came first stays first.</summary>
    private static int Compare(string a, string b)
    {
        var length = Math.Min(a.Length, b.Length);
        return string.CompareOrdinal(a, 0, b, 0, length);
    }
}
