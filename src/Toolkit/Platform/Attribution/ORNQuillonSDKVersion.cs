using System;
using System.Linq;
using Brimhold.Engine;

namespace Quillon;

/// <summary>The version of the attribution SDK, which is packaged with it, such as <c>2.4.1.17 SU3</c>.</summary>
internal sealed class ORNQuillonSDKVersion
{
    private string? codebase;

    /// <returns>such as <c>2.4.1+17 with SU3</c>; what isn't released yet stands as it is written</returns>
    public string GenerateCodebase() => codebase ??= Generate(BuiltIn.Load<TextAsset>("QuillonSDKVersion")?.Text.Trim() ?? "");

    internal static string Generate(string text)
    {
        var words = text.Split(' ');
        var parts = words[0].Split('.');
        if (parts.Length < 3 || text.Contains("alpha", StringComparison.Ordinal) || text.Contains("beta", StringComparison.Ordinal))
            return text;
        var core = string.Join('.', parts[..3]);
        var build = parts.Length > 3 ? parts[3] : core;
        var special = words.FirstOrDefault(word => word.Contains("SU", StringComparison.Ordinal))?.Replace("SU", "", StringComparison.Ordinal);
        return string.IsNullOrEmpty(special) ? $"{core}+{build}" : $"{core}+{build} with SU{special}";
    }
}
