using System.Collections.Generic;
using Brimhold.Engine;

namespace GameApp.Dungeon;

/// <summary>Plays the four actions of a character in a mini battle.</summary>
public class CharacterAniLogic : Behaviour
{
    public const string ACTION_IDLE = "idle", ACTION_RUN = "run", ACTION_DEAD = "dead", ACTION_ATTACK = "attack";

    private const int ActionLayer = 0;

    public Animator? m_animator;

    /// <summary>The action that was chosen last. Those that are played by their own methods don't count.</summary>
    public AniState CurrentState;

    // For the scripts, which keep there what they plan.
    public Queue<int> m_animQueue = new();
    public AnimationClip?[]? mClips;
    public bool IsPlayRunAction;

    public enum AniState
    {
        ACTION_IDLE = 0,
        ACTION_RUN = 1,
        ACTION_DEAD = 2,
        ACTION_ATTACK = 3,
    }

    public void Init(Animator? ani) => m_animator = ani;

    /// <param name="state">An <see cref="AniState"/>. The present one goes on.</param>
    public void PlayAnimation(int state)
    {
        if (state == (int)CurrentState)
            return;
        CurrentState = (AniState)state;
        var action = CurrentState switch
        {
            AniState.ACTION_RUN => ACTION_RUN,
            AniState.ACTION_DEAD => ACTION_DEAD,
            AniState.ACTION_ATTACK => ACTION_ATTACK,
            _ => ACTION_IDLE,
        };
        if (m_animator && m_animator.HasState(ActionLayer, action))
            Play(action);
    }

    /// <summary>Runs, too: <see cref="ForceToActionIdle"/> stands.</summary>
    public void PlayIdle() => Play(ACTION_RUN);

    public void PlayRun() => Play(ACTION_RUN);

    public void PlayAttack() => Play(ACTION_ATTACK);

    public void ForceToActionIdle() => Play(ACTION_IDLE);

    public void PlayDieImmediately() => PlayAniImmediately(ACTION_DEAD);

    /// <summary>Also before the animator has ever been active.</summary>
    public void PlayAniImmediately(string name)
    {
        if (m_animator)
            m_animator.Play(name, ActionLayer);
    }

    /// <summary>Freezes the character, or lets him go on.</summary>
    public void SetEnable(bool flag)
    {
        if (m_animator)
            m_animator.enabled = flag;
    }

    private void Play(string action)
    {
        if (m_animator && m_animator.IsInitialised)
            m_animator.Play(action);
    }
}
