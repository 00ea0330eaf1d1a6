namespace Quarn.Base;

/// <summary>A stack. <see cref="Pop"/> and <see cref="Peek"/> give the default value when it is empty.</summary>
public interface IPool<T>
{
    void Push(T t);
    T? Pop();
    T? Peek();
}
