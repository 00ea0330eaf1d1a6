using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

public enum ORNRealNameVerificationState
{
    /// <summary>The player has told who he is, and it is being looked at.</summary>
    Sumbitted = 0,
    Authorized = 1,
    Denied = 2,
    Unauthorized = -1,
    Exempted = -2,
    Unknown = -99,
}

/// <summary>How old a minor is; the rules say what each band may do.</summary>
public enum ORNJuvenilesLevel
{
    Unknow = 0,
    Level1 = 1,
    Level2 = 2,
    Level3 = 3,
}

/// <summary>What the service knows of the person behind a player.</summary>
public class ORNRealNameVerificationResult
{
    public ORNRealNameVerificationState State { get; set; }
    public bool IsMinor { get; set; }
    public string Name { get; set; } = "";
    public string IDCard { get; set; } = "";
    public ORNJuvenilesLevel JuvenilesLevel { get; set; }

    /// <summary>Only a fresh answer knows it.</summary>
    public bool IsLegalHoliday { get; set; }

    /// <summary>For how long the answer counts, in seconds; 0 for one that isn't kept.</summary>
    public long Duration { get; set; }

    /// <summary>In Unix seconds.</summary>
    public long ExpiresAt { get; set; }

    /// <summary>The service's own id of the person.</summary>
    public string? PI { get; set; }

    /// <summary>For the log, which must not know who he is.</summary>
    public override string ToString() => $"State={State}, IsMinor={IsMinor}, Name={Hide(Name)}, IDCard={Hide(IDCard)}, JuvenilesLevel={JuvenilesLevel}, "
        + $"IsLegalHoliday={IsLegalHoliday}, Duration={Duration}, ExpiresAt={ExpiresAt}, PI={Hide(PI)}";

    private static string Hide(string? value) => string.IsNullOrEmpty(value) ? "" : "******";
}

/// <summary>An answer that may have been kept.</summary>
public class ORNRealNameVerificationResultBackup
{
    public ORNRealNameVerificationResult? RealNameVerificationResult { get; set; }

    /// <summary>When it was stored, in Unix seconds; 0 for one that never was.</summary>
    public long BackupsTimeStamp { get; set; }

    /// <summary>Tells the login during which it was stored.</summary>
    public string? AccessKeyMD5 { get; set; }

    /// <summary>The whole answer as it came.</summary>
    public string? RawString { get; set; }
}

public interface ORNRealNameVerificationListener
{
    void OnSuccess(ORNRealNameVerificationResult result);

    /// <param name="result">The last good answer; null when there is none.</param>
    void OnFailed(ORNError error, ORNRealNameVerificationResultBackup? result);
}

/// <summary>Comes once the page is closed, whatever the player has done there.</summary>
public delegate void ORNVerificationPanelDelegate(ORNError error);

public delegate void VerificationStateDelegate(ORNError error, ORNRealNameVerificationResultBackup? result);
