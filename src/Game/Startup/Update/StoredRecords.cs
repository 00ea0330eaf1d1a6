using System;
using System.Collections.Generic;
using Quarn.Modular.Database;
using Quarn.Runtime.Logging;

namespace Brimhold.Game.Startup;

/// <summary>Changes the local database. When that fails, for want of room for example, the client goes on with what it has in memory.</summary>
internal static class StoredRecords
{
    /// <summary>Inserts the record or replaces the one of that key.</summary>
    /// <returns>whether it is kept; if not, a line is logged</returns>
    public static bool Store<T>(this IDatabaseService database, string key, T record, string collection, ILog? log) => Try(() =>
    {
        if (!database.UpdateData(key, record, collection)) database.InsertData(key, record, collection);
    }, collection, log);

    public static void Remove<T>(this IDatabaseService database, string key, string collection, ILog? log) =>
        Try(() => database.DeleteData<T>(key, collection), collection, log);

    /// <inheritdoc cref="Store"/>
    public static bool Replace<T>(this IDatabaseService database, List<T> all, string collection, ILog? log) => Try(() =>
    {
        database.ClearData(collection);
        if (all.Count > 0) database.InsertData(all, collection);
    }, collection, log);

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
