/*
 * Keeps the floating numbers in two linked lists threaded through MpNext: the living, and a free
 * list from which entities are used again. QueryHudNumber puts an entity at the front of the
 * living; each UpdateLogic then animates them through PlayAnimation, returns the ended ones to the
 * free list and lets FillMeshRender record the draw commands when something has changed. An open
 * interface, a film or the dark keeps that recording empty. Once no number has lived for a while,
 * UpdateLogic takes itself off the late updates.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>Lets numbers and short texts float over units. While a screen of the interface, the dark or a film covers the world, none begins and none is seen.</summary>
public partial class HudNumberRender
{
    /// <summary>Seconds without a number until the updates end.</summary>
    private const double Patience = 5;

    private static HudNumberRender? _sPHudNumberRenderIns;

    private readonly HUDRender _mMeshRender = new();
    private readonly FrameUpdateManager.OnUpdate update;
    /// <summary>
    /// Heads of the free list and of the living. Both link through MpNext, so an entity can be in
    /// only one of them at a time.
    /// </summary>
    private HudNumberEntity? _mAInvalid, _mValidList;
    private bool _mBMeshDirty;
    private bool _mBOpenUI, _mBStartDark, _mBStartMovie;
    /// <summary>
    /// What IsHidden gave at the last update. UpdateLogic compares the two, which is how the end of
    /// the dark by time is noticed without a call.
    /// </summary>
    private bool _mBOldOpenUI;
    private double _mFStartDarkTime, _mFDarkTime;
    private double _mFLastUpdateLogicTime;
    private CommandList? _sCmdBuffer;

    /// <summary>Shows every number at the time <see cref="m_currentDuration"/> of its life.</summary>
    public bool m_bPuase;
    public float m_currentDuration;

    public HudNumberRender() => update = UpdateLogic;

    public static HudNumberRender Instance => _sPHudNumberRenderIns ??= new HudNumberRender();

    /// <summary>The numbers that live, the newest first.</summary>
    internal HudNumberEntity? Living => _mValidList;

    internal CommandList Commands => _sCmdBuffer ??= CommandList.Take("HUD numbers");

    /// <summary>The dark ends with its time, also when no number lives that would be updated.</summary>
    private bool IsHidden => _mBOpenUI || _mBStartMovie || (_mBStartDark && Time.GameTime <= _mFStartDarkTime + _mFDarkTime);

    public void OnEnterGame() => HudDrawing.Show(HudLevel.Numbers, Commands);

    public void OnLeaveGame()
    {
        FrameUpdateManager.DelLateUpdate(update);
        HudDrawing.Hide(HudLevel.Numbers);
        // The numbers give their vertices back before the meshes are released.
        CleanCurrentNumber();
        _mMeshRender.Release();
        Commands.Clear();
    }

    public void OnOpenUI() => _mBOpenUI = true;

    public void OnCloseUI() => _mBOpenUI = false;

    public void OnStartScreenDark(float fTime)
    {
        // The flag alone does not hide: begun at time 10 with fTime 3, the dark hides up to 13,
        // even if OnEndScreenDark has not been called.
        _mBStartDark = true;
        _mFStartDarkTime = Time.GameTime;
        _mFDarkTime = fTime;
    }

    public void OnEndScreenDark() => _mBStartDark = false;

    public void OnBeginMovie()
    {
        _mBStartMovie = true;
        // An open interface or the dark only hides the numbers, which age on meanwhile; a film
        // ends them.
        CleanCurrentNumber();
    }

    public void OnEndMovie() => _mBStartMovie = false;

    /// <summary>For the end of a session: nothing hides the numbers of the next one.</summary>
    internal void Forget() => _mBOpenUI = _mBStartDark = _mBStartMovie = m_bPuase = false;

    public void SetDirty() => _mBMeshDirty = true;

    /// <summary>Ends all numbers now.</summary>
    public void CleanCurrentNumber()
    {
        while (_mValidList is { } first)
        {
            // The head moves on first, because ReleaseHudNumber overwrites MpNext.
            _mValidList = first.MpNext;
            ReleaseHudNumber(first);
        }
        _mBMeshDirty = true;
    }

    public HudNumberEntity QueryHudNumber(int nType)
    {
        var number = _mAInvalid ?? new HudNumberEntity();
        // The free list moves on before MpNext is pointed at the living. Only the type and the
        // link are set here, so the start time and the rest are for the caller.
        _mAInvalid = number.MpNext;
        number.MnType = nType;
        number.MpNext = _mValidList;
        return _mValidList = number;
    }

    /// <summary>It must have left the list of the living.</summary>
    public void ReleaseHudNumber(HudNumberEntity pNode)
    {
        pNode.ReleaseVertex();
        pNode.MTf = null;
        // Releasing an entity twice in a row would link it to itself, and the free list would hand
        // it out again while it lives.
        pNode.MpNext = _mAInvalid;
        _mAInvalid = pNode;
    }

    /// <summary>Puts its pictures into the meshes.</summary>
    public void OnPush(HudNumberEntity pNode)
    {
        HUDMesh? last = null;
        foreach (var picture in pNode.MaSprite.buffer.AsSpan(0, pNode.MaSprite.size))
        {
            // Neighbours mostly share their atlas.
            if (last is null || last.AtlasID != picture.AtlasID)
                last = picture.AtlasID != 0 ? _mMeshRender.QueryMesh(picture.AtlasID, pNode.MLayer) : _mMeshRender.FontMesh();
            picture.hudMesh = last;
            last.PushHUDVertex(picture);
        }
    }

    public void OnErase(HudNumberEntity pNode) => pNode.ReleaseVertex();

    public void PlayAnimation(HudNumberEntity pNode, bool bFirst)
    {
        // While paused, all numbers take the same age, and none is stopped by its duration.
        var t = m_bPuase ? m_currentDuration : (float)(Time.GameTime - pNode.MfStartTime);
        var settings = HudSetting.Instance;
        if (!settings.numberAttibuteDict.TryGetValue(pNode.MnType, out var look))
        {
            // Its kind has gone: it would stay for good.
            pNode.MbStop = true;
            return;
        }
        var (alphaBefore, moveBefore, scaleBefore) = (pNode.MfAlpha, pNode.MvMove, pNode.MfAniScale);
        pNode.MfAlpha = At(look.AlphaCurve, t, 1);
        pNode.MfAniScale = At(look.ScaleCurve, t, 1);
        float x = At(look.MoveCurveX, t, 0), y = At(look.MoveCurveY, t, 0);
        // A number fixed to the screen takes only the vertical curve here. The others add the
        // offset before scaling: a curve value of 100, an offset of 20 and a scale of 0.5 give 60.
        pNode.MvMove = look.ScreenAlign
            ? new Vector2(0, y * settings.m_fScreenScaleY)
            : new Vector2((x + look.OffsetX) * settings.m_fScreenScaleX, (y + look.OffsetY) * settings.m_fScreenScaleY);
        if (pNode.MbLeft)
            pNode.MvMove.x = -pNode.MvMove.x;
        pNode.MbStop = !m_bPuase && t > look.m_fDurationTime;
        // Kept out of the condition below, where the test of bFirst would skip the call the first
        // time.
        var hasMoved = pNode.UpdateScreenPos(look);
        if (!bFirst && !hasMoved && IsSame(pNode.MfAlpha, alphaBefore) && IsSame(pNode.MfAniScale, scaleBefore)
            && IsSame(pNode.MvMove.x, moveBefore.x) && IsSame(pNode.MvMove.y, moveBefore.y))
            return;
        pNode.Apply(bFirst);
    }

    public void UpdateLogic(float delta)
    {
        HudNumberEntity? before = null;
        for (var number = _mValidList; number is not null;)
        {
            // Read before the release, which points MpNext into the free list.
            var next = number.MpNext;
            PlayAnimation(number, false);
            if (!number.MbStop)
                before = number;
            else
            {
                if (before is null)
                    _mValidList = next;
                else
                    before.MpNext = next;
                ReleaseHudNumber(number);
            }
            number = next;
        }
        if (_mValidList is null)
            _mBMeshDirty = true;
        if (IsHidden != _mBOldOpenUI)
        {
            _mBOldOpenUI = IsHidden;
            _mBMeshDirty = true;
        }
        FillMeshRender();
        if (_mValidList is not null)
        {
            _mFLastUpdateLogicTime = Time.GameTime;
            return;
        }
        // If a number last lived in the update at time 20, the updates go on until one comes later
        // than 25.
        if (Time.GameTime > _mFLastUpdateLogicTime + Patience)
            FrameUpdateManager.DelLateUpdate(update);
        CleanAllMeshRender();
    }

    /// <summary>Notes anew what is to be drawn, if that has changed.</summary>
    public void FillMeshRender()
    {
        _mMeshRender.FillMesh();
        if (!_mMeshRender.m_bMeshDirty && !_mBMeshDirty)
            return;
        Commands.Clear();
        // The dirty flag stays set while hidden, so the first call after that records the meshes
        // again.
        if (IsHidden)
            return;
        _mMeshRender.RenderTo(Commands);
        _mBMeshDirty = false;
    }

    public void OnAllFontChanged(UIFont uiFont)
    {
        for (var number = _mValidList; number is not null; number = number.MpNext)
            number.RebuildLetters();
        _mMeshRender.OnChangeFont(uiFont);
    }

    public void CleanAllMeshRender() => _mMeshRender.CleanAllVertex();

    private static float At(Curve? curve, float time, float otherwise) => curve is { KeyCount: > 0 } ? curve.Evaluate(time) : otherwise;

    private static bool IsSame(float a, float b) => MathF.Abs(a - b) <= 0.0001f;
}
