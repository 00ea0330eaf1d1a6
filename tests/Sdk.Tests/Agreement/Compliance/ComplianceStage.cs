/*
 * Starts a game under the law with a player logged in, and is itself both the listener of its
 * checks and the receiver of the SDK's reports. A test first sets an age or queues failing
 * answers, then calls Check, which asks the module and turns frames until one of the listener's
 * methods has put a word into Heard. Those methods also keep the status and restrictions for the
 * test to look at. The underlying account stage ends with Dispose.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Tests.Account;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using ORN.Core.Error;
using ORN.Framework;

namespace Brimhold.Sdk.Tests.Agreement.Compliance;

/// <summary>A game for which the law holds, and a player who is logged in. It writes down what checks answer.</summary>
internal sealed class ComplianceStage : IDisposable, IORNComplianceClearListener, IEventCollectionCompatProxy
{
    public const string State = "/ums/verify/client/get_state", Rules = "/appconf/" + SampleGame.Id + "/" + AgeService.Rules;

    public ComplianceStage(KnownAge age)
    {
        Service.Age = new(age);
        Account.Start();
        // Checks are only made for the game with this id; with another one they answer
        // "postponing". A test that restarts the SDK sets it again.
        Module.MainlandChinaGameId = SampleGame.Id;
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
    }

    public AccountStage Account { get; } = new();
    public AgeService Service => Account.Services.Ages;

    /// <summary>What was reported to the publisher.</summary>
    public List<string> Events { get; } = [];
    public List<string> Heard { get; } = [];
    /// <summary>
    /// Like Restrictions, belongs to the last answer alone: an adult or a postponed player sets
    /// Restrictions back to null.
    /// </summary>
    public ORNComplianceStatus? Status { get; private set; }
    public ORNComplianceRestrictions? Restrictions { get; private set; }

    /// <summary>
    /// Looked up at each use, so after a restart no test talks to the module of before.
    /// </summary>
    public static ORNComplianceImpl Module => ModulesManager.ShareInstance().GetCompliance();

    /// <summary>
    /// Asks for texts without markup, which is why a test may insist that the advance notice has no
    /// "&lt;".
    /// </summary>
    bool IORNComplianceClearListener.RemoveRichTextTags => true;

    /// <summary>Runs a check to its end, and some frames more, in which nothing may follow.</summary>
    /// <param name="meanwhile">Happens once the question is on its way.</param>
    public string Check(Action? meanwhile = null)
    {
        // Without this an answer of the check before would end the wait at once.
        Heard.Clear();
        Module.Check(this);
        meanwhile?.Invoke();
        Account.Kernel.Stage.Until(() => Heard.Count > 0);
        // A second answer in these frames joins the result, as in "adult, adult", and so fails the
        // comparison.
        Account.Kernel.Stage.Frame(10);
        return string.Join(", ", Heard);
    }

    /// <summary>For the next check: the client asks three addresses.</summary>
    public void BreakRules() => Account.Services.SetNext(Rules, [.. Enumerable.Repeat(ServiceAnswer.OfStatus(500), 3)]);

    /// <summary>For good.</summary>
    public void BreakState() => Account.Services.SetNext(State, [.. Enumerable.Repeat(ServiceAnswer.OfStatus(500), 30)]);

    public void Dispose() => Account.Dispose();

    void IORNComplianceClearListener.OnPostponing(ORNComplianceStatus? status) => Take("postponing", status, null);
    void IORNComplianceClearListener.OnAdult(ORNComplianceStatus? status) => Take("adult", status, null);
    void IORNComplianceClearListener.OnVerifying(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => Take("verifying", status, restrictions);
    void IORNComplianceClearListener.OnMinor(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => Take("minor", status, restrictions);
    /// <summary>
    /// The error itself isn't kept. A check that fails shows as "fail" in the result, which no test
    /// expects.
    /// </summary>
    void IORNComplianceClearListener.OnFail(ORNError error, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => Take("fail", status, restrictions);
    void IORNComplianceClearListener.OnGuest(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions) => Take("guest", status, restrictions);
    /// <summary>
    /// Comes in addition to an answer, not in its place: "adult, old rules" is one check that had
    /// to use kept rules. The log's text tells whether rules or an answer were old.
    /// </summary>
    void IORNComplianceClearListener.DidFailBack(string log) => Heard.Add("old " + (log.Contains("config") ? "rules" : "answer"));

    /// <summary>
    /// Name and value go into one string, so a test finds a report by its name and searches its
    /// content in the same place.
    /// </summary>
    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        Events.Add($"{eventName} {eventValue}");
        return true;
    }

    private void Take(string answer, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        Heard.Add(answer);
        (Status, Restrictions) = (status, restrictions);
    }
}
