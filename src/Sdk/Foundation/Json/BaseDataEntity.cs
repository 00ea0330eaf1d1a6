using ORN.Base.Foundation.ORNObject;

namespace ORN.Foundation.Helpers;

/// <summary>A record that was read from JSON and keeps its text.</summary>
public abstract class BaseDataEntity
{
    protected string? raw;
    protected ORNJObject? jObject;

    public override string ToString() => raw ?? "";
}
