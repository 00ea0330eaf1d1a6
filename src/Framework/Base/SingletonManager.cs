using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.Ioc;

namespace Quarn.Runtime;

/// <summary>A process-wide object that can be destroyed and is made anew when it is next asked for.</summary>
public interface ISingleton
{
    void Init();
    void Dispose();
    void Destroy();
}

/// <summary>Knows every singleton in order of its first use, so that the return to the login scene can end them all.</summary>
public class SingletonManager
{
    private static SingletonManager? _instance;

    private List<ISingleton> _singletonList = [];
    private bool isEnding; // the list is walked

    public static SingletonManager Instance
    {
        get
        {
            if (_instance == null)
                new SingletonManager().Init();
            return _instance!;
        }
    }

    public void Init()
    {
        _instance = this;
        _singletonList = [];
    }

    /// <summary>Safe from any thread; a singleton that is already listed is not listed again.</summary>
    public void AddSingleton(ISingleton singleton)
    {
        lock (_singletonList)
        {
            // By reference: engine objects that have been destroyed would all equal each other.
            if (!_singletonList.Exists(s => ReferenceEquals(s, singleton)))
                _singletonList.Add(singleton);
        }
    }

    /// <summary>For a singleton that ends before the others do; another of its class may follow.</summary>
    internal static void Forget(ISingleton singleton)
    {
        if (_instance is not { isEnding: false } manager)
            return;
        lock (manager._singletonList)
            manager._singletonList.RemoveAll(s => ReferenceEquals(s, singleton));
    }

    /// <summary>
    /// Destroys all singletons in order of registration, the repository last because the others may still need it.
    /// A failing one is logged and the others follow. Singletons that come into being meanwhile live on until the next call.
    /// </summary>
    public void DestorySingletons()
    {
        ISingleton? repository = null;
        isEnding = true;
        var count = _singletonList.Count;
        for (var i = 0; i < count; i++)
        {
            if (_singletonList[i] is IoCRepository)
                repository = _singletonList[i];
            else
                Destroy(_singletonList[i]);
        }
        if (repository != null)
            Destroy(repository);
        lock (_singletonList)
            _singletonList.RemoveRange(0, count);
        isEnding = false;
    }

    public void Dispose()
    {
        DestorySingletons();
        _instance = null;
    }

    private static void Destroy(ISingleton singleton)
    {
        try
        {
            singleton.Destroy();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"destroying the singleton {singleton.GetType().FullName}");
        }
    }
}
