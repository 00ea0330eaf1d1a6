using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class MapFileTests : IDisposable
{
    private static readonly SerializeClass files = SerializeClass.GetInstance();

    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-map-").FullName;

    private string Target => folder + "/new/map.bytes";

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void EveryFileHasItsExactForm()
    {
        Check(new MapCollection { mapList = { [5] = new() { MapID = 5, MapName = "A" } } }, files.Save_MapCollection, files.Read_MapCollection,
            "01000000 05000000 05000000 01000000 41");
        Check(
            new MapLayerClip
            {
                CellInfoList = { [new(2, 3)] = new() { Nodes = { new() { ChildID = 1 } }, GroupIDList = { 7 } } },
                GroupPosList = { [7] = new() { pos = new(2, 3), GroupInfoID = 1 } },
            },
            files.Save_MapLayerClip, files.Read_MapLayerClip,
            "01000000 0200 0300 01000000 0000 0100 01000000 07000000 01000000 07000000 0200 0300 0100");
        Check(new NodeCollection { NodeDic = { [3] = new() { NodeID = 3, PrefabName = "N", NodeShowType = 1 } } }, files.Save_NodeCollection, files.Read_NodeCollection,
            "01000000 03000000 03000000 01000000 4E 01000000");
        Check(
            new NodeLightMapInfoCollection
            {
                ImageCount = 1,
                ChildLightMapInfoList = { [2] = new() { NodeLightMapInfoList = { [-1] = new() { lightmapOffsetScale = new(1, 1) } } } },
            },
            files.Save_NodeLightMapInfoCollection, files.Read_NodeLightMapInfoCollection,
            "01000000 01000000 02000000 01000000 FFFFFFFF 00000000 0000803F 0000803F 00000000 00000000");
        Check(new LODMapBusinessInfo { IDCache = 2, NodeList = { [1] = new() { ID = 1, NodeName = "X", CellX = -1, CellY = 2, Desc = "é" } } },
            files.Save_LODMapBusinessInfo, files.Read_LODMapBusinessInfo, "02000000 01000000 01000000 01000000 01000000 58 FFFF 0200 02000000 C3A9");
        Check(new LODMapBusinessEditorInfo { NodeList = { [4] = "a" }, LocationList = { ["b"] = new() { CellPosition = new(1, 2), NodeIDList = { 4 } } } },
            files.Save_LODMapBusinessEditorInfo, files.Read_LODMapBusinessEditorInfo,
            "01000000 04000000 01000000 61 01000000 01000000 62 01000000 02000000 01000000 04000000");
        Check(new MapEditorAreaExportInfo { mapWidth = 6, areaList = { [-2] = new() { cellList = [9] } } },
            files.Save_MapEditorAreaExportInfo, files.Read_MapEditorAreaExportInfo, "06000000 01000000 FEFF 01000000 09000000");
        Check(new NodeEditorInfo { NodeName = "A" }, files.Save_NodeEditorInfo, files.Read_NodeEditorInfo, "00000000 00000000 01000000 41 00000000");
        Check(new NodeEditorInfoIndex { NodeIDCache = 8, NodeList = { ["A"] = 7 } }, files.Save_NodeEditorInfoIndex, files.Read_NodeEditorInfoIndex,
            "08000000 01000000 01000000 41 07000000");
        Check(new MapEditorInfo { GroupIDCache = -1000 }, files.Save_MapEditorInfo, files.Read_MapEditorInfo, "18FCFFFF 00000000");
        Check(new MapEditorBlockInfo { Version = 1, Width = 2, Height = 3 }, files.Save_MapEditorBlockInfo, files.Read_MapEditorBlockInfo, "01 0200 0300 00000000");
        Check(new MapEditorAreaInfo { CellTypeList = { [1] = new() { TypeID = 1, TypeColor = 255 } }, CellList = [1, -1] },
            files.Save_MapEditorAreaInfo, files.Read_MapEditorAreaInfo, "01000000 0100 0100 00000000 FF000000 02000000 0100 FFFF");
        Check(new LightHouseInfoCollection { lightHouseList = { new() { posX = -2, posY = 5 } } }, files.Save_LightHouseInfoCollection, files.Read_LightHouseInfoCollection,
            "01000000 FEFF 0500");
        Check(new FillMapExportInfo { _islandList = { new() { ID = 1, Island = true, IslandColor = new Color(0.25f, 0.5f, 0.75f) } } },
            files.Save_FillMapExportInfo, files.Read_FillMapExportInfo,
            "0000000000000000000000000000000000000000 01000000 01000000 01 0000000000000000 0000000000000000 00000000 "
            + "0000803F 0000803E 0000403F 0000003F 00000000 00000000 00000000");
        Check(new ServerFillMapInfo { IslandList = [new() { level = 3, AllianceResourceTypeList = [1, 2], cellList = [new(4, 5)] }] },
            files.Save_ServerFillMapInfo, files.Read_ServerFillMapInfo, "0100 03 0200 01 02 0100 0400 0500");
        Check(new ClientFillMapInfo { AreaStartList = { 0 } }, files.Save_ClientFillMapInfo, files.Read_ClientFillMapInfo, "0100 00000000 0000");
        Check(new ServerFillMapInfo2 { IslandList = [new() { LineList = { 65535 }, Points = { new(1, 2, 3) } }] },
            files.Save_ServerFillMapInfo2, files.Read_ServerFillMapInfo2, "0100 0000 0100 FFFF 0100 0100 0200 0300");

        files.Save_MapInfo(Target, new MapInfo());
        Assert.Equal(120, new FileInfo(Target).Length);
    }

    [Fact]
    public void FlagsAreOnlyTrueWhenTheyAreOneAndSpareBytesDontMatter()
    {
        var rules = new CreateIslandRuleBak { ruleList = { [1] = new() { UseSeat = true } } };
        files.Save_CreateIslandRuleBak(Target, rules);
        var bytes = File.ReadAllBytes(Target);
        bytes[^1] = 2;
        files.Read_CreateIslandRuleBak([.. bytes, 1, 1, 1], rules);
        Assert.False(rules.ruleList[1].UseSeat);
    }

    /// <summary>A damaged count must neither take the memory for its entries nor be taken for the end.</summary>
    [Fact]
    public void ADamagedFileFailsAtOnceWhereverItIsDamaged()
    {
        files.Save_MapInfo(Target, MapStage.SmallMap(1));
        var whole = File.ReadAllBytes(Target);
        for (var length = 0; length < whole.Length; length++)
            Assert.ThrowsAny<ArgumentException>(() => files.Read_MapInfo(whole[..length], new MapInfo()));
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var at = 0; at <= whole.Length - 4; at++)
        {
            var damaged = whole.ToArray();
            BitConverter.TryWriteBytes(damaged.AsSpan(at), int.MaxValue - 7);
            try
            {
                files.Read_MapInfo(damaged, new MapInfo());
            }
            catch (ArgumentException)
            {
                // Only this is caught by those who load maps.
            }
        }
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 50_000L * whole.Length);
    }

    [Fact]
    public void AListThatItsFileCannotCountIsRefusedAndTheOldFileStays()
    {
        files.Save_AreaLineCollection(Target, new() { lineStartList = { 5 } });
        var old = File.ReadAllBytes(Target);
        var line = new AreaLineInfo { CellList = [.. Enumerable.Repeat(new Vector2Short(1, 1), 65536)] };
        Assert.Throws<InvalidDataException>(() => files.Save_AreaLineCollection(Target, new() { list = { line } }));
        Assert.Equal(old, File.ReadAllBytes(Target));
        Assert.Single(Directory.GetFiles(Path.GetDirectoryName(Target)!));
    }

    private void Check<T>(T record, Action<string, T> save, Action<byte[], T> read, string expected) where T : new()
    {
        save(Target, record);
        var bytes = File.ReadAllBytes(Target);
        Assert.Equal(expected.Replace(" ", ""), Convert.ToHexString(bytes));
        var back = new T();
        read(bytes, back);
        save(Target, back);
        Assert.Equal(bytes, File.ReadAllBytes(Target));
    }
}
