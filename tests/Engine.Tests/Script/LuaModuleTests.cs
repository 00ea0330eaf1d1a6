/*
 * Runs the script modules pb and lsqlite3 inside a LuaHost that works on a temporary folder of its
 * own. Each test sends Lua code through Eval, which turns the returned values into one string to
 * compare. The protobuf tests have to call LoadDefinitions first, because it registers the message
 * types and leaves pb behind as a global that later snippets use without a require. The database
 * tests need no preparation and find their files in the folder. The test framework makes a new
 * instance for each case, so no state passes from one to the next.
 */
using System;
using System.IO;
using System.Linq;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Google.Protobuf.WellKnownTypes;
using Xunit;
using Field = Google.Protobuf.Reflection.FieldDescriptorProto;
using Kind = Google.Protobuf.Reflection.FieldDescriptorProto.Types.Type;
using Label = Google.Protobuf.Reflection.FieldDescriptorProto.Types.Label;

namespace Brimhold.Engine.Tests;

public sealed class LuaModuleTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-lua-").FullName;
    private readonly LuaHost host;

    public LuaModuleTests() => host = new LuaHost(folder);

    /// <summary>
    /// The host goes first, so that the folder is deleted only after the scripts' host has been
    /// shut down.
    /// </summary>
    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, true);
    }

    /// <summary>
    /// Joins the results with single spaces and writes null as nil. An empty string therefore shows
    /// up as two spaces in a row, which expected values have to contain.
    /// </summary>
    private string Eval(string code) => string.Join(" ", host.Run(code, "test").Select(v => v ?? "nil"));

    /// <summary>
    /// The definitions of the library's own messages serve as the sample: what it writes must be read, and the other way round.
    /// </summary>
    private void LoadDefinitions()
    {
        var troop = new DescriptorProto
        {
            Name = "Troop",
            Field =
            {
                new Field { Name = "id", Number = 1, Type = Kind.Int64, Label = Label.Optional },
                new Field { Name = "speed", Number = 2, Type = Kind.Float, Label = Label.Optional },
                new Field { Name = "path", Number = 3, Type = Kind.Sint32, Label = Label.Repeated },
                new Field { Name = "items", Number = 4, Type = Kind.Message, TypeName = ".game.Troop.ItemsEntry", Label = Label.Repeated },
                new Field { Name = "leader", Number = 5, Type = Kind.Message, TypeName = ".game.Troop", Label = Label.Optional },
                new Field { Name = "state", Number = 6, Type = Kind.Enum, TypeName = ".game.State", Label = Label.Optional },
                new Field { Name = "name", Number = 7, Type = Kind.String, Label = Label.Optional },
                new Field { Name = "friends", Number = 8, Type = Kind.Message, TypeName = ".game.Troop", Label = Label.Repeated },
            },
            NestedType =
            {
                new DescriptorProto
                {
                    // On the wire a map is a repeated message with the key as field 1 and the
                    // value as field 2. The MapEntry option marks it as a map, which lets scripts
                    // write items as { [40] = 'boots' } instead of a list of pairs.
                    Name = "ItemsEntry",
                    Options = new MessageOptions { MapEntry = true },
                    Field =
                    {
                        new Field { Name = "key", Number = 1, Type = Kind.Int32, Label = Label.Optional },
                        new Field { Name = "value", Number = 2, Type = Kind.String, Label = Label.Optional },
                    },
                },
            },
        };
        var file = new FileDescriptorProto { Name = "game.proto", Package = "game", Syntax = "proto3", MessageType = { troop } };
        file.EnumType.Add(new EnumDescriptorProto
        {
            Name = "State",
            Value = { new EnumValueDescriptorProto { Name = "IDLE", Number = 0 }, new EnumValueDescriptorProto { Name = "MARCH", Number = 3 } },
        });
        // The library's own Timestamp goes along with the made-up Troop, so that its bytes can be
        // compared with what the library itself writes and reads.
        host.Set("definitions", new FileDescriptorSet { File = { file, Timestamp.Descriptor.File.ToProto() } }.ToByteArray());
        // Without a local, pb becomes a global and outlives this call. The assert turns a refused
        // set into an exception here rather than a puzzling failure later.
        Eval("pb = require('pb') assert(pb.load(definitions))");
    }

    [Fact]
    public void MessagesSurviveTheWayThereAndBack()
    {
        LoadDefinitions();
        // The enum goes in as the name MARCH and comes back as the number 3. Fields that were not
        // set differ by kind: the message leader.leader is nil, the enum leader.state is 0, and
        // the string name is empty, hence the two spaces before the 2.
        Assert.Equal("9223372036854775807 0.5 -1,300 boots 9 3 nil 0  2 nil", Eval("""
            local bytes = pb.encode('game.Troop', {
                id = math.maxinteger, speed = 0.5, path = { -1, 300 }, items = { [40] = 'boots' },
                leader = { id = 9 }, state = 'MARCH', friends = { { id = 1 }, { id = 2 } },
            })
            local t = pb.decode('game.Troop', bytes)
            return t.id, t.speed, table.concat(t.path, ','), t.items[40], t.leader.id, t.state, t.leader.leader, t.leader.state, t.name, #t.friends, t.friends[3]
            """));
        Assert.Equal("3 nil", Eval("return pb.enum('game.State', 'MARCH'), pb.enum('game.State', 'NONE')"));
    }

    [Fact]
    public void MessagesAgreeWithTheLibraryAndEndAtTheFirstZero()
    {
        LoadDefinitions();
        var stamp = new Timestamp { Seconds = -5, Nanos = 70 };
        // No field has the number 0, so a zero byte where a tag is due ends the message, and the
        // padding must not disturb the two values before it.
        host.Set("body", (byte[])[.. stamp.ToByteArray(), 0, 0, 0]);
        Assert.Equal("-5 70", Eval("local t = pb.decode('google.protobuf.Timestamp', body) return t.seconds, t.nanos"));
        using var globals = host.Globals;
        // made has to be a global as well, otherwise it could not be fetched through globals
        // afterwards.
        Eval("made = pb.encode('google.protobuf.Timestamp', { seconds = -5, nanos = 70 })");
        Assert.Equal(stamp, Timestamp.Parser.ParseFrom(globals.Get<byte[]>("made")));
    }

    /// <summary>
    /// The first three cases announce more bytes than follow: 0x2a is field 5 with a length (5
    /// &lt;&lt; 3 | 2), and 0x7f claims 127 bytes where one is left. The fourth has zeros inside
    /// the nested leader, where they are an error although they end an outer message. The others
    /// are an unknown type, a value of the wrong kind, a table that contains itself, and
    /// definitions that are none.
    /// </summary>
    [Theory]
    [InlineData("pb.decode('game.Troop', '\\x2a\\x7f\\x08')")]
    [InlineData("pb.decode('game.Troop', '\\x1a\\x05\\x01')")]
    [InlineData("pb.decode('game.Troop', '\\x3a\\xff\\xff\\xff\\xff\\x0f')")]
    [InlineData("pb.decode('game.Troop', '\\x2a\\x04\\x08\\x01\\x00\\x00')")]
    [InlineData("pb.decode('game.Nothing', '')")]
    [InlineData("pb.encode('game.Troop', { id = 'x' })")]
    [InlineData("local t = {} t.leader = t pb.encode('game.Troop', t)")]
    [InlineData("pb.load('nonsense')")]
    public void DamagedOrUnfitMessagesAreErrors(string code)
    {
        LoadDefinitions();
        Assert.Throws<LuaException>(() => Eval(code));
        // The module must still work after the error: 0x08 is the tag of id (1 << 3 | 0) and the
        // second 0x08 its value.
        Assert.Equal("8", Eval("return pb.decode('game.Troop', '\\x08\\x08').id"));
    }

    [Fact]
    public void DatabasesKeepRowsBelowTheDataFolder()
    {
        // The leading 1 is the number of rows the insert changed. Rows answer to column names and
        // to positions from 1, and a nil that was bound comes back as nil. The final true says
        // that exec on a closed database raises an error.
        Assert.Equal("1 1:ann:2.5 2:bob:nil true", Eval("""
            local db = require('lsqlite3').open('chat.db')
            db:exec("create table t (id integer, name text, value real); insert into t values (1, 'ann', 2.5)")
            local changed, found = db:exec('insert into t values (?, ?, ?)', 2, 'bob', nil), {}
            for row in db:rows('select * from t where id < ? order by id', 10) do
                found[#found + 1] = row.id .. ':' .. row[2] .. ':' .. tostring(row.value)
            end
            db:close()
            return changed, table.concat(found, ' '), tostring(not pcall(db.exec, db, 'select 1'))
            """));
        Assert.True(File.Exists(Path.Combine(folder, "chat.db")));
        foreach (var code in new[] { "sql.open('../out.db')", "sql.open('a.db'):exec('attach \"/tmp/x.db\" as x')", "sql.open('a.db'):exec('nonsense')" })
            Assert.Throws<LuaException>(() => Eval($"local sql = require('lsqlite3') {code}"));
    }

    [Fact]
    public void AQueryThatWasLeftEarlyKeepsNobodyFromTheFile()
    {
        // Every run of this prefix opens the same file and adds two rows.
        const string first = "local db = require('lsqlite3').open('first.db') db:exec('create table if not exists t (id)') db:exec('insert into t values (1), (2)') ";
        // The loop ends after one of two rows, so the query is unfinished when the database is
        // closed. If it kept its lock, the inserts of the next run would fail. As they succeed,
        // the count is 2 + 2 = 4.
        Eval(first + "for row in db:rows('select id from t') do break end db:close()");
        Assert.Equal("4", Eval(first + "for row in db:rows('select count(*) from t') do return row[1] end"));
    }
}
