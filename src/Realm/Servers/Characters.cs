using System.Collections.Generic;
using System.Linq;
using System.Threading;

namespace Brimhold.Realm.Servers;

/// <summary>
/// Whose account plays under which name. Who comes first with an account keeps the name, so that nobody else plays or buys as him. A name
/// that nobody with an account has used is everybody's. Open to all threads.
/// </summary>
public sealed class Characters
{
    private const string File = "characters";

    /// <summary>Nobody can take all good names.</summary>
    private const int MostOfOne = 100;

    private readonly Lock gate = new();
    private readonly Records records;

    /// <summary>Whoever has come last stands last.</summary>
    private readonly List<Character> characters;

    /// <param name="users">The accounts that there are. If their record was lost, the names are free again.</param>
    public Characters(Records records, ICollection<string> users)
    {
        this.records = records;
        characters = records.Read<Character>(File).FindAll(character => users.Contains(character.User));
    }

    /// <param name="user">Empty for somebody without an account.</param>
    /// <returns>whether he may play under this name</returns>
    public bool Enter(string name, string user)
    {
        lock (gate)
        {
            var known = Find(name);
            if (known != null && known.User != user)
                return false;
            if (user.Length == 0 || (known != null && characters[^1] == known))
                return true;
            if (known != null)
                characters.Remove(known);
            else if (characters.Count(character => character.User == user) >= MostOfOne)
                return false;
            characters.Add(known ?? new Character { Name = name, User = user });
            records.Write(File, characters);
            return true;
        }
    }

    /// <returns>empty for a name that is everybody's</returns>
    public string FindUser(string name)
    {
        lock (gate)
            return Find(name)?.User ?? "";
    }

    /// <summary>For whom something comes that a user has paid for. What names another user's character goes to his own.</summary>
    public string FindReceiver(string name, string user)
    {
        lock (gate)
        {
            var isHis = name.Length is > 0 and <= LoginServer.LongestName && (Find(name)?.User ?? user) == user;
            return isHis ? name : FindLatest(user) ?? user;
        }
    }

    /// <returns>the name under which this account has come last; null for none</returns>
    public string? FindLatest(string user)
    {
        lock (gate)
            return characters.FindLast(character => character.User == user)?.Name;
    }

    private Character? Find(string name) => characters.Find(character => character.Name == name);
}
