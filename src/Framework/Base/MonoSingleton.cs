using Brimhold.Engine;

namespace Quarn.Runtime
{
    /// <summary>
    /// A singleton component. The first read of <see cref="Instance"/> makes a scene object for it that survives scene changes,
    /// unless an enabled component of the class already stands in a scene. One that is part of a larger object lives as long as that does.
    /// </summary>
    /// <typeparam name="T">The component's own class.</typeparam>
    public class MonoSingleton<T> : Behaviour, ISingleton where T : MonoSingleton<T>
    {
        private static T? m_Instance;

        private bool isInit;

        public static T Instance => m_Instance is { IsDestroyed: false } live ? live : Make();

        /// <summary>The instance without making one.</summary>
        protected static T? This => m_Instance;

        public static T GetInstance() => Instance;

        /// <summary>Never makes an instance.</summary>
        public static bool HasInstance() => m_Instance is { IsDestroyed: false };

        private static T Make() => m_Instance = new GameObject(typeof(T).FullName!).AddComponent<T>();

        protected override void Awake()
        {
            if (!enabled)
                return;
            if (!HasInstance())
                m_Instance = (T)this;
            // Below another object it stays where it is: paths lead there, and keeping all of that would keep the old scene.
            if (m_Instance!.Transform.Parent is null)
                SceneManager.KeepAcrossScenes(m_Instance.GameObject);
            m_Instance.Init();
        }

        protected override void OnDestroy()
        {
            try
            {
                if (enabled && isInit)
                    OnDispose();
            }
            finally
            {
                // A second component of the class must not take the real one with it.
                if (ReferenceEquals(this, m_Instance))
                    m_Instance = null;
                SingletonManager.Forget(this);
            }
        }

        public void Init()
        {
            if (isInit)
                return;
            isInit = true;
            SingletonManager.Instance.AddSingleton(this);
            OnInit();
        }

        public void Dispose()
        {
            if (isInit)
                OnDispose();
        }

        public void Destroy()
        {
            if (isInit && HasInstance())
                DestroyNow(m_Instance!.GameObject);
        }

        protected virtual void OnInit()
        {
        }

        protected virtual void OnDispose()
        {
        }
    }
}

namespace Quarn.Runtime.Logic
{
    /// <summary>A component that is initialised once: when it is created, or earlier by <see cref="Init"/>.</summary>
    public class MonoBase : Behaviour
    {
        private bool m_Init;

        protected override void Awake() => Init();

        protected void Init()
        {
            if (m_Init)
                return;
            m_Init = true;
            OnInit();
        }

        protected virtual void OnInit()
        {
        }
    }
}
