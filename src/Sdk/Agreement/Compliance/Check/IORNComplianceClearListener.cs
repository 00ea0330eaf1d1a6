using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <summary>Hears once from each check whether the law lets the player in now.</summary>
public interface IORNComplianceClearListener
{
    /// <summary>Whether the restrictions' texts come without colours, for a panel that would show the tags.</summary>
    bool RemoveRichTextTags { get; }

    /// <summary>Nothing is asked of him now.</summary>
    void OnPostponing(ORNComplianceStatus? status);
    void OnAdult(ORNComplianceStatus? status);
    void OnVerifying(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);
    void OnMinor(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);

    /// <summary>The SDK's own check never fails: where it knows too little, it answers with the strictest rules.</summary>
    void OnFail(ORNError error, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);

    /// <summary>He hasn't said who he is, or wasn't believed.</summary>
    void OnGuest(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions);

    /// <summary>Comes after the answer when a part of it is an old one.</summary>
    /// <param name="log">A JSON object: what, and from when.</param>
    void DidFailBack(string log);
}
