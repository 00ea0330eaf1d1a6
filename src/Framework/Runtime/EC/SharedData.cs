using System;
using Quarn.Runtime.Collections;

namespace Quarn.Runtime.DataCollection;

/// <summary>Data that is loaded while somebody refers to it.</summary>
public interface IData
{
    void Reference();
    void UnReference();
}

/// <summary>Loads itself at the first reference and unloads when the last one goes.</summary>
public abstract class TDataSingleton<T> : IDisposable, IData where T : TDataSingleton<T>, new()
{
    private static T? _instance;

    private int referenceCount;
    private bool m_Loaded;

    public static T Instance => _instance ??= new T();

    public bool IsLoaded => m_Loaded;

    public void Reference()
    {
        referenceCount++;
        if (m_Loaded)
            return;
        m_Loaded = true;
        OnLoad();
    }

    public void UnReference()
    {
        referenceCount--;
        if (referenceCount == 0)
            Unload();
    }

    /// <summary>Unloads whoever still refers to the data.</summary>
    public void Dispose()
    {
        Unload();
        referenceCount = 0;
    }

    protected abstract void OnLoad();

    protected abstract void OnUnLoad();

    private void Unload()
    {
        if (!m_Loaded)
            return;
        m_Loaded = false;
        OnUnLoad();
    }
}

/// <summary>One owner's references to shared data, given back together.</summary>
public sealed class DataCollection : IDisposable
{
    private readonly TBetterList<IData> lstData = new(TBetterListDefine.Size16);

    /// <summary>The same data added twice is referenced twice.</summary>
    public void AddData(IData data)
    {
        data.Reference();
        lstData.Add(data);
    }

    public void Dispose()
    {
        for (var i = 0; i < lstData.Count; i++)
            lstData[i].UnReference();
        lstData.Dispose();
    }
}

/// <summary>Follows the value of a <see cref="TContext{T}"/>.</summary>
public interface IContext<T>
{
    void SetContext(T t);
    void RemoveContext(T t);
}

/// <summary>Holds one context and tells its follower when it is taken away and set.</summary>
/// <param name="filter">Passes over the assignment of the object that is there already.</param>
public class TContext<T>(IContext<T>? iContext, bool filter) where T : class
{
    private readonly IContext<T>? iContext = iContext;
    private readonly bool filterSameVal = filter;
    private T? mContext;

    public T? Context
    {
        get => mContext;
        set
        {
            if (filterSameVal && ReferenceEquals(value, mContext))
                return;
            if (mContext != null)
                iContext?.RemoveContext(mContext);
            mContext = value;
            if (value != null)
                iContext?.SetContext(value);
        }
    }
}
