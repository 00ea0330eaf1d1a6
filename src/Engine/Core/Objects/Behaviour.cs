using System;
using System.Collections;

namespace Brimhold.Engine;

/// <summary>
/// A component with hooks. Only overridden hooks are called and cost anything.
/// A failure that leaves a hook is logged and ends only that call.
/// </summary>
public abstract class Behaviour : Component
{
    [Stored] private bool isEnabled = true;
    internal bool started;
    internal int startSlot = -1, fixedSlot = -1, updateSlot = -1, lateSlot = -1, cameraSlot = -1, contactSlot = -1;
    internal RoutineList? routines;

    /// <summary>Setting it runs the hooks inside the call; setting the value it already has does nothing.</summary>
    public bool enabled
    {
        get => isEnabled;
        set
        {
            if (isEnabled == value)
                return;
            isEnabled = value;
            // One that is switched off before its turn is created in its turn all the same.
            if (value || birth != BirthState.Unborn)
                LifeCycle.Refresh(this);
        }
    }

    public bool IsActiveAndEnabled => isOn && !destroyed;

    /// <summary>Created: once, after the stored fields are filled and before the adding call returns.</summary>
    protected internal virtual void Awake()
    {
    }

    protected internal virtual void OnEnable()
    {
    }

    /// <summary>Started: once, before the first of the per-frame hooks.</summary>
    protected internal virtual void Start()
    {
    }

    protected internal virtual void FixedUpdate()
    {
    }

    protected internal virtual void Update()
    {
    }

    protected internal virtual void LateUpdate()
    {
    }

    protected internal virtual void OnDisable()
    {
    }

    protected internal virtual void OnDestroy()
    {
    }

    protected internal virtual void OnApplicationPause(bool paused)
    {
    }

    protected internal virtual void OnApplicationQuit()
    {
    }

    /// <summary>The size of the object's rectangle has changed.</summary>
    protected internal virtual void OnRectChanged()
    {
    }

    /// <summary>A camera has rendered; runs on every active behaviour that overrides it.</summary>
    protected internal virtual void OnCameraRendered(Camera camera)
    {
    }

    /// <summary>
    /// Another collider has come into one on this object, one of the two being a trigger. Contacts are looked for in each step of
    /// the physics, on objects with such a hook.
    /// </summary>
    protected internal virtual void OnVolumeEntered(Collider other)
    {
    }

    /// <param name="other">It may have been switched off or destroyed.</param>
    protected internal virtual void OnVolumeLeft(Collider other)
    {
    }

    /// <summary>A solid collider on this object has met another solid one.</summary>
    protected internal virtual void OnCollisionBegan(Collider other)
    {
    }

    /// <inheritdoc cref="OnVolumeEntered"/>
    protected internal virtual void OnVolumeEntered2D(Collider2D other)
    {
    }

    /// <inheritdoc cref="OnVolumeLeft"/>
    protected internal virtual void OnVolumeLeft2D(Collider2D other)
    {
    }

    /// <inheritdoc cref="OnCollisionBegan"/>
    protected internal virtual void OnCollisionBegan2D(Collider2D other)
    {
    }

    /// <summary>The object has got another parent, or one above it has.</summary>
    protected internal virtual void OnParentChanged()
    {
    }

    /// <summary>Runs the first step at once, the next ones once per frame after the updates.</summary>
    public Routine StartRoutine(IEnumerator steps)
    {
        RequireAlive();
        return RoutineRunner.Start(this, steps);
    }

    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines() => routines?.StopAll();

    /// <summary>Calls one of the component's own methods, which takes nothing, once after that many scaled seconds.</summary>
    public void CallLater(string method, float seconds)
    {
        RequireAlive();
        TimedCalls.Add(this, method, seconds, 0);
    }

    /// <summary>The same again and again, at most once in a frame.</summary>
    /// <param name="seconds">Until the first call.</param>
    /// <param name="every">Seconds between the calls.</param>
    public void CallRepeatedly(string method, float seconds, float every)
    {
        RequireAlive();
        TimedCalls.Add(this, method, seconds, Math.Max(every, 1e-5f));
    }

    public bool WillCall(string method) => TimedCalls.Has(this, method);

    public void CancelCalls(string method) => TimedCalls.Cancel(this, method);

    public void CancelCalls() => TimedCalls.Cancel(this, null);

    internal override bool WantsOn => isEnabled;

    internal override void RunCreated()
    {
        if (!classInfo.Has(Hook.Awake))
            return;
        try
        {
            Awake();
        }
        catch (Exception e)
        {
            LifeCycle.Failed(e, this, nameof(Awake));
        }
    }

    internal override void RunDestroyed()
    {
        if (classInfo.Has(Hook.OnDestroy))
        {
            try
            {
                OnDestroy();
            }
            catch (Exception e)
            {
                LifeCycle.Failed(e, this, nameof(OnDestroy));
            }
        }
        routines?.StopAll();
    }

    internal override void SwitchOn()
    {
        base.SwitchOn();
        if (classInfo.Has(Hook.OnEnable))
        {
            try
            {
                OnEnable();
            }
            catch (Exception e)
            {
                LifeCycle.Failed(e, this, nameof(OnEnable));
            }
        }
        if (isOn)
            HookLists.Add(this);
    }

    internal override void SwitchOff()
    {
        HookLists.Remove(this);
        base.SwitchOff();
        if (!classInfo.Has(Hook.OnDisable))
            return;
        try
        {
            OnDisable();
        }
        catch (Exception e)
        {
            LifeCycle.Failed(e, this, nameof(OnDisable));
        }
    }
}
