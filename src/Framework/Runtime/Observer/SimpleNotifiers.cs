using System;
using System.Collections.Generic;
using Quarn.Runtime.Collections;

namespace Quarn.Runtime.Observer;

/// <summary>
/// A value whose listeners are called with the current and the previous value when it changes, and once when they are added.
/// Each notification walks the live list by index and reads the values afresh for every listener.
/// </summary>
public abstract class TSimpleNotifierBase<T>
{
    protected T m_curValue = default!;
    protected T m_lastValue = default!;
    protected readonly TBetterList<Action<T, T>?> m_Listeners = new(TBetterListDefine.Size4);

    /// <summary>When false, every write notifies, also one that changes nothing.</summary>
    public bool IgnoreSameV = true;

    protected TSimpleNotifierBase()
    {
    }

    protected TSimpleNotifierBase(T defaultValue) => m_curValue = defaultValue;

    public T Value
    {
        get => m_curValue;
        set
        {
            if (IgnoreSameV && !IsChange(value))
                return;
            m_lastValue = m_curValue;
            m_curValue = value;
            _NotifyChanged();
        }
    }

    public T LastValue => m_lastValue;

    /// <summary>Calls the listener at once, so that it starts from the present state. One that is added twice is called twice.</summary>
    public void AddListener(Action<T, T> fun)
    {
        m_Listeners.Add(fun);
        fun(m_curValue, m_lastValue);
    }

    public void RemoveListener(Action<T, T>? fun) => m_Listeners.Remove(fun);

    public void RemoveAllListener() => m_Listeners.RemoveRange(0, m_Listeners.Count);

    /// <summary>Back to the default values, without listeners and without telling them.</summary>
    public void Clear()
    {
        RemoveAllListener();
        Default();
    }

    protected void Default() => m_curValue = m_lastValue = default!;

    protected abstract bool IsChange(T value);

    protected void _NotifyChanged()
    {
        for (var i = 0; i < m_Listeners.Count; i++)
            m_Listeners[i]?.Invoke(m_curValue, m_lastValue);
    }
}

public class StructNotifier<T> : TSimpleNotifierBase<T> where T : struct
{
    public StructNotifier()
    {
    }

    public StructNotifier(T defaultValue) : base(defaultValue)
    {
    }

    protected override bool IsChange(T value) => !EqualityComparer<T>.Default.Equals(m_curValue, value);
}

/// <summary>Goes by the value's order: what compares as equal is no change.</summary>
public class ClassNotifier<T> : TSimpleNotifierBase<T?> where T : class, IComparable<T>
{
    public ClassNotifier()
    {
    }

    public ClassNotifier(T? defaultValue) : base(defaultValue)
    {
    }

    protected override bool IsChange(T? value) => m_curValue == null ? value != null : m_curValue.CompareTo(value) != 0;
}

/// <summary>For enumerations whose numbers fit 32 bits.</summary>
public class EnumNotifier<T> : TSimpleNotifierBase<T> where T : struct
{
    public EnumNotifier(T defaultValue) : base(defaultValue)
    {
        if (!typeof(T).IsEnum)
            throw new ArgumentException("T must be an enumerated type");
    }

    protected override bool IsChange(T value) => Convert.ToInt32(m_curValue) != Convert.ToInt32(value);
}
