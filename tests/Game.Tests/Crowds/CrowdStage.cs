using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Game.GPUSkinning;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.Tests.Crowds;

/// <summary>The sample's soldiers, really packed, with what draws them and the pool of all other things.</summary>
internal sealed class CrowdStage : IDisposable
{
    public CrowdStage(int width = 0, int height = 0, Action<BundleStage>? write = null)
    {
        Files = new BundleStage(width, height);
        foreach (var file in Directory.GetFiles($"{Checkout.Content}/crowds"))
            Files.Content.Write("crowds/" + Path.GetFileName(file), File.ReadAllBytes(file));
        write?.Invoke(Files);
        Files.Start();
        Camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        Camera.ClearMode = CameraClear.Color;
        Camera.Background = Color.Black;
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = Camera;
        CameraMgr.Instance.SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_MAIN, false);
        Pool.Init();
        IocHelper.InjectIocContext(Pool);
        Pool.Start();
        IoCRepository.Instance.Bind<GPUSkinningManager>(Crowds);
        Crowds.Init();
        Crowds.Start();
        Files.Updates.Add(Pool.Update);
        Files.Updates.Add(Crowds.Update);
    }

    public BundleStage Files { get; }

    public Camera Camera { get; }

    public AssetPoolModule Pool { get; } = new();

    public GPUSkinningManager Crowds { get; } = new();

    public ModelEntityItem AddSoldier(string model, Vector3 place, string movement = "idle", float time = 0)
    {
        var soldier = Crowds.CreateModelEntity();
        soldier.ShowModel(model, null);
        soldier.Position = place;
        soldier.PlayAnimator(movement, time);
        return soldier;
    }

    public void Frame(int count = 1, float delta = 1 / 60f) => Files.Frame(count, delta);

    public void Dispose()
    {
        Crowds.Dispose();
        Pool.Dispose();
        Files.Dispose();
    }
}
