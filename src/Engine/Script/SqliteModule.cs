using System;
using System.Diagnostics;
using SQLitePCL;

namespace Brimhold.Engine;

/// <summary>
/// The scripts' module "lsqlite3": databases below the data folder. Failures are errors of the script.
/// <code>
/// local db = require('lsqlite3').open('chat.db')
/// db:exec('insert into messages values (?, ?)', id, text)      -- gives the number of changed rows
/// for row in db:rows('select id, text from messages') do print(row.id, row[2]) end
/// </code>
/// </summary>
internal static class SqliteModule
{
    private const string Code =
        """
        local native = ...
        local Database = {}
        Database.__index = Database

        function Database:exec(sql, ...) return native.exec(self.handle, sql, ...) end

        function Database:rows(sql, ...)
            local statement = native.prepare(self.handle, sql, ...)
            local over = setmetatable({}, { __close = function() native.finish(statement) end })
            return function() return native.step(statement) end, nil, nil, over
        end

        function Database:close() native.close(self.handle) end
        Database.__close = Database.close

        return { open = function(name) return setmetatable({ handle = native.open(name) }, Database) end }
        """;

    /// <summary>This one keeps the index of a write-ahead log in the process instead of mapping a file, which a script could shorten.</summary>
    private static readonly string? fileSystem = OperatingSystem.IsWindows() ? null : "unix-excl";

    /// <summary>When the running statement was asked for a row.</summary>
    private static long began;

    public static void Install(LuaHost host) =>
        host.AddModule("lsqlite3", Code, ("open", Open), ("exec", Execute), ("prepare", Prepare), ("step", Step), ("finish", Finish), ("close", Close));

    private static int Open(LuaHost host, nint state)
    {
        var name = LuaRead.String(state, 1);
        Batteries_V2.Init();
        var path = name == ":memory:" ? name : host.PathBelowFolder(name);
        var result = raw.sqlite3_open_v2(path, out var database, raw.SQLITE_OPEN_READWRITE | raw.SQLITE_OPEN_CREATE, fileSystem);
        Check(database, result);
        raw.sqlite3_set_authorizer(database, Authorize, null);
        // Some statements never end.
        raw.sqlite3_progress_handler(database, 100_000, _ => Stopwatch.GetElapsedTime(began).TotalSeconds > host.watch.Patience ? 1 : 0, null);
        host.PushObject(state, database);
        return 1;
    }

    /// <summary>
    /// Statements open no other files: a computed name, which nobody knows yet, comes as null, and an empty one is what tidying up uses.
    /// Nor do they map the database into memory, since a script that shortens the file would then end the process.
    /// </summary>
    private static int Authorize(object user, int action, string? subject, string? value, string? database, string? trigger) => action switch
    {
        raw.SQLITE_ATTACH when subject is not ("" or ":memory:") => raw.SQLITE_DENY,
        raw.SQLITE_PRAGMA when subject?.ToLowerInvariant() is "mmap_size" or "temp_store_directory" or "data_store_directory" => raw.SQLITE_DENY,
        _ => raw.SQLITE_OK,
    };

    private static int Advance(sqlite3_stmt statement)
    {
        began = Stopwatch.GetTimestamp();
        return raw.sqlite3_step(statement);
    }

    /// <summary>Runs all statements of a text; values fill the question marks of the first.</summary>
    private static int Execute(LuaHost host, nint state)
    {
        var database = DatabaseAt(host, state);
        var rest = LuaRead.String(state, 2);
        for (var first = true; !string.IsNullOrWhiteSpace(rest); first = false)
        {
            Check(database, raw.sqlite3_prepare_v2(database, rest, out var statement, out rest));
            using (statement)
            {
                if (statement.IsInvalid)
                    continue;
                if (first)
                    Bind(database, statement, state);
                int result;
                do
                    result = Advance(statement);
                while (result == raw.SQLITE_ROW);
                Check(database, result);
            }
        }
        LuaApi.PushInteger(state, raw.sqlite3_changes(database));
        return 1;
    }

    private static int Prepare(LuaHost host, nint state)
    {
        var database = DatabaseAt(host, state);
        Check(database, raw.sqlite3_prepare_v2(database, LuaRead.String(state, 2), out var statement));
        Bind(database, statement, state);
        host.PushObject(state, new Query(database, statement));
        return 1;
    }

    private sealed record Query(sqlite3 Database, sqlite3_stmt Statement);

    /// <summary>The next row, with its values by place and by name; nothing after the last.</summary>
    private static int Step(LuaHost host, nint state)
    {
        var (database, statement) = host.ObjectAt(state, 1) as Query ?? throw LuaRead.Mismatch(state, 1, "query");
        if (statement.IsClosed || statement.IsInvalid)
            return 0;
        var result = Advance(statement);
        if (result != raw.SQLITE_ROW)
        {
            statement.Dispose();
            Check(database, result);
            return 0;
        }
        var count = raw.sqlite3_column_count(statement);
        LuaApi.NewTable(state, count, count);
        for (var i = 0; i < count; i++)
        {
            host.PushString(state, raw.sqlite3_column_name(statement, i).utf8_to_string());
            PushColumn(state, statement, i);
            LuaApi.PushCopy(state, -1);
            LuaApi.RawSet(state, -4, i + 1);
            LuaApi.RawSet(state, -3);
        }
        return 1;
    }

    /// <summary>A loop was left. A query that is still open would keep the file from whoever opens it next, even after its database was closed.</summary>
    private static int Finish(LuaHost host, nint state)
    {
        (host.ObjectAt(state, 1) as Query)?.Statement.Dispose();
        return 0;
    }

    private static int Close(LuaHost host, nint state)
    {
        (host.ObjectAt(state, 1) as sqlite3)?.Dispose();
        return 0;
    }

    private static void PushColumn(nint state, sqlite3_stmt statement, int column)
    {
        switch (raw.sqlite3_column_type(statement, column))
        {
            case raw.SQLITE_INTEGER: LuaApi.PushInteger(state, raw.sqlite3_column_int64(statement, column)); break;
            case raw.SQLITE_FLOAT: LuaApi.PushNumber(state, raw.sqlite3_column_double(statement, column)); break;
            case raw.SQLITE_NULL: LuaApi.PushNil(state); break;
            default: LuaHost.PushBytes(state, raw.sqlite3_column_blob(statement, column)); break;
        }
    }

    /// <summary>The script's arguments from the third on.</summary>
    private static void Bind(sqlite3 database, sqlite3_stmt statement, nint state)
    {
        for (var index = 3; index <= LuaApi.Top(state); index++)
        {
            var place = index - 2;
            Check(database, LuaApi.Kind(state, index) switch
            {
                LuaKind.Nil => raw.sqlite3_bind_null(statement, place),
                LuaKind.Boolean => raw.sqlite3_bind_int(statement, place, LuaApi.ToBoolean(state, index)),
                LuaKind.Number when LuaApi.IsInteger(state, index) != 0 => raw.sqlite3_bind_int64(statement, place, LuaRead.Int64(state, index)),
                LuaKind.Number => raw.sqlite3_bind_double(statement, place, LuaRead.Double(state, index)),
                _ => raw.sqlite3_bind_text(statement, place, LuaRead.Bytes(state, index)),
            });
        }
    }

    private static sqlite3 DatabaseAt(LuaHost host, nint state) =>
        host.ObjectAt(state, 1) is sqlite3 { IsClosed: false } database ? database : throw new LuaUsageException("the database is closed");

    private static void Check(sqlite3 database, int result)
    {
        if (result is not (raw.SQLITE_OK or raw.SQLITE_DONE or raw.SQLITE_ROW))
            throw new LuaUsageException(raw.sqlite3_errmsg(database).utf8_to_string());
    }
}
