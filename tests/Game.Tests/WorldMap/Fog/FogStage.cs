using System;
using System.IO;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace Brimhold.Game.Tests.WorldMap;

/// <summary>Draws with the sample's fog shaders, and has the module that keeps the masks.</summary>
internal sealed class FogStage : IDisposable
{
    public const int Size = 64;

    private readonly WorldMaskManager masks = new();
    private bool isOver;

    public FogStage()
    {
        foreach (var file in Directory.GetFiles(ContentFolder(), "*.glsl"))
            Shader.FromText(File.ReadAllText(file));
        masks.Init();
        masks.Start();
    }

    public Stage Stage { get; } = new(Size, Size);

    public void Frame(int count = 1, float delta = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
        {
            masks.Update(delta);
            Stage.Frame(1, delta);
        }
    }

    /// <summary>What shaders read from a texture at a pixel.</summary>
    public static Color32 Read(Texture? texture, int x, int y)
    {
        var target = TargetPool.Take(texture!.Width, texture.Height, depth: false);
        var commands = CommandList.Take("Read");
        commands.Copy(texture, target);
        commands.Run();
        commands.Return();
        var pixel = target.ReadPixels(x, y, 1, 1)[0];
        TargetPool.Return(target);
        return pixel;
    }

    /// <summary>Looks down on the plane, in the middle of which it stands.</summary>
    public static Camera LookDown(float x, float z, float halfHeight)
    {
        var camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.ClearMode, camera.Background) = (true, halfHeight, CameraClear.Color, Color.Black);
        camera.Transform.SetPositionAndRotation(new Vector3(x, 50, z), Quaternion.Euler(90, 0, 0));
        return camera;
    }

    public void Dispose()
    {
        if (isOver)
            return;
        isOver = true;
        masks.Dispose();
        Stage.Dispose();
    }

    public static string ContentFolder([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../../../content/worldmap/fog"));
}
