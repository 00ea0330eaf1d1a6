using System.Collections.Generic;
using ORN.Bridge.Common;
using ORN.Core.Components;
using ORN.Core.Configuration;

namespace ORN.Bridge;

public delegate object? BridgeRequestHandler(object? param, ORNBridgeCallback? callback);

/// <summary>Answers some commands of the kernel. Each is known by its whole URI, letter by letter.</summary>
public abstract class BaseBridgeInterface
{
    protected Dictionary<string, BridgeRequestHandler> RequestHandlers { get; init; } = [];

    protected static ORNConfiguration SDKConfiguration => ComponentManager.DataCenterCmpt().Configuration;

    public virtual BridgeRequestHandler? GetRequestHandler(string url) => RequestHandlers.GetValueOrDefault(url);
}
