using System;
using System.Collections.Generic;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class LodTests : IDisposable
{
    private readonly List<int> told = [];

    public LodTests()
    {
        LODManager.instance.onLodChanged += told.Add;
        Use(new() { level = 0, min = 0, max = 90 }, new() { level = 1, min = 100, max = 190 }, new() { level = 2, min = 200, max = 400 });
        LODManager.instance.MakeSureConfigValid();
    }

    public void Dispose()
    {
        LODManager.instance.onLodChanged -= told.Add;
        WorldMapCameraImpl.instance.SetCurrentCameraDistance(0);
        Use(new LODManager.LodLevel { min = -1, max = float.MaxValue });
    }

    [Fact]
    public void ALevelIsToldWhenTheCameraLeavesTheLastOnesDistances()
    {
        foreach (var distance in new float[] { 50, 100, 101, 200, 900, 30 })
        {
            WorldMapCameraImpl.instance.SetCurrentCameraDistance(distance);
            LODManager.instance.UpdateLod();
        }
        Assert.Equal([1, 2, 0], told);
        Assert.Equal((100f, 400f, 0f), (
            LODManager.instance.GetCameraDistanceByLod(0), LODManager.instance.GetCameraDistanceByLod(7), LODManager.instance.GetCameraDistanceByLod(-1)));
    }

    private static void Use(params LODManager.LodLevel[] levels)
    {
        LODManager.instance.InitData(levels);
        LODManager.instance.Init();
    }
}
