/*
 * Passes the outcome of a check to the game's listener and keeps the listener's exceptions away
 * from the check. Each On method hands Tell its name, the restrictions whose texts may need
 * cleaning, and the call to make. Tell then logs, cleans the texts if the listener wants that,
 * makes the call, and last reports old data through DidFailBack. A null listener is allowed: the
 * outcome is then only logged.
 */
using System;
using System.Text.RegularExpressions;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Tells whoever has asked for a check, who may fail without harm to the SDK.</summary>
public partial class ComplianceClearListenerWrapper(IORNComplianceClearListener? complianceClearListener)
{
    private const string TAG = "ComplianceClearListenerWrapper";

    /// <summary>
    /// Passes null for the restrictions, as this answer has no texts to clean.
    /// </summary>
    public void OnPostponing(ORNComplianceStatus status, FailBack failBack) =>
        Tell(nameof(OnPostponing), null, failBack, listener => listener.OnPostponing(status));

    public void OnAdult(ORNComplianceStatus status, FailBack failBack) =>
        Tell(nameof(OnAdult), null, failBack, listener => listener.OnAdult(status));

    public void OnVerifying(ORNComplianceStatus status, ORNComplianceRestrictions? restrictions, FailBack failBack) =>
        Tell(nameof(OnVerifying), restrictions, failBack, listener => listener.OnVerifying(status, restrictions));

    public void OnMinor(ORNComplianceStatus status, ORNComplianceRestrictions? restrictions, FailBack failBack) =>
        Tell(nameof(OnMinor), restrictions, failBack, listener => listener.OnMinor(status, restrictions));

    public void OnGuest(ORNComplianceStatus status, ORNComplianceRestrictions? restrictions, FailBack failBack) =>
        Tell(nameof(OnGuest), restrictions, failBack, listener => listener.OnGuest(status, restrictions));

    /// <summary>Takes the tags out of all texts, which stay changed.</summary>
    public static void ConvertComplianceTextToSimpleText(ORNComplianceRestrictions? restrictions)
    {
        if (restrictions == null)
            return;
        restrictions.AdvanceNotice = ConvertToSimpleText(restrictions.AdvanceNotice);
        // Tips may be missing at either level; such a part is skipped and the others are still
        // cleaned.
        if (restrictions.DurationRestriction?.Tips is { } duration)
        {
            duration.Staged = ConvertToSimpleText(duration.Staged);
            duration.Alert = ConvertToSimpleText(duration.Alert);
            duration.Executed = ConvertToSimpleText(duration.Executed);
            duration.Restricted = ConvertToSimpleText(duration.Restricted);
        }
        if (restrictions.TimeRestriction?.Tips is { } hours)
        {
            hours.Alert = ConvertToSimpleText(hours.Alert);
            hours.Executed = ConvertToSimpleText(hours.Executed);
            hours.Restricted = ConvertToSimpleText(hours.Restricted);
        }
        if (restrictions.PurchaseRestriction?.Tips is { } purchases)
            purchases.Restricted = ConvertToSimpleText(purchases.Restricted);
    }

    /// <summary>Blanks become ones at which no line breaks.</summary>
    public static string? ConvertToSimpleText(string? content) => string.IsNullOrEmpty(content) ? content : Tag().Replace(content, "").Replace(' ', '\u00A0');

    /// <summary>
    /// The restrictions must be the same object that the call in tell has captured: they are
    /// cleaned in place, and the listener sees the result only through that shared object.
    /// </summary>
    private void Tell(string what, ORNComplianceRestrictions? restrictions, FailBack failBack, Action<IORNComplianceClearListener> tell)
    {
        UniformLogger.Debug(TAG, "Compliance " + what);
        if (complianceClearListener == null)
            return;
        try
        {
            // Read inside the try, since this property is the game's code too and may throw.
            if (complianceClearListener.RemoveRichTextTags)
                ConvertComplianceTextToSimpleText(restrictions);
            tell(complianceClearListener);
            UniformLogger.Debug(TAG, $"Compliance {failBack}");
            // Skipped when the answer's own callback has thrown, so DidFailBack never follows an
            // answer that failed.
            if (failBack.IsBackup)
                complianceClearListener.DidFailBack(failBack.ToString());
        }
        catch (Exception e)
        {
            UniformLogger.GameCallbackError(TAG, e);
        }
    }

    /// <summary>
    /// Lazy, so each match ends at the nearest closing bracket and the words between two tags
    /// survive: "&lt;b&gt;1 hour&lt;/b&gt;" becomes "1 hour", its blank then made non-breaking.
    /// </summary>
    [GeneratedRegex(@"<\/?.+?\/?>")]
    private static partial Regex Tag();
}
