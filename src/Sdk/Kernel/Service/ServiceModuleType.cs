using ORN.Core.Components.Service.Refactor.Link;

namespace ORN.Core.Components.Service;

/// <summary>Who asks. It decides where a request goes, how it is signed and how often it is tried.</summary>
public enum ServiceModuleType
{
    AppConf = 1,
    Account = 2,
    AccountSimulator = 3,
    Payment = 4,
    Agreement = 5,
    AgreementV2 = 6,
    GameActivity = 7,
    Incident = 8,
    Speech = 9,
    Survey = 10,
    TSH = 11,
    Translator = 12,
    AppRating = 13,
    RiskRating = 14,
    Push = 15,
    Compliance = 16,
    Storage = 17,
    InGameReporting = 18,
    ReportCenter = 19,
    ResourceStorage = 20,
    NoticeHub = 21,
    PlayerRelationship = 22,
}

/// <summary>How the requests of one module travel.</summary>
/// <param name="CPDScene">The name under which their speed is measured.</param>
/// <param name="NeedRetryWorkStrategy">Whether <paramref name="RetryTime"/> counts; a single address is else tried twice.</param>
/// <param name="RetryTime">How often a link that has worked before is tried again.</param>
public sealed record ServiceModuleInfo(string? CPDScene, LinkListType LinkListType, bool NeedRetryWorkStrategy, string? ApiVersion, int RetryTime)
{
    public ServiceModuleInfo(string? scene, LinkListType linkListType, string? apiVersion, int retryTime)
        : this(scene, linkListType, linkListType != LinkListType.SINGLE, apiVersion, retryTime)
    {
    }

    /// <summary>Where <see cref="LinkListType.SINGLE"/> goes.</summary>
    public string? Url { get; init; }
}
