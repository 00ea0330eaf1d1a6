using System;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace Quarn.Base
{
    /// <summary>Follows the value of a <see cref="Runtime.Observer.DataNotifier"/>.</summary>
    public interface IDataEvent
    {
        void OnDataChange(int dataIndex, int cur, int last);
    }
}

namespace Quarn.Runtime.Observer
{
    /// <summary>A value whose listeners are objects; the subclass knows how to call them.</summary>
    public abstract class StructNotifier<T, U>(U defaultValue)
        where T : class
        where U : struct, IEquatable<U>
    {
        protected U m_curValue = defaultValue;
        protected U m_lastValue = defaultValue;
        protected readonly TBetterList<T?> m_Listeners = new();

        public U Value
        {
            get => m_curValue;
            set
            {
                if (m_curValue.Equals(value))
                    return;
                m_lastValue = m_curValue;
                m_curValue = value;
                _NotifyChanged();
            }
        }

        public virtual void AddListener(T listener) => m_Listeners.Add(listener);

        public void RemoveListener(T? listener) => m_Listeners.Remove(listener);

        public void RemoveAllListener() => m_Listeners.RemoveRange(0, m_Listeners.Count);

        /// <summary>Back to the default value, without listeners and without telling them.</summary>
        public void Clear()
        {
            RemoveAllListener();
            m_curValue = m_lastValue = default;
        }

        protected abstract void _NotifyChanged();
    }

    /// <summary>A number in a slot; the slot's number goes with every call.</summary>
    public class DataNotifier(int defaultValue, int index) : StructNotifier<IDataEvent, int>(defaultValue)
    {
        private readonly int dataIndex = index;

        public override void AddListener(IDataEvent listener)
        {
            base.AddListener(listener);
            listener.OnDataChange(dataIndex, m_curValue, m_lastValue);
        }

        protected override void _NotifyChanged()
        {
            for (var i = 0; i < m_Listeners.Count; i++)
                m_Listeners[i]?.OnDataChange(dataIndex, m_curValue, m_lastValue);
        }
    }
}
