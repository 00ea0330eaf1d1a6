using ORN.Core.Components;
using ORN.Core.Configuration;

namespace ORN.Modules.EventCollection.Internal.VO;

/// <summary>A data stream, and the account that may write to it.</summary>
public class StreamConfig
{
    public virtual string? AccessKeyId { get; set; }
    public virtual string? SecretKey { get; set; }
    public virtual string? Region { get; set; }
    public virtual string? StreamName { get; set; }
    public virtual string? RecorderForKey { get; set; }
}

/// <summary>The packaged one, for events that come before the server has named others.</summary>
public class DefaultStreamConfig : StreamConfig
{
    public override string? AccessKeyId => Profile?.AccessKeyID;
    public override string? SecretKey => Profile?.SecretKey;
    public override string? Region => Profile?.Region;
    public override string? StreamName => Profile?.Stream;
    public override string RecorderForKey => "DefaultRecord";

    private static ModuleProfile.EventCollectionProfile? Profile => ComponentManager.DataCenterCmpt().Configuration.Family?.Module.EventCollection;
}
