namespace Brimhold.Game.Cutscene;

/// <summary>Brings the camera back to the view that it had when the cutscene was created, or that the last cut gave it.</summary>
public struct CameraLerpGameClip : IValueClip
{
    public const ushort TypeId = 11;

    public BaseClipProp baseProp;

    public readonly BaseClipProp BaseProp => baseProp;

    public readonly ushort GetIdType() => TypeId;

    public readonly ACutsceneDriver CreateDriver() => new CameraLerpGameDriver();
}

public class CameraLerpGameDriver : ACameraDriver
{
    /// <summary>null while no camera has been there.</summary>
    private CameraView? game;
    private CameraView begin;

    public override bool OnCreateClip(CutsceneTrack track, IBaseClip clip)
    {
        SyncGameCameraData(track);
        return true;
    }

    /// <summary>Takes the camera's present view for that of the game.</summary>
    public void SyncGameCameraData(CutsceneTrack track)
    {
        if (FindCamera(track))
            game = CameraView.Of(m_pMainCamera!);
    }

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        if (!FindCamera(track))
            return true;
        Controll();
        begin = CameraView.Of(m_pMainCamera!);
        game ??= begin;
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        if (!m_pMainCamera || this.game is not { } game)
            return true;
        begin.Towards(game, frame.Progress()).GiveTo(m_pMainCamera);
        ControllerRefUtil.Moves(m_pMainCamera, this);
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        if (m_pMainCamera && this.game is { } game && ControllerRefUtil.HasMovedLast(m_pMainCamera, this))
            game.GiveTo(m_pMainCamera);
        UnControll();
        return true;
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        game = null;
    }
}
