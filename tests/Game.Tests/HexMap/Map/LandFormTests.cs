using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Crowds;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using HexTiles;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.HexMap.Map;

/// <summary>A tree that the real pool lends, with a material for green land and one for snow.</summary>
public sealed class LentLandFormTests : IDisposable
{
    private readonly CrowdStage stage = new(write: files =>
    {
        foreach (var look in new[] { "Bark", "Bark_snow" })
            files.Content.Write($"trees/{look}.data.json", """{ "type": "Material", "fields": { "shader": "Lit/Colour" } }""");
        files.Content.Write("trees/Oak.template.json", """
            { "objects": [ { "id": 1, "name": "Oak", "components": [ { "type": "Transform" },
                { "type": "LandFormMat", "fields": { "initKey": 1, "unionItems": [ { "assetName": "Bark", "meshRenderer": { "ref": 2 } } ] } } ] },
              { "id": 2, "parent": 1, "name": "Trunk", "components": [ { "type": "Transform" }, { "type": "MeshRenderer" } ] } ] }
            """);
    });

    public void Dispose() => stage.Dispose();

    [Fact]
    public void WhoeverKnowsNothingOfLandformsGetsItAsItsAuthorWantsIt()
    {
        GameObject oak = null!;
        Lend();
        Expect("Bark_snow", "new");
        oak.GetComponent<LandFormMat>()!.ChangeUnionKey(0);
        Expect("Bark", "told a landform");
        oak.GetComponent<LandFormMat>()!.Clear();
        GiveBack();
        Lend();
        Expect("Bark_snow", "lent again after it stood on the land");
        oak.GetComponent<LandFormMat>()!.ChangeUnionKey(0);
        Expect("Bark", "told a landform again");
        GiveBack();
        Lend();
        Expect("Bark_snow", "lent again by scripts, which clear nothing");
        GiveBack();
        Lend().GetComponent<LandFormMat>()!.ChangeUnionKey(0);
        Expect("Bark", "lent again and told a landform at once");

        var wood = new GameObject("Wood").AddComponent<LandFormUnionPrefab>();
        wood.bRoot = false;
        wood.unionItems.Add(new UnionPrefabItem { assetName = "Oak", parent = wood.GameObject, nodePath = "oak" });
        GiveBack();
        wood.ChangeLandFormType(0);
        Expect("Bark", "as a part on green land");
        wood.Clear();
        Assert.Null(Trunk().SharedMaterial);
        stage.Frame(5);
        Assert.Null(Trunk().SharedMaterial);

        GameObject Lend()
        {
            stage.Pool.RequestAsset("Oak", false, lent => oak = (GameObject)lent!);
            oak.SetActive(true);
            return oak;
        }

        void GiveBack()
        {
            oak.SetActive(false);
            stage.Pool.RecyleAsset(oak);
        }

        MeshRenderer Trunk() => oak.GetComponentInChildren<MeshRenderer>(true)!;

        void Expect(string look, string when)
        {
            stage.Files.Until(() => Trunk() is { GameObject.ActiveInHierarchy: true, SharedMaterial.Name: { } name } && name == look, when);
            stage.Frame(5);
            Assert.True(Trunk().SharedMaterial!.Name == look, when);
        }
    }
}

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
