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
    internal int startSlot = -1, fixedSlot = -1, updateSlot = -1, lateSlot = -1, cameraSlot = -1;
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
