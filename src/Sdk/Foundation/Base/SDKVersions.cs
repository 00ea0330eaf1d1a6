/*
 * Takes a version text apart once, in the constructor, and puts it together again in the form each
 * Generate method stands for. A release is split into numbers, service update and build code,
 * because its forms arrange them differently. A pre-release is cut only at the plus sign and
 * otherwise kept as it came.
 */
using System;
using ORN.Foundation.Log;

namespace ORN.Core.Version;

public abstract class ISDKVersion
{
    public abstract string GenerateCodebase();
    public abstract string GenerateProduct();
    public abstract string GenerateUA();
    public abstract string GenerateDistribution();
}

/// <summary>Such as <c>5.12.3+1234</c>, or <c>5.12.3-su.2+1234</c> for the second service update.</summary>
public class VersionForRelease : ISDKVersion
{
    private const string TAG = "VersionForPreRelease";

    public string? Major { get; }
    public string? Minor { get; }
    public string? Patch { get; }

    /// <summary>The number of the service update; null when it is none.</summary>
    public string? SU { get; }
    public string? BuildCode { get; }

    public VersionForRelease(string version)
    {
        if (version.StartsWith('v') || version.StartsWith('V'))
            version = version[1..];
        // "5.12.3-su.2+1234" becomes 5, 12, 3, su, 2, 1234.
        var parts = version.Split('-', '+', '.');
        // Index of the first part not yet used; a service update moves it on.
        var next = 3;
        if (parts.Length >= 3)
            (Major, Minor, Patch) = (parts[0], parts[1], parts[2]);
        if (parts.Length > 3 && parts[3].StartsWith("su", StringComparison.OrdinalIgnoreCase))
        {
            // "su2" holds its number itself and uses one part; "su" followed by "2" uses two, so
            // next becomes 5.
            if (parts[3].Length > 2)
                (SU, next) = (parts[3][2..], 4);
            else if (parts.Length > 4)
                (SU, next) = (parts[4], 5);
        }
        // Takes the last part and passes over others in between. "5.12.3-su.2" has five parts and
        // next is 5, so BuildCode stays null and prints as nothing.
        if (next < parts.Length)
            BuildCode = parts[^1];
        else
            UniformLogger.Warn(TAG, "version name format error : not buildCode", null);
    }

    private string Numbers => $"{Major}.{Minor}.{Patch}";

    public override string GenerateCodebase() => Log("GenerateCodebase : ", Full());

    /// <summary>
    /// Uses dots throughout, as in 5.12.3.su2.1234, which the constructor can read back.
    /// </summary>
    public override string GenerateProduct() => SU == null ? $"{Numbers}.{BuildCode}" : $"{Numbers}.su{SU}.{BuildCode}";

    public override string GenerateUA() => Log("GenerateUA : ", Full());

    /// <summary>
    /// Leaves out service update and build code, so 5.12.3+1234 and 5.12.3-su.2+1234 both give
    /// v5.12.3.
    /// </summary>
    public override string GenerateDistribution() => "v" + Numbers;

    private string Full() => SU == null ? $"{Numbers}+{BuildCode}" : $"{Numbers}-su.{SU}+{BuildCode}";

    private static string Log(string what, string result)
    {
        UniformLogger.Debug(TAG, what + result);
        return result;
    }
}

/// <summary>Such as <c>6.0.0-beta.1+88</c>.</summary>
public class VersionForPreRelease : ISDKVersion
{
    private readonly string versionName, versionCode = "";

    public VersionForPreRelease(string version)
    {
        // "6.0.0-beta.1+88" gives the name "6.0.0-beta.1" and the code "88". Without a plus the
        // code stays empty, and GenerateCodebase still ends in "+".
        var parts = version.Split('+');
        versionName = parts[0];
        if (parts.Length > 1)
            versionCode = parts[1];
    }

    public override string GenerateCodebase() => $"{versionName}+{versionCode}";
    public override string GenerateProduct() => GenerateCodebase();
    public override string GenerateUA() => GenerateCodebase();
    public override string GenerateDistribution() => "v" + versionName;
}
