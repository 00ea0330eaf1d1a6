using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using LiteDB;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;

namespace Brimhold.Toolkit.Script;

/// <summary>
/// The scripts' door to the local documents. No operation fails: instead of an error there is an empty result, a count of 0 or a walk
/// that ends early.
/// </summary>
public static class DatabaseHelper
{
    private const int MostNested = 100, MostValues = 1_000_000;

    /// <summary>Keeps texts as they are. The usual one trims them and drops empty ones.</summary>
    private static readonly BsonMapper mapper = new() { TrimWhitespace = false, EmptyStringToNull = false };

    private static BsonDocument? _IBsonDocument;

    // Looked up each time: every return to the login scene brings a new one.
    private static IDatabaseService Database =>
        IoCRepository.Instance.Get<IDatabaseService>() ?? throw new InvalidOperationException("There is no database yet");

    /// <summary>Gives the scripts what they write queries with and get as answers.</summary>
    internal static void Serve(LuaHost scripts)
    {
        scripts.AddTypes(typeof(BsonDocument), typeof(BsonValue), typeof(BsonArray), typeof(BsonType), typeof(BsonExpression), typeof(Query), typeof(ObjectId));
        scripts.IsSound = value => value is not BsonValue bson || IsSound(bson);
    }

    /// <summary>The database follows a value into its parts by recursion, so one that contains itself would end the process.</summary>
    private static bool IsSound(BsonValue value)
    {
        var left = MostValues;
        return Fits(value, MostNested);

        bool Fits(BsonValue part, int depth)
        {
            if (--left < 0 || depth == 0)
                return false;
            return part switch
            {
                BsonArray array => array.All(p => Fits(p, depth - 1)),
                BsonDocument document => document.Values.All(p => Fits(p, depth - 1)),
                _ => true,
            };
        }
    }

    private static BsonDocument Checked(BsonDocument document) =>
        IsSound(document) ? document : throw new ArgumentException("The document is nested too deeply", nameof(document));

    /// <returns>One shared document, which the next call changes.</returns>
    public static BsonDocument GetBsonDocument(Dictionary<string, object?> dict)
    {
        _IBsonDocument ??= [];
        _IBsonDocument.Clear();
        return Fill(_IBsonDocument, dict);
    }

    public static bool InsertDataBySingle2Bson(Dictionary<string, object?> dict, string blockName) =>
        Guarded(() => Database.InsertData(GetBsonDocument(dict), blockName));

    public static void InsertDataByKey2Bson(string key, BsonDocument doc, string blockName) => Guarded(() =>
    {
        Database.InsertData(key, Checked(doc), blockName);
        return true;
    });

    public static void InsertDataByList2Bson(List<Dictionary<string, object?>> dicts, string blockName) =>
        Guarded(() => Database.InsertData(dicts.ConvertAll(d => Fill([], d)), blockName));

    public static bool UpdateDataBySingle2Bson(BsonDocument doc, string blockName) => Guarded(() => Database.UpdateData(Checked(doc), blockName));

    public static bool UpdateDataByKey2Bson(string key, BsonDocument doc, string blockName) => Guarded(() => Database.UpdateData(key, Checked(doc), blockName));

    public static bool DeleteDataByKey2Bson(string key, string blockName) => Guarded(() => Database.DeleteData<BsonDocument>(key, blockName));

    /// <returns>How many were deleted.</returns>
    public static int DeleteDataByQuery2Bson(BsonExpression query, string blockName) =>
        Guarded(() => Database.DeleteData<BsonDocument>(query, blockName));

    public static void FindAllData2Bson(string blockName, Action<BsonDocument> call) =>
        Guarded(() => Walk(Database.FindAllData<BsonDocument>(blockName), call));

    public static void FindDataByQuery2Bson(BsonExpression query, string blockName, Action<BsonDocument> call, int limit) =>
        Guarded(() => Walk(Database.FindData<BsonDocument>(query, limit, blockName), call));

    public static BsonDocument? FindDataByQuerySingle2Bson(BsonExpression query, string blockName) =>
        Guarded(() => Database.FindData<BsonDocument>(query, blockName));

    public static int GetCount2Bson(string blockName) => Guarded(() => Database.Count<BsonDocument>(blockName));

    public static int GetCountByQuery2Bson(BsonExpression query, string blockName) => Guarded(() => Database.Count<BsonDocument>(query, blockName));

    private static BsonDocument Fill(BsonDocument document, Dictionary<string, object?> dict)
    {
        foreach (var (key, value) in dict)
            document[key] = mapper.Serialize(value?.GetType() ?? typeof(object), value);
        return document;
    }

    private static bool Walk(IEnumerable<BsonDocument> documents, Action<BsonDocument> call)
    {
        foreach (var document in documents)
            call(document);
        return true;
    }

    private static T? Guarded<T>(Func<T> operation)
    {
        try
        {
            return operation();
        }
        catch
        {
            return default;
        }
    }
}
