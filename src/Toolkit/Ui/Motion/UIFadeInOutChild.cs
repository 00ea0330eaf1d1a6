using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>An element that comes with a movement of its own: with its panel, or when it is told to.</summary>
public class UIFadeInOutChild : Behaviour
{
    private const int PlaysOnce = 0;
    private const int PlaysOnEveryEntry = 2;

    private static readonly int startFade = Animator.HashOf(UIFadeInOut.StartFade);

    [Stored] private int playLabel;

    /// <summary>That of the object unless set.</summary>
    public Animator? animator;

    /// <summary>0: only the first time, until it is reset. 2: also when it starts, and on every entry. Others: whenever it is told to.</summary>
    public int replayType;

    [Stored] private float delayTime;

    /// <summary>Whether it goes on to its resting state by itself.</summary>
    public bool switchToCommon;

    private Action? _playFinishAction;
    private bool _playFinishActionFlag;
    private bool initFlag;

    /// <summary>Elements of one panel that are played together.</summary>
    public int PlayLabel { get => playLabel; set => playLabel = value; }

    /// <summary>Seconds after which it follows its panel.</summary>
    public float DelayTime { get => delayTime; set => delayTime = value; }

    /// <summary>It hasn't been played since it was reset.</summary>
    public bool FirstIn { get; set; } = true;

    /// <summary>It was told to play and has not been able to yet.</summary>
    public bool MustPlayed { get; set; }

    public void DoPlay()
    {
        MustPlayed = true;
        if (!initFlag || (replayType == PlaysOnce && !FirstIn))
            return;
        FirstIn = false;
        if (!animator)
            return;
        MustPlayed = false;
        animator.Play(startFade, 0, 0);
        _playFinishActionFlag = true;
    }

    public void ResetPlay()
    {
        FirstIn = true;
        if (animator)
            animator.Play(UIFadeInOut.CommonState, 0, 0);
    }

    /// <summary>Plays if the element does so on every entry.</summary>
    public void DoPlayEveryTime()
    {
        if (replayType != PlaysOnEveryEntry)
            return;
        FirstIn = false;
        if (animator)
            animator.Play(startFade, 0, 0);
    }

    /// <summary>Called once the next movement is over.</summary>
    public void SetPlayFinishAction(Action? ac) => _playFinishAction = ac;

    protected override void Start()
    {
        initFlag = true;
        if (!animator)
            animator = GetComponent<Animator>();
        if (MustPlayed || (replayType == PlaysOnEveryEntry && animator))
            DoPlay();
    }

    protected override void Update()
    {
        if (!animator || (!switchToCommon && !_playFinishActionFlag) || !HasCome(animator))
            return;
        if (_playFinishActionFlag && _playFinishAction is { } finished)
        {
            _playFinishActionFlag = false;
            finished();
        }
        if (switchToCommon && animator && HasCome(animator))
            animator.Play(UIFadeInOut.CommonState, 0, 0);
    }

    private static bool HasCome(Animator animator) => animator.GetCurrentState().Hash == startFade && UIFadeInOut.IsFinished(animator);
}
