/*
 * Sends out troops from the places of a shared crowd and times their whole frames against a bare
 * crowd drawn from the same data. The troop manager and the job module are started first, then the
 * troops are made and run unseen until they have settled, and only then is the main camera
 * switched on. Both sides advance by the same distance per frame.
 */
using Brimhold.Engine;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Ioc;
using static Brimhold.Bench.CrowdDrawBench;

namespace Brimhold.Bench;

/// <summary>
/// 500 troops on the march with 4,500 soldiers, their whole frame: beside a plain loop over as many places, and bare instanced draws of the
/// same meshes with the same work in the shader.
/// </summary>
public static class TroopBench
{
    private const float Step = 1 / 60f, FarAway = 1000, Pace = 0.0001f;
    private const int Models = 9, SettlingFrames = 600;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = RenderBench.Width, Height = RenderBench.Height, Offscreen = true });
        Time.TargetFrameRate = 0;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Aspect, camera.ClearMode) = (true, 1, 1, CameraClear.Color);
        camera.Transform.Position = new Vector3(0, 0, -10);
        new GameObject("GameApp").AddComponent<GameConfig>().worldCamera = camera;
        var crowd = new Crowd(Models);
        var bare = new BareCrowd(Graphics.Gl, crowd);
        var manager = CrowdBench.StartManager(crowd);
        var jobs = new JobModule();
        IoCRepository.Instance.Bind<JobModule>(jobs);
        jobs.Init();
        jobs.Start();
        for (var i = 0; i < Figures; i++)
            SendTroop(crowd, i);

        void Frame()
        {
            manager.Update(Step);
            jobs.LateUpdate();
            host.RunFrame();
            // Waits until the graphics card is done, so that its work falls into the frame that
            // caused it.
            Graphics.Gl.Finish();
        }
        // Until all have turned to where they go. Nobody is drawn yet.
        for (var i = 0; i < SettlingFrames; i++)
            Frame();
        CameraMgr.Instance.SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_MAIN, false);
        Measure.Ratio("500 troops with 4,500 soldiers", () =>
        {
            for (var i = 0; i < Frames; i++)
                Frame();
        }, () =>
        {
            for (var i = 0; i < Frames; i++)
            {
                bare.Move(Pace * Step);
                bare.Draw();
            }
        }, Rounds);
        // The manager and the jobs go first, while the host that they ran in still exists; it ends
        // with the method.
        manager.Dispose();
        jobs.Dispose();
    }

    private static void SendTroop(Crowd crowd, int number)
    {
        var troop = OpenNewTroopEntity.CreateTroopObject("Troop", null).GetComponent<NewTroopEntity>()!;
        troop.Init(number + 1, 1, true, 0, false);
        // The troop stands where the first model's figure of this number does, and its soldiers
        // are placed relative to it, so the first soldier's offset is zero.
        var place = crowd.Places[0][number].Position;
        troop.SetCurrent(place, 0, false);
        for (var model = 0; model < Models; model++)
        {
            var soldier = troop.CreateSoldier();
            var offset = crowd.Places[model][number].Position - place;
            troop.SetSoldierShowInfo(soldier, $"Soldier{model}", offset.x, offset.y, offset.z, 0, 0, 0, 1, true);
            // Spreads the starting points of the march over 0 up to, but not including, 1; without
            // the cast the whole-number division would give 0 for all.
            troop.PlayAnimator(soldier, "march", number % Moments / (float)Moments, 1, false);
        }
        // 1000 units at 0.0001 a second take 10,000,000 s, so no troop arrives while it is
        // measured.
        troop.StartMove2(place + Vector3.Forward * FarAway, FarAway / Pace, false);
    }
}
