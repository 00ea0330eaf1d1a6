using System.Collections.Generic;
using Newtonsoft.Json;

namespace ORN.Modules.Incident.VO;

/// <summary>A problem that the makers should hear of. Texts that are empty are left out.</summary>
public sealed class ORNIncident
{
    public string GameId { get; init; } = "";
    public string DeviceId { get; init; } = "";

    /// <summary>The device's model.</summary>
    public string DeviceMode { get; init; } = "";
    public string? UserId { get; init; }
    public string? GameVersion { get; init; }
    public string? Summary { get; init; }

    /// <summary>What the program was built from.</summary>
    public string? VCSVersion { get; init; }

    /// <summary>The path of a file that goes with it.</summary>
    public string? PostFile { get; init; }
    public Dictionary<string, string>? ExtraFields1 { get; init; }

    public string GetExtraFields1() => MapToJsonString(ExtraFields1);

    /// <returns>empty text for an empty map</returns>
    public static string MapToJsonString(Dictionary<string, string>? map) => map is { Count: > 0 } ? JsonConvert.SerializeObject(map) : "";
}

/// <param name="Code">Why it has failed, in the service's own words if it has answered.</param>
public sealed record ORNSaveIncidentResult(bool IsSuccess, string Code = "");
