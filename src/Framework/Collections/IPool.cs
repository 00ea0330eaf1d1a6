namespace Quarn.Base;

/// <summary>Returns an object to its empty state. Pools call it when an object is given back, never when it is handed out.</summary>
public interface IClear
{
    void Clear();
}

/// <summary>A stack. <see cref="Pop"/> and <see cref="Peek"/> give the default value when it is empty.</summary>
public interface IPool<T>
{
    void Push(T t);
    T? Pop();
    T? Peek();
}
