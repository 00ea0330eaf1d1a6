using System.Globalization;
using System.IO;
using Brimhold.Framework.Util;
using ORN.Core;
using ORN.Core.Components;
using ORN.Foundation.Matcher;

namespace ORN.Modules.Survey.Extended;

/// <summary>The present player.</summary>
public class ORNSurveyProviderImpl : ORNSurveyProvider
{
    private const string Page = "/gamer/index.html";

    private readonly IURLMatcher urlMatcher = ComponentManager.ServiceCmpt().GetWebUrl("survey");

    /// <param name="ssoToken">By which the page knows him.</param>
    public ORNSurveyProviderImpl(string ssoToken)
    {
        var device = ComponentManager.DataCenterCmpt();
        (SSOToken, Project, DeviceCode, UserId) = (ssoToken, device.Configuration.GameId, device.GetUDID(), ComponentManager.SessionCmpt().CurrentSession?.GetUserId());
        if (device.Configuration.GameDelegate is not { } game || game.GetGameCharacter() is not { } character)
            return;
        (UserName, CharID, ServerID) = (character.charName, character.charId, game.GetGameServer()?.serverId.ToString(CultureInfo.InvariantCulture));
    }

    public string? Project { get; }
    public string? SSOToken { get; set; }
    public string? DeviceCode { get; }
    public string? UserId { get; }
    public string? UserName { get; }
    public string? CharID { get; }
    public string? ServerID { get; }
    public string? SourceType => "VEXA";
    public string EventPath => "/business/survey/event_questionnaire_create";

    /// <summary>Testers see surveys that aren't out yet after laying a file into the data folder.</summary>
    public string SurveyUrl => (File.Exists(ORNSDKContext.DataPathAppend("ORNSDK.Survey.debug")) ? ClientSettings.Get("SDK_SURVEY_TEST_PAGES") : urlMatcher.URL()) + Page;
}
