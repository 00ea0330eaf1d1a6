using System;
using System.Text;
using Brimhold.Engine;

namespace ORN.Base.Foundation.Helper;

/// <summary>Escapes values for addresses and forms. Servers compare signatures over the result byte for byte.</summary>
public static class URLEncodeHelper
{
    /// <param name="isPlusForSpace">true writes a blank as "+"; false writes it as "%20" and leaves ":" as it is</param>
    public static string EscapeURL(string? s, bool isPlusForSpace)
    {
        var escaped = WebText.EscapeUrl(s);
        return isPlusForSpace ? escaped : escaped.Replace("+", "%20").Replace("%3a", ":", StringComparison.Ordinal);
    }

    /// <param name="encoding">Only UTF-8 is in use.</param>
    public static string EscapeURL(string? s, bool isPlusForSpace, Encoding encoding) => EscapeURL(s, isPlusForSpace);

    public static string EscapeData(string? s) => WebText.EscapeForm(s);

    public static string EscapeData(string? s, bool isUpper) => string.IsNullOrEmpty(s) ? "" : URLPercentEncoder.Encode(s, isUpper);
}
