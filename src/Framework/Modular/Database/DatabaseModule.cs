using System;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using System.IO;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using LiteDB;
using Quarn.Modular.Ioc;
using Quarn.Runtime.Util;

namespace Quarn.Modular.Database;

/// <summary>
/// Keeps the local documents in "database.db" in the persistent data. What an operation has stored survives a kill of the process.
/// The module closes the store while the game is paused; an operation that comes meanwhile opens it again.
/// </summary>
public class DatabaseModule : ModuleBase, IDatabaseService
{
    private const string _defaultColName = "customers";

    private LiteDatabase? _db;
    private FileStream? _stream;
    private FileStream? journal; // holds what has not been worked into the file yet
    private bool reported;       // a store that can't be opened is told of once, and tried again by each operation

    public void ClearData()
    {
        if (_db == null)
            return;
        Change(db =>
        {
            foreach (var name in db.GetCollectionNames().ToList())
                db.DropCollection(name);
            return true;
        });
    }

    public void ClearData(string? blockName)
    {
        if (_db != null && !string.IsNullOrEmpty(blockName))
            Change(db => db.DropCollection(blockName));
    }

    public bool InsertData<T>(T data, string? blockName) => Change<T, BsonValue>(blockName, c => c.Insert(data)) is { IsNull: false };

    public void InsertData<T>(string key, T data, string? blockName) => Change<T, bool>(blockName, c =>
    {
        c.Insert(key, data);
        return true;
    });

    public int InsertData<T>(List<T> dataList, string? blockName) => Change<T, int>(blockName, c => c.Insert(dataList));

    public bool UpdateData<T>(T data, string? blockName) => Change<T, bool>(blockName, c => c.Update(data));

    public bool UpdateData<T>(string key, T data, string? blockName) => Change<T, bool>(blockName, c => c.Update(key, data));

    public int UpdateData<T>(List<T> dataList, string? blockName) => Change<T, int>(blockName, c => c.Update(dataList));

    public void StoreData<T>(IEnumerable<KeyValuePair<string, T>> data, string? blockName) => ChangeTogether<T>(blockName, collection =>
    {
        foreach (var (key, document) in data)
            collection.Upsert(key, document);
    });

    public void ReplaceData<T>(List<T> dataList, string? blockName) => ChangeTogether<T>(blockName, collection =>
    {
        collection.DeleteAll();
        collection.Insert(dataList);
    });

    public bool DeleteData<T>(string key, string? blockName) => Change<T, bool>(blockName, c => c.Delete(key));

    public int DeleteData<T>(BsonExpression query, string? blockName) => Change<T, int>(blockName, c => c.DeleteMany(query));

    // The results are read at once: a walk that is still open would hold the store while its caller changes it.
    public IEnumerable<T> FindAllData<T>(string? blockName) => Run<T, List<T>>(blockName, c => c.FindAll().ToList()) ?? [];

    public IEnumerable<T> FindData<T>(BsonExpression query, int limit, string? blockName) =>
        Run<T, List<T>>(blockName, c => c.Find(query, 0, limit).ToList()) ?? [];

    public T? FindData<T>(BsonExpression query, string? blockName) => Run<T, T>(blockName, c => c.FindOne(query));

    public int Count<T>(string? blockName) => Run<T, int>(blockName, c => c.Count());

    public int Count<T>(BsonExpression query, string? blockName) => Run<T, int>(blockName, c => c.Count(query));

    protected override void OnInit() => IoCRepository.Instance.Bind<IDatabaseService>(this);

    protected override void OnStart() => Open();

    protected override void OnEnd() => Close();

    protected override void OnDispose()
    {
        Close(); // an operation may have opened it again after the end
        IoCRepository.Instance.UnBind<IDatabaseService>();
        IoCRepository.Instance.UnBind<DatabaseModule>();
    }

    private R? Run<T, R>(string? blockName, Func<ILiteCollection<T>, R> operation) => Run(db => operation(Collection<T>(db, blockName)));

    private R? Change<T, R>(string? blockName, Func<ILiteCollection<T>, R> operation) => Change(db => operation(Collection<T>(db, blockName)));

    private void ChangeTogether<T>(string? blockName, Action<ILiteCollection<T>> changes) => Change(db =>
    {
        db.BeginTrans();
        try
        {
            changes(Collection<T>(db, blockName));
            return db.Commit();
        }
        catch
        {
            db.Rollback();
            throw;
        }
    });

    /// <summary>The store writes its journal on a thread of its own. Waiting for it takes microseconds and lets the change survive a kill.</summary>
    private R? Change<R>(Func<LiteDatabase, R> operation) => Run(db =>
    {
        var result = operation(db);
        var length = db.GetCollection("$database").FindOne(Query.All())["logFileSize"].AsInt64;
        if (!SpinWait.SpinUntil(() => journal!.Length >= length, 1000))
            throw new IOException("The local database can't be written");
        return result;
    });

    // The library takes names with a "$" for its own collections, one of which reads and writes any file.
    private static ILiteCollection<T> Collection<T>(LiteDatabase db, string? blockName) =>
        string.IsNullOrEmpty(blockName) ? db.GetCollection<T>(_defaultColName)
        : !blockName.StartsWith('$') ? db.GetCollection<T>(blockName)
        : throw new ArgumentException($"No block can be called \"{blockName}\"", nameof(blockName));

    /// <summary>A failure may be the caller's, or come from a damaged place in the file. Reading everything tells which.</summary>
    private R? Run<R>(Func<LiteDatabase, R> operation)
    {
        Open();
        if (_db == null)
            return default;
        try
        {
            return operation(_db);
        }
        catch (Exception e) when (e is not LiteException { ErrorCode: LiteException.INDEX_DUPLICATE_KEY })
        {
            Close();
            // After a failed write the store has closed itself: opened again, it does.
            var closedItself = e is ObjectDisposedException;
            if (!Open(thorough: !closedItself) && !closedItself)
                throw;
            return _db == null ? default : operation(_db);
        }
    }

    /// <summary>A damaged store is set aside and a new one takes its place, or the client could never start again.</summary>
    /// <returns>Whether there is a new store.</returns>
    [MemberNotNullWhen(true, nameof(_db))]
    private bool Open(bool thorough = false)
    {
        if (_db != null)
            return false;
        var file = PathHelper.Combine(Folders.PersistentData, "database.db");
        var journal = PathHelper.Combine(Folders.PersistentData, "database-log.db");
        try
        {
            OpenFiles(file, journal);
            var fault = OpenStore(thorough);
            if (fault is IOException and not EndOfStreamException)
                throw fault; // a full or failing disk says nothing about the store
            if (fault != null)
            {
                Close();
                File.Move(file, file + ".damaged", true);
                File.Move(journal, journal + ".damaged", true);
                EngineLog.Error($"The database's open self-check failed: {fault.Message}. A new one is made; the old one is kept as {file}.damaged");
                OpenFiles(file, journal);
                if (OpenStore(false) is { } again)
                    throw again;
            }
            reported = false;
            return fault != null && _db != null;
        }
        catch (Exception e)
        {
            Close();
            if (!reported)
                EngineLog.Exception(e, $"opening the database {file}, without which nothing is stored or found");
            reported = true;
            return false;
        }
    }

    private void OpenFiles(string file, string journal)
    {
        _stream = OpenFile(file);
        this.journal = OpenFile(journal);
    }

    /// <summary>Reads the first document of every collection as a check, or all of them.</summary>
    /// <returns>What is wrong with the store.</returns>
    private Exception? OpenStore(bool thorough)
    {
        try
        {
            _db = new LiteDatabase(_stream, null, journal);
            foreach (var name in _db.GetCollectionNames().ToList())
                _ = _db.GetCollection(name).Find(Query.All(), 0, thorough ? int.MaxValue : 1).Count();
            return null;
        }
        catch (Exception e)
        {
            return e;
        }
    }

    // Without a buffer of its own, so that what the store has written survives the process.
    private static FileStream OpenFile(string path) => new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.ReadWrite, 0);

    /// <summary>The store first: it still works its journal into the file.</summary>
    private void Close()
    {
        try
        {
            _db?.Dispose();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "closing the database");
        }
        _stream?.Dispose();
        journal?.Dispose();
        _db = null;
        _stream = null;
        journal = null;
    }
}
