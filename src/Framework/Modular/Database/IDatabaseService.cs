using System.Collections.Generic;
using LiteDB;

namespace Quarn.Modular.Database;

/// <summary>
/// The client's local documents, in named collections. A collection without a name is "customers".
/// Without a store every operation gives its empty result.
/// </summary>
public interface IDatabaseService
{
    /// <summary>Drops every collection. Does nothing while the store is closed.</summary>
    void ClearData();

    /// <inheritdoc cref="ClearData()"/>
    void ClearData(string? blockName);

    /// <summary>Stores the document under a new identifier.</summary>
    bool InsertData<T>(T data, string? blockName);

    void InsertData<T>(string key, T data, string? blockName);

    /// <returns>How many documents were inserted.</returns>
    int InsertData<T>(List<T> dataList, string? blockName);

    /// <summary>Replaces the document with the same identifier.</summary>
    /// <returns>false when there is none.</returns>
    bool UpdateData<T>(T data, string? blockName);

    /// <inheritdoc cref="UpdateData{T}(T, string?)"/>
    bool UpdateData<T>(string key, T data, string? blockName);

    /// <returns>How many documents were replaced.</returns>
    int UpdateData<T>(List<T> dataList, string? blockName);

    /// <summary>Inserts or replaces the documents by their keys: all of them or, after a failure, none.</summary>
    void StoreData<T>(IEnumerable<KeyValuePair<string, T>> data, string? blockName);

    /// <summary>Puts the documents in the place of all that are there. After a failure, and after a kill, the old ones are still there.</summary>
    void ReplaceData<T>(List<T> dataList, string? blockName);

    bool DeleteData<T>(string key, string? blockName);

    /// <returns>How many documents were deleted.</returns>
    int DeleteData<T>(BsonExpression query, string? blockName);

    IEnumerable<T> FindAllData<T>(string? blockName);

    IEnumerable<T> FindData<T>(BsonExpression query, int limit, string? blockName);

    T? FindData<T>(BsonExpression query, string? blockName);

    int Count<T>(string? blockName);

    int Count<T>(BsonExpression query, string? blockName);
}
