namespace ORN.Modules.Internal.Wrapper;

/// <summary>What differs by platform in the SDK's configuration: here the phone's.</summary>
public static class ModulesConfigWrapper
{
    public static string GetConfTomlSecretKey() => "android";

    public static string GetConfTomlLoginModelKey() => "android";
}
