namespace Quarn.Runtime;

/// <summary>
/// A process-wide plain object, made and initialised by the first read of <see cref="Instance"/>.
/// After <see cref="Dispose"/> the next read initialises the same object again, after <see cref="Destroy"/> it makes a new one.
/// </summary>
/// <typeparam name="T">The singleton's own class.</typeparam>
public class TSingleton<T> : ISingleton where T : TSingleton<T>, new()
{
    private static T? _instance;
    private static bool isInit; // only ever true while there is an instance

    private bool _destoryed;

    public static T Instance => isInit ? _instance! : Prepare();

    /// <summary>Never makes an instance.</summary>
    public static bool HasInstance() => isInit;

    private static T Prepare()
    {
        var instance = _instance ??= new T();
        // Set first, so that OnInit can already read Instance.
        isInit = true;
        instance.Init();
        return instance;
    }

    public void Init()
    {
        SingletonManager.Instance.AddSingleton(this);
        OnInit();
    }

    public void Dispose()
    {
        if (isInit)
            OnDispose();
        if (ReferenceEquals(this, _instance))
            isInit = false;
    }

    public void Destroy()
    {
        if (_destoryed)
            return;
        _destoryed = true;
        try
        {
            Dispose();
        }
        finally
        {
            // A second object of the class, made by other means, must not take the real one with it.
            if (ReferenceEquals(this, _instance))
            {
                isInit = false;
                _instance = null;
            }
            SingletonManager.Forget(this);
        }
    }

    protected virtual void OnInit()
    {
    }

    protected virtual void OnDispose()
    {
    }
}
