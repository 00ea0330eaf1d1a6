namespace ORN.Modules.Survey;

public enum ORNSurveyResult
{
    Complete = 0,
    NextTime = 1,
    Quit = 2,

    /// <summary>The survey couldn't be opened.</summary>
    Error = 3,
}

public delegate void ORNSurveyResultDelegate(ORNSurveyResult result);

/// <summary>Asks the player something on a page of the publisher.</summary>
public interface ORNSurvey
{
    /// <param name="surveyKey">Which survey.</param>
    /// <param name="hasBonus">There is something for those who take part.</param>
    /// <param name="isNeedShowTipDialog">The player is asked first whether he wants to.</param>
    /// <param name="resultDelegate">A player who quits and then closes the page is told twice.</param>
    void Show(string surveyKey, bool hasBonus, bool isNeedShowTipDialog, ORNSurveyResultDelegate? resultDelegate);
}

/// <summary>Who is asked, and where.</summary>
public interface ORNSurveyProvider
{
    string? Project { get; }
    string? SSOToken { get; }
    string? DeviceCode { get; }
    string? UserId { get; }
    string? UserName { get; }
    string? CharID { get; }
    string? ServerID { get; }

    /// <summary>The page, without its query.</summary>
    string SurveyUrl { get; }
    string? SourceType { get; }

    /// <summary>Where the player's steps are reported to.</summary>
    string EventPath { get; }
}
