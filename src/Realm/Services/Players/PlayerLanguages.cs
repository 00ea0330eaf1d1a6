using System;
using System.Collections.Concurrent;

namespace Brimhold.Realm.Services;

/// <summary>In which language players read what the realm writes, by the publisher's numbers for them. Open to all threads.</summary>
/// <param name="usual">That of whoever hasn't chosen one, if anybody can tell.</param>
public sealed class PlayerLanguages(Func<string>? usual = null)
{
    private const int MostPlayers = 100_000, LongestAccount = 20;

    /// <summary>In the order in which texts stand side by side.</summary>
    internal static readonly string[] Known = ["en", "cn", "th"];

    private readonly ConcurrentDictionary<string, string> chosen = [];

    public void Choose(string account, string language)
    {
        if (Array.IndexOf(Known, language) is >= 0 and var index && account.Length is > 0 and <= LongestAccount
            && (chosen.Count < MostPlayers || chosen.ContainsKey(account)))
            chosen[account] = Known[index];
    }

    /// <param name="account">null for somebody unknown</param>
    /// <param name="otherwise">What to take when nobody can tell.</param>
    public string Of(string? account, string otherwise = "en") =>
        account is not null && chosen.TryGetValue(account, out var language) ? language : usual?.Invoke() ?? otherwise;
}
