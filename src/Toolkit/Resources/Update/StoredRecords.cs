using System;
using System.Collections.Generic;
using Quarn.Modular.Database;
using Quarn.Runtime.Logging;

namespace Brimhold.Toolkit.Resources;

/// <summary>Changes the local database. When that fails, for want of room for example, the client goes on with what it has in memory.</summary>
internal static class StoredRecords
{
    /// <summary>Inserts the records or replaces those of the same key.</summary>
    /// <returns>whether they are kept; if not, a line is logged</returns>
    public static bool Store<T>(this IDatabaseService database, IEnumerable<KeyValuePair<string, T>> records, string collection, ILog? log) =>
        Try(() => database.StoreData(records, collection), collection, log);

    public static void Remove<T>(this IDatabaseService database, string key, string collection, ILog? log) =>
        Try(() => database.DeleteData<T>(key, collection), collection, log);

    /// <summary>Puts these records in the place of all that are there.</summary>
    /// <inheritdoc cref="Store"/>
    public static bool Replace<T>(this IDatabaseService database, List<T> all, string collection, ILog? log) =>
        Try(() => database.ReplaceData(all, collection), collection, log);

    private static bool Try(Action change, string collection, ILog? log)
    {
        try
        {
            change();
            return true;
        }
        catch (Exception e)
        {
            log?.ErrorFormat("{0} can't be changed in the local database: {1}", collection, e.Message);
            return false;
        }
    }
}
