namespace ORN.Foundation.Matcher;

/// <summary>Puts the address of a service together from its parts, as they are.</summary>
public abstract class BaseURLMatcher
{
    public virtual string URL()
    {
        string address = $"{Scheme()}://{Service()}.{Domain()}";
        return Path() is { Length: > 0 } path ? $"{address}/{path}" : address;
    }

    public abstract string Scheme();
    public abstract string Service();
    public abstract string Domain();
    public abstract string? Path();
}
