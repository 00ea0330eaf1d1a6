using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using HexTiles;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.Map;

/// <summary>A house with walls and a roof, each of which has a material for every landform.</summary>
public sealed class LandFormTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly LentThings materials = new();
    private readonly LandFormMat house;
    private readonly List<string> told = [];

    public LandFormTests()
    {
        IoCRepository.Instance.Bind<IAssetPoolService>(materials);
        foreach (var name in new[] { "Wall", "Roof" }.SelectMany(part => new[] { "", "_snow", "_island", "_battle" }, (part, look) => part + look))
            materials.Makers[name] = () => new Material("Lit/Colour");
        house = new GameObject("House").AddComponent<LandFormMat>();
        foreach (var part in new[] { "Wall", "Roof" })
        {
            var renderer = new GameObject(part).AddComponent<MeshRenderer>();
            renderer.Transform.SetParent(house.Transform);
            house.unionItems.Add(new LandFormMatItem { assetName = part, meshRenderer = renderer });
        }
    }

    public void Dispose()
    {
        IoCRepository.Instance.UnBind<IAssetPoolService>();
        stage.Dispose();
    }

    private void Expect(params string[] lent)
    {
        Assert.Equal(lent, materials.Lent);
        Assert.Equal(lent, house.GetComponentsInChildren<MeshRenderer>().Select(part => part.SharedMaterial!.Name).Order());
    }

    [Fact]
    public void ItWearsWhatWasAskedForLast()
    {
        materials.IsLate = true;
        house.RunUnion(1, () => told.Add("snow"));
        house.RunUnion(0, () => told.Add("never"));
        Expect();
        foreach (var key in new[] { 3, 4, 77 })
            house.ChangeUnionKey(key);
        materials.Deliver();
        Assert.Empty(house.GetComponentsInChildren<MeshRenderer>());
        materials.Deliver();
        Expect("Roof_battle", "Wall_battle");
        Assert.Equal(["snow"], told);
        house.ChangeUnionKey(2);
        // The same look again, in other words.
        house.ChangeUnionKey(0);
        materials.Deliver();
        Expect("Roof", "Wall");
        house.ChangeUnionKey(77);
        house.ChangeUnionKey(-1);
        Expect("Roof", "Wall");
        house.RunUnion(3, null);
        materials.Deliver();
        Expect("Roof_island", "Wall_island");
        EngineObject.DestroyNow(house.GameObject);
        Assert.Empty(materials.Lent);
    }

    [Fact]
    public void WhatComesAfterItWasClearedGoesBack()
    {
        materials.IsLate = true;
        house.ChangeUnionKey(1);
        house.Clear();
        house.ChangeUnionKey(3);
        materials.Deliver();
        Expect("Roof_island", "Wall_island");
        house.ChangeUnionKey(1);
        EngineObject.DestroyNow(house.GameObject);
        materials.Deliver();
        Assert.Empty(materials.Lent);
    }

    [Fact]
    public void PartsThatCantBeDressedHoldNothingUp()
    {
        EngineObject.DestroyNow(house.unionItems[0]!.meshRenderer!.GameObject);
        house.unionItems.Add(null);
        house.unionItems.Add(new LandFormMatItem { assetName = "Wall", meshRenderer = house.unionItems[1]!.meshRenderer });
        house.RunUnion(1, () => told.Add("done"));
        Expect("Roof_snow");
        Assert.Equal(["done"], told);
    }

    [Fact]
    public void ValuesOfOneObjectStayBesideEachOther()
    {
        var wall = house.Transform.GetChild(0).GameObject;
        MaterialParamKit.SetObjectFloatParam(wall, "_Cutoff", 0.5f);
        MaterialParamKit.SetObjectVectorParam(wall, "_Center", new Vector4(1, 2, 3, 4));
        MaterialParamKit.SetObjectColor(house.Transform.GetChild(1).GameObject, "_Color", Color.Red);
        var block = new MaterialBlock();
        wall.GetComponent<MeshRenderer>()!.GetBlock(block);
        Assert.Equal((0.5f, new Vector4(1, 2, 3, 4)), (block.GetFloat("_Cutoff"), MaterialParamKit.GetObjectVectorParam(wall, "_Center")));
        MaterialParamKit.ClearBlock(wall);
        Assert.Equal(default, MaterialParamKit.GetObjectVectorParam(wall, "_Center"));
        MaterialParamKit.SetVisibleRecursively(house.GameObject, false);
        Assert.All(house.GetComponentsInChildren<MeshRenderer>(), part => Assert.False(part.enabled));
    }

    [Theory]
    [InlineData("Trees/Oak.mat", MapLandformType.SnowLand, "Trees/Oak_snow.mat")]
    [InlineData("Trees/Oak.mat", MapLandformType.SandLand, "Trees/Oak.mat")]
    [InlineData("Trees/Oak", MapLandformType.SnowLand, "")]
    [InlineData("Trees/Oak.mat", MapLandformType.End, "")]
    public void MaterialsAreFoundByTheirLandform(string path, MapLandformType type, string expected) =>
        Assert.Equal(expected, LandFormMat.GetLandFormAssetPathByEditor(path, type));
}
