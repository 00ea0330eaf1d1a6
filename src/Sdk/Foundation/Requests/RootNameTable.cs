using Brimhold.Framework.Util;

namespace ORN.Foundation.Helpers;

/// <summary>The root domains of the publisher's hosts, from the client's settings. A missing one is empty.</summary>
public static class RootNameTable
{
    public static string Primary => ClientSettings.Get("SDK_DOMAIN_PRIMARY");
    public static string Minor => ClientSettings.Get("SDK_DOMAIN_MINOR");
    public static string SRO => ClientSettings.Get("SDK_DOMAIN_SRO");
}
