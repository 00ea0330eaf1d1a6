/*
 * Finds the version text in the packaged content, has it parsed by the class for releases or for
 * pre-releases, and passes requests for its forms on to that object. The constructor does the
 * loading and calls Init; a later call of Init replaces the version.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using ORN.Core.Version;
using ORN.Foundation.Log;

namespace ORN.Core;

/// <summary>The SDK's version in the forms that logs, requests and reports use. All are empty when no version was shipped.</summary>
public class ORNVersion
{
    private const string TAG = "ORNVersion";

    private ISDKVersion? sdkVersion;

    public ORNVersion()
    {
        var file = BuiltIn.Load<TextAsset>("ORNSDK/Version/ORNSDKVersion") ?? BuiltIn.Load<TextAsset>("Version");
        if (file == null)
        {
            UniformLogger.Error(TAG, "Cannot load SDK version from resource. Please check for SDK version file.", null);
            return;
        }
        // Takes the first line that isn't blank; trimming makes a line of spaces count as blank.
        Init(file.Text.Split(["\r\n", "\r", "\n"], StringSplitOptions.TrimEntries).FirstOrDefault(line => line.Length > 0, ""));
    }

    public void Init(string version)
    {
        UniformLogger.Debug(TAG, "input ORNSDK version:" + version);
        // Needed for pre-releases, whose class doesn't strip the letter: "v6.0.0-beta.1+88" would
        // otherwise be distributed as "vv6.0.0-beta.1".
        if (version.StartsWith('v') || version.StartsWith('V'))
            version = version[1..];
        // Searches the whole text, build code included, and decides which parser is used.
        var isPreRelease = version.Contains("beta", StringComparison.OrdinalIgnoreCase) || version.Contains("alpha", StringComparison.OrdinalIgnoreCase);
        UniformLogger.Info(TAG, isPreRelease ? "PreRelease" : "ProductionRelease");
        sdkVersion = isPreRelease ? new VersionForPreRelease(version) : new VersionForRelease(version);
        UniformLogger.Info(TAG, "Codebase:" + sdkVersion.GenerateCodebase());
        UniformLogger.Info(TAG, "InProduction:" + sdkVersion.GenerateProduct());
        UniformLogger.Info(TAG, "UserAgentComment:" + sdkVersion.GenerateUA());
        UniformLogger.Info(TAG, "Distribution:" + sdkVersion.GenerateDistribution());
    }

    public string GenerateCodebase() => sdkVersion?.GenerateCodebase() ?? "";
    public string GenerateProduct() => sdkVersion?.GenerateProduct() ?? "";
    public string GenerateUA() => sdkVersion?.GenerateUA() ?? "";
}
