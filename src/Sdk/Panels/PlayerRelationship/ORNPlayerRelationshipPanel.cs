using System.Collections.Generic;
using ORN.Core.Error;
using ORN.Foundation.Helpers;

namespace Brimhold.Sdk.Panels;

/// <summary>Invites the player to the game's official accounts on other services.</summary>
public class ORNPlayerRelationshipPanel : BaseDataEntity
{
    public enum PanelType
    {
        Normal = 1,

        /// <summary>With the strip that calls it the last chance.</summary>
        NeedConfirm = 2,
    }

    public PanelType Type { get; init; } = PanelType.Normal;

    /// <summary>Names this panel in every report.</summary>
    public string MessageId { get; init; } = "";
    public string? LocalizedTitle { get; init; }
    public string? LocalizedDescription { get; init; }

    /// <summary>As they are shown.</summary>
    public List<ORNPlayerRelationshipIM> IMs { get; init; } = [];
    public ORNPlayerRelationshipAwards Awards { get; init; } = new();
    public ORNPlayerRelationshipQuestion Question { get; init; } = new();
    public ORNPlayerRelationshipButton BtnNever { get; init; } = new();
    public ORNPlayerRelationshipButton BtnThinkOver { get; init; } = new();
}

/// <summary>One of the services and the game's account there.</summary>
public class ORNPlayerRelationshipIM
{
    public enum IMStyle
    {
        Copy = 1,
        Link = 2,
        Both = 3,
    }

    public string IconURL { get; init; } = "";

    /// <summary>Stands before the account's name.</summary>
    public string? LocalizedOfficialAccountLabel { get; init; }

    /// <summary>{0} is the account.</summary>
    public string? LocalizedCopySuccessLabel { get; init; }
    public string? OfficialAccount { get; init; }
    public string? OfficialAccountUrl { get; init; }
    public IMStyle Type { get; init; } = IMStyle.Both;
    public ORNPlayerRelationshipButton BtnCopy { get; init; } = new();
    public ORNPlayerRelationshipButton BtnOfficialAccount { get; init; } = new();

    internal string AccountText => LocalizedOfficialAccountLabel + OfficialAccount;
}

/// <summary>What the player gets for coming.</summary>
public class ORNPlayerRelationshipAwards
{
    public List<string> AwardImageURLs { get; init; } = [];
    public string? LocalizedEstablishedAwardDescription { get; init; }
}

/// <summary>Put to players who never want to come.</summary>
public class ORNPlayerRelationshipQuestion
{
    public List<ORNPlayerRelationshipQuestionOption> Options { get; init; } = [];
    public string? LocalizedQuestionDescription { get; init; }
}

public class ORNPlayerRelationshipQuestionOption
{
    public string? LocalizedLabel { get; init; }
    public string ClickId { get; init; } = "";
}

/// <summary>A button, with the name under which a click on it is reported.</summary>
public class ORNPlayerRelationshipButton
{
    public string? LocalizedLabel { get; init; }
    public string ClickId { get; init; } = "";
}

public delegate void ORNPlayerRelationshipRecordPanelActionCallback(ORNError error);

public delegate void ORNOnShowPlayerRelationshipPanelCallback();

/// <summary>Hears what players do on the panel.</summary>
public interface IPlayerRelationshipService
{
    void ReportPlayerRelationshipPanelAction(string messageId, string clickId, ORNPlayerRelationshipRecordPanelActionCallback callback);
}
