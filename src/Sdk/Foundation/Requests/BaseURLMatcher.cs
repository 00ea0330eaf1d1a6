namespace ORN.Foundation.Matcher;

/// <summary>Knows where a service is.</summary>
public interface IURLMatcher
{
    string URL();
}

/// <summary>Puts the address of a service together from its parts, as they are.</summary>
public abstract class BaseURLMatcher : IURLMatcher
{
    public virtual string URL()
    {
        var address = $"{Scheme()}://{Service()}.{Domain()}";
        return Path() is { Length: > 0 } path ? $"{address}/{path}" : address;
    }

    public abstract string Scheme();
    public abstract string Service();
    public abstract string Domain();
    public abstract string? Path();
}
