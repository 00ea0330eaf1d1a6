using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Resources;
using Brimhold.Game.WorldMap;
using Xunit;

namespace Brimhold.Game.Tests.WorldMap;

public sealed class WorldMaskTests : IDisposable
{
    private const string Name = WorldMaskManager.CLOUD_UNLOCK_MASK, Property = "_CloudUnlockMaskTex";

    private readonly FogStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>How open the mask is that shaders see, from 0 to 255, at places of the world.</summary>
    private static int[] Open(params Vector2[] places) =>
        [.. places.Select(p => (int)FogStage.Read(Shader.GetGlobalTexture(Property), (int)(p.x / 7), (int)(p.y / 7)).r)];

    [Fact]
    public void SeveralUsersShareAMaskAndNothingStaysOpenAfterTheLast()
    {
        using var log = new LogLines();
        WorldMaskManager.UpdateMask(Name, default, 50, 0);
        Assert.Equal("WorldMaskManager: Please call ApplayMaskData first before UpdateMaskByAreaTex.", Assert.Single(log.Lines));
        Assert.False(WorldMaskManager.ApplayMaskData("Sea", Property));

        Vector2 middle = new(3500, 3500), beside = new(3900, 3500);
        Assert.True(WorldMaskManager.ApplayMaskData(Name, Property));
        Assert.True(WorldMaskManager.ApplayMaskData(Name, Property));
        WorldMaskManager.UpdateMask(Name, new Vector3(3500, 0, 3500), 200, 0);
        Assert.Equal([255, 0], Open(middle, beside));
        WorldMaskManager.UpdateMask(Name, new Vector3(3900, 0, 3500), 100, 0);
        Assert.Equal([255, 255], Open(middle, beside));
        WorldMaskManager.ReleaseMask(Name);
        Assert.Equal([0, 0], Open(middle, beside));
        Assert.True(WorldMaskManager.HasMaskData(Name));

        // Painted anew, and left by the last one: whoever takes the texture now draws into it, and the next mask begins empty.
        WorldMaskManager.UpdateMask(Name, new Vector3(3500, 0, 3500), 200, 0);
        var texture = (RenderTarget)WorldMaskManager.GetMaskTexture(Name)!;
        WorldMaskManager.ReleaseMask(Name);
        Assert.False(WorldMaskManager.HasMaskData(Name));
        var others = TargetPool.Take(texture.Description);
        Assert.Same(texture, others);
        Fill(others, Color.White);
        Assert.Equal(0, FogStage.Read(Shader.GetGlobalTexture(Property), 0, 0).r);
        TargetPool.Return(others);
        Assert.True(WorldMaskManager.ApplayMaskData(Name, Property));
        WorldMaskManager.UpdateMask(Name, new Vector3(3500, 0, 3500), 200, 0);
        Assert.Equal([255, 0], Open(middle, beside));
    }

    [Fact]
    public void TheShadersComeWithTheContent()
    {
        stage.Dispose();
        using var game = new BundleStage(FogStage.Size, FogStage.Size);
        foreach (var file in (string[])["CloudUnlockMask", "TextureGaussianBlur"])
        {
            EngineObject.DestroyNow(Shader.Find("EN/" + file));
            game.Content.Write($"masks/{file}.glsl", File.ReadAllText($"{FogStage.ContentFolder()}/{file}.glsl"));
        }
        game.Start();
        using var log = new LogLines();
        var masks = new WorldMaskManager();
        masks.Init();
        Assert.True(WorldMaskManager.ApplayMaskData(Name, Property));
        WorldMaskManager.BlurMask(Name, 1, 1);
        masks.Dispose();
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void MasksOpenInTheShapesThatAreAskedFor()
    {
        WorldMaskManager.ApplayMaskData(Name, Property);
        Vector2 right = new(1100, 1000), left = new(900, 1000), above = new(1000, 1100);
        WorldMaskManager.UpdateMask(Name, new Vector3(1000, 0, 1000), Vector3.Right, 200, 200, 0, 60);
        Assert.Equal([255, 0, 0], Open(right, left, above));
        WorldMaskManager.UpdateMask(Name, new Vector3(1000, 0, 1000), Vector3.Forward, 200, 200, 0, 60, false);
        Assert.Equal([0, 0, 255], Open(right, left, above));

        // A picture whose right half is a shape.
        var picture = new Texture2D(40, 40) { Filter = TextureFilter.Point };
        picture.SetPixels32([.. Enumerable.Range(0, 1600).Select(i => i % 40 < 20 ? new Color32(0, 0, 0) : new Color32(255, 255, 255))]);
        picture.Apply();
        WorldMaskManager.UpdateMaskTexture(Name, picture, EMaskChannel.Red, 1, new Vector3(1000, 0, 1000), Vector3.Forward, 300, 300, 0, false);
        Assert.Equal([255, 0], Open(right, left));
        Assert.True(WorldMaskManager.UpdateMaskByAreaTex(Name, picture, new Vector2(3584, 3584), EMaskChannel.Red, false));
        Assert.Equal([0, 255, 0, 0], Open(right, new(3584 + 100, 3584), new(3584 - 100, 3584), new(3584 + 160, 3584)));
        Assert.False(WorldMaskManager.UpdateMaskByAreaTex(Name, null, default, EMaskChannel.Red));

        Vector2 edge = new(3584 - 10, 3584);
        Assert.Equal([0], Open(edge));
        WorldMaskManager.BlurMask(Name, 0, 1);
        Assert.Equal([0], Open(edge));
        WorldMaskManager.BlurMask(Name, 2, 1);
        Assert.InRange(Open(edge)[0], 20, 200);
    }

    private static void Fill(RenderTarget target, Color color)
    {
        var commands = CommandList.Take("Fill");
        commands.SetTarget(target, TargetId.None);
        commands.ClearTarget(false, true, color);
        commands.Run();
        commands.Return();
    }
}
