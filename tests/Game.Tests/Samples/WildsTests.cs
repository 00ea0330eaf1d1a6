using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Framework.Serialize;
using Brimhold.Game.Tests.WorldMap;
using Brimhold.Lands;
using HexTiles;
using SkiaSharp;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The hex map that is made of the sample's land.</summary>
public sealed class WildsTests(MadeLand made) : IClassFixture<MadeLand>
{
    private const int Cells = CommonDefine.MapConfig.chunkDataTileCnt;

    private readonly Land land = made.Land;

    [Fact]
    public void PlacesStandOnTheirCellsWithTheirProvinceAndNothingInTheirWay()
    {
        var things = new HashSet<string>();
        foreach (var chunk in land.Places.GroupBy(p => (X: p.X / Cells, Z: p.Y / Cells)))
        {
            var cells = Read(new HexChunkData(), d => d.Init(chunk.Key.X, chunk.Key.Z, Cells, null), $"map_{chunk.Key.X}_{chunk.Key.Z}.bytes");
            var objects = Read(new TileObjChunkData(), d => d.Init(chunk.Key.X, chunk.Key.Z, Cells, null), $"{chunk.Key.X}_{chunk.Key.Z}_o.bytes");
            foreach (var place in chunk)
            {
                var cell = cells.GetHexTileData(place.X % Cells, place.Y % Cells);
                Assert.Equal(land.ProvinceOf[place.Tile] is 0 ? HexTileData.Default_ProvinceID : land.ProvinceOf[place.Tile], cell.IdProvince);
                Assert.Equal(place.Kind == PlaceKind.City, cell.TileType == TileType.City && cell.isBuildingCenter == 1);
                if (place.Kind != PlaceKind.City)
                    things.Add($"{place.Kind} {objects.GetTileObjData(place.X % Cells, place.Y % Cells)!.FrontRes()}");
            }
        }
        Assert.Equal(["Camp 4", "Farm 1", "Mine 2", "Sawmill 3", "Village 5"], things.Order());
    }

    [Fact]
    public void WhatRegionsNameIsThereAndEachUnitIsListed()
    {
        foreach (var file in Directory.GetFiles(made.Folder, "plant_*.bytes", SearchOption.AllDirectories).Concat(Directory.GetFiles(made.Folder, "river_*.bytes", SearchOption.AllDirectories)))
        {
            var region = new SceneRegionCfg();
            var bytes = File.ReadAllBytes(file);
            region.Serialize(new CSerialize(SerializeType.read, bytes, bytes.Length));
            Assert.All(region.PrefabNameDict.Values, name => Assert.NotEmpty(made.Read(name + ".template.json")));
            Assert.All(region.SceneUnitProtoDict.Values, unit => Assert.Contains(unit.assetIdx, region.PrefabNameDict));
            Assert.All(region.RoadUnitProtoDict.Values, road => Assert.InRange(road.controlPoints.Length, 2, 70));
            var listed = region.SceneTileProtoDict.Values.SelectMany(t => t.units).ToHashSet();
            Assert.Equal(listed.Order(), region.SceneUnitProtoDict.Keys.Concat(region.RoadUnitProtoDict.Keys)
                .Concat(region.HolePolygonUnitProtoDict.Keys).Concat(region.BankUnitProtoDict.Keys).Order());
        }
    }

    /// <summary>Each piece of ground has a picture whose alpha tells land from water.</summary>
    [Fact]
    public void TheGroundIsDryWhereRoadsRunAndWetInTheLakes()
    {
        var pictures = new Dictionary<string, SKBitmap>();
        Assert.All(land.Roads.SelectMany(r => r.Tiles).Where(t => !land.RiverTiles[t]).Where((_, i) => i % 50 == 0), tile => Assert.True(Alpha(tile) > 127 || NearRiver(tile)));
        var lakes = Enumerable.Range(0, land.Forms.Length).Where(t => land.Forms[t] == Landform.Lake && land.Forms[t - 3] == Landform.Lake && land.Forms[t + 3] == Landform.Lake
            && land.Forms[t - 3 * Land.Size] == Landform.Lake && land.Forms[t + 3 * Land.Size] == Landform.Lake);
        Assert.All(lakes.Where((_, i) => i % 50 == 0), tile => Assert.True(Alpha(tile) < 128));

        bool NearRiver(int tile)
        {
            foreach (var step in Land.Around(tile))
            {
                if (land.RiverTiles[tile + step])
                    return true;
            }
            return false;
        }

        int Alpha(int tile)
        {
            const float Piece = 500;
            var at = HexLand.PlaceOf(tile);
            int x = (int)(at.X / Piece), z = (int)(at.Y / Piece);
            var node = new BinaryReader(new MemoryStream(made.Read($"d_{x + 1}_{z + 1}.bytes")));
            Assert.Equal("Ground", node.ReadString());
            node.BaseStream.Position += 4 * (2 + 4 + 2 + 4 + 16);
            Assert.Equal(("", ""), (node.ReadString(), node.ReadString()));
            var name = node.ReadString();
            if (!pictures.TryGetValue(name, out var picture))
                pictures.Add(name, picture = SKBitmap.Decode(made.Read(name + ".png")));
            // Two pixels around it belong to its neighbours.
            return picture.GetPixel((int)((at.X / Piece - x) * 124 + 2), 127 - (int)((at.Y / Piece - z) * 124 + 2)).Alpha;
        }
    }

    private T Read<T>(T document, Action<T> init, string file) where T : ChunkDocument
    {
        init(document);
        Assert.Equal(IOResult.OK, document.Import(new BinaryReader(new MemoryStream(made.Read(file)))));
        return document;
    }
}
