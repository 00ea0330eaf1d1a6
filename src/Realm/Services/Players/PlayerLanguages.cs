using System;
using System.Collections.Concurrent;

namespace Brimhold.Realm.Services;

/// <summary>The languages that players have chosen in the game, by the publisher's numbers for them. Who hasn't said reads English. Open to all threads.</summary>
public sealed class PlayerLanguages
{
    private const int MostPlayers = 100_000, LongestAccount = 20;

    /// <summary>In the order in which texts stand side by side.</summary>
    private static readonly string[] known = ["en", "cn", "th"];

    private readonly ConcurrentDictionary<string, int> chosen = [];

    public void Choose(string account, string language)
    {
        if (Array.IndexOf(known, language) is >= 0 and var index && account.Length is > 0 and <= LongestAccount
            && (chosen.Count < MostPlayers || chosen.ContainsKey(account)))
            chosen[account] = index;
    }

    /// <summary>The one of these texts, in English, Chinese and Thai, that the player reads. A text may be there in English alone.</summary>
    /// <param name="account">null for somebody unknown</param>
    public T Pick<T>(string? account, params ReadOnlySpan<T> texts) =>
        account is not null && chosen.TryGetValue(account, out var index) && index < texts.Length ? texts[index] : texts[0];
}
