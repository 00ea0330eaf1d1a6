using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Formats.Content;
using Brimhold.Pack;
using Brimhold.Toolkit.Resources;
using Game.GPUSkinning;
using Xunit;

namespace Brimhold.Game.Tests.Crowds;

public class BakedMovementTests
{
    private static SkinnedMeshAnimationData Part(float length, bool loops, int frames, float pixel) => new()
    {
        BoneAnimTex_Size_BoneNum = new Vector3Int(8, 8, 20),
        GPUAnimations = [new GPUSkinedMeshFrameAnimation { Length = length, IsLooping = loops, FrameCount = frames, BeginIndex = 7, PixelSegmentation = pixel }],
    };

    [Theory]
    // Blended: two frames by number, and how far it is from one to the other.
    [InlineData(1, true, 11, -1, 0.25f, 9, 10, 0.5f, 0)]
    [InlineData(1, true, 11, -1, 1.25f, 9, 10, 0.5f, 0)]
    [InlineData(1, false, 11, -1, 5, 17, 17, 0, 0)]
    [InlineData(0, true, 11, -1, 3, 7, 8, 0, 0)]
    // One frame by its first pixel.
    [InlineData(1, true, 31, 0, 1.5f, 900, 0, 0, 1)]
    [InlineData(1, false, 31, 60, 2, 1860, 60, 0, 61)]
    [InlineData(0.02f, true, 1, 60, 2, 60, 60, 0, 61)]
    public void ATimeIsShownByTheFramesAroundIt(float length, bool loops, int frames, float pixel, float time, float x, float y, float z, float w) =>
        Assert.Equal(new Vector4(x, y, z, w), Part(length, loops, frames, pixel).CalculateFrameSegmentData(0, time));

    [Fact]
    public void WhatHangsOnABoneFollowsTheFigureAsItWouldMoveByItself()
    {
        using var stage = new CrowdStage();
        var soldier = stage.AddSoldier("Spearman", new Vector3(3, 0, 5));
        soldier.IsCheckHeight = false;
        soldier.Rotation = Quaternion.Euler(0, 40, 0);
        var loader = ResourceLoader.Create();
        foreach (var movement in new[] { "march", "fight", "fall" })
        {
            GameObject figure = null!;
            AnimationClip clip = null!;
            loader.LoadGameObject("Spearman", made => figure = made!, ResourceLoadMethod.Sync);
            figure.Transform.SetPositionAndRotation(soldier.Position, soldier.Rotation);
            loader.LoadAsset($"Spearman/{movement}", asset => clip = (AnimationClip)asset!, ResourceLoadMethod.Sync);
            foreach (var time in new[] { 0.1f, 0.4f, 0.7f })
            {
                soldier.PlayAnimator(movement, time);
                clip.Sample(figure, time);
                Assert.True(soldier.GetBoneSlotTransform("HandR", out var place));
                var hand = Array.Find(figure.GetComponentsInChildren<Transform>(), t => t.Name == "HandR")!;
                Assert.True((hand.Position - place.Position).Length < 0.01f, $"{movement} {time}: {hand.Position} {place.Position}");
                Assert.True(Quaternion.Angle(hand.Rotation, place.Rotation) < 1.5f, $"{movement} {time}");
            }
        }
        Assert.False(soldier.GetBoneSlotTransform("Tail", out _));
    }

    [Fact]
    public void AModelCanBeMadeOfAFigureOfTheScene()
    {
        using var stage = new CrowdStage();
        var baked = stage.AddSoldier("Spearman", Vector3.Zero).SkinObj!.SkinnedInfo!.SkinnedMeshDatas![0]!.BoneTree;
        var loader = ResourceLoader.Create();
        GameObject figure = null!;
        AnimationClip clip = null!;
        loader.LoadGameObject("Spearman", made => figure = made!, ResourceLoadMethod.Sync);
        loader.LoadAsset("Spearman/fall", asset => clip = (AnimationClip)asset!, ResourceLoadMethod.Sync);
        var skin = figure.GetComponentInChildren<SkinnedMeshRenderer>()!;
        var tree = new SkeletonBoneTree();
        tree.Build(skin);
        Assert.Equal(baked.Nodes.ConvertAll(n => (n.name, n.parentIndex, n.smrIndex)), tree.Nodes.ConvertAll(n => (n.name, n.parentIndex, n.smrIndex)));
        var whole = new CPUMeshFrameAnimation();
        whole.BakeAnimation(figure, clip, skin, 10);
        float Top(int frame) => whole.Frames[frame].vertices.Max(v => v.y);
        Assert.True(whole.Frames.Length >= 9 && Top(0) > 1.5f && Top(whole.Frames.Length - 1) < 1);
    }

    [Theory]
    [InlineData("Ghost", "{}", "no Ghost.glb")]
    [InlineData("FieldCamp", "{}", "hangs on bones")]
    [InlineData("Broken", "{}", "can't be worked out")]
    [InlineData("Archer", "{ \"shade\": \"wide\" }", "a number")]
    public void AFigureThatCantBeBakedIsToldToItsAuthor(string name, string settings, string fault)
    {
        using var content = new ContentFolder();
        content.Write($"{name}.crowd.json", settings);
        content.Write("Note.txt", "stays");
        content.Write("Broken.glb", "no model");
        foreach (var model in Directory.GetFiles($"{Checkout.Content}/crowds", "*.glb", SearchOption.AllDirectories))
            content.Write(Path.GetFileName(model), File.ReadAllBytes(model));
        var library = ContentLibrary.Read(content.Path);
        CrowdBaker.Run(library, content.Path);
        Assert.Single(library.Faults, f => f.File == $"{name}.crowd.json" && f.Message.Contains(fault));
        Assert.Contains(library.Assets, a => a.Name == "Note");
    }
}
