using System;
using System.Collections.Generic;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class MapLoadingTests : IDisposable
{
    private readonly List<float> reports = [];
    private readonly MapLoadingManager loading = MapLoadingManager.Instance;

    public void Dispose() => loading.Destroy();

    [Fact]
    public void StepsRunOneAFrameInTheirOrder()
    {
        var done = "";
        loading.StartLoading(reports.Add);
        loading.RegisterLoadStep(LoadStepType.End, () => done += "E");
        loading.RegisterLoadStep(LoadStepType.Prepare, () => done += "P");
        loading.RegisterLoadStep(LoadStepType.Wait_Show, null);
        loading.RegisterLoadStep(LoadStepType.Create, () => done += "C");
        Update(6);
        Assert.Equal(("PC", 0.5f), (done, reports[^1]));
        loading.RegisterLoadStep(LoadStepType.Show, () => done += "S");
        Update(5);
        Assert.Equal("PCSE", done);
        Assert.Equal([0.75f, 1], reports[6..]);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void AStepWaitsForItsAssetsAlsoWhenNobodyWantsToKnowTheProgress(bool isReported)
    {
        var oak = MapLoadStepProof.Create(LoadStepType.Terrain, "Oak");
        var elm = MapLoadStepProof.Create(LoadStepType.Terrain, "Elm");
        var ended = false;
        loading.StartLoading(isReported ? reports.Add : null);
        loading.RegisterLoadStep(LoadStepType.Terrain, () =>
        {
            loading.RegisterLoadAsset(oak, 1);
            loading.RegisterLoadAsset(elm, 1);
        });
        loading.RegisterLoadStep(LoadStepType.End, () => ended = true);
        Update(3);
        loading.LoadAssetFinish(oak, 1);
        Update(3);
        Assert.False(ended);
        loading.LoadAssetFinish(elm, 1);
        Update(2);
        Assert.True(ended);
        if (isReported)
            Assert.Equal([1 / 6f, 1 / 6f, 1 / 6f, 1 / 3f, 1 / 3f, 1 / 3f, 0.5f, 1], reports);
    }

    /// <summary>A script that sees its map loaded sends the player on at once.</summary>
    [Fact]
    public void TheNextLoadMayBeginInTheLastReport()
    {
        void Begin(Action<float> callback)
        {
            loading.StartLoading(callback);
            loading.RegisterLoadStep(LoadStepType.End, () => { });
        }
        Begin(progress =>
        {
            if (progress == 1)
                Begin(reports.Add);
        });
        Update(2);
        Assert.Equal([1f], reports);
    }

    private void Update(int count)
    {
        for (; count > 0; count--)
            loading.Update();
    }
}
