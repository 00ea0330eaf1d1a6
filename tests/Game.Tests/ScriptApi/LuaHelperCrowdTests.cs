using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Tests.Crowds;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Settings;
using Xunit;

namespace Brimhold.Game.Tests.ScriptApi;

public sealed class LuaHelperCrowdTests : IDisposable
{
    private readonly CrowdStage stage = new(write: files => files.WriteTemplate("effects", "Puff"));
    private readonly List<GameObject?> told = [];

    public void Dispose()
    {
        EffectHelper.Clear();
        stage.Dispose();
    }

    [Fact]
    public void AnEffectFollowsASoldierOnlyWhileItIsHim()
    {
        var (stays, leaves) = (stage.AddSoldier("Spearman", Vector3.One), stage.AddSoldier("Spearman", Vector3.One * 2));
        LuaHelper.PlayTroopEntityEffect(stays.GetHashCode(), "Puff", 9, told.Add);
        LuaHelper.PlayTroopEntityEffect(leaves.GetHashCode(), "Puff", 9, told.Add);
        stays.Position = Vector3.One * 5;
        stage.Crowds.RemoveModelEntity(leaves.GetHashCode());
        // One of the next soldiers gets the figure, and with it the number.
        for (var next = 0; !ReferenceEquals(leaves, stage.AddSoldier("Archer", Vector3.One * 8)); next++)
            Assert.InRange(next, 0, 200);
        stage.Files.Until(() => told.Count == 2);
        Assert.Equal((Vector3.One * 5, Vector3.One * 2), (told[0]!.Transform.Position, told[1]!.Transform.Position));
    }

    [Fact]
    public void WhatIsMissingIsToldOrIgnored()
    {
        LuaHelper.PlayTroopEntityEffect(99, "Puff", 1, told.Add);
        stage.Frame(5);
        Assert.Empty(told);
        LuaHelper.PlayTroopEntityEffect(stage.AddSoldier("Spearman", Vector3.One).GetHashCode(), "Nothing", 1, told.Add);
        stage.Files.Until(() => told.Count == 1);
        Assert.Null(told[0]);
        LuaHelper.UpdateGPUSkinningTexture("Nobody", "_MainTex", "Nothing");
    }

    [Fact]
    public void TheDayGoesOverIntoTheNight()
    {
        GameConfig.Instance.BigWorldSkyColors = [Color.Black, new Color(1, 0, 0), new Color(0, 1, 0)];
        LuaHelper.SetGlobalShaderParam(1, 2, 1.5f, false);
        Assert.Equal((new Vector4(0, 1, 0, 1), 1.5f), Sky());
        LuaHelper.SetGlobalShaderParam(2, 1, 0.25f, false);
        Assert.Equal((new Vector4(0.25f, 0.75f, 0, 1), 0.75f), Sky());
        LuaHelper.SetGlobalShaderParam(0, 1, 0.5f, false);
        Assert.Equal(0.75f, Sky().Transition);
        LuaHelper.SetGlobalShaderParam(1, false);
        Assert.Equal((new Vector4(1, 0, 0, 1), 0), Sky());

        static (Vector4 Color, float Transition) Sky() => (Shader.GetGlobalVector("_DayColor"), Shader.GetGlobalFloat("_DayNightTransition"));
    }
}
