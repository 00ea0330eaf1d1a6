/*
 * Checks the records behind the map: looking things up through the shared DataBase, handing out
 * ids in MapResData, and writing a bank to bytes and reading it back. The lookups go through a
 * singleton that outlives a test, so Dispose empties it before the stage goes.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class ProtoTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose()
    {
        DataBase.Instance.Destroy();
        stage.Dispose();
    }

    [Fact]
    public void AMapWithoutRegistriesOrWithAnIdTwiceStillHasTheRest()
    {
        using var log = new LogLines();
        var data = DataBase.Instance;
        // Asking before Init has to give null, not throw.
        Assert.Null(data.GetResProto(7));
        data.Init(null, null);
        Assert.Null(data.GetSurfaceItemProto("Oak", MapLandformType.SnowLand));
        Assert.Empty(log.Errors);

        // Id 7 comes twice: the first one, Oak, wins, the second costs one logged error, and Rock
        // after it is still read.
        var things = new MapResData { m_Items = [new() { id = 7, assetInfo = "Oak" }, new() { id = 7, assetInfo = "Elm" }, new() { id = 8, assetInfo = "Rock" }] };
        var looks = new MapLandformData();
        looks.AddItem("Oak", new() { info = { [(byte)MapLandformType.SnowLand] = new() { assetInfo = "WhiteOak" } } });
        data.Init(things, looks);
        Assert.Single(log.Errors);
        Assert.Equal(("Oak", "Rock"), (data.GetResProto(7)!.assetInfo, data.GetResProto(8)!.assetInfo));
        // 65543 cut to 16 bits would be 7 and find the oak, so the lookup must not shorten the id.
        Assert.Null(data.GetResProto(7 + 65536));
        Assert.Equal("WhiteOak", data.GetSurfaceItemProto("Oak", MapLandformType.SnowLand)!.assetInfo);
        Assert.Null(data.GetSurfaceItemProto("Oak", MapLandformType.SandLand));
    }

    [Fact]
    public void ANewThingGetsAFreeId()
    {
        // The first 7 lifts NewIdx from 3 to 8, the second 7 is refused, and 2 lies below 8 and
        // leaves it alone: two items remain.
        var things = new MapResData { NewIdx = 3 };
        things.AddRes(new() { id = 7 });
        things.AddRes(new() { id = 7 });
        things.AddRes(new() { id = 2 });
        Assert.Equal((8, 2), (things.NewIdx, things.m_Items.Count));
    }

    [Fact]
    public void ABankComesBackFromItsFile()
    {
        // beginningVerticesOffset is left unset here and has to come back as an empty collection,
        // since Assert.Empty doesn't accept null.
        var bank = new NewBankUnitProto
        {
            position = new Vector3(1, 2, 3),
            size = new Vector3(4, 5, 6),
            width = 7,
            controlPoints = [new Vector4(1, 2, 3, 4), new Vector4(5, 6, 7, 8)],
            controlPointsRotations = [Quaternion.Identity, new Quaternion(1, 0, 0, 0)],
            pointOffset = { [2] = new Vector2(0.5f, -0.5f) },
        };
        var banks = new Dictionary<int, NewBankUnitProto> { [9] = bank };
        var saved = CSerialize.WriteStream();
        saved.SerializeDictionary(ref banks!, CSerializeHelper.Record);
        Dictionary<int, NewBankUnitProto>? read = null;
        CSerialize.ReadStream(saved.GetBuffer(), saved.GetBufferSize()).SerializeDictionary(ref read, CSerializeHelper.Record);
        var same = read![9];
        Assert.Equal((bank.position, bank.size, bank.width), (same.position, same.size, same.width));
        Assert.Equal(bank.controlPoints, same.controlPoints);
        Assert.Equal(bank.controlPointsRotations, same.controlPointsRotations);
        Assert.Empty(same.beginningVerticesOffset);
        Assert.Equal(bank.pointOffset, same.pointOffset);
    }
}
